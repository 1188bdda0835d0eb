import type { Current } from '@/common/Current'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'

/** What the tab tells the page in it: the patient is another one, or the user wants to see what is new. */
export const LOOK = 'visits.look'

/** A page in the tab of visits. What was loaded before shows at once, until the answer has come. */
export abstract class VisitsPage<T> extends Scope {
  shown: LoadedRecord<T> | null = null

  constructor(
    protected readonly current: Current,
    protected readonly message: VumoMessageService,
  ) {
    super()
    this.$on(LOOK, () => this.look())
  }

  protected abstract readonly kept: T | null
  protected abstract load(onReply: OnReply<T>, onError: () => void): void

  protected look() {
    const { kept, current } = this
    if (!current.user.USER_ID || !current.patient.USER_VS_ID) return void (this.shown = null)
    const shown = new LoadedRecord<T>('todo', (onReply, onError) =>
      this.load((reply) => {
        if (!reply.success && shown.data && this.$isShown) this.message.refused(reply)
        onReply(reply)
      }, onError),
    )
    shown.data = kept
    this.shown = shown
  }
}
