/*
 * Picks where the user goes once the hospital chooser is done, with a hospital or without one.
 * Callers leave flags on the shared selector, home and report services; `goOn` and `goBack` test
 * them in a fixed order and serve the first that is set. Some callers are served by writing the
 * hospital into their own service and leaving the screen, others by a route. `goOn` reads the
 * stored hospital for bookings and host apps, so the choice has to be stored before it is called.
 * `forget` clears a part of the flags when the chooser is left.
 */
import { HospitalFilterDef } from '@/app/filters/HospitalFilterDef'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { leaveScreen } from '@/common/navigation'
import type { HospitalInfo, HospitalRow } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeService } from '../home/HomeService'
import { ClinicPaidService } from '../my_wallet/clinic_payment/ClinicPaidService'
import { ClinicPaymentReviseService } from '../my_wallet/clinic_payment/ClinicPaymentReviseService'
import { ClinicPaymentService } from '../my_wallet/clinic_payment/ClinicPaymentService'
import { PerpaidPayInfoService } from '../my_wallet/perpaid/PerpaidPayInfoService'
import { PerpaidService } from '../my_wallet/perpaid/PerpaidService'
import { PatientCardRechargeService } from '../patient_card_recharge/PatientCardRechargeService'
import { ReportMultipleService } from '../report_multiple/ReportMultipleService'
import { HospitalSelectorService } from './HospitalSelectorService'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const HOME = 'home->MAIN_TAB'
const CITY_LIST = 'multiple_city_list'

/** Leads from the hospital chooser back to whoever opened it. */
export class HospitalCallersService extends Live {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
    private readonly selector: HospitalSelectorService,
    private readonly filter: HospitalFilterDef,
    private readonly home: HomeService,
    private readonly deposits: PerpaidService,
    private readonly depositTopUp: PerpaidPayInfoService,
    private readonly insuredBills: ClinicPaymentService,
    private readonly bills: ClinicPaymentReviseService,
    private readonly paidBills: ClinicPaidService,
    private readonly reports: ReportMultipleService,
    private readonly cardTopUp: PatientCardRechargeService,
  ) {
    super()
  }

  /** A launch of a partner that sets the city itself. */
  get hasFixedCity() {
    // Both values come through `memory` as strings, so a code kept as the number 12 matches '12'
    // as well.
    return ['12', '4001'].includes(this.userSource) || this.serviceType === '020073'
  }

  /** After a successful choice; the first caller that fits is served. */
  goOn({ HOSPITAL_ID: id, HOSPITAL_NAME: name }: HospitalRow) {
    // Several flags can be set at once, so the order of the branches is a rule of its own: a
    // waiting filter goes before a booking, and a booking before the payment screens. A new caller
    // needs a place in this order, not just another branch.
    const { selector, router } = this
    if (selector.isFromFiler) {
      // The router step is handed over as a callback, so the filter settles when it runs.
      this.filter.doFinashIfNeed({ onBefore: () => router.makeBehindCurrent() })
    } else if (this.home.isFromAppoint) {
      this.goOnBooking()
    } else if (selector.isFromPerpaid) {
      // Lowered here because `forget` leaves this flag alone; if it stayed up, a later choice for
      // another caller further down the chain would end at the deposits again.
      selector.isFromPerpaid = false
      this.deposits.changePatientOrHospital(() => router.go('perpaid'))
    } else if (selector.isFromPerpaidPayInfo) {
      // Also untouched by `forget`. The choice ends on 'perpaid', while `goBack` returns to
      // 'perpaid_pay_info'.
      selector.isFromPerpaidPayInfo = false
      this.depositTopUp.changePatientOrHospital(true, () => router.go('perpaid'))
    } else if (selector.isFromClinicPayment) {
      // The screen below gets the hospital through its service, so the fields have to be written
      // before the chooser is left.
      Object.assign(this.insuredBills, { hospitalSelId: id, hospitalSelName: name })
      leaveScreen()
    } else if (selector.isFromClinicPaymentRevise) {
      // The two fields set to undefined go in the same step, so nothing kept from an earlier visit
      // stands beside the new hospital.
      Object.assign(this.bills, {
        hospitalSelId: id,
        hospitalSelName: name,
        unNeedRegister: undefined,
        fromRecordHospitalId: undefined,
      })
      leaveScreen()
    } else if (selector.isFromClinicPaid) {
      // The tree and message fields would otherwise still name another hospital than `hospitalId`
      // does.
      Object.assign(this.paidBills, {
        hospitalId: id,
        hospitalName: name,
        hospitalIdTree: undefined,
        hospitalIdTreeName: undefined,
        fromMsgHospitalId: undefined,
        fromMsgHospitalName: undefined,
      })
      leaveScreen()
    } else if (this.reports.reportSelHos) {
      this.reports.detialFlag = false
      leaveScreen()
    } else if (selector.isFromPatientRecharge) {
      this.cardTopUp.getModule((state) => router.goTo(state), router)
    } else if (selector.isFindGroupByHospital) {
      router.go('appointment')
    } else if (this.isForHost) {
      this.handToHost()
    } else {
      leaveScreen()
    }
  }

  /** Back without a choice. */
  goBack() {
    const { selector, router } = this
    // With no screen behind there is nothing to step back to; the flags stay as they are on this
    // path.
    if (!router.behind) return leaveScreen()
    if (selector.isFromPatientRecharge) {
      selector.isFromPatientRecharge = false
      router.back(router.ahead === 'patient_card_select' ? 2 : 1)
    } else if (selector.isFromPerpaid) {
      selector.isFromPerpaid = false
      router.go('perpaid')
    } else if (selector.isFromPerpaidPayInfo) {
      // The page reads the flag and clears it.
      router.go('perpaid_pay_info')
    } else {
      router.back()
    }
  }

  /** The chooser is being left: only a visit to the city list keeps who has opened it. */
  forget(to: string) {
    // The city list is a detour that ends in the chooser again, and `goOn` still needs the flags
    // then. Example: bills, chooser, city list, chooser, choice; the choice still reaches the
    // bills.
    if (to === CITY_LIST) return
    const { selector } = this
    // The filter's flag also outlives the way to 'appointment'; the flags below do not.
    if (to !== 'appointment') selector.isFromFiler = false
    selector.toHospital = false
    selector.isFromClinicPayment = false
    selector.isFromClinicPaymentRevise = false
    selector.isFromClinicPaid = false
    this.reports.reportSelHos = false
    this.home.isFromAppoint = false
  }

  private get userSource() {
    return this.memory(MEMORY_CACHE.CURRENT_USER_SOURCE)
  }
  private get serviceType() {
    return this.memory(MEMORY_CACHE.CURRENT_USER_PUBLIC_SERVER_TYPE)
  }
  private memory(key: string) {
    // `??` replaces only null and undefined, so a stored 0 becomes '0' and is not taken for a
    // missing value.
    return String(this.caches.getMemoryCache().get(key) ?? '')
  }
  /**
   * Read anew at each use, so it follows a choice that was stored a moment ago.
   */
  private get hospital() {
    return this.caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
  }

  private goOnBooking() {
    // The mark works once: it spares the date that was picked and is then removed. Without it the
    // old date is dropped.
    if (this.home.goState === 'seletAppointDate') this.home.goState = undefined
    else this.home.selDateStr = undefined
    // Only the string '1' opens the booking; a missing hospital or any other value ends at home
    // with the message.
    if (this.hospital?.is_home_appoint_enable === '1') return void this.router.go('appointment')
    const content = this.i18n.get('home->MAIN_TAB.appointmentNotOpen', '该医院预约挂号功能暂未开通')
    this.message.broadcast({ content })
    this.router.go(HOME)
  }

  /**
   * One of the four signs is enough. User source '4001' fixes the city but is not among them.
   */
  private get isForHost() {
    const { toHospital, fromWxForward } = this.selector
    return toHospital || this.userSource === '12' || this.serviceType === '020073' || !!fromWxForward
  }

  /** A host app that opened the pages for this choice gets it and closes them. */
  private handToHost() {
    // A screen behind means that the chooser was opened from within the app, so the web view must
    // stay open; the user goes home instead, as without a host.
    if (this.router.behind || !hasHost()) return void this.router.go(HOME)
    // Stored before the web view closes, since the page may not get to run anything after that.
    bridge.setStorage({ name: 'hospitalInfo', value: this.hospital, expire: 30 })
    bridge.closeWebview({})
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalCallersService: HospitalCallersService
  }
}

// The names are resolved by position: their order has to match the constructor's parameters, and a
// new dependency goes into both lists at the same place.
VumoModule()
  .group('vumo.helvaran.hospital.hospital_callers.service')
  .type('service')
  .name('HospitalCallersService')
  .params([
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'Router',
    'HospitalSelectorService',
    'HospitalFilterDef',
    'HomeService',
    'PerpaidService',
    'PerpaidPayInfoService',
    'ClinicPaymentService',
    'ClinicPaymentReviseService',
    'ClinicPaidService',
    'ReportMultipleService',
    'PatientCardRechargeService',
  ])
  .action((...services) => new HospitalCallersService(...services))
  .build()
