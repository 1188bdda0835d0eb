/*
 * Registers a WebPageScreen for an insurer's page, with a default title of its own.
 */
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type WebPage, WebPageScreen } from './WebPageScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The page of an insurer. */
    risk_web_url: WebPage
  }
}

VumoModule()
  .group('vumo.helvaran.abouthelv.riskweburl.controller')
  .type('controller')
  .name('RiskWebUrlController')
  .params(['Router'])
  .action((router: Router) => {
    const name = textsOf('risk_web_url')('title', '保险服务')
    // Spread last, so a title passed by the opener replaces the default.
    return new WebPageScreen({ name, ...router.opened('risk_web_url') })
  })
  .build()
