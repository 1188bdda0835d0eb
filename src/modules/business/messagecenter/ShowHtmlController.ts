/*
 * Registers a plain `ButtonPage` as the controller for a notice's formatted text, fed with what
 * `show_html` was opened with; `NoticeLinkService` fetches that text beforehand.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ButtonPage, type PageOfNotice } from './ButtonPage'

declare module '@/screen_framework/states' {
  interface Opened {
    /** A message with formatted text. */
    show_html: PageOfNotice & { messageHtml?: string }
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.show_html.controller')
  .type('controller')
  .name('ShowHtmlController')
  .params(['Router'])
  .action((router) => new ButtonPage(router, router.opened('show_html')))
  .build()
