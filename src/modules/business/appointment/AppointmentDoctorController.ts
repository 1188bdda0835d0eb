/*
 * Shows a department's doctors, filters them by day and clinic type and leads on to one doctor.
 * The service delivers the whole department at once; DepartmentDoctors keeps and filters it, and
 * PagedRows asks load for slices of what was found. Only a first page that no filter caused
 * queries the server, after the right hospital has been opened. The opened state is written as
 * well as read, so later loads build on the department settled by the first.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { leaveScreen, onBack } from '@/common/navigation'
import { type PageAnswer, PagedRows } from '@/common/PagedRows'
import { ScrollArea } from '@/common/ScrollArea'
import type { DeptRecord } from '@/common/records'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { AppointmentDoctorService } from './AppointmentDoctorService'
import { type DeptChoice, type DoctorRecord, realDepartments, referralFlag } from './booking'
import { DepartmentDoctors } from './DepartmentDoctors'
import type { DoctorFilter, FoundDoctor } from './found_doctors'
import { bookElsewhere } from './hospital_choice'
import { launchedDept } from './launched_booking'
import { tellBefore } from './notice'

declare module '@/screen_framework/states' {
  interface Opened {
    appointment_doctor: DeptChoice & {
      /** Back leads home: what lies behind is over. */
      isLast?: boolean
      /** The user has chosen other days than `selDateStr`. */
      onDaysChosen?: () => void
    }
  }
}

const STATE = 'appointment_doctor'
/** About as many as a phone shows: what is out of sight can wait. */
const PAGE = 7
const GUIDE_CLOSED = 'refreshGuideClose'
const { DEPT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE

/** The doctors of a department and when they are free. */
export class AppointmentDoctorController extends Scope {
  /** Nothing when the screen was opened by its address alone. */
  department: DeptRecord | undefined
  readonly doctors = new PagedRows<FoundDoctor>('opened', (page, answer) => this.load(page, answer), {
    size: PAGE,
  })
  /**
   * Once closed the guide stays away on this device, as the mark lies in localStorage.
   */
  showsGuide = !localStorage.getItem(GUIDE_CLOSED)
  readonly list: DepartmentDoctors

  private readonly opened
  private readonly area = new ScrollArea(this)
  private readonly realDepartments: Record<string, string>
  /**
   * True only while filterBy reloads the list; it tells load to use the doctors already held.
   */
  private isFiltering = false

  constructor(
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    private readonly current: Current,
    private readonly service: AppointmentDoctorService,
    private readonly hospitals: HospitalSwitchService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened(STATE)
    // The first source that has a department wins: the one passed by the previous screen, then the
    // launch link, then the one stored by the last successful query. The final undefined replaces
    // a null from the cache.
    this.department =
      this.opened.SELECT_DEPTGROUPDATA ??
      launchedDept(current.launch)?.SELECT_DEPTGROUPDATA ??
      caches.getStorageCache().get<DeptRecord>(DEPT_INFO) ??
      undefined
    this.realDepartments = realDepartments(this.department ?? {})
    const { selDateStr } = this.opened
    // A day passed along becomes the first day filter; without one the filter starts empty.
    this.list = new DepartmentDoctors(STATE, { days: selDateStr ? [selDateStr] : [], clinicTypes: [] })
    // Who has been at another hospital since comes back to the one of these doctors.
    listeners.regist({
      when: 'AFTER_ENTER',
      direction: 'back',
      // Only the hospital is switched back; the empty callback means that the doctors are not
      // loaded again here.
      action: () => hospitals.openIn(this.department?.HOSPITAL_ID, () => {}),
    })
    onBack(() => (this.opened.isLast ? void router.go('home->MAIN_TAB') : leaveScreen()))
  }

  get canChangeHospital() {
    return !this.opened.referral && !this.current.isHospitalFixed
  }

  filterBy(filter: Partial<DoctorFilter>) {
    this.list.filterBy(filter)
    // An empty list of days counts too, since it is still a choice. The preset day is then cleared
    // here, and onDaysChosen lets the previous screen forget it as well. A filter by clinic type
    // alone leaves it in place.
    if (filter.days) {
      this.opened.selDateStr = undefined
      this.opened.onDaysChosen?.()
    }
    // The flag must be up before load() and down right after it: a first page asked for within
    // this call is cut from memory, while any later one queries the server again.
    this.isFiltering = true
    this.doctors.load()
    this.isFiltering = false
    this.area.toTop()
  }
  /** A joint department has doctors of others. */
  deptNameOf({ DEPT_CODE = '', DEPT_NAME }: DoctorRecord) {
    const { department } = this
    // In an ordinary department all doctors go under its own name. In a joint one the name is
    // looked up by the doctor's DEPT_CODE, and the doctor's own DEPT_NAME serves when the code is
    // not listed.
    if (!isCode(department?.HAS_REAL_DEPT, 1)) return department?.DEPT_NAME
    return this.realDepartments[DEPT_CODE] ?? DEPT_NAME
  }

  showDoctorInfo(row: FoundDoctor) {
    const { department, router } = this
    if (!department) return
    const open = () =>
      router.go('doctor_info', {
        SELECT_DEPTGROUPDATA: department,
        referral: this.opened.referral,
        ...this.list.chosen(row, this.deptNameOf(row.doctor)),
      })
    tellBefore(open, row.doctor.DOCTOR_TIP, textsOf('commonText')('warmTipMsg', '温馨提示'))
  }

  changeHospital() {
    this.router.go('hospital_selector', bookElsewhere(this.router, this.hospitals))
  }
  chooseDepartment() {
    this.router.returnTo('appointment')
  }

  closeRefreshGuide() {
    localStorage.setItem(GUIDE_CLOSED, '1')
    this.showsGuide = false
    this.doctors.load()
  }

  /** The whole department comes at once; the page grows with it. */
  private load(page: number, answer: PageAnswer<FoundDoctor>) {
    const show = () => {
      // Pages count from 1. With 10 doctors found, page 1 takes rows 0 to 6 and is not the last as
      // 7 < 10; page 2 takes rows 7 to 9 and is the last as 14 >= 10. Nothing found gives an empty
      // last page.
      const end = page * PAGE
      const { found } = this.list
      answer.rows(found.slice(end - PAGE, end), end >= found.length)
    }
    // Later pages and filtered lists need no request, because the list already holds the whole
    // department.
    if (page > 1 || this.isFiltering) return show()
    // Who has come by an address may be in another hospital yet.
    const launched = this.opened.SELECT_DEPTGROUPDATA ? undefined : this.current.launch.hospitalID
    // Runs once the hospital is open, so current.hospital is the one the doctors are asked from.
    // Storing the department in the opened state also means that the hospital of the launch link
    // is used no more on later loads.
    const open = () => {
      // A copy, so the record handed over by the other screen keeps its own HOSPITAL_ID. Without a
      // department it stays undefined.
      this.department &&= { ...this.department, HOSPITAL_ID: this.current.hospital.id }
      this.opened.SELECT_DEPTGROUPDATA = this.department
      this.query(show, answer)
    }
    this.hospitals.openIn(launched || this.department?.HOSPITAL_ID, open, answer.refuse)
  }

  private query(onDone: () => void, answer: PageAnswer<FoundDoctor>) {
    const { DEPT_CODE, IS_ONLINE, IS_INVENTED_DEPT } = this.department ?? {}
    const { hospital, patient } = this.current
    // An undefined refusal means that the request failed; any other value, even an empty text, is
    // passed on as the server's refusal.
    this.service.queryDoctorData(
      {
        hospitalId: hospital.id,
        deptCode: DEPT_CODE,
        USER_VS_ID: patient.USER_VS_ID ?? '',
        bussinessType: 2,
        IS_ONLINE,
        IS_INVENTED_DEPT,
        IS_REFERRAL: referralFlag(this.opened),
        showLoading: false,
      },
      (data, digest) => {
        // After the page was loaded anew the same department is shown.
        this.caches.getStorageCache().set(DEPT_INFO, this.department)
        // The list must take the data before onDone runs, because show cuts its page from what the
        // list has found.
        this.list.take(data, digest)
        onDone()
      },
      (refusal) => (refusal === undefined ? answer.fail() : answer.refuse(refusal)),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.appointment_doctor.controller')
  .type('controller')
  .name('AppointmentDoctorController')
  .params([
    'Router',
    'CacheServiceBus',
    'Current',
    'AppointmentDoctorService',
    'HospitalSwitchService',
    'VumoListenerRegister',
  ])
  .action((...services) => new AppointmentDoctorController(...services))
  .build()
