import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Whose bills the page with medical insurance asks for. */
export class ClinicPaymentService extends Live {
  /** The page has the real-name modal open. */
  authFlag = false
  HOSPITALID_TREE?: string
  /** The hospital chosen for the next query instead of the current one. */
  hospitalSelId?: string
  hospitalSelName?: string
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
