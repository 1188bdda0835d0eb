/*
 * Registers a plain `ButtonPage` as the controller for a notice's web page; title, button and
 * `url` come from what `show_web_page` was opened with.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ButtonPage, type PageOfNotice } from './ButtonPage'

declare module '@/screen_framework/states' {
  interface Opened {
    /** A web page that a notice names. */
    show_web_page: PageOfNotice & { url?: string }
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.show_web_page.controller')
  .type('controller')
  .name('ShowWebPageController')
  .params(['Router'])
  .action((router) => new ButtonPage(router, router.opened('show_web_page')))
  .build()
