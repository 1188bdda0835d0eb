/*
 * Registers a plain WebPageScreen as a controller, with the address and title taken from what
 * other_web_url was opened with.
 */
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type WebPage, WebPageScreen } from './WebPageScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    other_web_url: WebPage
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.otherweburl.controller')
  .type('controller')
  .name('OtherWebUrlController')
  .params(['Router'])
  .action((router: Router) => new WebPageScreen(router.opened('other_web_url')))
  .build()
