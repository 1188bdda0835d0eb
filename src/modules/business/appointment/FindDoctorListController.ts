import { Current } from '@/common/Current'
import { PagedRows } from '@/common/PagedRows'
import type { CityRecord, DeptRecord, HospitalRow } from '@/common/records'
import { ScrollArea } from '@/common/ScrollArea'
import { Sending } from '@/common/Sending'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { AppointmentDoctorService, type FoundDoctor } from './AppointmentDoctorService'
import { daysToChoose, findDoctors } from './found_doctors'

declare module '@/screen_framework/states' {
  interface Opened {
    find_doctor_list: {
      JUNIORDEPT_DEPT: DeptRecord
      /** The day of the visit, "YYYY/MM/DD", when it was chosen first. */
      selDateStr?: string
      /** The user has chosen other days than `selDateStr`. */
      onDaysChosen?: () => void
      /** Where to look; the user's city unless another is chosen here. */
      area?: Partial<CityRecord>
    }
  }
}

const STATE = 'find_doctor_list'
/** Hospitals that the panel shows at first, and with each further tap. */
const SHOWN = 10

/** The doctors of one kind of department in all hospitals of a city. */
export class FindDoctorListController extends Scope {
  readonly doctors = new PagedRows<FoundDoctor>('everybody', (page, answer) =>
    this.service.findDoctorData(this.search, page, answer, (rows) => this.keepHospitals(rows)),
  )
  readonly daysToChoose = daysToChoose()
  days: string[]
  /** Absent: every hospital. */
  hospital: HospitalRow | null = null
  hospitalDataList: HospitalRow[] = []
  shownHospitals = SHOWN
  readonly sending = new Sending()

  private readonly opened
  private area: Partial<CityRecord>
  private readonly page = new ScrollArea(this)

  constructor(
    private readonly router: Router,
    current: Current,
    private readonly service: AppointmentDoctorService,
    private readonly hospitals: HospitalSwitchService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened(STATE)
    const { selDateStr, area = current.city } = this.opened
    this.days = selDateStr ? [selDateStr] : []
    // A doctor's hospital becomes the current one, and its city with it: the search stays where it is.
    this.opened.area = this.area = area
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'back', action: () => this.followArea() })
  }

  get deptName() {
    return this.opened.JUNIORDEPT_DEPT?.DEPT_NAME
  }
  get cityeName() {
    const { CITY_NAME, PROVINCE_NAME } = this.area
    return this.isWholeProvince ? PROVINCE_NAME : CITY_NAME
  }
  /** Nothing is found, whatever else is chosen. */
  get hasHospitals() {
    return !!this.hospitalDataList.length
  }

  chooseDays(days: string[]) {
    this.days = days
    this.opened.selDateStr = undefined
    this.opened.onDaysChosen?.()
    this.searchAnew()
  }
  chooseItemHospital(hospital: HospitalRow | null) {
    this.hospital = hospital
    this.searchAnew()
  }
  loadMoreHospital() {
    this.shownHospitals += SHOWN
  }

  switchToProvince() {
    const { router } = this
    router.go('multiple_city_list', { onChosen: (area) => router.returnTo(STATE, { area }) })
  }

  freeDaysOf(doctor: FoundDoctor) {
    const [found] = findDoctors([doctor], {}, { days: this.days, clinicTypes: [] })
    return found?.freeDays
  }
  showDoctorInfo(doctor: FoundDoctor) {
    const { DEPT_CODE, DEPT_NAME } = doctor
    const selectDate = this.days.length ? [...this.days] : undefined
    // Its schedule may be old by now: the page loads the doctor itself. The mark for online visits is the hospital's.
    const doctorInfo = { ...doctor, DOCTOR_SCHEDULE_LIST: null, IS_ONLINE: undefined }
    const open = () =>
      this.router.go('doctor_info', {
        SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME },
        doctorInfo,
        selectDate,
      })
    this.sending.start(() => this.hospitals.openBookingIn(doctor, open))
  }

  private get isWholeProvince() {
    return !!this.area.CITY_CODE && this.area.CITY_CODE === this.area.PROVINCE_CODE
  }
  private get search() {
    const { CITY_CODE = '', PROVINCE_CODE } = this.hospital ?? this.area
    return {
      PROVINCE_CODE,
      CITY_CODE: !this.hospital && this.isWholeProvince ? '' : CITY_CODE,
      JUNIORDEPT_ID: this.opened.JUNIORDEPT_DEPT?.DEPT_CODE ?? '',
      HOSPITAL_ID: this.hospital?.HOSPITAL_ID ?? '',
      days: this.days,
    }
  }

  /** The user comes back from the choice of a city. */
  private followArea() {
    const { area } = this.opened
    if (!area || area.CITY_CODE === this.area.CITY_CODE) return
    Object.assign(this, { area, hospital: null, hospitalDataList: [], shownHospitals: SHOWN })
    this.searchAnew()
  }
  private searchAnew() {
    this.doctors.loadOther()
    this.page.toTop()
  }
  /** All to choose from, whichever is chosen now; some servers begin with a row for all of them. */
  private keepHospitals(rows: HospitalRow[]) {
    if (!this.hospital && rows.length) this.hospitalDataList = rows.filter(({ HOSPITAL_ID }) => HOSPITAL_ID)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.find_doctor_list.controller')
  .type('controller')
  .name('FindDoctorListController')
  .params(['Router', 'Current', 'AppointmentDoctorService', 'HospitalSwitchService', 'VumoListenerRegister'])
  .action((...services) => new FindDoctorListController(...services))
  .build()
