import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BENEFITS } from '../benefits'

export interface CouponRecord {
  COUPONS_NAME?: string
  AMOUNT?: Amount
  /** "2026-12-23" */
  START_DATE?: string
  END_DATE?: string
  /** "green|可使用" */
  STATUS?: string
  /** Its own page, for phones and for other devices. */
  COUPONS_URL_PHONE?: string
  COUPONS_URL_PC?: string
  /** The hospital that issued it. */
  SOURCE_ID?: string
  /** The registration that it continues as a referral. */
  ACTIVITY_ID?: string
}

/** The coupons of the account. */
export class CouponsRecordService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getCoupons(onReply: OnReply<CouponRecord[]>, onError: () => void) {
    this.http.connect<CouponRecord[] | null>({
      url: BENEFITS,
      params: { op: 'queryCouponsByUserIdActionC' },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    CouponsRecordService: CouponsRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.couponsRecord.service')
  .type('service')
  .name('CouponsRecordService')
  .params(['HttpServiceBus'])
  .action((...services) => new CouponsRecordService(...services))
  .build()
