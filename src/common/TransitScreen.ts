import '@/app/RouterConfig'
import type { Params, Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'

/** A screen that finds out who has come and leads on; whoever comes back to it is led on again. */
export abstract class TransitScreen extends Scope {
  state: 'loading' | 'failed' | 'refused' = 'loading'
  text = ''

  constructor(
    focus: string,
    listeners: VumoListenerRegister,
    protected readonly router: Router,
  ) {
    super()
    listeners.regist({ focus, when: 'BEFORE_ENTER', direction: 'both', action: () => this.start() })
  }

  start() {
    this.state = 'loading'
    this.text = ''
    this.lead()
  }
  protected abstract lead(): void

  /** For requests: nothing came back, the user may try again. */
  readonly fail = () => {
    this.state = 'failed'
  }
  protected refuse(text: string) {
    this.state = 'refused'
    this.text = text
  }

  /**
   * Back from the target does not come here again, where it would only be led on once more. Targets come with
   * addresses and replies: what is no state leads home.
   */
  protected leadTo(state = '', record?: Params) {
    if (this.router.shown?.scope === this) this.router.makeBehindCurrent()
    if (this.router.states.get(state)) this.router.goTo(state, record)
    else this.router.go('home->MAIN_TAB')
  }
  goHome() {
    this.leadTo()
  }
}
