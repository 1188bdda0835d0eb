/*
 * Keeps the address that a shop page was opened with, as PhthisisController passes it when a
 * product is bought in a browser.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    web_page: { url?: string }
  }
}

/** The page of a shop. */
export class WebPageController extends Scope {
  readonly url: string

  constructor(router: Router) {
    super()
    // Read once at construction; without an address the page holds an empty string, never
    // undefined.
    this.url = router.opened('web_page').url ?? ''
  }
}

VumoModule()
  .group('vumo.helvaran.advertisements.web_page.controller')
  .type('controller')
  .name('webPageController')
  .params(['Router'])
  .action((router) => new WebPageController(router))
  .build()
