/*
 * Fills the entry screen with top doctors, followed doctors, hospitals, departments and a short
 * extract of doctors' posts, and leads on to the list, the search and the post screens. The posts
 * come from the parent class, which reloads them on the way back; the other lists are loaded here
 * before each entry, in either direction. Every answer fills its own field, so the parts of the
 * screen appear independently of each other.
 */
import { OperationMonitor } from '@/app/services/OperationMonitor'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorActionService } from '../appointment/AppointmentDoctorActionService'
import { HospitalSwitchService } from '../hospital/HospitalSwitchService'
import { LoginService } from '../login/LoginService'
import { type ConsultDoctorRow, openConsultDoctor } from './consult_doctor'
import { ConsultDoctorListService, type ConsultDept } from './ConsultDoctorListService'
import { ConsultDoctorMainService, type ConsultHospital } from './ConsultDoctorMainService'
import type { DoctorDynamic } from './doctor_post'
import { ConsultFamousDoctorController } from './ConsultFamousDoctorController'

/**
 * The screen name under which both kinds of recorded clicks are filed.
 */
const PAGE = 'consult_doctor_main'
/** Departments and posts that show at once. */
const [DEPARTMENTS, POSTS] = [8, 2]

/** Where consulting a doctor begins: doctors, departments, what doctors write, hospitals. */
export class ConsultDoctorMainController extends ConsultFamousDoctorController {
  topDoctor: ConsultDoctorRow[] = []
  careDoctor: ConsultDoctorRow[] = []
  topHospital: ConsultHospital[] = []
  isFolding = true

  constructor(
    router: Router,
    message: VumoMessageService,
    posts: AppointmentDoctorActionService,
    service: ConsultDoctorMainService,
    listeners: VumoListenerRegister,
    private readonly directory: ConsultDoctorListService,
    private readonly hospitals: HospitalSwitchService,
    private readonly login: LoginService,
    private readonly monitor: OperationMonitor,
  ) {
    super(router, message, posts, service, listeners)
    // Added to the listener that the parent registers for the way back, so a return refreshes the
    // posts as well as these lists.
    listeners.regist({ when: 'BEFORE_ENTER', direction: 'both', action: () => this.load() })
    // The parent's listener covers only the way back, so the first load of the posts has to be
    // started here.
    this.doctorActionList.load()
  }

  /** "全部" needs no tile. */
  get deptList() {
    // Relies on the entry for all departments being the first of the table. Of 19 entries 18
    // remain; folded, the first 8 of them show, ids 1 to 8.
    const all = this.directory.deptList.slice(1)
    return this.isFolding ? all.slice(0, DEPARTMENTS) : all
  }
  get shownPosts() {
    return this.doctorActionList.rows.slice(0, POSTS)
  }
  get showMore() {
    // Two posts fit on the screen, so this turns true from the third loaded row on.
    return this.doctorActionList.rows.length > POSTS
  }

  private load() {
    const { service } = this
    this.login.getIMLoginInfo()
    // The three requests do not wait for one another. Nothing is cleared first, so after a return
    // the earlier rows stay until the new answer replaces them.
    service.queryTopDoctorList((doctors) => (this.topDoctor = doctors))
    service.queryMyCareList((doctors) => (this.careDoctor = doctors))
    service.queryTopHospital((hospitals) => (this.topHospital = hospitals))
  }

  slideDeptList() {
    this.isFolding = !this.isFolding
  }
  goDoctorNav(doctor: ConsultDoctorRow, element: string) {
    this.monitor.record(element, PAGE)
    openConsultDoctor(doctor)
  }
  chooseDept({ code, name }: ConsultDept) {
    this.monitor.record('dept', PAGE)
    // No hospital is passed, so the list opens with this department chosen across all hospitals.
    this.router.go('consult_doctor_list', { defaultDept: { code, name } })
  }
  chooseHospital({ hospitalId }: ConsultHospital) {
    // The list's opening parameters take the id as text, while the row may carry it in another
    // form.
    const id = String(hospitalId)
    // The list opens from the callback, so there is no navigation unless openIn calls it.
    this.hospitals.openIn(id, () => this.router.go('consult_doctor_list', { hospitalId: id }))
  }
  searchDoctor() {
    // The missing hospital makes the search cover all of them.
    this.router.go('consult_doctor_list_search', {})
  }
  goHistory({ hospitalId, deptCode, doctorCode, doctorName }: DoctorDynamic) {
    // The post names its doctor in camel case, while the doctor_action screen expects upper-case
    // keys.
    const doctor = { DEPT_CODE: deptCode, DOCTOR_CODE: doctorCode, DOCTOR_NAME: doctorName }
    this.router.go('doctor_action', { doctorInfo: { HOSPITAL_ID: hospitalId, ...doctor } })
  }
  goFamousDoctor() {
    this.router.go('consult_famous_doctor')
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_doctor_main.controller')
  .type('controller')
  .name('ConsultDoctorMainController')
  .params([
    'Router',
    'VumoMessageService',
    'AppointmentDoctorActionService',
    'ConsultDoctorMainService',
    'VumoListenerRegister',
    'ConsultDoctorListService',
    'HospitalSwitchService',
    'LoginService',
    'OperationMonitor',
  ])
  .action((...services) => new ConsultDoctorMainController(...services))
  .build()
