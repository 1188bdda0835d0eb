import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The settled fees of earlier stays. */
export class InpatientPaidService extends Live {
  /** The page has the real-name modal open. */
  authFlag = false
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    InpatientPaidService: InpatientPaidService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPaid.service')
  .type('service')
  .name('InpatientPaidService')
  .action(() => new InpatientPaidService())
  .build()
