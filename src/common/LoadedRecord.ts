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

  constructor(private readonly ask: (onReply: OnReply<T>, onError: () => void) => void) {
    super()
    this.load()
  }

  private load() {
    this.status = { state: 'loading' }
    const retry = () => this.load()
    this.ask(
      ({ success, message, data }) => {
        if (success && data) this.data = data
        else this.status = success ? { state: 'empty' } : { state: 'refused', text: message, retry }
      },
      () => (this.status = { state: 'failed', retry }),
    )
  }
}
