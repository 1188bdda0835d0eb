import type { FieldName } from '@/common/field_names'
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { hospitalOf } from '@/app/launch_address'
import { Countdown } from '@/common/Countdown'
import { isIdNo } from '@/common/identity'
import { Sending } from '@/common/Sending'
import { AddCustomPatientService } from '@/modules/business/center/AddCustomPatientService'
import type { NewPatient } from '@/modules/business/login/login_records'
import { LoginService } from '@/modules/business/login/LoginService'
import type { Params, Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { DoctorPatientRelationService } from './DoctorPatientRelationService'

const { MEMORY_CACHE: MEMORY } = CACHE_CONSTANTS

/** The server counts new accounts by the code that brought them. */
export const DOCTOR_SOURCE = '100001'

export type PageServices = [
  Current,
  CacheServiceBus,
  Router,
  VumoMessageService,
  VumoListenerRegister,
  LoginService,
  AddCustomPatientService,
  DoctorPatientRelationService,
]
export const PAGE_SERVICES = [
  'Current',
  'CacheServiceBus',
  'Router',
  'VumoMessageService',
  'VumoListenerRegister',
  'LoginService',
  'AddCustomPatientService',
  'DoctorPatientRelationService',
] as const

/** Asks whoever scanned a QR code who the patient is, registers them and leads to what the code is for. */
export abstract class PatientPage extends Scope {
  readonly countdown = new Countdown()
  /** Nobody is registered twice. */
  readonly sending = new Sending()

  constructor(
    protected readonly current: Current,
    protected readonly caches: CacheServiceBus,
    protected readonly router: Router,
    protected readonly message: VumoMessageService,
    private readonly listeners: VumoListenerRegister,
    protected readonly login: LoginService,
    protected readonly checks: AddCustomPatientService,
    protected readonly relation: DoctorPatientRelationService,
  ) {
    super()
    this.$onDestroy(() => this.countdown.stop())
  }

  protected onVisit(focus: string, enter: () => void, leave = () => this.countdown.stop()) {
    this.listeners.regist({ focus, when: 'BEFORE_ENTER', direction: 'both', action: enter })
    this.listeners.regist({ focus, when: 'BEFORE_LEAVE', action: leave })
  }
  /** For pages that are over with the login: back from where it has led ends at the home tab. */
  protected readonly skipWhenLoggedIn = (enter: () => void) => () => {
    if (!this.current.isLoggedIn) return enter()
    this.router.makeBehindCurrent()
    this.router.go('home->MAIN_TAB')
  }

  protected get memory() {
    return this.caches.getMemoryCache()
  }
  protected get launch() {
    return this.current.launch
  }

  protected get hospitalId() {
    return hospitalOf(this.launch) || this.checks.hospitalId
  }

  askForCode(phone: string) {
    this.relation.askForCode(phone, this.countdown)
  }

  protected refuse(content: string, field?: FieldName) {
    this.message.broadcast({ content, field })
    return false
  }
  protected has(value: string, content: string) {
    return !!value.trim() || this.refuse(content)
  }
  protected hasPhone(phone: string) {
    return this.has(phone, '请输入您的手机号码') && this.checks.validatePhoneNum(phone)
  }
  protected hasIdNo(idNo: string) {
    return this.has(idNo, '请输入您的身份证号码') && (isIdNo(idNo) || this.refuse('身份证格式错误！', 'idNo'))
  }

  /** Who is logged in, but still here because their patient could not be read, needs no second registration. */
  protected finishLogin() {
    if (!this.current.isLoggedIn) return false
    this.sending.start(() => this.login.getSelectCustomInfo())
    return true
  }

  /** The login that follows opens the target of the code. */
  protected register(patient: NewPatient, target = this.launch.skipRoute, record?: Params) {
    const { openId: OPEN_ID, hospitalID, registType, deptType } = this.launch
    if (registType) {
      target = 'questionnaire_search'
      record = { deptType, ...record }
    }
    this.memory.set(MEMORY.URL_INFO_HOSPITAL, { ...this.launch, skipRoute: target })
    this.login.autoRegisterAndLogin({ ...patient, OPEN_ID }, target, hospitalID, record)
  }

  /** The doctor's hospital gets to know the patient first. */
  protected registerForDoctor(patient: NewPatient, DOCTOR_QR_CODE?: string) {
    const { NAME = '', PHONE_NUMBER = '', ID_NO = '' } = patient
    const query = { DOCTOR_QR_CODE, PATIENT_NAME: NAME, PHONE_NUMBER, ID_NO }
    this.relation.getDoctorPatientInfo(query, ({ success, message }) => {
      if (success) return this.register({ ...patient, REGISTER_SOURCE: DOCTOR_SOURCE })
      this.message.refused({ message })
      this.countdown.stop()
    })
  }
}
