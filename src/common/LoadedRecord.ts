import type { ServerResult } from '@/app/HttpServiceBusService'
import { attempt } from '@/screen_framework/exception'
import { Loaded, type LoadedOptions, type Status } from './Loaded'
import type { Owner } from './owner'
import { awaitRequests, listOf } from './requests'

export type { Status } from './Loaded'

/** Says whether the reply counts: what a screen does besides with one that came too late is about somebody before. */
export type OnReply<T> = (
  reply: Pick<ServerResult<T | null | undefined>, 'success' | 'message' | 'data'>,
) => unknown

/** The one thing that a screen shows; until it has come, `status` says what `ScreenState` shows instead. */
export class LoadedRecord<T> extends Loaded {
  data: T | null = null
  private readonly emptyText?: string

  constructor(
    owner: Owner,
    private readonly ask: (onReply: OnReply<T>, onError: () => void) => void,
    /** `empty`: what to say when there is nothing. */
    { empty, ...options }: LoadedOptions & { empty?: string } = {},
  ) {
    super(owner, options)
    this.emptyText = empty
    this.load()
  }

  protected get isEmpty() {
    return !this.data || (Array.isArray(this.data) && !this.data.length)
  }
  protected empty() {
    this.data = null
  }

  protected read(data: T | null | undefined): T | null {
    return data ?? null
  }

  load() {
    if (this.isAsked) return
    const isNewest = this.begin()
    const tell = this.teller()
    const retry = () => this.load()
    const show = (status: Status) => {
      if (!isNewest()) return
      this.status = status
      tell(status)
    }
    const fail = () => show({ state: 'failed', retry })
    show({ state: 'loading' })
    awaitRequests(
      () =>
        this.ask(({ success, message, data }) => {
          if (!isNewest()) return false
          if (!success) {
            show({ state: 'refused', text: message, retry })
            return true
          }
          let isRead = false
          attempt(() => {
            this.data = this.read(data)
            isRead = true
          })
          if (!isRead) fail()
          else show(this.isEmpty ? { state: 'empty', text: this.emptyText } : { state: 'ready', retry })
          return true
        }, fail),
      () => this.status.state === 'loading' && fail(),
    )
  }
}

/** The rows that a screen shows, all at once. */
export class LoadedList<Row> extends LoadedRecord<Row[]> {
  protected read(data: Row[] | null | undefined) {
    return data ? listOf(data) : null
  }
}
