import type { CacheServiceBus } from '@/app/CacheServiceBus'
import type { CurrentUserRecord } from '@/common/records'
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
  tabsControllerScope: (Scope & { loginState?: string }) | null = null
  hasNetRecord: unknown = false
  IS_MDT_PATIENT: string | number = 0
  MDT_AND_RPP: unknown = 'NONE'
  second?: number
  task?: Timer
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

  autoLoad() {}
  logoff() {}
  loginOff() {}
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
