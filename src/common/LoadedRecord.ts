import type { ServerResult } from '@/app/HttpServiceBusService'
import { Live } from '@/screen_framework/scope'
import { awaitRequests, withoutGaps } from './requests'

/** Says whether the reply counts: what a screen does besides with one that came too late is about somebody before. */
export type OnReply<T> = (
  reply: Pick<ServerResult<T | null | undefined>, 'success' | 'message' | 'data'>,
) => unknown

/** What `ScreenState` shows. */
export interface Status {
  state: 'loading' | 'ready' | 'empty' | 'refused' | 'failed'
  text?: string
  retry?: () => void
}

/** The one thing that a screen shows; until it has come, `status` says what `ScreenState` shows instead. */
export class LoadedRecord<T> extends Live {
  data: T | null = null
  status: Status = { state: 'loading' }
  private request = 0

  constructor(
    private readonly ask: (onReply: OnReply<T>, onError: () => void) => void,
    /** What to say when there is nothing. */
    private readonly emptyText?: string,
  ) {
    super()
    this.load()
  }

  /** Nothing of it may be seen any more, nor what is still on its way; the next `load` fills it again. */
  clear() {
    this.request++
    this.data = null
    this.status = { state: 'loading' }
  }

  /** Asks for something else: what is there does not answer that. */
  loadOther() {
    this.clear()
    this.load()
  }

  /** Asks, also once more; what is there stays until the answer. The newest request counts. */
  load() {
    const request = ++this.request
    const retry = () => this.load()
    const show = (status: Status) => {
      if (request === this.request) this.status = status
    }
    const fail = () => show({ state: 'failed', retry })
    show({ state: 'loading' })
    awaitRequests(
      () =>
        this.ask(({ success, message, data }) => {
          if (request !== this.request) return false
          if (!success) {
            show({ state: 'refused', text: message, retry })
            return true
          }
          this.data = Array.isArray(data) ? (withoutGaps(data) as T) : (data ?? null)
          const isEmpty = !this.data || (Array.isArray(this.data) && !this.data.length)
          show(isEmpty ? { state: 'empty', text: this.emptyText } : { state: 'ready', retry })
          return true
        }, fail),
      () => this.status.state === 'loading' && fail(),
    )
  }
}
