import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The inpatient fee notice that `zerede_inpatient_payment` shows. */
export class InpatientPaymentService extends Live {
  /** Opened from a status-bar push, whose record is `inPatientData`. */
  isOutPush = false
  inPatientData?: Record<string, unknown>
  /** Opened from a message link: the notice is loaded by its id. */
  isFromWeiXin = false
  messageId?: string
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    InpatientPaymentService: InpatientPaymentService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPayment.service')
  .type('service')
  .name('InpatientPaymentService')
  .action(() => new InpatientPaymentService())
  .build()
