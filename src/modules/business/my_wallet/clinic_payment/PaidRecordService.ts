import type { KeepsPerson } from '@/common/person'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface BillLocator {
  HOSPITAL_ID?: string
  /** "0" a bill of a list, "1" a bill by its order number, "2" the bills of one visit. */
  PLACE?: string
  ORDER_NO?: string
  REC_MASTER_ID?: string
  PAY_TIME?: string
  EXTRA_KEY?: string
  isLargeChannel?: boolean
}

/** Which paid bill the paid-record pages show. */
export class PaidRecordService extends Live implements KeepsPerson {
  params?: BillLocator
  /** Opened from a status-bar push: back leads home. */
  webJump = false

  forgetPerson() {
    this.params = undefined
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PaidRecordService: PaidRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.paidRecord.service')
  .type('service')
  .name('PaidRecordService')
  .action(() => new PaidRecordService())
  .build()
