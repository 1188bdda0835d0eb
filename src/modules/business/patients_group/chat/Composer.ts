import { Live } from '@/screen_framework/scope'
import type { Emoji } from './emoji_data'
import type { EmojiService } from './EmojiService'

/** What lies open below the text. */
type ChatPanel = 'emoji' | 'attach' | 'voice'

/** A text that was not sent yet. */
export interface Draft {
  text: string
  /** The members of a group whom it mentions. */
  mentions?: Mention[]
}
export interface Mention {
  accid: string
  name: string
}

/** The text that is being written, with its signs for emoji. */
export class Composer extends Live {
  foo = ''
  /** Where the caret stands, also while the text does not have the focus. */
  wholeCursor = 0
  panel: ChatPanel | null = null
  /** Each time it rises, the text takes the focus. */
  focusCount = 0
  /** Hears of every change of the text. */
  onWrite = () => {}

  constructor(protected readonly emoji: EmojiService) {
    super()
  }

  get draft(): Draft {
    return { text: this.foo }
  }
  /** Goes on with what was begun. */
  resume({ text }: Draft) {
    if (text !== this.foo) this.write(text, text.length)
  }

  toggle(panel: ChatPanel) {
    this.panel = this.panel === panel ? null : panel
  }

  /** What the text is now. Deleting the last character of a sign deletes all of it, whatever keyboard did it. */
  edit(text: string, caret: number) {
    const before = this.foo
    const hasLostOne = before.slice(0, caret) + before.slice(caret + 1) === text && text !== before
    this.write(text, caret)
    if (!hasLostOne) return
    const unit = this.unitAtEnd(before.slice(0, caret + 1))
    if (unit.length > 1) this.cut(unit.length - 1)
  }
  clearLastWord() {
    const before = this.foo.slice(0, this.wholeCursor)
    // Some characters count as two.
    this.cut(this.unitAtEnd(before).length || ([...before].pop() ?? '').length)
  }
  insert(part: string) {
    const { foo, wholeCursor } = this
    this.write(foo.slice(0, wholeCursor) + part + foo.slice(wholeCursor), wholeCursor + part.length)
  }
  chooseEmoji({ chineseSign }: Emoji) {
    this.insert(chineseSign)
  }
  clear() {
    this.write('', 0)
  }

  /** What is deleted as a whole at the end of this text. */
  protected unitAtEnd(text: string) {
    return this.emoji.signAtEnd(text)
  }
  private cut(length: number) {
    const { foo, wholeCursor } = this
    this.write(foo.slice(0, wholeCursor - length) + foo.slice(wholeCursor), wholeCursor - length)
  }
  private write(text: string, caret: number) {
    this.foo = text
    this.wholeCursor = Math.min(caret, text.length)
    this.onWrite()
  }
}
