import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { ConnectOptions } from '@/app/HttpServiceBus'
import { LOGIN_ENDED } from '@/app/HttpServiceBusService'
import { UserFilterDef } from '@/app/filters/UserFilterDef'
import { DOCTOR_ROLE } from '@/app/tabs'
import { useUpLink } from '@/app/launch_address'
import { isSameId } from '@/common/flags'
import { late } from '@/common/late'
import { endLogin, forgetPerson, type LogoffOptions, noteLogin } from '@/common/person'
import type { Code, CurrentUserRecord, HospitalRow, UrlInfoParams } from '@/common/records'
import type { HospitalSwitch } from '@/modules/business/hospital/HospitalSelectorService'
import { HospitalService } from '@/modules/business/hospital/HospitalService'
import { answerNow, checkLogin, wherever } from '@/screen_framework/answers'
import type { Injector } from '@/screen_framework/injector'
import type { Params, Router, View } from '@/screen_framework/router'
import type { RecordOf } from '@/screen_framework/states'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Timer } from '@/vumo_framework/VumoUtilsService'
import { AccountAuthenticationService } from './AccountAuthenticationService'
import { AfterLoginService } from './AfterLoginService'
import { CredentialService } from './CredentialService'
import { LOGIN_SCREENS } from './login_records'
import type {
  LinkReply,
  LoginCredentials,
  LoginKind,
  LoginPurpose,
  LoginTarget,
  MessagingAccount,
  NewPatient,
  OpenIdReply,
  SmParamObj,
  ThirdUserInfo,
  WxParamObj,
} from './login_records'
import { LoginDeviceService } from './LoginDeviceService'
import { LoginRequestService } from './LoginRequestService'
import { MessagingLoginService } from './MessagingLoginService'
import { SilentLoginService } from './SilentLoginService'

export type * from './login_records'

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS

/** Few people leave a payment open. */
const loosePayments = late('LoosePayments', () => import('@/modules/business/payment/LoosePayments'))

/**
 * Logs the account in and out. Here lies what the screens of a login hand each other; the work is done by one
 * service for each step of it.
 */
export class LoginService extends Live {
  thirdUserInfo: ThirdUserInfo = {}
  toLoginAfter?: (kind?: string) => void
  isAutoLogin?: boolean
  isAutoPwdLogin?: boolean
  /** Where a login without a screen leads. */
  target?: LoginTarget
  /** Which path has started the silent login: 1 the hospital list, 2 the tab bar or a gate. */
  autoLoginFlag?: number
  /** Whether a login without a screen is under way; a gate waits for it, but not for one that has failed. */
  silentLogin: 'none' | 'running' | 'failed' = 'none'
  /** The patient has opened another screen since a login without one began: nothing takes its place. */
  hasMovedOn = false
  private waitsOn?: View | null
  /** Whom the device has known since a login on this page. */
  private enteredAs?: Code | null
  hasNetRecord: Code | boolean = false
  IS_MDT_PATIENT: Code = 0
  MDT_AND_RPP: unknown = 'NONE'
  /** The countdown of a locked account, and the login button that shows it. */
  second?: number
  task?: Timer
  loginButton = { isLocked: false, text: '登  录' }
  /** From a login by hand until it is clear which hospital, patient and screen follow. */
  isEntering = false
  isWeiXinReqFlag = 0
  wxParamObj: WxParamObj = {}
  isShortMesReqFlag = 0
  smParamObj: SmParamObj = {}
  isHospitalEqualsCache = 0
  retUserInfo?: CurrentUserRecord
  isQrcodeSkip = 0
  isQrNoSign = 0
  isAfterConsultInfo = 0
  fromVarnel?: boolean
  REGISTER_INFO: Record<'HOSPITAL_ID' | 'DEPT_CODE' | 'DOCTOR_CODE', string | undefined> &
    Record<'IS_RECORD_REGISTER' | 'REGISTER_SOURCE', Code> = {
    HOSPITAL_ID: '',
    DEPT_CODE: '',
    DOCTOR_CODE: '',
    IS_RECORD_REGISTER: 0,
    REGISTER_SOURCE: 0,
  }

  constructor(
    private readonly caches: CacheServiceBus,
    private readonly appScope: AppScope,
    private readonly i18n: VumoI18nService,
    private readonly hospitals: HospitalService,
    private readonly authentication: AccountAuthenticationService,
    private readonly gate: UserFilterDef,
    private readonly credentials: CredentialService,
    private readonly request: LoginRequestService,
    private readonly device: LoginDeviceService,
    private readonly silent: SilentLoginService,
    private readonly after: AfterLoginService,
    private readonly messaging: MessagingLoginService,
    private readonly router: Router,
    private readonly services: Injector,
  ) {
    super()
    appScope.listen({ on: LOGIN_ENDED, action: () => this.loginOff() })
    // A page that sleeps hears of nothing until it is shown again.
    for (const event of ['storage', 'pageshow']) addEventListener(event, () => this.followOtherTabs())
    router.onChangeDone((state) => {
      if (this.waitsOn === undefined) return
      // The start opens the first screen by itself.
      this.waitsOn ??= router.shown
      this.hasMovedOn ||= this.waitsOn !== router.shown && !LOGIN_SCREENS.includes(state)
    })
  }

  /** What the login or the registration on show is for. */
  get purpose(): LoginPurpose {
    const { booking, insuranceUrl, target } = {
      ...this.router.opened('login'),
      ...this.router.opened('regist_user'),
      ...this.router.opened('appointmentRegisterPassword'),
    }
    return { booking, insuranceUrl, target }
  }

  get tabsControllerScope() {
    return this.appScope.tabBar
  }
  get cache() {
    return this.caches.getMemoryCache()
  }
  get storageCache() {
    return this.caches.getStorageCache()
  }

  // Logging in and out

  /** Interactive login; `afterLogin` gets "2" for a WeChat or QQ account that is bound to no user yet. */
  doLogin(credentials?: LoginCredentials | null, afterLogin?: (kind?: string) => void, kind?: LoginKind) {
    this.request.doLogin(credentials, afterLogin, kind)
  }
  requestLogin(credentials: LoginCredentials, kind: LoginKind | undefined, isSilent: boolean) {
    this.request.requestLogin(credentials, kind, isSilent)
  }
  /** One tick of a locked account's countdown. */
  setBtnState() {
    this.request.setBtnState()
  }
  endEntering() {
    if (!this.isEntering) return
    this.isEntering = false
    this.loginButton.isLocked = !!this.task
  }
  /** Ends the countdown and frees the button: for entering and leaving the login screen. */
  stopLock() {
    this.request.stopLock()
  }

  /** Only notes who has logged in; `doLogin` logs in. */
  login(_user: string, record?: CurrentUserRecord | null) {
    this.showName(record?.NAME || this.i18n.get('login.selectCard', '选择就诊卡'))
  }
  /** For whom a link, a partner or a messaging app has named: `onIn` follows once they are in. */
  takeOverLogin(record: CurrentUserRecord, onIn: () => void, isProved?: boolean) {
    this.silent.takeOverLogin(record, onIn, isProved)
  }
  whenAgreed(record: CurrentUserRecord, goOn: () => void) {
    this.silent.whenAgreed(record, goOn)
  }

  /** The one way to log off, for everybody: nothing of the person stays, remembered credentials included. */
  logoff(options: LogoffOptions = {}) {
    checkLogin()
    const { wasSomebodyHere } = this
    this.enteredAs = undefined
    this.request.outdateSilentLogin()
    // The address that opened the app must not log the user in again.
    this.silentLogin = 'failed'
    this.target = undefined
    this.forgetLink()
    if (!options.isOfEntry) useUpLink(this.cache.get(MEMORY.CURRENT_USER_OPEN_ID))
    endLogin(this.caches, options)
    this.thirdUserInfo = {}
    this.gate.giveUp()
    this.forgetSession(wasSomebodyHere, options)
  }
  loginOff(options?: LogoffOptions) {
    this.logoff(options)
  }

  /** Somebody else is to log in: back from there leads home, not to a screen of nobody. */
  changeUser(login?: RecordOf<'login'>, options?: LogoffOptions) {
    this.logoff(options)
    this.router.relabel(0, 'home->MAIN_TAB')
    wherever(() => this.router.go('login', login))
  }

  /** Another tab has logged this account off, or somebody else in. */
  private followOtherTabs() {
    const isSame = this.enteredAs === undefined || isSameId(this.enteredAs, this.idOnDevice)
    if (!isSame) this.changeUser(undefined, { isElsewhere: true })
  }
  private get idOnDevice() {
    return this.storageCache.get<Code>(STORAGE.USER_ID)
  }

  /** What a link was for is nobody else's business. */
  forgetLink() {
    this.isWeiXinReqFlag = 0
    this.wxParamObj = {}
    this.isShortMesReqFlag = 0
    this.smParamObj = {}
    Object.assign(this.authentication, { smRegFlag: 0, smRegName: '', smRegHospitalId: '0' })
  }

  private get wasSomebodyHere() {
    return !!this.cache.get(MEMORY.CURRENT_USER_RECORD)
  }

  /** What screens, logins outside the app and the last replies left of a person. */
  private forgetSession(wasSomebodyHere: boolean, { isOfEntry, isElsewhere }: LogoffOptions = {}) {
    // Without a login there is only what the next one may be for.
    if (wasSomebodyHere) {
      forgetPerson(this.services.services)
      this.router.forgetHistory({ keepsRecord: isOfEntry })
    }
    this.retUserInfo = undefined
    this.IS_MDT_PATIENT = 0
    this.MDT_AND_RPP = 'NONE'
    this.hospitals.hasLogin = false
    if (Number(this.appScope.ROLE_CODE) === DOCTOR_ROLE) this.appScope.ROLE_CODE = null
    Object.assign(this.appScope, { unreadImMessageCount: 0, unreadMessageCount: 0, noticeNum: 0 })
    this.showName(this.i18n.get('login.noLogin', '未登录'))
    // The device's chats are those of its account.
    this.logOutNIM(isElsewhere || isOfEntry)
    this.logoutRongLian()
    this.hasNetRecord = false
  }

  /** A login begins: without a screen of its own it may lead on only from where the patient is now. */
  begin({ isSilent }: { isSilent: boolean }) {
    this.waitsOn = isSilent ? this.router.shown : undefined
    this.hasMovedOn = isSilent && answerNow().hasLeft
  }

  /** Sends a login without a screen: its answer counts only while nobody else has logged in or out. */
  connectSilently<T, R extends object = object>(options: ConnectOptions<T, R>) {
    this.request.connectSilently(options)
  }
  get isLoggingInSilently() {
    return this.silentLogin === 'running'
  }
  /** A login without a screen has ended: a gate that waited for it in vain leads to the login screen. */
  silentLoginEnded() {
    if (this.silent.isAsking) return
    this.silentLogin = this.cache.get(MEMORY.IS_LOGIN) ? 'none' : 'failed'
    if (this.silentLogin === 'failed' && this.silent.resume()) return
    if (this.silentLogin === 'failed' && this.gate.isUnFinash) wherever(() => this.redirectToLoginPage())
  }

  private showName(name: string) {
    if (this.tabsControllerScope) this.tabsControllerScope.loginState = name
  }
  setPatientName(_name?: string) {}

  onTestBtnBtnTap() {
    this.device.onTestBtnBtnTap()
  }
  savaPushUserId(record: CurrentUserRecord) {
    this.device.savaPushUserId(record)
  }
  savaPushUserIdToYun(record: CurrentUserRecord, userId: string, channelId: string, deviceType: string) {
    this.device.savaPushUserIdToYun(record, userId, channelId, deviceType)
  }
  checkUserIsWhite(userId?: string) {
    this.device.checkUserIsWhite(userId)
  }

  // Who is logged in, and what the next start logs in with

  /** For who has typed their credentials, now or before: the next start logs in with them. */
  saveUserInfoToCacheHelvApp(record: CurrentUserRecord, credentials: LoginCredentials, kind?: LoginKind) {
    this.enter(record, credentials, kind ?? '0')
    this.credentials.remember(credentials, kind ?? '0')
  }
  /** Without credentials the next start logs in only with those that this account has left before. */
  saveUserInfoToCache(record: CurrentUserRecord) {
    this.enter(record, {}, '0')
    this.cache.set(MEMORY.CURRENT_USER, record.PHONE_NUMBER)
  }
  private enter(record: CurrentUserRecord, credentials: LoginCredentials, kind: LoginKind) {
    checkLogin()
    const { wasSomebodyHere } = this
    if (!isSameId(this.cache.get<CurrentUserRecord>(MEMORY.CURRENT_USER_RECORD)?.USER_ID, record.USER_ID))
      noteLogin()
    this.request.outdateSilentLogin()
    if (this.credentials.forgetOthers(record, credentials, kind)) this.forgetSession(wasSomebodyHere)
    this.storageCache.set(STORAGE.USER_ID, record.USER_ID)
    this.enteredAs = this.idOnDevice
    // Until now an administrator may have acted for somebody.
    this.cache.remove(MEMORY.CHECK_USER)
    this.cache.set(MEMORY.IS_LOGIN, true)
    this.cache.set(MEMORY.CURRENT_USER_RECORD, record)
    if (this.storageCache.get(STORAGE.PAYMENTS_BEGUN)) loosePayments((service) => void service.follow())
  }

  /** What a partner lets the app remember. */
  saveUserInfo({ user, pwd, rememberPwd, autoLogin }: PartnerChoice) {
    this.storageCache.set(STORAGE.REMEMBER_PWD, rememberPwd)
    this.storageCache.set(STORAGE.AUTO_LOGIN, autoLogin)
    this.rememberUser(user)
    if (rememberPwd) this.rememberPassword(pwd)
    else this.storageCache.remove(STORAGE.PWD)
  }
  getLocalUserInfo() {
    return { user: this.credentials.user, pwd: this.credentials.password }
  }
  /** The one way to write a remembered user name or phone, password and code; an empty text forgets it. */
  rememberUser(user: string) {
    this.credentials.rememberUser(user)
  }
  rememberPassword(password: string) {
    this.credentials.rememberPassword(password)
  }
  rememberCode(code: string) {
    this.credentials.rememberCode(code)
  }

  // Login without a screen

  autoLoad() {
    this.silent.autoLoad()
  }
  wxReqUserCheck() {
    this.silent.wxReqUserCheck()
  }
  autoLoginByOpenId() {
    this.silent.autoLoginByOpenId()
  }
  queryUserInfoByOpenId(
    showLoading: boolean,
    openId: string,
    token: unknown,
    onData: (data?: OpenIdReply) => void,
  ) {
    this.silent.queryUserInfoByOpenId(showLoading, openId, token, onData)
  }
  goToAutoLogin(record: CurrentUserRecord) {
    this.silent.goToAutoLogin(record)
  }
  addRecord(launch: UrlInfoParams) {
    this.silent.addRecord(launch)
  }
  messageAutoLogin(reply: LinkReply, route?: string, hospitalId?: string, userVsId?: string) {
    this.silent.messageAutoLogin(reply, route, hospitalId, userVsId)
  }
  /** Logs in an account that the server named; its hospital and patient are chosen before the route opens. */
  logInAndOpen(
    record: CurrentUserRecord,
    route?: string,
    hospitalId?: string,
    opened?: Params,
    isProved?: boolean,
  ) {
    this.silent.logInAndOpen(record, route, hospitalId, opened, isProved)
  }
  /** The same for who has scanned a code: its hospital becomes the current one. */
  logInByQrCode(record: CurrentUserRecord, route?: string, hospitalId?: string, opened?: Params) {
    if (hospitalId) this.isQrcodeSkip = 1
    this.logInAndOpen(record, route, hospitalId, opened)
  }
  autoRegisterAndLogin(patient: NewPatient, route?: string, hospitalId?: string, opened?: Params) {
    this.silent.autoRegisterAndLogin(patient, route, hospitalId, opened)
  }
  submitUserAndPatient(
    patient: NewPatient,
    hospitalId: string | undefined,
    onUser: (record: CurrentUserRecord) => void,
  ) {
    this.silent.submitUserAndPatient(patient, hospitalId, onUser)
  }

  // After a login: hospital, patient, card and next screen

  handleSelectHos(record: CurrentUserRecord) {
    this.after.handleSelectHos(record)
  }
  /** True when a switch of hospital has been started. */
  selectHospital(hospitalId?: string, how?: HospitalSwitch) {
    return this.after.selectHospital(hospitalId, how)
  }
  selectHospitalFromMessage(hospitalId: string, reply: LinkReply) {
    return this.after.selectHospitalFromMessage(hospitalId, reply)
  }
  handleSelectPatient() {
    this.after.handleSelectPatient()
  }
  filterUserHospitalId(
    output: HospitalRow[],
    userType: Code,
    list: { HOSPITAL_ID: string; HOSPITAL_NAME: string }[],
  ) {
    this.after.filterUserHospitalId(output, userType, list)
  }
  getSelectCustomInfo() {
    this.after.getSelectCustomInfo()
  }
  queryUserHospital() {
    this.after.getSelectCustomInfo()
  }
  wxReqRedirectPage() {
    this.after.wxReqRedirectPage()
  }
  afterLoginOperation() {
    this.after.afterLoginOperation()
  }
  /** For a login that brings its patient along: leads on whoever waits for it on another screen than the one it began on. */
  goOnIfAwaited() {
    this.after.goOnIfAwaited()
  }
  /** Where a plain login from the login screen leads. */
  afterLogin() {
    this.after.afterLogin()
  }
  /** Leads to what the login was for, else home. */
  goOnFor(purpose?: LoginPurpose) {
    this.after.goOnFor(purpose)
  }
  recordRiskOperation(name: string, page: string, address?: string) {
    this.after.recordRiskOperation(name, page, address)
  }
  goRiskWithUserInfo(address?: string) {
    this.after.goRiskWithUserInfo(address)
  }
  /** Leaves the login screen without a login. */
  backToHome() {
    this.after.backToHome()
  }
  redirectToLoginPage() {
    this.after.redirectToLoginPage()
  }

  // Messages and video calls

  getIMLoginInfo() {
    this.messaging.getIMLoginInfo()
  }
  getIMUserInfo() {
    this.messaging.getIMUserInfo()
  }
  loginNIM(account: MessagingAccount) {
    this.messaging.loginNIM(account)
  }
  logOutNIM(isElsewhere?: boolean) {
    this.messaging.logOutNIM(isElsewhere)
  }
  onDisconnect(state: number) {
    this.messaging.onDisconnect(state)
  }
  loginTY(record?: CurrentUserRecord | null) {
    this.messaging.loginTY(record)
  }
  logoutRongLian() {
    this.messaging.logoutRongLian()
  }
}

interface PartnerChoice {
  user: string
  pwd: string
  rememberPwd: boolean
  autoLogin: boolean
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    LoginService: LoginService
  }
}

VumoModule()
  .group('vumo.helvaran.login.service')
  .type('service')
  .name('LoginService')
  .params([
    'CacheServiceBus',
    'AppScope',
    'VumoI18nService',
    'HospitalService',
    'AccountAuthenticationService',
    'UserFilterDef',
    'CredentialService',
    'LoginRequestService',
    'LoginDeviceService',
    'SilentLoginService',
    'AfterLoginService',
    'MessagingLoginService',
    'Router',
    'Injector',
  ])
  .action((...services) => new LoginService(...services))
  .build()
