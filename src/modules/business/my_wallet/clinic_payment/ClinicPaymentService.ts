import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Whose bills the page with medical insurance asks for. */
export class ClinicPaymentService extends Live {
  HOSPITALID_TREE?: string
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicPaymentService: ClinicPaymentService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPayment.service')
  .type('service')
  .name('ClinicPaymentService')
  .action(() => new ClinicPaymentService())
  .build()
