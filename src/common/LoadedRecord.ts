import type { ServerResult } from '@/app/HttpServiceBusService'
import { Live } from '@/screen_framework/scope'

export type OnReply<T> = (
  reply: Pick<ServerResult<T | null | undefined>, 'success' | 'message' | 'data'>,
) => void

/** The one thing that a screen shows; until it has come, `status` says what `ScreenState` shows instead. */
export class LoadedRecord<T> extends Live {
  data: T | null = null
  status: { state: 'loading' | 'empty' | 'refused' | 'failed'; text?: string; retry?: () => void } = {
    state: 'loading',
  }

  constructor(
    private readonly ask: (onReply: OnReply<T>, onError: () => void) => void,
    /** What to say when there is nothing. */
    private readonly emptyText?: string,
  ) {
    super()
    this.load()
  }

  /** Asks, also once more; what is there stays until the answer. */
  load() {
    this.status = { state: 'loading' }
    const retry = () => this.load()
    this.ask(
      ({ success, message, data }) => {
        if (success) this.data = data ?? null
        if (!success) this.status = { state: 'refused', text: message, retry }
        else if (!data) this.status = { state: 'empty', text: this.emptyText }
      },
      () => (this.status = { state: 'failed', retry }),
    )
  }
}
