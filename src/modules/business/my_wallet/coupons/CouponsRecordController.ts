/*
 * Lists the coupons of the account and leads on from them: to a coupon's own page, to the screen
 * where vouchers are redeemed, or to the booking that a referral continues. The list is loaded
 * through the service, while the other steps work on the one coupon they are given.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { isWebAddress } from '@/common/outside'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoEnv } from '@/vumo_framework/VumoEnv'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../../hospital/HospitalSwitchService'
import { type CouponRecord, CouponsRecordService } from './CouponsRecordService'

/** The coupons of the account. */
export class CouponsRecordController extends Scope {
  readonly coupons: LoadedList<CouponRecord>

  constructor(
    private readonly router: Router,
    private readonly env: VumoEnv,
    private readonly hospitals: HospitalSwitchService,
    service: CouponsRecordService,
  ) {
    super()
    this.coupons = new LoadedList('account', (...answer) => service.getCoupons(...answer), {
      empty: textsOf('couponsRecord')('noCoupon', '暂无优惠券'),
    })
  }

  addCoupon() {
    this.router.go('coupons')
  }

  addressOf({ COUPONS_URL_PHONE, COUPONS_URL_PC }: CouponRecord) {
    // One address is picked by device and the other is no substitute: a coupon opened on 'ios'
    // with just COUPONS_URL_PC has no address here.
    const address = ['android', 'ios'].includes(this.env.PLATFORM) ? COUPONS_URL_PHONE : COUPONS_URL_PC
    return isWebAddress(address) ? address : undefined
  }
  showDetail(coupon: CouponRecord) {
    // A shell may read pairs only.
    window.open(this.addressOf(coupon), '_blank', 'location=yes,noopener=yes')
  }

  isReferral({ SOURCE_ID, ACTIVITY_ID }: CouponRecord) {
    // Both are needed, since showReferral passes SOURCE_ID on as the hospital and ACTIVITY_ID as
    // the registration.
    return !!SOURCE_ID && !!ACTIVITY_ID
  }
  /** Books on where the hospital sends its patient. */
  showReferral({ SOURCE_ID, ACTIVITY_ID }: CouponRecord) {
    // The change of screen is handed over as a callback, so it waits until openIn runs it.
    this.hospitals.openIn(SOURCE_ID, () =>
      this.router.go('tiered_medical', { REFERRAL_REG_ID: ACTIVITY_ID, HOSPITAL_ID_HISTORY: SOURCE_ID }),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.couponsRecord.controller')
  .type('controller')
  .name('CouponsRecordController')
  .params(['Router', 'VumoEnv', 'HospitalSwitchService', 'CouponsRecordService'])
  .action((...services) => new CouponsRecordController(...services))
  .build()
