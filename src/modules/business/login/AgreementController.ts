import { AppConfig } from '@/app/AppConfig'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The terms that users agree to when they register: a page of the server's. */
export class AgreementController extends Scope {
  readonly openUrl = `${AppConfig.SERVER_URL}help/xyi.html`
}

VumoModule()
  .group('vumo.helvaran.login.agreement.controller')
  .type('controller')
  .name('AgreementController')
  .action(() => new AgreementController())
  .build()
