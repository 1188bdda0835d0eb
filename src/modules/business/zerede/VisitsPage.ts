import type { Current } from '@/common/Current'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { Scope } from '@/screen_framework/scope'

/** What the tab tells the page in it: the user wants to see what is new. */
export const LOOK = 'visits.look'

type Ask<T> = (onReply: OnReply<T>, onError: () => void) => void

/** A page in the tab of visits. What was loaded before shows at once, until the answer has come. */
export abstract class VisitsPage<T> extends Scope {
  readonly shown: LoadedRecord<T>

  constructor(current: Current, kept: T | null, ask: Ask<T>) {
    super()
    this.shown = new LoadedRecord('person', (onReply, onError) => {
      if (current.user.USER_ID && current.patient.USER_VS_ID) ask(onReply, onError)
      else onReply({ success: true, data: null })
    })
    this.shown.data = kept
    this.$on(LOOK, () => this.shown.load())
  }
}
