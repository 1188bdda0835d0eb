/*
 * Shows the hospitals to which the current hospital sends patients on, and opens booking in the
 * chosen one as a referral. Opening the screen fixes the sending hospital and the registration id,
 * and the list is requested for that hospital. A choice goes through `goHosp`: the switch service
 * first opens the chosen hospital, and its callback then moves on to the appointment screen with
 * the referral data. The hospital list in the memory cache supplements the referral rows, both for
 * the level shown and for the switch.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import { onBack } from '@/common/navigation'
import type { HospitalInfo, HospitalRow } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSelectorService } from '../hospital/HospitalSelectorService'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { type ReferralHospitalRow, TieredMedicalService } from './TieredMedicalService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** By a coupon: the registration that goes on, and the hospital that the patient comes from. */
    tiered_medical: { REFERRAL_REG_ID?: string; HOSPITAL_ID_HISTORY?: string }
  }
}

const STATE = 'tiered_medical'

/** Where a hospital sends its patients on. */
export class TieredMedicalController extends Scope {
  /** The hospital that the patient comes from; the current one follows each choice. */
  readonly hospital: Readonly<HospitalInfo>
  readonly executeData: LoadedList<ReferralHospitalRow>
  readonly sending = new Sending()
  private readonly opened

  constructor(
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    current: Current,
    private readonly appScope: AppScope,
    private readonly selector: HospitalSelectorService,
    private readonly hospitals: HospitalSwitchService,
    service: TieredMedicalService,
  ) {
    super()
    // Taken once, when the screen opens. After a choice `current.hospital` has another id while
    // this object keeps the sender's, so the list and the referral still name the sender.
    this.hospital = current.hospital
    this.opened = router.opened(STATE)
    // An id that came with the screen wins; the selector's `regId` fills in for a missing one. It
    // is written into the opened record because `goHosp` reads it from there.
    this.opened.REFERRAL_REG_ID ??= selector.regId
    this.executeData = new LoadedList(
      'opened',
      (...answer) => service.executeHosOfReferral(this.hospital.id, ...answer),
      { empty: textsOf(STATE)('empty', '该医院暂无转诊合作医院') },
    )
    onBack(() => void router.go('home->MAIN_TAB'))
  }

  /** Of the hospital that the patient comes from. */
  get picture() {
    // The sender may stand in its own referral list, and its picture there is preferred. With `||`
    // an empty `ADV_URL` also falls through to the hospital's first `advs` entry.
    const own = this.executeData.data?.find(({ HOSPITAL_ID }) => HOSPITAL_ID === this.hospital.id)
    return own?.ADV_URL || this.hospital.advs?.[0]?.url
  }
  levelOf(row: ReferralHospitalRow) {
    return this.known(row)?.HOSPITAL_LEVEL
  }

  /** The hospital becomes the current one, and what is booked there counts as a referral. */
  goHosp(row: ReferralHospitalRow) {
    // A coupon's hospital takes precedence over the one that the screen was opened in.
    const { REFERRAL_REG_ID, HOSPITAL_ID_HISTORY = this.hospital.id } = this.opened
    const referral = { REFERRAL_REG_ID, HOSPITAL_ID_HISTORY, REFERRAL_DIRECTION: row.REFERRA_LEVEL }
    this.sending.start(() =>
      this.hospitals.openBookingIn(this.known(row) ?? row.HOSPITAL_ID, () => {
        // Reached after the switch has worked: when the lookup of an uncached hospital is refused,
        // the patient stays on this screen.
        this.router.go('appointment', { referral })
        this.selector.changeLaguage(true, this.appScope)
      }),
    )
  }

  private known({ HOSPITAL_ID }: ReferralHospitalRow) {
    const { HOSPITAL_LIST } = CACHE_CONSTANTS.MEMORY_CACHE
    const list = this.caches.getMemoryCache().get<HospitalRow[]>(HOSPITAL_LIST)
    // Ids are compared as strings, so 2201 and '2201' match. Without a cached list or a match the
    // result is undefined, and `goHosp` hands over the bare id instead of a row.
    return list?.find((row) => String(row.HOSPITAL_ID) === String(HOSPITAL_ID))
  }
}

VumoModule()
  .group('vumo.helvaran.tiered_medical.controller')
  .type('controller')
  .name('TieredMedicalController')
  .params([
    'Router',
    'CacheServiceBus',
    'Current',
    'AppScope',
    'HospitalSelectorService',
    'HospitalSwitchService',
    'TieredMedicalService',
  ])
  .action((...services) => new TieredMedicalController(...services))
  .build()
