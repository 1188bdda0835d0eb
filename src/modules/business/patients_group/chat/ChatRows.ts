import { markRaw } from 'vue'
import { Live } from '@/screen_framework/scope'
import type { IMMessage } from '../im/records'

/** 1: a voice that nobody has listened to. */
type ChatMessage = IMMessage & { voiceUnreadState?: 0 | 1 }
/** A message as it stands in the chat. */
export type ChatRow = ChatMessage & {
  /** Stays when what came of the message takes its place. */
  readonly key: number
}

const timeOf = ({ time = 0 }: IMMessage) => time

/** The messages of a chat. Thousands may stand here: rows are not changed but replaced. */
export class ChatRows extends Live {
  /** The oldest first. */
  talkData: readonly ChatRow[] = markRaw([])
  /** What came last went above the others: what is in sight stays where it is. */
  growsAbove = false
  private count = 0

  get last(): ChatRow | undefined {
    return this.talkData[this.talkData.length - 1]
  }
  find(id?: string) {
    return this.talkData.find((row) => id && row.id === id)
  }

  add(message: ChatMessage) {
    this.set([...this.talkData, this.rowOf(message)])
  }
  /** Puts messages where their time belongs; those that stand here already don't come again. */
  merge(messages: IMMessage[]) {
    const known = new Set(this.talkData.map(({ id }) => id))
    const others = messages
      .filter(({ id }) => !id || (!known.has(id) && known.add(id)))
      .sort((one, other) => timeOf(one) - timeOf(other))
    const rows: ChatRow[] = []
    let next = 0
    for (const row of this.talkData) {
      while (next < others.length && timeOf(others[next]) <= timeOf(row))
        rows.push(this.rowOf(others[next++]))
      rows.push(row)
    }
    const isAbove = next === others.length || !rows.length
    this.set([...rows, ...others.slice(next).map((message) => this.rowOf(message))], isAbove)
    return others
  }
  /** False when no row has this id. */
  replace(id: string | undefined, message: ChatMessage) {
    const old = this.find(id)
    if (!old) return false
    const row = { ...message, key: old.key }
    this.set(this.talkData.map((one) => (one === old ? row : one)))
    return true
  }
  remove({ key }: ChatRow) {
    this.set(this.talkData.filter((row) => row.key !== key))
  }

  private rowOf(message: ChatMessage): ChatRow {
    return { ...message, key: ++this.count }
  }
  private set(rows: ChatRow[], growsAbove = false) {
    Object.assign(this, { growsAbove, talkData: markRaw(rows) })
  }
}
