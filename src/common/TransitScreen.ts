import '@/app/RouterConfig'
import { isLinkUsedUp } from '@/app/launch_link'
import '@/common/Current'
import { injector } from '@/screen_framework/injector'
import type { Params, Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'

const HOME = 'home->MAIN_TAB'

let nextOfFirst: string | null = null
/** The page was loaded anew on the way there: the first such screen leads on to this address. */
export const resumeAt = (address: string) => void (nextOfFirst = address)

/** A screen that finds out who has come and leads on. */
export abstract class TransitScreen extends Scope {
  state: 'loading' | 'failed' | 'refused' = 'loading'
  text = ''
  /** Where whoever a link has logged in once more goes on. */
  protected next = nextOfFirst

  constructor(
    focus: string,
    listeners: VumoListenerRegister,
    protected readonly router: Router,
  ) {
    super()
    nextOfFirst = null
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
   * The target takes this screen's place: back from it leads home, if to nothing else, and not here, where it would only
   * be led on once more. Targets come with addresses and replies: what is no state leads home.
   */
  leadTo(state = '', record?: Params) {
    const { router, next } = this
    const resumed = next && injector.get('Current').isLoggedIn ? router.states.atAddress(next) : undefined
    this.next = null
    const target = resumed?.name ?? router.states.get(state)?.name ?? HOME
    if (router.shown?.scope === this) {
      if (target !== HOME) router.putBehind(HOME)
      router.makeBehindCurrent()
    }
    router.goTo(target, resumed ? {} : record)
  }
  goHome() {
    this.leadTo()
  }
}

/** One that a link opens: it logs in or off, but only until somebody has done so by hand. */
export abstract class LinkScreen extends TransitScreen {
  start() {
    if (isLinkUsedUp()) this.goHome()
    else super.start()
  }
}
