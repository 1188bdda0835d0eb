import type { CacheServiceBus } from '@/app/CacheServiceBus'
import type { CurrentUserRecord, HospitalRow, UrlInfoParams } from '@/common/records'
import { Live, type Scope } from '@/screen_framework/scope'
import type { FilterDef } from '@/vumo_framework/FilterChainInvoker'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Timer } from '@/vumo_framework/VumoUtilsService'

/** A WeChat or QQ authorisation in use. */
export interface ThirdUserInfo {
  AUTHS_CODE?: string
  AUTHS_NAME?: string
  U_ID?: string
  AUTHS_SEX?: string | number
  HEAD_IMG_URL?: string
  /** "0" WeChat, "1" QQ. */
  THIRD_LOGIN_TYPE?: string
  ENCRY_AUTHS_CODE?: string
  USER_ID?: string
  PHONE_NUMBER?: string
  IS_NEW_APP_USER?: string | number
}

/** A message link of the messaging app. */
export interface WxParamObj {
  wxForward?: string
  wxUserId?: string
  wxUserVsId?: string
  wxUserSource?: string
  wxOpenId?: string
  wxPatientType?: string
  wxHospitalId?: string
  wxZenthMsgType?: string
  wxDeptCode?: string
  wxPushType?: string
}

/** An SMS report link. */
export interface SmParamObj {
  smHospitalId?: string
  smUserVsId?: string
  smUserId?: string
  smName?: string
}

/** "0" password, "1" SMS code, "2" WeChat or QQ authorisation. */
export type LoginKind = '0' | '1' | '2'

/** What a user logs in with; a login that the server handed over has none. */
export interface LoginCredentials extends ThirdUserInfo {
  user?: string
  pwd?: string
  pwdAndSalt?: string
  phone?: string
  checkCode?: string
  checkCodeAndSalt?: string
}

/** The data of a message link's reply. */
export interface LinkReply {
  userData?: CurrentUserRecord
}

/** What the patient-data pages register an account and its patient with. */
export interface NewPatient {
  PHONE_NUMBER?: string
  ID_NO?: string
  NAME?: string
  REGISTER_SOURCE?: string | number
  OPEN_ID?: string
  CHECK_CODE?: string
  isCheckSecurityCode?: string | number
  DATE_OF_BIRTH?: string
  SEX?: string | number
  IS_CHILD?: string | number
  guideNum?: string
  isAutoInput?: string | number
}

/** The account of the messaging service. */
export interface MessagingAccount {
  appkey: string
  yxUser: string
  yxToken: string
  userPetname?: string | null
  /** What the accounts of doctors begin with. */
  doctorAppId?: string
}

export interface OpenIdReply {
  loginUser?: CurrentUserRecord
}

/** Logs the account in and out and holds what the screens of a login hand each other. */
export class LoginService extends Live {
  userInfo = { user: '', password: '' }
  thirdUserInfo: ThirdUserInfo = {}
  toLoginAfter?: (kind?: string) => void
  isAutoLogin?: boolean
  isAutoPwdLogin?: boolean
  /** What follows the login: "-1" home, "2" role page, "3" centre tab, "4" a booking, "5" an insurance page. */
  frontPage = ''
  insuranceUrl?: string
  toFindPwdFrontPage = '-1'
  toRegistFrontPage?: string
  /** Mode that the login screen sets up next: "1" password, "0" SMS code. */
  isQuickLogin = '0'
  isFromFiler = false
  isDefaultLogin?: boolean
  UserFilterDef?: FilterDef
  isFromRequest = false
  /** Which path has started the silent login: 1 the hospital list, 2 the tab bar or a gate. */
  autoLoginFlag?: number
  /** Stored by the tab bar. */
  UpdateUserService?: { convertIdNo(idNo?: string): string | undefined }
  tabsControllerScope: (Scope & { loginState?: string }) | null = null
  hasNetRecord: unknown = false
  IS_MDT_PATIENT: string | number = 0
  MDT_AND_RPP: unknown = 'NONE'
  /** The countdown of a locked account, and the login button that shows it. */
  second?: number
  task?: Timer
  loginButton = { isLocked: false, text: '登  录' }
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
  registByPhone = 0
  isAfterConsultInfo = 0
  isShowRegist = true
  fromVarnel?: boolean
  REGISTER_INFO = {
    HOSPITAL_ID: '',
    DEPT_CODE: '',
    DOCTOR_CODE: '',
    IS_RECORD_REGISTER: 0,
    REGISTER_SOURCE: 0,
  }

  constructor(private readonly caches: CacheServiceBus) {
    super()
  }

  get cache() {
    return this.caches.getMemoryCache()
  }
  get storageCache() {
    return this.caches.getStorageCache()
  }

  // Logging in and out

  /** Interactive login; `afterLogin` gets "2" for a WeChat or QQ account that is bound to no user yet. */
  doLogin(credentials?: LoginCredentials | null, afterLogin?: (kind?: string) => void, kind?: LoginKind) {}
  requestLogin(credentials: LoginCredentials, kind: LoginKind | undefined, isSilent: boolean) {}
  /** One tick of a locked account's countdown. */
  setBtnState() {}
  /** Ends the countdown and frees the button: for entering and leaving the login screen. */
  stopLock() {}
  /** Tells the server and the partner's tab bar nothing: only notes who logged in. */
  login(user: string, record?: CurrentUserRecord | null) {}
  /** Logs in an account that the server named without credentials. */
  takeOverLogin(record: CurrentUserRecord) {}
  logoff() {}
  /** Forgets everything of the present user, remembered credentials included. */
  loginOff() {}
  setPatientName(name?: string) {}
  onTestBtnBtnTap() {}
  savaPushUserId(record: CurrentUserRecord) {}
  savaPushUserIdToYun(record: CurrentUserRecord, userId: string, channelId: string, deviceType: string) {}
  checkUserIsWhite(userId?: string) {}

  // Remembered credentials: kept encrypted only

  saveUserInfoToCacheHelvApp(
    record: CurrentUserRecord,
    credentials: LoginCredentials | '',
    kind?: LoginKind | 0,
  ) {}
  saveUserInfoToCache(record: CurrentUserRecord, user: string, password?: string) {}
  saveUserInfo(remembered: { user: string; pwd: string; rememberPwd: boolean; autoLogin: boolean }) {}
  getLocalUserInfo(): { user: string; pwd: string } {
    return { user: '', pwd: '' }
  }
  /** The one way to write a remembered user name or phone and password; an empty text forgets it. */
  rememberUser(user: string) {}
  rememberPassword(password: string) {}
  /** An SMS code for the next silent login. */
  rememberCode(code: string) {}

  // Login without a screen

  autoLoad() {}
  wxReqUserCheck() {}
  autoLoginByOpenId() {}
  queryUserInfoByOpenId(
    showLoading: boolean,
    openId: string,
    token: string | null,
    onData: (data?: OpenIdReply) => void,
  ) {}
  goToAutoLogin(record: CurrentUserRecord) {}
  addRecord(launch: UrlInfoParams) {}
  messageAutoLogin(reply: LinkReply, route?: string, hospitalId?: string) {}
  autoRegisterAndLogin(patient: NewPatient, route?: string, hospitalId?: string) {}
  submitUserAndPatient(
    patient: NewPatient,
    hospitalId: string | undefined,
    onUser: (record: CurrentUserRecord) => void,
  ) {}

  // After a login: hospital, patient, card and next screen

  handleSelectHos(record: CurrentUserRecord) {}
  /** True when a switch of hospital has been started. */
  selectHospital(hospitalId?: string): boolean {
    return false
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
  ) {}
  selectHospitalFromMessage(hospitalId: string, reply: LinkReply): boolean {
    return false
  }
  handleSelectPatient() {}
  filterUserHospitalId(
    output: HospitalRow[],
    userType: string | number,
    list: { HOSPITAL_ID: string; HOSPITAL_NAME: string }[],
  ) {}
  getSelectCustomInfo() {}
  queryUserHospital() {}
  wxReqRedirectPage() {}
  afterLoginOperation() {}
  /** Where a plain login from the login screen leads. */
  afterLogin() {}
  recordRiskOperation(name: string, page: string, address?: string) {}
  goRiskWithUserInfo(address?: string) {}
  /** Leaves the login screen without a login. */
  backToHome() {}
  redirectToLoginPage() {}

  // Messaging and video kit

  getIMLoginInfo() {}
  getIMUserInfo() {}
  loginNIM(account: MessagingAccount) {}
  logOutNIM() {}
  onDisconnect(state: number) {}
  loginTY(record?: CurrentUserRecord | null) {}
  logoutRongLian() {}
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
  .params(['CacheServiceBus'])
  .action((...services) => new LoginService(...services))
  .build()
