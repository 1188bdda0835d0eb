import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** How the deposit top-up was opened. */
export class PerpaidPayInfoService extends Live {
  isFromQRCode = false
  /** The inpatient number typed on the page of the QR code. */
  inNoQRCode = ''
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PerpaidPayInfoService: PerpaidPayInfoService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaidPayInfo.service')
  .type('service')
  .name('PerpaidPayInfoService')
  .action(() => new PerpaidPayInfoService())
  .build()
