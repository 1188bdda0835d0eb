import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** How the deposit records were opened. */
export class PerpaidRecordService extends Live {
  /** Opened from a status-bar push: back leads home. */
  webJump = false
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PerpaidRecordService: PerpaidRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.perpaidRecord.service')
  .type('service')
  .name('PerpaidRecordService')
  .action(() => new PerpaidRecordService())
  .build()
