import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

interface WebPage {
  webUrl: string
  /** Its title. */
  name: string
}
declare module '@/screen_framework/states' {
  interface Opened {
    abouthelv_webview: WebPage
    jiankangdangan: WebPage
  }
}

/** A page of somebody else, as the screen that led here named it. */
export class WebUrlController extends Scope {
  readonly webUrl: string
  readonly name: string

  constructor(router: Router) {
    super()
    const opened = { ...router.opened('abouthelv_webview'), ...router.opened('jiankangdangan') }
    const { webUrl = '', name = '帮助' } = opened
    this.webUrl = webUrl
    this.name = name
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.weburl.controller')
  .type('controller')
  .name('WebUrlController')
  .params(['Router'])
  .action((router) => new WebUrlController(router))
  .build()
