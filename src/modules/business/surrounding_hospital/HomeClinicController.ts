/*
 * Opens a clinic as the hospital being visited and shows its modules with its departments, or with
 * the doctors when there is one department. The clinic comes from the opened state or is rebuilt
 * from the current hospital. Control runs from enter through openIn to load, and from there to
 * loadDoctors if needed; status follows each step and tells the screen what to show. The modules
 * are worked out after openIn has called back, and the doctors are kept in list, from which
 * showDoctorInfo takes the chosen one.
 */
import { now } from '@/common/dates'
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { isCode } from '@/common/flags'
import type { DeptRecord, HospitalRow } from '@/common/records'
import { AppointmentDeptGroupService } from '@/modules/business/appointment/AppointmentDeptGroupService'
import { AppointmentDoctorService } from '@/modules/business/appointment/AppointmentDoctorService'
import { DepartmentDoctors } from '@/modules/business/appointment/DepartmentDoctors'
import type { FoundDoctor } from '@/modules/business/appointment/found_doctors'
import { ConsultDoctorListService } from '@/modules/business/consultation/ConsultDoctorListService'
import { HOSPITAL_DATA, type SudokuEntry } from '@/modules/business/hospital/HOSPITAL_DATA'
import { HospitalService } from '@/modules/business/hospital/HospitalService'
import { HospitalSwitchService } from '@/modules/business/hospital/HospitalSwitchService'
import { OutNavigationService } from '@/modules/business/hospital_navigation/OutNavigationService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { NearbyHospitalRow } from './NearbyHospitalService'

type Clinic = HospitalRow & Pick<NearbyHospitalRow, 'HOSPITAL_TYPE'>

declare module '@/screen_framework/states' {
  interface Opened {
    homeClinic: { clinicInfo: Clinic }
  }
}

const STATE = 'homeClinic'
const { STORAGE_CACHE } = CACHE_CONSTANTS
/** How many modules stand there before "more" is tapped. */
const FIRST = 4

/** Words in a department's name, by the place of its kind among the consultation departments. */
const kinds =
  '内科 外科 骨科 妇产科 儿科 眼科 耳鼻喉 口腔 皮肤 肿瘤 麻醉 医学影像 中医 精神心理 生殖 康复 传染病'.split(
    ' ',
  )

/** What a clinic offers while it is visited: its modules, and its departments or the doctors of the only one. */
export class HomeClinicController extends Scope {
  /**
   * Null when the screen was opened without a clinic and the current hospital is not one; enter
   * then stays refused and retry leads to the list.
   */
  clinicInfo: Clinic | null
  sudokuDataList: SudokuEntry[] = []
  showsAll = false
  clinicDept: DeptRecord[] = []
  /** Those of its only department. */
  readonly list = new DepartmentDoctors(STATE)
  /**
   * 'refused' comes with a text to show, 'failed' stands for a request without an answer and has
   * none.
   */
  status: { state: 'loading' | 'ready' | 'refused' | 'failed'; text?: string } = { state: 'loading' }

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    private readonly hospitals: HospitalService,
    private readonly switches: HospitalSwitchService,
    private readonly way: OutNavigationService,
    private readonly departments: AppointmentDeptGroupService,
    private readonly doctorLists: AppointmentDoctorService,
    private readonly consultation: ConsultDoctorListService,
  ) {
    super()
    this.clinicInfo = router.opened(STATE).clinicInfo ?? this.visitedClinic()
    // Listens in both directions, so coming back from a later screen opens the clinic and loads it
    // again.
    listeners.regist({ focus: STATE, when: 'AFTER_ENTER', direction: 'both', action: () => this.enter() })
  }

  /** Who comes back here from the home tab visits the clinic again. */
  enter() {
    const clinic = this.clinicInfo
    const text = this.i18n.get('homeClinic.notOpen', '请重新打开这家诊所')
    // Set before openIn on purpose: if there is no clinic, or openIn does not call back, the
    // screen keeps this text instead of loading without end. load replaces it.
    this.status = { state: 'refused', text }
    if (clinic) this.switches.openIn(clinic, () => this.load(clinic))
  }

  retry() {
    if (this.clinicInfo) return this.enter()
    this.router.makeBehindCurrent()
    this.router.go('surrounding_hospital')
  }

  /** After the page was loaded anew the clinic is still the current hospital. */
  private visitedClinic(): Clinic | null {
    const storage = this.caches.getStorageCache()
    const current = this.current.hospital
    const type = storage.get<{ type?: string }>(STORAGE_CACHE.HOSPITAL_TYPE)?.type
    // The stored type must be the text '0'; a current hospital of another type, or none, is not
    // taken for a clinic.
    if (!current.id || type !== '0') return null
    return {
      HOSPITAL_TYPE: type,
      HOSPITAL_ID: current.id,
      HOSPITAL_NAME: current.name,
      MAILING_ADDRESS: current.address,
      PROVINCE_CODE: current.provinceCode,
      PROVINCE_NAME: current.provinceName,
      CITY_CODE: current.cityCode,
      CITY_NAME: current.cityName,
    }
  }

  /**
   * Expects the clinic to be the open hospital already, which is why enter passes it as the
   * callback of openIn.
   */
  private load({ HOSPITAL_ID }: HospitalRow) {
    this.sudokuDataList = this.modules()
    this.status = { state: 'loading' }
    const fail = () => (this.status = { state: 'failed' })
    this.departments.queryDept(
      HOSPITAL_ID,
      ({ success, message, data }) => {
        if (!success) return (this.status = { state: 'refused', text: message })
        // Departments come in two shapes, as items inside data and as children of groupDept. Both
        // are flattened into one list, those of data first.
        const found = [
          ...(data?.data ?? []).flatMap(({ items }) => items.map(({ deptData }) => deptData)),
          ...(data?.groupDept ?? []).flatMap(({ children = [] }) => children),
        ]
        this.clinicDept = featuredForward(found)
        // With one department the status stays 'loading' until its doctors are there. None at all
        // counts as ready, with an empty list.
        if (found.length === 1) this.loadDoctors(HOSPITAL_ID, found[0], fail)
        else this.status = { state: 'ready' }
      },
      fail,
    )
  }

  private loadDoctors(hospitalId: string, { DEPT_CODE, IS_ONLINE }: DeptRecord, onFail: () => void) {
    const patient = this.current.patient
    // A patient without this id is sent as an empty text, so the field is there in any case.
    const USER_VS_ID = patient.USER_VS_ID ?? ''
    this.doctorLists.queryDoctorData(
      { hospitalId, deptCode: DEPT_CODE, USER_VS_ID, bussinessType: 2, IS_ONLINE, IS_REFERRAL: 0 },
      (data, digest) => {
        // The doctors are taken in before the status turns ready, so the screen does not show an
        // empty list in between.
        this.list.take(data, digest)
        this.status = { state: 'ready' }
      },
      onFail,
    )
  }

  /** Consultation and online clinic stand first where there are any, else last. */
  private modules(): SudokuEntry[] {
    const grid = this.hospitals.updateSudokuData() ?? []
    const { DOCTOR_CONSULT, NETWORK_CLINIC } = HOSPITAL_DATA.homeSudokuMetaData.data
    const disableInfo = this.i18n.get('homeClinic.noModule', '该诊所暂未开通此服务')
    // includes compares by identity: the grid has to hold the very objects of HOSPITAL_DATA, not
    // copies. The entries are copied here so that switching one off does not change the shared
    // data.
    const fixed = [DOCTOR_CONSULT!, NETWORK_CLINIC!].map((entry) =>
      grid.includes(entry) ? { ...entry } : { ...entry, enable: 0, disableInfo },
    )
    const isOff = ({ enable }: SudokuEntry) => isCode(enable, 0)
    // The two fixed entries are placed separately, and hospitalIntroduce is left out of the grid
    // altogether.
    const codes = [...fixed.map(({ elementCode }) => elementCode), 'hospitalIntroduce']
    const others = grid.filter(({ elementCode, enable }) => !codes.includes(elementCode) && isCode(enable, 1))
    // With both off the list ends in network clinic, then consultation. With only the network
    // clinic off, consultation leads, the others follow and the network clinic closes.
    return [...fixed.filter((entry) => !isOff(entry)), ...others, ...fixed.filter(isOff).reverse()]
  }

  get showMoreMenu() {
    // Four modules fit without the button; the fifth brings it up.
    return this.sudokuDataList.length > FIRST
  }
  get shownModules() {
    return this.showsAll ? this.sudokuDataList : this.sudokuDataList.slice(0, FIRST)
  }
  showMore() {
    this.showsAll = !this.showsAll
  }

  /** The code of the consultation department of that kind. */
  kindOf({ DEPT_NAME = '' }: DeptRecord) {
    const { deptList } = this.consultation
    // The first word found wins, and its place plus one is the row in deptList, so both lists must
    // keep the same order. '口腔科' matches the word at 7 and gets row 8. No match gives 0, which
    // selects the last row.
    const row = kinds.findIndex((word) => DEPT_NAME.includes(word)) + 1
    return (row ? deptList[row] : deptList[deptList.length - 1]).code
  }

  openModule(entry: SudokuEntry) {
    this.hospitals.openModule(entry, true)
  }
  aboutClinic() {
    this.router.go('clinic_introduce')
  }
  toMap() {
    this.way.openNavigationOut()
  }

  fowardPage(department: DeptRecord) {
    // The department is stored as well as passed on, and stored first, so that it is there when
    // the next screen opens.
    this.caches.getStorageCache().set(STORAGE_CACHE.DEPT_INFO, department)
    this.router.go('appointment_doctor', { SELECT_DEPTGROUPDATA: department })
  }

  showDoctorInfo(row: FoundDoctor) {
    // Doctors are listed here only for a clinic with one department, so the first is the one they
    // belong to.
    const [department] = this.clinicDept
    const chosen = this.list.chosen(row, department.DEPT_NAME)
    const today = [now().format('YYYY/MM/DD')]
    const selectDate = chosen.selectDate ?? today
    // selectDate stands last so that today, as a list of one day, fills in when the chosen doctor
    // brings no date.
    this.router.go('doctor_info', { SELECT_DEPTGROUPDATA: department, ...chosen, selectDate })
  }
}

/** A featured department changes places with the one before it, unless that is one too. */
function featuredForward(departments: DeptRecord[]) {
  // Works on a copy, so the list passed in keeps its order.
  const rows = [...departments]
  const isKey = ({ IS_KEY }: DeptRecord) => isCode(IS_KEY, 1)
  // Each featured one moves up one place at most: [a, b, K] becomes [a, K, b]. In [a, K, L] first
  // K and then L pass a, which gives [K, L, a]. Lists of none or one stay as they are.
  for (let at = 1; at < rows.length; at++)
    if (isKey(rows[at]) && !isKey(rows[at - 1])) rows.splice(at - 1, 2, rows[at], rows[at - 1])
  return rows
}

VumoModule()
  .group('vumo.helvaran.homeClinic.controller')
  .type('controller')
  .name('HomeClinicController')
  .params([
    'Current',
    'Router',
    'CacheServiceBus',
    'VumoI18nService',
    'VumoListenerRegister',
    'HospitalService',
    'HospitalSwitchService',
    'OutNavigationService',
    'AppointmentDeptGroupService',
    'AppointmentDoctorService',
    'ConsultDoctorListService',
  ])
  .action((...services) => new HomeClinicController(...services))
  .build()
