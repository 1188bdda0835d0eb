import type { CacheServiceBus } from '@/app/CacheServiceBus'
import { isCode } from '@/common/flags'
import { type NoticeMessage, NOTICES, type NoticeStore } from './notices'

export type NoticeList = 'UNREAD_MESSAGE_DATA' | 'READ_MESSAGE_DATA' | 'WELCOME_MESSAGE_DATA'
export const UNREAD = 'UNREAD_MESSAGE_DATA'
export const READ = 'READ_MESSAGE_DATA'
export const WELCOME = 'WELCOME_MESSAGE_DATA'
export const LISTS: NoticeList[] = [WELCOME, UNREAD, READ]

type NoticeId = Pick<NoticeMessage, 'MESSAGE_ID' | 'MESSAGE_SOURCE'>

/** How one of the writers of the common store treats its notices. */
interface Rules {
  /** Where it looks for what is known already. */
  lists: NoticeList[]
  /** All others are left alone. */
  isOwn: (notice: NoticeMessage) => boolean
  idOf: (notice: NoticeId) => string
  /** Of these fewer are kept. */
  isRare: (notice: NoticeMessage) => boolean
  mostRare: number
}
const MOST = 50

const dateOf = ({ CREATE_DATE }: NoticeMessage) => CREATE_DATE ?? ''
export const newestFirst = (notices: NoticeMessage[]) =>
  [...notices].sort((one, other) => (dateOf(one) < dateOf(other) ? 1 : dateOf(one) > dateOf(other) ? -1 : 0))
/** Never earlier than the `date` that was reached before. */
export const latest = (date: string | undefined, notices: NoticeMessage[]) =>
  notices.reduce((newest, notice) => (dateOf(notice) > newest ? dateOf(notice) : newest), date ?? '')

/** Notices that a server tells of from a date of their own. */
interface NoticeKind {
  isOf: (notice: NoticeMessage) => boolean
  /** Until when it has told of them. */
  date?: string
}

/** The notices that the device keeps. */
export class NoticeLists {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly rules: Rules,
  ) {}

  get all(): NoticeStore {
    return this.caches.getStorageCache().get<NoticeStore>(NOTICES) ?? {}
  }
  get(list: NoticeList) {
    return this.all[list] ?? []
  }
  set<P extends keyof NoticeStore>(part: P, value: NoticeStore[P]) {
    this.caches.getStorageCache().set(NOTICES, { ...this.all, [part]: value })
  }

  /**
   * The dates to ask for these kinds with, and what to do with the rows that come: a kind whose texts a log-off has
   * taken is asked for from the beginning.
   */
  ask(...kinds: NoticeKind[]) {
    const all = this.rules.lists.flatMap((list) => this.get(list))
    const bare = kinds.filter(({ isOf }) => all.some((notice) => notice.isBare && isOf(notice)))
    return {
      dates: kinds.map((kind) => (bare.includes(kind) ? undefined : kind.date)),
      restore: (rows: NoticeMessage[]) => bare.reduce((left, kind) => this.restore(left, kind), rows),
    }
  }

  /**
   * Gives the notices of the device their texts back and drops those that don't come. What else comes from before the
   * date was deleted here: only what is newer is left.
   */
  private restore(rows: NoticeMessage[], { isOf, date = '' }: NoticeKind) {
    const { lists, idOf } = this.rules
    const sent = new Map(rows.filter(isOf).map((row) => [idOf(row), row]))
    for (const list of lists) {
      const restored = this.get(list).flatMap((notice) => {
        if (!notice.isBare || !isOf(notice)) return notice
        const row = sent.get(idOf(notice))
        return row ? { ...row, READ_FLAG: notice.READ_FLAG } : []
      })
      this.set(list, restored)
    }
    return rows.filter((row) => !isOf(row) || dateOf(row) > date)
  }

  /** Adds what no list has yet; the oldest make way. */
  merge(list: NoticeList, rows: NoticeMessage[]) {
    const { lists, isOwn, isRare, idOf, mostRare } = this.rules
    const known = new Set(lists.flatMap((part) => this.get(part).filter(isOwn).map(idOf)))
    const added = rows.filter((row) => !known.has(idOf(row)) && known.add(idOf(row)))
    const kept = this.get(list)
    const own = newestFirst([...kept.filter(isOwn), ...added])
    const merged = newestFirst([
      ...own.filter(isRare).slice(0, mostRare),
      ...own.filter((notice) => !isRare(notice)).slice(0, MOST),
      ...kept.filter((notice) => !isOwn(notice)),
    ])
    this.set(list, merged)
    return merged
  }

  /** Moves a notice to the read or to the unread ones. */
  move(wanted: NoticeId, readFlag: 0 | 1) {
    const [from, to]: NoticeList[] = readFlag === 0 ? [READ, UNREAD] : [UNREAD, READ]
    const moved = this.find(from, wanted)
    if (!moved) return
    const { isOwn } = this.rules
    const target = this.get(to)
    const own = target.filter(isOwn)
    const staying = own.length >= MOST ? newestFirst(own).slice(0, MOST - 1) : own
    this.remove(from, wanted)
    const foreign = target.filter((notice) => !isOwn(notice))
    this.set(to, newestFirst([...foreign, ...staying, { ...moved, READ_FLAG: readFlag }]))
  }
  remove(list: NoticeList, wanted: NoticeId) {
    this.set(
      list,
      this.get(list).filter((notice) => !this.isIt(notice, wanted)),
    )
  }

  /** Changes a notice where it lies. */
  change(list: NoticeList, wanted: NoticeId, change: Partial<NoticeMessage>) {
    this.set(
      list,
      this.get(list).map((notice) => (this.isIt(notice, wanted) ? { ...notice, ...change } : notice)),
    )
  }

  private find(list: NoticeList, wanted: NoticeId) {
    return this.get(list).find((notice) => this.isIt(notice, wanted))
  }
  private isIt(notice: NoticeMessage, wanted: NoticeId) {
    return this.rules.isOwn(notice) && this.rules.idOf(notice) === this.rules.idOf(wanted)
  }
}

/** The unread and the read ones; what says neither is dropped. */
export const byReadFlag = (rows: NoticeMessage[]) =>
  [0, 1].map((flag) => rows.filter(({ READ_FLAG }) => isCode(READ_FLAG, flag)))
