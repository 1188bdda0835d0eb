/*
 * Lets one web page screen serve two states, abouthelv_webview and jiankangdangan.
 */
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type WebPage, WebPageScreen } from './WebPageScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    abouthelv_webview: WebPage
    jiankangdangan: WebPage
  }
}

export class WebUrlController extends WebPageScreen {
  constructor(router: Router) {
    // Where both states carry the same field, jiankangdangan wins because it is spread last.
    super({ ...router.opened('abouthelv_webview'), ...router.opened('jiankangdangan') })
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.weburl.controller')
  .type('controller')
  .name('WebUrlController')
  .params(['Router'])
  .action((router) => new WebUrlController(router))
  .build()
