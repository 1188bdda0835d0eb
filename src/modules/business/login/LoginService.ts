import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { ConnectOptions } from '@/app/HttpServiceBus'
import { LOGIN_ENDED, type LoginEnded } from '@/app/HttpServiceBusService'
import { DOCTOR_ROLE } from '@/app/tabs'
import { endLogin, forgetPerson } from '@/common/person'
import type { Code, CurrentUserRecord, HospitalRow, UrlInfoParams } from '@/common/records'
import { HospitalService } from '@/modules/business/hospital/HospitalService'
import type { Injector } from '@/screen_framework/injector'
import type { SlotChoice } from '@/modules/business/appointment/booking'
import type { Params, Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import type { FilterDef } from '@/vumo_framework/FilterChainInvoker'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Timer } from '@/vumo_framework/VumoUtilsService'
import { AccountAuthenticationService } from './AccountAuthenticationService'
import { AfterLoginService } from './AfterLoginService'
import { CredentialService } from './CredentialService'
import type {
  LinkReply,
  LoginCredentials,
  LoginKind,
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

/**
 * Logs the account in and out. Here lies what the screens of a login hand each other; the work is done by one
 * service for each step of it.
 */
export class LoginService extends Live {
  userInfo = { user: '', password: '' }
  thirdUserInfo: ThirdUserInfo = {}
  toLoginAfter?: (kind?: string) => void
  isAutoLogin?: boolean
  isAutoPwdLogin?: boolean
  /** What follows the login: "-1" home, "2" role page, "3" centre tab, "4" a booking, "5" an insurance page. */
  frontPage = ''
  /** What "4" goes on with. */
  booking?: SlotChoice
  insuranceUrl?: string
  toFindPwdFrontPage = '-1'
  toRegistFrontPage?: string
  /** Mode that the login screen sets up next: "1" password, "0" SMS code. */
  isQuickLogin = '0'
  isFromFiler = false
  isDefaultLogin?: boolean
  /** The gate that `isFromFiler` speaks of. */
  UserFilterDef?: FilterDef
  isFromRequest = false
  /** Which path has started the silent login: 1 the hospital list, 2 the tab bar or a gate. */
  autoLoginFlag?: number
  /** Whether a login without a screen is under way; a gate waits for it, but not for one that has failed. */
  silentLogin: 'none' | 'running' | 'failed' = 'none'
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
  isMessageSkip = false
  skipRoute?: string
  /** What that state is opened with. */
  skipRecord?: Params
  registByPhone = 0
  isAfterConsultInfo = 0
  isShowRegist = true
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
    appScope.listen({
      on: LOGIN_ENDED,
      action: ({ asksToLogIn }: LoginEnded) => {
        this.loginOff()
        this.isFromRequest ||= asksToLogIn
      },
    })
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
  login(user: string, record?: CurrentUserRecord | null) {
    this.userInfo.user = user
    this.showName(record?.NAME || this.i18n.get('login.selectCard', '选择就诊卡'))
  }
  /** Logs in an account that the server named without credentials. */
  takeOverLogin(record: CurrentUserRecord) {
    this.saveUserInfoToCacheHelvApp(record, '', 0)
    if (!record.ID_NO) this.authentication.isAuthSuccess = '0'
  }

  /** The one way to log off, for everybody: nothing of the person stays, remembered credentials included. */
  logoff({ keepsRecord = false } = {}) {
    const { wasSomebodyHere } = this
    this.request.outdateSilentLogin()
    // The address that opened the app must not log the user in again.
    this.silentLogin = 'failed'
    this.isMessageSkip = false
    this.skipRecord = undefined
    this.forgetLink()
    endLogin(this.caches)
    this.frontPage = '-1'
    this.userInfo = { user: '', password: '' }
    this.thirdUserInfo = {}
    this.isFromFiler = false
    this.isDefaultLogin = false
    this.forgetSession(wasSomebodyHere, keepsRecord)
  }
  /** `keepsRecord`: the screen on show logs off to let somebody else in, and still needs what it was opened with. */
  loginOff(options?: { keepsRecord?: boolean }) {
    this.logoff(options)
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
  private forgetSession(wasSomebodyHere: boolean, keepsRecord = false) {
    // Without a login there is only what the next one may be for.
    if (wasSomebodyHere) {
      forgetPerson(this.services.services)
      this.router.forgetHistory({ keepsRecord })
    }
    this.retUserInfo = undefined
    this.IS_MDT_PATIENT = 0
    this.MDT_AND_RPP = 'NONE'
    this.hospitals.hasLogin = false
    if (Number(this.appScope.ROLE_CODE) === DOCTOR_ROLE) this.appScope.ROLE_CODE = null
    Object.assign(this.appScope, { unreadImMessageCount: 0, unreadMessageCount: 0, noticeNum: 0 })
    this.showName(this.i18n.get('login.noLogin', '未登录'))
    this.logOutNIM()
    this.logoutRongLian()
    this.hasNetRecord = false
  }

  /** Something that needs a login goes on with the next one. Who left the login screen has given it up. */
  get isGateWaiting() {
    return this.isFromFiler && !!this.UserFilterDef?.isUnFinash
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
    this.silentLogin = this.cache.get(MEMORY.IS_LOGIN) ? 'none' : 'failed'
    if (this.silentLogin === 'failed' && this.isGateWaiting) this.redirectToLoginPage()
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

  /** Without credentials the next start does not log in by itself. */
  saveUserInfoToCacheHelvApp(
    record: CurrentUserRecord,
    credentials: LoginCredentials | '',
    kind?: LoginKind | 0,
  ) {
    this.enter(record, credentials || {}, kind || '0')
    this.credentials.remember(credentials || {}, kind || '0')
  }
  saveUserInfoToCache(record: CurrentUserRecord, user: string, _password?: string) {
    this.enter(record, { user }, '0')
    this.cache.set(MEMORY.CURRENT_USER, user)
  }
  private enter(record: CurrentUserRecord, credentials: LoginCredentials, kind: LoginKind) {
    const { wasSomebodyHere } = this
    this.request.outdateSilentLogin()
    if (this.credentials.forgetOthers(record, credentials, kind)) this.forgetSession(wasSomebodyHere)
    this.storageCache.set(STORAGE.USER_ID, record.USER_ID)
    this.cache.set(MEMORY.IS_LOGIN, true)
    this.cache.set(MEMORY.CURRENT_USER_RECORD, record)
  }

  /** What a partner lets the app remember. */
  saveUserInfo({ user, pwd, rememberPwd, autoLogin }: PartnerChoice) {
    this.storageCache.set(STORAGE.REMEMBER_PWD, rememberPwd)
    this.storageCache.set(STORAGE.AUTO_LOGIN, autoLogin)
    this.userInfo.user = user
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
  messageAutoLogin(reply: LinkReply, route?: string, hospitalId?: string) {
    this.silent.messageAutoLogin(reply, route, hospitalId)
  }
  /** Logs in an account that the server named; its hospital and patient are chosen before the route opens. */
  logInAndOpen(record: CurrentUserRecord, route?: string, hospitalId?: string, opened?: Params) {
    this.silent.logInAndOpen(record, route, hospitalId, opened)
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
  selectHospital(hospitalId?: string) {
    return this.after.selectHospital(hospitalId)
  }
  selectHospitalAll(
    id: string,
    name: string,
    address: string | undefined,
    provinceCode: string,
    provinceName: string,
    cityCode: string,
    cityName: string,
    row: HospitalRow,
  ) {
    this.after.selectHospitalAll(id, name, address, provinceCode, provinceName, cityCode, cityName, row)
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
  /** Where a plain login from the login screen leads. */
  afterLogin() {
    this.after.afterLogin()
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
  logOutNIM() {
    this.messaging.logOutNIM()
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
