import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeService } from './HomeService'

/** The insurance partner's page. */
export class InsuranceWebController extends Scope {
  readonly openUrl: string

  constructor({ insuranceWeb }: HomeService) {
    super()
    this.openUrl = insuranceWeb.url
  }
}

VumoModule()
  .group('vumo.helvaran.home.insuranceWeb.controller')
  .type('controller')
  .name('InsuranceWebController')
  .params(['HomeService'])
  .action((home) => new InsuranceWebController(home))
  .build()
