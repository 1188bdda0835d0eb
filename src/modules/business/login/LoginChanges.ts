import { type ConnectOptions, isSilent } from '@/app/HttpServiceBus'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'

/** Changes of the phone or the password that somebody logs in with. */
export class LoginChanges {
  /** Whose change was sent and not answered: it may have been made. */
  private readonly unclear = new Set<string>()

  constructor(
    private readonly message: VumoMessageService,
    /** How to find out. */
    private readonly hint: () => string,
  ) {}

  /** For the request that changes something for `whom`; `onSuccess` gets successes only. */
  follow<T>(whom: string, { onSuccess, onRefused, ...options }: ConnectOptions<T>): ConnectOptions<T> {
    const onError = () => {
      this.unclear.add(whom)
      this.message.refused({ message: this.hint() })
    }
    return {
      ...options,
      onError,
      onSuccess: (reply) => {
        if (isSilent(reply)) return onError()
        if (!reply.success) {
          const why = reply.message || options.refusalText
          this.message.refused({ message: this.explain(whom, why) })
          return onRefused?.(reply)
        }
        this.unclear.delete(whom)
        onSuccess?.(reply)
      },
    }
  }

  /** A refusal may only mean that the change has been made before. */
  explain(whom: string, why = '') {
    return this.unclear.has(whom) ? `${why}\n${this.hint()}`.trim() : why
  }
}
