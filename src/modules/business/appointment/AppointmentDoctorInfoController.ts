/*
 * Drives the page of one doctor. Whenever the page is entered, forwards or on the way back, it
 * first has the doctor's hospital made the current one, and only then loads the doctor, picks the
 * tab and starts the child controllers. What the opener handed over lives in `opened`, which fills
 * the page until a loaded record takes its place and which is also written to, so that one-time
 * wishes are used up. The request keys, the booking and the terms are all derived from that same
 * page data, and a loaded doctor is passed on to the schedule.
 */
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedRecord, type OnReply } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { exact } from '@/common/money'
import { PagedRows } from '@/common/PagedRows'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import { LoginService } from '@/modules/business/login/LoginService'
import type { Injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorService } from './AppointmentDoctorService'
import {
  AppointmentDoctorSuggestService,
  type DoctorReview,
  REVIEWS_PER_PAGE,
} from './AppointmentDoctorSuggestService'
import { type DoctorChoice, type DoctorRecord, referralFlag } from './booking'
import { ConsultOffers } from './doctor_info/ConsultOffers'
import { DoctorFollow } from './doctor_info/DoctorFollow'
import { DoctorPosts } from './doctor_info/DoctorPosts'
import { DoctorSchedule } from './doctor_info/DoctorSchedule'
import { NetworkClinic } from './doctor_info/NetworkClinic'
import { SlotWatch } from './doctor_info/SlotWatch'
import { termsOf } from './doctor_info/terms'
import { forgetLaunch, launchedDoctor } from './launched_booking'

const STATE = 'doctor_info'
/** Of the address of an advert for consultations. */
const ADVERT = '10'
/** What the page's tabs show. */
const [SCHEDULE, CONSULTATION, CLINIC] = [0, 1, 2]

/** One doctor: when they see patients, what they offer online, and what people say of them. */
export class AppointmentDoctorInfoController extends Scope {
  /**
   * The parameters of this router entry, shared with whoever opened it. They are read afresh at
   * each entry, since the opener's values may have changed in between.
   */
  private readonly opened: Partial<Opened[typeof STATE]>
  /** Absent until the doctor's hospital is the current one. */
  doctor: LoadedRecord<DoctorRecord> | null = null
  /** It is not to be had: the user has read why. */
  isElsewhere = false
  /**
   * The tab on show, which the user may change at will.
   */
  activeTab = SCHEDULE
  /**
   * The tab last asked for by the opener; it is compared at each entry, so that an old request
   * does not undo the user's own choice.
   */
  private askedTab = SCHEDULE
  readonly schedule: DoctorSchedule
  readonly offers: ConsultOffers
  readonly clinic: NetworkClinic
  readonly follow: DoctorFollow
  readonly watch: SlotWatch
  readonly posts: DoctorPosts
  readonly reviews: PagedRows<DoctorReview>

  constructor(
    injector: Injector,
    private readonly router: Router,
    listeners: VumoListenerRegister,
    appScope: AppScope,
    private readonly login: LoginService,
    private readonly current: Current,
    private readonly switches: HospitalSwitchService,
    private readonly doctors: AppointmentDoctorService,
    suggestions: AppointmentDoctorSuggestService,
  ) {
    super()
    this.opened = router.opened(STATE)
    // The entry keeps it: the address that opened the app counts once.
    if (!this.opened.doctorInfo) {
      Object.assign(this.opened, launchedDoctor(current.launch))
      const { wx_forward, businessType } = current.launch
      if (wx_forward === STATE && businessType === ADVERT)
        appScope.OperationMonitor?.record('advertisementConsult', STATE)
    }
    // The cast is not checked: name and type argument have to be kept in agreement by hand.
    // Passing `this` makes the page the parent scope of each part.
    const part = <Part extends Scope>(name: string) => injector.createController(name, this) as Part
    this.schedule = part<DoctorSchedule>('DoctorSchedule')
    this.offers = part<ConsultOffers>('ConsultOffers')
    this.clinic = part<NetworkClinic>('NetworkClinic')
    this.follow = part<DoctorFollow>('DoctorFollow')
    this.watch = part<SlotWatch>('SlotWatch')
    this.posts = part<DoctorPosts>('DoctorPosts')
    // `this.key` is read when a page is asked for, not here, because the hospital and the doctor
    // may not be settled yet while the constructor runs.
    this.reviews = new PagedRows('opened', (page, answer) => suggestions.loadData(this.key, page, answer), {
      size: REVIEWS_PER_PAGE,
    })

    // `ROOT_NAME` comes from the opener alone; `loadDoctor` copies it into the loaded record, so
    // this choice stays the same after loading.
    onBack(() =>
      this.pageData.ROOT_NAME === 'doctor_patient_relation' ? router.go('home->MAIN_TAB') : leaveScreen(),
    )
    // Coming back runs `enter` too, so everything it leads to must bear being repeated.
    listeners.regist({ focus: STATE, when: 'AFTER_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ focus: STATE, when: 'BEFORE_LEAVE', action: () => forgetLaunch(STATE) })
  }

  /**
   * The loaded record wins, then what the opener knew, then an empty object; readers therefore
   * need no null check, but any field may be undefined.
   */
  get pageData(): DoctorRecord {
    return this.doctor?.data ?? this.opened.doctorInfo ?? {}
  }
  /**
   * When the opener named no department, the doctor's own record stands in for it.
   */
  get booking(): DoctorChoice {
    const { SELECT_DEPTGROUPDATA = this.pageData, referral } = this.opened
    return { SELECT_DEPTGROUPDATA, referral, doctorInfo: this.pageData }
  }
  get terms() {
    return termsOf(this.pageData, this.booking.SELECT_DEPTGROUPDATA)
  }
  /**
   * The hospital is the current one, not the one in the record, so the key is right only after
   * `openIn` has succeeded.
   */
  get key() {
    const { DEPT_CODE, DOCTOR_CODE } = this.pageData
    return { hospitalId: this.current.hospital.id, deptCode: DEPT_CODE, doctorCode: DOCTOR_CODE }
  }

  /**
   * Without a doctor nothing is loaded. The earlier refusal is cleared before the new attempt,
   * which may set it again.
   */
  enter() {
    const { doctorInfo } = this.opened
    if (!doctorInfo) return
    this.isElsewhere = false
    this.switches.openIn(
      doctorInfo.HOSPITAL_ID,
      () => this.initDoctorInfo(),
      () => (this.isElsewhere = true),
    )
  }

  /**
   * Runs only after `enter` has found a `doctorInfo`, which is what the non-null assertion relies
   * on.
   */
  private initDoctorInfo() {
    // Whoever comes back later may have been at another hospital.
    this.opened.doctorInfo!.HOSPITAL_ID ||= this.current.hospital.id
    // A second entry reloads the existing record, so the page keeps its data and `loadDoctor` can
    // tell a return from a first visit.
    if (this.doctor) this.doctor.load()
    else this.doctor = new LoadedRecord('opened', (...answer) => this.loadDoctor(...answer))

    const { activeTab = SCHEDULE, isFollowed, wish } = this.opened
    // Opened with tab 1, both fields go from 0 to 1. If the user then taps 0 and later comes back,
    // 1 still equals `askedTab`, and tab 0 stays. A newly asked tab 2 would win.
    if (activeTab !== this.askedTab) this.activeTab = this.askedTab = activeTab
    // The current hospital may not offer the wanted tab; the schedule is the fallback. Going
    // through `switchTab` also loads what the tab shows.
    this.switchTab(this.tabs.includes(this.activeTab) ? this.activeTab : SCHEDULE)

    // `isFollowed` goes before `wish`; with neither, the falsy `wish` itself is passed.
    this.follow.load(isFollowed ? 'code' : wish && 'tap')
    // Both are used up here, otherwise each return to the page would repeat them.
    this.opened.isFollowed = this.opened.wish = undefined
    this.posts.doctor = this.key
    this.posts.doctorActionList.load()
    if (this.reviews.isNew) this.reviews.more()
    if (this.current.isLoggedIn && !this.posts.isMember) this.login.getIMLoginInfo()
  }

  /** Those that the hospital offers. */
  get tabs() {
    const { CONSULT_DOCTOR, NETWORK_CLINIC } = this.current.hospital
    return [
      SCHEDULE,
      ...(isCode(CONSULT_DOCTOR, 1) ? [CONSULTATION] : []),
      ...(isCode(NETWORK_CLINIC, 1) ? [CLINIC] : []),
    ]
  }
  /** What is online is asked for when somebody looks at it. */
  switchTab(tab: number) {
    // Loads again at every call, which includes each entry with that tab active.
    this.activeTab = tab
    if (tab === CONSULTATION) this.offers.load()
    if (tab === CLINIC) this.clinic.load()
  }

  tellCare(change: number) {
    this.opened.onCare?.(change)
  }

  /** Without a fee there is no such visit. */
  get hasVip() {
    return !!exact(this.pageData.VIP_FEE)
  }
  gotoNotice() {
    this.router.go('appointment_notice', this.booking)
  }
  goVipAppoint() {
    this.router.go('vip_confirm_appoint', { DOCTOR_TOTAL_INFO: this.pageData })
  }
  goDoctorAction() {
    this.router.go('doctor_action', { doctorInfo: this.pageData })
  }

  /** Whoever opens the page may bring the schedule along; coming back, it may be another one. */
  private loadDoctor(onReply: OnReply<DoctorRecord>, onError: () => void) {
    const { SELECT_DEPTGROUPDATA: dept = {}, doctorInfo = {}, selectDate } = this.opened
    const { id, name } = this.current.hospital
    const isNew = !this.doctor?.data
    // Both ways of getting the doctor end here: the record is answered first, then the schedule is
    // drawn from the same data.
    const show = (found: DoctorRecord) => {
      // The opener's department name goes before the found one, as `found.DEPT_NAME` is only the
      // default.
      const { DEPT_NAME = found.DEPT_NAME, ROOT_NAME } = doctorInfo
      onReply({
        success: true,
        data: { ...found, HOSPITAL_ID: id, HOSPITAL_NAME: name, DEPT_NAME, ROOT_NAME },
      })
      // The opener can limit the kinds of clinics: if its list holds only type A, schedules of
      // type B are dropped. No list means no limit, whereas an empty list leaves nothing.
      const kinds = doctorInfo.DOCTOR_SCHEDULE_LIST_SHOW?.map(({ CLINIC_TYPE }) => CLINIC_TYPE)
      const schedules = found.DOCTOR_SCHEDULE_LIST ?? []
      this.schedule.show(
        kinds ? schedules.filter(({ CLINIC_TYPE }) => kinds.includes(CLINIC_TYPE)) : schedules,
        selectDate,
        isNew,
      )
    }
    // Only the first load may use the schedules brought along; later ones ask the server, because
    // the numbers left may have changed.
    if (isNew && doctorInfo.DOCTOR_SCHEDULE_LIST) return show(doctorInfo)
    // An empty doctor list falls back to the opener's data. On failure an undefined message means
    // that no answer came, while a refusal without text arrives as an empty string and still
    // counts as a refusal.
    this.doctors.queryDoctorData(
      {
        hospitalId: id,
        deptCode: doctorInfo.DEPT_CODE,
        DOCTOR_CODE: doctorInfo.DOCTOR_CODE,
        bussinessType: 2,
        USER_VS_ID: this.current.patient.USER_VS_ID,
        IS_ONLINE: dept.IS_ONLINE,
        IS_INVENTED_DEPT: dept.IS_INVENTED_DEPT,
        IS_REFERRAL: referralFlag(this.opened),
        showLoading: false,
      },
      (_, { doctorListArr: [found = doctorInfo] }) => show(found),
      (message) => (message === undefined ? onError() : onReply({ success: false, message, data: null })),
    )
  }
}

// The services are spread into the constructor by position, so this list and its parameters must
// keep the same order.
VumoModule()
  .group('vumo.helvaran.appointment.doctor_info.controller')
  .type('controller')
  .name('AppointmentDoctorInfoController')
  .params([
    'Injector',
    'Router',
    'VumoListenerRegister',
    'AppScope',
    'LoginService',
    'Current',
    'HospitalSwitchService',
    'AppointmentDoctorService',
    'AppointmentDoctorSuggestService',
  ])
  .action((...services) => new AppointmentDoctorInfoController(...services))
  .build()
