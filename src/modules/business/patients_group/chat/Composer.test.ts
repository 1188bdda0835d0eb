/*
 * Checks how the written text changes under backspace, emoji and mentions. Carets are offsets in
 * UTF-16 units, and `backspace` plays the keyboard: it hands `edit` the text that is left.
 */
import { expect, it, vi } from 'vitest'
import { Composer } from './Composer'
import { EmojiService } from './EmojiService'
import { GroupComposer } from './GroupComposer'

const emoji = new EmojiService()
/** Deletes the character before the caret, as any keyboard does. */
function backspace(composer: Composer, caret = composer.foo.length) {
  composer.edit(composer.foo.slice(0, caret - 1) + composer.foo.slice(caret), caret - 1)
}

// In the first row the keyboard takes only the "]" at 5, and `edit` then cuts the other three
// characters of the sign. "[很好]" is no sign, so there only the bracket goes.
it.each([
  ['好[微笑]', 5, '好'],
  ['[微笑]好', 4, '好'],
  ['好[很好]', 5, '好[很好'],
  ['好的', 1, '的'],
])('Backspace in "%s" at %i leaves "%s"', (before, caret, after) => {
  const composer = new Composer(emoji)
  composer.edit(before, before.length)
  backspace(composer, caret)
  expect(composer.foo).toBe(after)
})

it('puts emoji where the caret is, and deletes them and double characters as a whole', () => {
  const composer = new Composer(emoji)
  composer.clearLastWord()
  composer.edit('早好👍', 1)
  composer.chooseEmoji(emoji.emojiData[0])
  expect(composer).toMatchObject({ foo: '早[微笑]好👍', wholeCursor: 5 })
  composer.clearLastWord()
  // The emoji sign is gone and the text is "早好👍" again, four units long; the thumb takes two of
  // them.
  composer.wholeCursor = composer.foo.length
  composer.clearLastWord()
  expect(composer.foo).toBe('早好')
})

it('offers the members for an "@" at the end, and mentions who is still named when it is sent', () => {
  const onAt = vi.fn()
  const composer = new GroupComposer(emoji, onAt)
  // The caret at 1 is behind the "@" but not at the end of the text, so no members are offered.
  composer.edit('@早', 1)
  expect(onAt).not.toHaveBeenCalled()
  for (const [accid, name] of [
    ['hvpa1', '小明'],
    ['hvdr2', '王医生'],
  ]) {
    composer.edit(`${composer.foo}@`, composer.foo.length + 1)
    composer.chooseMember({ accid, name })
  }
  expect(onAt).toHaveBeenCalledTimes(2)
  expect(composer.mentioned).toEqual(['hvpa1', 'hvdr2'])
  backspace(composer)
  expect(composer.foo).toBe('@早@小明 ')
  expect(composer.mentioned).toEqual(['hvpa1'])
})
