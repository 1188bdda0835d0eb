import '@/app/RouterConfig'
import { Current } from '@/common/Current'
import { AppConfig } from '@/app/AppConfig'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { UserFilterDef } from '@/app/filters/UserFilterDef'
import { isInsurancePage } from '@/app/launch_address'
import { isPersonResumed } from '@/app/launch_link'
import { cardInUse, cardsOf, oneCardPerNumber } from '@/common/cards'
import { isCode, isSameId } from '@/common/flags'
import { birthDateOf } from '@/common/identity'
import { openOutside } from '@/common/outside'
import {
  EXPERIENCE_HOSPITAL,
  type Code,
  type CurrentUserRecord,
  type CustomPatient,
  type HospitalRow,
} from '@/common/records'
import { listOf } from '@/common/requests'
import { TransitScreen } from '@/common/TransitScreen'
import { AppointmentAutoSignService } from '@/modules/business/appointment/AppointmentAutoSignService'
import { CustomPatientService, type Reason } from '@/modules/business/center/CustomPatientService'
import { ConsultDoctorListService } from '@/modules/business/consultation/ConsultDoctorListService'
import { HomeService } from '@/modules/business/home/HomeService'
import { isSameDay } from '@/modules/business/appointment/booking'
import {
  HospitalSelectorService,
  type HospitalSwitch,
} from '@/modules/business/hospital/HospitalSelectorService'
import { PatientCardRechargeService } from '@/modules/business/patient_card_recharge/PatientCardRechargeService'
import { PatientsGroupMessageService } from '@/modules/business/patients_group/PatientsGroupMessageService'
import { wherever } from '@/screen_framework/answers'
import type { Params, Router } from '@/screen_framework/router'
import type { Opened } from '@/screen_framework/states'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AccountAuthenticationService } from './AccountAuthenticationService'
import { LINK_FORMS, LOGIN_SCREENS, type LinkReply, type LoginPurpose } from './login_records'
import { LoginService } from './LoginService'

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS
const HOME = 'home->MAIN_TAB'
const FIXED_HOSPITAL_EDITIONS = ['50', '51', '52', '53', '54']

/** Targets of message links that are not named after their state. */
const LINK_TARGETS: Record<string, string> = {
  appoint_medicalGuide: 'zerede->MAIN_TAB.medicalGuide',
  appoint_mainTab: HOME,
  message_main: 'message->MAIN_TAB',
}
const SAME_NAMED_TARGETS = [
  'report_multiple',
  'medical_record_reminder',
  'medical_orders_reminder',
  'report_reminder',
  'zerede_inpatient_payment',
  'medication_push',
  'doctor_info',
  'appointment_regist_detil',
  'appointment_doctor',
  'rush_clinic_detail',
  'rush_clinic_success',
  'abouthelv_feedback',
  'purchase_medince',
  'video_interrogation',
  'consult_order_detail',
  'consultation_order',
  'wait_chatting',
  'consult_satisfaction',
  'consult_pay',
]

const CONSULT_PUSHES: Record<string, string> = {
  31: 'countAppointRegistSuccessToDoctorList',
  32: 'countAppointRegistCancleToDoctorList',
  33: 'countAppointRegist7DaysToDoctorList',
  34: 'countFollowUpToDoctorList',
  35: 'countCheckToDoctorList',
}
/** Nothing leads back to them. */
const PASSED_SCREENS = [...LOGIN_SCREENS, ...LINK_FORMS]

/** After every login: which hospital, patient and card are current, and which screen opens. */
export class AfterLoginService {
  constructor(
    private readonly current: Current,
    private readonly login: LoginService,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly authentication: AccountAuthenticationService,
    private readonly selector: HospitalSelectorService,
    private readonly patients: CustomPatientService,
    private readonly home: HomeService,
    private readonly groupMessages: PatientsGroupMessageService,
    private readonly autoSign: AppointmentAutoSignService,
    private readonly consultations: ConsultDoctorListService,
    private readonly recharge: PatientCardRechargeService,
    private readonly gate: UserFilterDef,
  ) {}

  private get memory() {
    return this.caches.getMemoryCache()
  }
  private get storage() {
    return this.caches.getStorageCache()
  }
  private get launch() {
    return this.current.launch
  }
  /** The hospital that the address names, as long as it is open. */
  private get launchHospital() {
    const { hospitalID } = this.launch
    return hospitalID && !this.selector.closed.has(hospitalID) ? hospitalID : ''
  }

  // The hospital

  handleSelectHos(record: CurrentUserRecord) {
    const { login } = this
    const isOfLink = [login.isWeiXinReqFlag, login.isShortMesReqFlag, login.isQrcodeSkip].includes(1)
    if (login.isAutoPwdLogin && !isOfLink) return this.chooseHospital(record)
    this.selector.whenListed(
      () => isSameId(this.current.user.USER_ID, record.USER_ID) && this.chooseHospital(record),
    )
  }

  private chooseHospital(record: CurrentUserRecord) {
    const { login, launch } = this
    if (this.isHospitalInUse) {
      login.isQrcodeSkip = 0
      this.getSelectCustomInfo()
    } else if (login.isWeiXinReqFlag === 1) this.selectHospitalOfMessageLink(record)
    else if (login.isShortMesReqFlag === 1) this.selectHospitalOfReportLink()
    else if (login.purpose.booking || launch.hospitalFilterEnable === '0' || this.isHospitalOfGate)
      this.keepHospital(record)
    else if (login.isQrcodeSkip === 1) {
      login.isQrcodeSkip = 0
      login.retUserInfo = record
      this.switchThenSelectPatient(launch.hospitalID ?? '', () => (login.isQrNoSign = 1))
    } else if (login.isAutoPwdLogin) {
      login.isAutoPwdLogin = undefined
      this.getSelectCustomInfo()
    } else this.selectHospitalOfUser(record)
  }

  /** What the patient has begun meanwhile belongs to the hospital of now. */
  private get isHospitalInUse() {
    return this.login.hasMovedOn && !!this.current.hospital.id
  }

  /** What waits for the login was asked for in the hospital that the guest had chosen. */
  private get isHospitalOfGate() {
    const { login } = this
    const isPlain = login.isQrcodeSkip !== 1 && !login.isAutoPwdLogin && !login.isShortMesReqFlag
    return isPlain && this.gate.isUnFinash && !!this.current.hospital.id && !this.onlyHospital
  }
  /** The one of a build that is made for it, until a login has used it up. */
  private get onlyHospital() {
    const id = this.storage.get<string>(STORAGE.CURRENT_UNIQUE_HOSPITAL_ID)
    return id && !['null', 'NULL', EXPERIENCE_HOSPITAL].includes(id) ? id : ''
  }

  private selectHospitalOfMessageLink(record: CurrentUserRecord) {
    const { login } = this
    const hospitalId = this.current.hospital.id
    const { wxPatientType, wxHospitalId } = login.wxParamObj
    if (isCode(wxPatientType, 0)) {
      if (hospitalId === EXPERIENCE_HOSPITAL) this.getSelectCustomInfo()
      else this.switchThenSelectPatient(EXPERIENCE_HOSPITAL)
    } else {
      const isVisitor = [hospitalId, String(record.HOSPITAL_ID)].includes(EXPERIENCE_HOSPITAL)
      // Whatever comes of the switch, the link is about this patient.
      const goOn = () => this.handleSelectPatient()
      if (!this.startSwitch(isVisitor ? wxHospitalId : record.HOSPITAL_ID, goOn)) goOn()
    }
  }

  private selectHospitalOfReportLink() {
    const { login } = this
    this.appScope.OperationMonitor?.record('appUserReport', 'reportFromShortMessage', true)
    const giveUp = () => {
      login.isShortMesReqFlag = 3
      this.getSelectCustomInfo()
    }
    const goOn = () => this.handleSelectPatient()
    if (this.startSwitch(login.smParamObj.smHospitalId, goOn, giveUp)) return
    if (login.isHospitalEqualsCache === 1) {
      login.isHospitalEqualsCache = 0
      goOn()
    } else giveUp()
  }

  /** The entry fixed the hospital: it becomes the user's own. */
  private keepHospital(record: CurrentUserRecord) {
    const wanted = this.launchHospital || (this.selector.isVisit ? '' : this.current.hospital.id)
    if (record.USER_ID && wanted && wanted !== String(record.HOSPITAL_ID ?? ''))
      this.selector.saveHidInUserInfo(record.USER_ID, wanted)
    this.getSelectCustomInfo()
  }

  private selectHospitalOfUser(record: CurrentUserRecord) {
    const { login } = this
    login.retUserInfo = record
    if (login.isShortMesReqFlag === 2) {
      Object.assign(this.authentication, {
        smRegFlag: 1,
        smRegHospitalId: login.smParamObj.smHospitalId,
        smRegName: login.smParamObj.smName,
      })
    }
    const { onlyHospital } = this
    const hasStarted = this.switchThenSelectPatient(onlyHospital || record.HOSPITAL_ID)
    if (onlyHospital && hasStarted) this.storage.set(STORAGE.CURRENT_UNIQUE_HOSPITAL_ID, '')
  }

  /** The patient follows the hospital: after its switch, or at once when there is none. */
  private switchThenSelectPatient(hospitalId?: string, otherwise?: () => void) {
    const goOn = () => this.getSelectCustomInfo()
    if (this.startSwitch(hospitalId, goOn)) return true
    otherwise?.()
    goOn()
    return false
  }

  private startSwitch(hospitalId: string | undefined, onDone: () => void, onStay = onDone) {
    return this.selectHospital(hospitalId, { onDone, onStay, isOfLogin: true })
  }

  selectHospital(hospitalId?: string, how?: HospitalSwitch): boolean {
    this.login.isHospitalEqualsCache = 0
    if (FIXED_HOSPITAL_EDITIONS.includes(AppConfig.BRANCH_VERSION)) return false
    if (this.current.hospital.id && isSameId(this.current.hospital.id, hospitalId)) {
      this.login.isHospitalEqualsCache = 1
      return false
    }
    const row = this.findHospital(this.launchHospital || hospitalId)
    if (!row) return false
    const { CITY_NAME, CITY_CODE, PROVINCE_NAME, PROVINCE_CODE } = row
    const city = { CITY_NAME, CITY_CODE, PROVINCE_NAME, PROVINCE_CODE, LOCAL_TYPE: 0 }
    this.storage.set(STORAGE.LAST_PROVINCE_CITY_INFO, city)
    const onDone = () => {
      this.hospitalSelected()
      how?.onDone?.()
    }
    this.selector.selectHospital(row, { ...how, onDone })
    return true
  }

  private findHospital(id?: Code) {
    const rows = this.memory.get<HospitalRow[]>(MEMORY.HOSPITAL_LIST)
    return rows?.find((row) => String(row.HOSPITAL_ID) === String(id))
  }

  private hospitalSelected() {
    this.selector.changeLaguage(true, this.appScope)
    if (this.login.hasMovedOn) return
    const { hospitalID, businessType, wx_forward, pushType } = this.launch
    // A login by hand leads on once the patient is known: what was opened until then would be closed again.
    if (hospitalID && businessType === '0' && !this.login.isEntering) this.router.go(HOME)
    if (hospitalID && businessType === '6') this.openTarget('doctor_info')
    if (wx_forward === 'consult_doctor_list' && pushType) this.openConsultDoctors()
  }

  selectHospitalFromMessage(hospitalId: string, { userData }: LinkReply): boolean {
    const row = this.findHospital(hospitalId)
    if (!row || !userData) return false
    const onDone = () => {
      userData.HOSPITAL_ID = hospitalId
      this.handleSelectHos(userData)
    }
    // A closed hospital must not keep the user from their patients.
    const onStay = () => this.getSelectCustomInfo()
    this.selector.selectHospital(row, { onDone, onStay, isOfLogin: true })
    return true
  }

  /** The rows of the user's own hospitals, which the hospital chooser shows beside the others. */
  filterUserHospitalId(
    output: HospitalRow[],
    userType: Code,
    list: { HOSPITAL_ID: string; HOSPITAL_NAME: string }[],
  ) {
    const rows = this.memory.get<HospitalRow[]>(MEMORY.HOSPITAL_LIST) ?? []
    const contains = (text: unknown, part: unknown) =>
      String(text).toLowerCase().includes(String(part).toLowerCase())
    if (!isCode(userType, 1) && this.current.user.USER_ID) {
      for (const own of list) {
        output.push(
          ...rows.filter(
            (row) =>
              contains(row.HOSPITAL_NAME, own.HOSPITAL_NAME) && contains(row.HOSPITAL_ID, own.HOSPITAL_ID),
          ),
        )
      }
    }
    this.memory.set(MEMORY.USER_TEMP_HOSPITAL, output)
  }

  // The patient and the card

  private get patientOfLink() {
    const { isShortMesReqFlag, smParamObj, target, wxParamObj } = this.login
    if (target?.userVsId) return { USER_ID: this.current.user.USER_ID, USER_VS_ID: target.userVsId }
    return isShortMesReqFlag === 1
      ? { USER_ID: smParamObj.smUserId, USER_VS_ID: smParamObj.smUserVsId }
      : { USER_ID: wxParamObj.wxUserId, USER_VS_ID: wxParamObj.wxUserVsId }
  }

  /** Makes the patient of a link the selected one, unless the page has acted for somebody since it was opened. */
  handleSelectPatient() {
    const patient = this.patientOfLink
    if (isPersonResumed(this.current.user.USER_ID)) return this.readPatients('login', patient)
    this.patients.expect()
    this.patients.updateSelectFlag(
      patient,
      '',
      ({ success }) => {
        if (!success) this.giveUpTarget()
        this.readPatients(success ? 'chosen' : 'login', patient)
      },
      // The server says whom it has selected.
      () => this.readPatients('chosen', patient),
    )
  }

  /** What a link is about is shown for its own patient only. */
  private giveUpTarget() {
    const { login } = this
    if (login.isWeiXinReqFlag === 1) login.isWeiXinReqFlag = 2
    else if (login.isShortMesReqFlag === 1) login.isShortMesReqFlag = 3
    else login.target = { state: HOME }
  }

  getSelectCustomInfo() {
    if (this.login.target?.userVsId && !this.login.hasMovedOn) this.handleSelectPatient()
    else this.readPatients('login')
  }

  private readPatients(why: Reason, ofLink?: CustomPatient) {
    const userId = this.current.user.USER_ID
    let isOver = true
    const end = () => {
      // It speaks for this login only: the user may choose another hospital.
      this.login.retUserInfo = undefined
      this.login.endEntering()
    }
    const goOn = () => {
      if (ofLink && !this.patients.isCurrent(ofLink.USER_VS_ID)) this.giveUpTarget()
      this.leadOn(() => this.route())
    }
    const goOnWithoutPatient = () => this.goOnWithoutPatient()
    this.patients.expect()
    this.http.connect<CustomPatient[] | null>({
      url: '/center/action/CustomPatientAction.jspx',
      params: { op: 'selectedCustomPatient', userId, hospitalId: () => this.hospitalOfPatients },
      onSuccess: ({ success, message, data }) => {
        if (!success) {
          goOnWithoutPatient()
          return this.message.broadcast({ content: message })
        }
        const patients = listOf(data)
        const { personBefore } = this.patients
        if (!personBefore || isSameId(patients[0]?.USER_VS_ID, personBefore)) {
          this.makeCurrent(patients, why)
          return goOn()
        }
        isOver = false
        const onDone = () => {
          this.signIn()
          goOn()
          end()
        }
        const onLost = () => {
          goOnWithoutPatient()
          end()
        }
        this.patients.renew({ onDone, onLost })
      },
      onError: goOnWithoutPatient,
      onStopped: goOnWithoutPatient,
      onSettled: () => isOver && end(),
    })
  }

  /** The login itself has succeeded. A screen that only leads on offers another try. */
  private goOnWithoutPatient() {
    const screen = this.router.shown?.scope
    this.patients.loseCards()
    if (screen instanceof TransitScreen) screen.fail()
    else this.goOnIfAwaited()
  }

  /** The patient's card must be one of the hospital that is, or is about to be, the current one. */
  private get hospitalOfPatients() {
    if (this.selector.hospitalIsOpen === 0 || this.isHospitalInUse) return this.current.hospital.id
    return this.launchHospital || this.current.hospital.id || this.login.retUserInfo?.HOSPITAL_ID || ''
  }

  private makeCurrent(patients: CustomPatient[], why: Reason) {
    const { memory } = this
    const [first] = patients
    if (!first) {
      this.patients.makeCurrent(null, why)
      this.storage.set(MEMORY.CURRENT_CUSTOM_PATIENT, {})
      return
    }
    for (const patient of patients) patient.PATIENT_CARD = oneCardPerNumber(cardsOf(patient))
    // A child's stand-in for an ID number holds no date.
    first.DATE_OF_BIRTH = birthDateOf(first.ID_NO ?? '') || first.DATE_OF_BIRTH
    if (first.USER_ID) memory.apply(MEMORY.CURRENT_USER_RECORD, 'USER_ID', first.USER_ID)

    const cards = patients.flatMap((patient) => patient.PATIENT_CARD ?? [])
    const card = first.PATIENT_CARD?.length
      ? cardInUse(cardsOf(first))
      : cards.filter(({ CARD_NO }) => CARD_NO && isSameId(CARD_NO, first.CARD_NO)).pop()
    this.patients.makeCurrent(first, why, () => card ?? {})
    this.signIn()
  }

  private signIn() {
    if (this.memory.get(MEMORY.URL_INFO_HOSPITAL) && this.login.isQrNoSign === 1) this.login.isQrNoSign = 0
    else this.autoSign.autoSign()
  }

  // The next screen

  /** Somebody sees a login screen, or waits for what they have tapped. */
  private get isAwaited() {
    return this.gate.isUnseen || LOGIN_SCREENS.includes(this.router.name)
  }
  /** A login without a screen may have been asked for on another one than the user waits on. */
  private leadOn(action: () => void) {
    if (this.isAwaited || this.router.shown?.isOutdated) wherever(action)
    else action()
  }

  goOnIfAwaited() {
    this.leadOn(() => this.isAwaited && this.afterLoginOperation())
  }

  private route() {
    const { login, authentication } = this
    const { isWeiXinReqFlag, isShortMesReqFlag } = login
    const { wxForward, wxPushType } = login.wxParamObj
    const target = login.target ?? login.purpose.target
    login.target = undefined
    if (login.hasMovedOn) {
      login.forgetLink()
      this.afterLoginOperation()
    } else if (isWeiXinReqFlag > 0 && wxForward === 'consult_doctor_list' && wxPushType) {
      login.isWeiXinReqFlag = 0
      this.openConsultDoctors()
    } else if (isWeiXinReqFlag === 1) {
      this.wxReqRedirectPage()
    } else if (isWeiXinReqFlag === 2) {
      login.isWeiXinReqFlag = 0
      this.leadTo(HOME)
    } else if (isShortMesReqFlag > 0) {
      login.isShortMesReqFlag = 0
      if (isShortMesReqFlag === 2) this.afterLoginOperation()
      else this.leadTo(isShortMesReqFlag === 1 ? 'index_hosp' : HOME)
    } else if (authentication.smRegFlag === 1) {
      authentication.smRegFlag = 0
      this.leadTo('index_hosp')
    } else if (target) {
      if (this.router.states.get(target.state)) this.leadTo(target.state, target.record)
      else this.leadTo(HOME)
    } else this.afterLoginOperation()
  }

  wxReqRedirectPage() {
    const { login } = this
    const { wxForward: target = '', wxRecord } = login.wxParamObj
    login.isWeiXinReqFlag = 0
    if (target === 'patient_card_records') {
      this.recharge.getRecordModule((state) => this.leadTo(state))
    } else if (target === 'medication_push' && login.wxParamObj.wxZenthMsgType) {
      this.leadTo('message->MAIN_TAB')
    } else {
      if (SAME_NAMED_TARGETS.includes(target)) this.leadTo(target, wxRecord)
      else this.leadTo(LINK_TARGETS[target] ?? HOME)
    }
  }

  private openConsultDoctors() {
    const { wxDeptCode = '0', wxPushType = this.launch.pushType } = this.login.wxParamObj
    const dept = this.consultations.deptList.find(({ code }) => code === wxDeptCode)
    const operation = CONSULT_PUSHES[wxPushType ?? '']
    if (operation) this.appScope.OperationMonitor?.record(operation, 'consult_doctor_list')
    const opened: Opened['consult_doctor_list'] = {
      doctorTypeTmp: 'ALL',
      defaultDept: { code: wxDeptCode, name: wxDeptCode === '0' ? '全部科室' : dept?.name },
    }
    this.leadTo('consult_doctor_list', opened)
  }

  afterLoginOperation() {
    const { login } = this
    if (isCode(this.current.user.USER_TYPE, 1)) {
      const content = this.i18n.get('login.superLoginInfo', '您当前登录的用户为超级用户！')
      this.message.broadcast({ content })
    }
    // The home tab counts when it is entered; this time the patient may have come later.
    if (login.isAutoLogin || !this.home.isSyncHospitalData || this.router.name === HOME) {
      const hasGroups = this.appScope.IS_SHELL_LOAD && this.storage.get(STORAGE.PATIENTS_GROUP_SWITCH)
      if (hasGroups) this.groupMessages.loadUnreadMessageNum()
      else this.home.loadMessageNum()
    }
    if (this.gate.isUnFinash) this.finishGate()
    else {
      const next = login.toLoginAfter
      login.toLoginAfter = undefined
      if (next) next()
      // A login without a screen may end while the user is about to log in by hand.
      else if (this.router.name === 'login') this.afterLogin()
      // The screen on show was built for the person before.
      else if (this.router.shown?.isOutdated) this.router.goTo(this.router.name)
    }
  }

  private finishGate() {
    this.login.toLoginAfter = undefined
    this.gate.doFinashIfNeed({ onBefore: () => this.leaveLoginScreens() })
  }

  /** Back from the next screen skips the login; a login without a screen left nothing to skip. */
  private leaveLoginScreens() {
    const { router } = this
    if (!PASSED_SCREENS.includes(router.name)) return
    const behind = router.entries.slice(0, router.index).reverse()
    const others = behind.findIndex(({ state }) => !PASSED_SCREENS.includes(state.name))
    router.makeBehindCurrent(1 + (others < 0 ? behind.length : others))
  }
  private leadTo(state: string, record?: Params) {
    this.login.toLoginAfter = undefined
    this.leaveLoginScreens()
    this.openTarget(state, record)
  }
  private openTarget(state: string, record?: Params) {
    const screen = this.router.shown?.scope
    if (screen instanceof TransitScreen) screen.leadTo(state, record)
    else this.router.goTo(state, record)
  }

  afterLogin() {
    const { login } = this
    const { purpose } = login
    this.leaveLoginScreens()
    if (purpose.insuranceUrl) this.recordRiskOperation('loginFromInsurance', 'login', purpose.insuranceUrl)
    this.goOnFor(purpose)
  }

  goOnFor({ booking, insuranceUrl }: LoginPurpose = {}) {
    if (booking)
      this.router.go(isSameDay(booking.selSchedule) ? 'regist_confirm' : 'appoint_confirm', booking)
    else if (insuranceUrl) this.goRiskWithUserInfo(insuranceUrl)
    else this.router.go(HOME)
  }

  recordRiskOperation(name: string, page: string, address = '') {
    const kinds = { advertisement: 'Adv', submenu: 'Submenu', article: 'Article' }
    const [, ending = ''] = Object.entries(kinds).find(([kind]) => address.includes(kind)) ?? []
    this.appScope.OperationMonitor?.record(name + ending, page, true)
  }

  /** The address gets the user's name, ID number and phone: only the insurer's own pages may have them. */
  goRiskWithUserInfo(address?: string) {
    if (!address) return
    if (!isInsurancePage(address, DeploymentConfig.INSURANCE_HOSTS)) return void this.router.go(HOME)
    openOutside(this.home.getRiskUrl(address, this.current.user), {
      returnTo: HOME,
      frame: (url) => this.router.go('insuranceWeb', { url }),
    })
  }

  backToHome() {
    const { login, router } = this
    login.toLoginAfter = undefined
    login.forgetLink()
    this.gate.giveUp()
    if (router.wayBack) router.wayBack()
    else if (!router.back()) router.go(HOME)
  }

  redirectToLoginPage() {
    const onBack = () => void this.router.go(HOME)
    if (this.router.name !== 'login') this.router.go('login', { onBack })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AfterLoginService: AfterLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.login.after.service')
  .type('service')
  .name('AfterLoginService')
  .params([
    'Current',
    'LoginService',
    'HttpServiceBus',
    'CacheServiceBus',
    'Router',
    'AppScope',
    'VumoMessageService',
    'VumoI18nService',
    'AccountAuthenticationService',
    'HospitalSelectorService',
    'CustomPatientService',
    'HomeService',
    'PatientsGroupMessageService',
    'AppointmentAutoSignService',
    'ConsultDoctorListService',
    'PatientCardRechargeService',
    'UserFilterDef',
  ])
  .action((...services) => new AfterLoginService(...services))
  .build()
