import { Composer, type Draft, type Mention } from './Composer'
import type { EmojiService } from './EmojiService'

/** A text that mentions members of the group. */
export class GroupComposer extends Composer {
  atMembers: Mention[] = []

  constructor(
    emoji: EmojiService,
    /** An "@" was written at the end of the text. */
    private readonly onAt: () => void,
  ) {
    super(emoji)
  }

  get draft(): Draft {
    return { text: this.foo, mentions: this.atMembers }
  }
  resume(draft: Draft) {
    this.atMembers = [...(draft.mentions ?? [])]
    super.resume(draft)
  }

  edit(text: string, caret: number) {
    const isLonger = text.length > this.foo.length
    super.edit(text, caret)
    if (isLonger && text.endsWith('@') && caret === text.length) this.onAt()
  }
  chooseMember(member: Mention) {
    this.atMembers.push(member)
    this.insert(`${member.name} `)
  }
  clear() {
    super.clear()
    this.atMembers = []
  }

  /** The accounts that the text still mentions, each once. */
  get mentioned() {
    const named = this.atMembers.filter(({ name }) => this.foo.includes(`@${name} `))
    return [...new Set(named.map(({ accid }) => accid))]
  }

  protected unitAtEnd(text: string) {
    const mentions = this.atMembers.map(({ name }) => `@${name} `)
    return mentions.find((mention) => text.endsWith(mention)) ?? super.unitAtEnd(text)
  }
}
