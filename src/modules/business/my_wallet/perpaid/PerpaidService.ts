import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** How the deposit pages were opened. */
export class PerpaidService extends Live {
  /** Back leads home. */
  isFromQRCode = false
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PerpaidService: PerpaidService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaid.service')
  .type('service')
  .name('PerpaidService')
  .action(() => new PerpaidService())
  .build()
