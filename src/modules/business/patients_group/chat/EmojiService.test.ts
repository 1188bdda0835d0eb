/*
 * Checks how texts with emoji signs are split for display and how deleting treats a sign, using
 * the real emoji table.
 */
import { expect, it } from 'vitest'
import { EmojiService } from './EmojiService'

const emoji = new EmojiService()
const shown = (text: string) =>
  emoji
    .formatChineseSignToEmojiImage(text)
    .map((part) => (typeof part === 'string' ? part : { picture: part.emojiCode }))

it('shows signs as pictures and leaves everything else text', () => {
  expect(shown('[微笑][微笑]abc')).toEqual([{ picture: 'ue056' }, { picture: 'ue056' }, 'abc'])
  // Brackets alone make no sign: unknown ones stay in one piece with the text around them.
  expect(shown('[您提交了一份回访单]<b>[再见]')).toEqual(['[您提交了一份回访单]<b>', { picture: 'ue420' }])
  expect(shown('好\ue00e')).toEqual(['好', { picture: 'ue00e' }])
  expect(shown('@小明 \u0014早\n好')).toEqual(['@小明 早\n好'])
  expect(shown('')).toEqual([])
})

it('deletes a sign as a whole, and nothing that only looks like one', () => {
  expect(emoji.signAtEnd('好[微笑]')).toBe('[微笑]')
  expect(['好[很好]', '微笑]', '[微笑] ', ''].map((text) => emoji.signAtEnd(text))).toEqual(['', '', '', ''])
  // In the first row index 4, the "]", is gone; the text up to it ended in a four-character sign,
  // so indexes 1 to 4 all go.
  for (const [before, after, left] of [
    ['好[微笑]吗', '好[微笑吗', '好吗'],
    ['好[很好]', '好[很好', '好[很好'],
    ['好[微笑]', '好[微笑]啊', '好[微笑]啊'],
    ['[微笑]', '', ''],
  ])
    expect(emoji.withoutBrokenSign(before, after)).toBe(left)
})
