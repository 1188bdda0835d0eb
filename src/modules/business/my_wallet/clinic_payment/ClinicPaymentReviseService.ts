import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** How the outpatient to-pay pages ask for their bills. */
export class ClinicPaymentReviseService extends Live {
  /** Set by the entries of a QR code. */
  useNewPaymentInterface = false
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicPaymentReviseService: ClinicPaymentReviseService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaymentRevise.service')
  .type('service')
  .name('ClinicPaymentReviseService')
  .action(() => new ClinicPaymentReviseService())
  .build()
