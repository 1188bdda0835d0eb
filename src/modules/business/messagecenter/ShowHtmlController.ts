import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ButtonPage, type PageOfNotice } from './ButtonPage'

declare module '@/screen_framework/states' {
  interface Opened {
    show_html: PageOfNotice & { messageHtml?: string }
  }
}

/** A message with formatted text. */
export class ShowHtmlController extends ButtonPage {
  readonly messageHtml: string

  constructor(router: Router) {
    const opened = router.opened('show_html')
    super(router, opened)
    this.messageHtml = opened.messageHtml ?? ''
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.show_html.controller')
  .type('controller')
  .name('ShowHtmlController')
  .params(['Router'])
  .action((router) => new ShowHtmlController(router))
  .build()
