import { VumoModule } from '@/vumo_framework/VumoModule'
import { emojiData, type Emoji } from './emoji_data'

/** What is shown of a text: its words as they are, and its emoji as pictures. */
export type DisplayForm = (string | Emoji)[]

const bySign = new Map(emojiData.map((emoji) => [emoji.chineseSign, emoji]))
/** Some apps send a character of their own for an emoji: that of its code. */
const byCharacter = new Map(
  emojiData.map((emoji) => [String.fromCharCode(parseInt(emoji.emojiCode.slice(1), 16)), emoji]),
)
const emojiOf = (text: string) => bySign.get(text) ?? byCharacter.get(text)
const ANY = new RegExp(
  `(${emojiData.map(({ chineseSign }) => `\\${chineseSign}`).join('|')}|[\\ue000-\\uf8ff])`,
)

/** Other apps mark the end of a mention with a character that browsers would draw as a box. */
const UNSEEN = /(?![\n\t])\p{Cc}/gu

/** Texts are written, sent and kept with signs such as "[微笑]"; only what is shown has pictures. */
export class EmojiService {
  readonly emojiData = emojiData

  formatChineseSignToEmojiImage(text = ''): DisplayForm {
    return text
      .replace(UNSEEN, '')
      .split(ANY)
      .filter(Boolean)
      .map((part) => emojiOf(part) ?? part)
  }
  /** Where only words can be shown. */
  formatReceiveTextForNotification(text = '') {
    return text.replace(/[\ue000-\uf8ff]/g, (character) =>
      byCharacter.has(character) ? '[表情]' : character,
    )
  }

  /** The sign that ends the text, if one does: it is deleted as a whole. */
  signAtEnd(text: string) {
    const sign = text.endsWith(']') ? text.slice(text.lastIndexOf('[')) : ''
    return bySign.has(sign) ? sign : ''
  }
  /** What is left when the last character of a sign was deleted: nothing of it. */
  withoutBrokenSign(before: string, after: string) {
    const at = [...before].findIndex((_, index) => before[index] !== after[index])
    if (before.slice(0, at) + before.slice(at + 1) !== after) return after
    const sign = this.signAtEnd(before.slice(0, at + 1))
    return sign ? before.slice(0, at + 1 - sign.length) + before.slice(at + 1) : after
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    EmojiService: EmojiService
  }
}

VumoModule()
  .group('vumo.helvaran.emoji.service')
  .type('service')
  .name('EmojiService')
  .action(() => new EmojiService())
  .build()
