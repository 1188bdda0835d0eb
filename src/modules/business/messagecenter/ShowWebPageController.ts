import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ButtonPage, type PageOfNotice } from './ButtonPage'

declare module '@/screen_framework/states' {
  interface Opened {
    show_web_page: PageOfNotice & { url?: string }
  }
}

/** A web page that a notice names. */
export class ShowWebPageController extends ButtonPage {
  readonly url: string

  constructor(router: Router) {
    const opened = router.opened('show_web_page')
    super(router, opened)
    this.url = opened.url ?? ''
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.show_web_page.controller')
  .type('controller')
  .name('ShowWebPageController')
  .params(['Router'])
  .action((router) => new ShowWebPageController(router))
  .build()
