import '@/app/RouterConfig'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'

/** What a notice says of the page that it opens. */
export interface PageOfNotice {
  title?: string
  /** A button below the page, and the state that it opens. */
  buttoText?: string
  jumpRouter?: string
}

/** The page of a notice, which may lead on to a screen. */
export class ButtonPage<Page extends PageOfNotice = PageOfNotice> extends Scope {
  constructor(
    private readonly router: Router,
    readonly page: Page,
  ) {
    super()
  }

  get title() {
    return this.page.title ?? ''
  }
  /** None that would lead nowhere. */
  get button() {
    const { buttoText, jumpRouter } = this.page
    return buttoText && jumpRouter && this.router.states.get(jumpRouter) ? buttoText : ''
  }

  jump(state = this.page.jumpRouter) {
    if (state && this.router.states.get(state)) this.router.goTo(state)
  }
}
