/*
 * Hands the address given to the `insuranceWeb` state on to its view;
 * `HomeService.openInsurancePage` opens this state when the page is to be framed.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    insuranceWeb: { url: string }
  }
}

/** The insurance partner's page. */
export class InsuranceWebController extends Scope {
  readonly openUrl: string

  constructor(router: Router) {
    super()
    // Opened without an address, the screen gets an empty text instead of undefined.
    this.openUrl = router.opened('insuranceWeb').url ?? ''
  }
}

VumoModule()
  .group('vumo.helvaran.home.insuranceWeb.controller')
  .type('controller')
  .name('InsuranceWebController')
  .params(['Router'])
  .action((router) => new InsuranceWebController(router))
  .build()
