import { isCode } from '@/common/flags'
import { whileHere } from '@/common/navigation'
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CodeReply } from '@/common/Countdown'
import { forgetPerson, noteLogin } from '@/common/person'
import type { CurrentUserRecord } from '@/common/records'
import type { Injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { LoginService } from '../login/LoginService'
import { RsaUtilService } from '../login/RsaUtilService'
import { CenterUtilService } from './CenterUtilService'

const { MEMORY_CACHE: MEMORY } = CACHE_CONSTANTS
const LOGIN = '/user/action/LoginAction.jspx'

/** Who may allow an administrator to act as another account. */
export interface AuthorizedPerson {
  PHONE_NUMBER: string
  NAME?: string
}
interface LoginData {
  phoneNumber: string
  securityCode: string
  userCode: string
}

/** Lets an administrator act as another account; every request says who it is that acts. */
export class AdministratorLoginService {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly i18n: VumoI18nService,
    private readonly rsa: RsaUtilService,
    private readonly checks: CenterUtilService,
    private readonly login: LoginService,
    private readonly router: Router,
    private readonly services: Injector,
  ) {}

  private get memory() {
    return this.caches.getMemoryCache()
  }
  get isAdministrator() {
    return this.current.isLoggedIn && isCode(this.current.user.USER_TYPE, 2)
  }

  queryAuthorizedPerson(onReply: (reply: ServerResult<AuthorizedPerson[] | null>) => void) {
    this.http.connect<AuthorizedPerson[] | null>({
      url: LOGIN,
      params: { op: 'queryManagerInfo' },
      refusal: 'TOAST',
      onSuccess: onReply,
    })
  }

  sendRegCheckCodeActionC(
    phone: string,
    onSent: (reply: ServerResult<CodeReply | null>) => void,
    onSettled?: () => void,
  ) {
    this.http.connect<CodeReply | null>({
      url: '/user/action/DataValidationActionC.jspx',
      params: {
        op: 'sendRegCheckCodeActionC',
        messageType: 2,
        PHONE_NUMBER: this.rsa.getRsaResult(phone),
        modId: 10001,
        VALID_TYPE: 1,
        businessType: '0',
      },
      refusal: 'TOAST',
      onSuccess: onSent,
      onSettled,
    })
  }

  doLogin(data: LoginData, afterLogin: () => void) {
    const { checks, login } = this
    const noPhone = this.i18n.get('add_patient_info.phoneNotNull', '手机号不能为空！')
    if (!checks.isDataBlankAndHint(data.phoneNumber, noPhone)) return
    if (!checks.validateCheckCode(data.securityCode)) return
    if (!checks.isDataBlankAndHint(data.userCode, '用户账号不能为空！')) return
    login.toLoginAfter = afterLogin
    login.onTestBtnBtnTap()
    this.requestLogin(data)
  }

  requestLogin({ phoneNumber, securityCode, userCode }: LoginData) {
    const administrator = this.current.user.USER_ID
    this.http.connect<CurrentUserRecord | null>({
      url: LOGIN,
      params: {
        op: 'loginUserBySuper',
        USER_SOURCE: this.memory.get(MEMORY.CURRENT_USER_SOURCE),
        USER_ID: administrator,
        USER_CODE: userCode,
        PHONE_NUMBER: phoneNumber,
        SECURITY_CODE: securityCode,
      },
      refusal: 'TOAST',
      refusalText: this.i18n.get('login.noInternet', '网络不给力，请稍后重试！'),
      // Nobody becomes somebody else on another screen.
      onSuccess: whileHere(({ data }) => {
        this.memory.set(MEMORY.CHECK_USER, administrator)
        if (!data) return
        this.saveUserInfoToCacheHelvApp(data)
        this.login.getSelectCustomInfo()
      }),
    })
  }

  /** What the device remembers stays the administrator's. */
  saveUserInfoToCacheHelvApp(record: CurrentUserRecord) {
    const { memory } = this
    noteLogin()
    forgetPerson(this.services.services)
    this.router.forgetHistory()
    memory.remove(MEMORY.CURRENT_CARD_INFO)
    memory.remove(MEMORY.CURRENT_CUSTOM_PATIENT)
    memory.set(MEMORY.IS_LOGIN, true)
    memory.set(MEMORY.CURRENT_USER_RECORD, record)
    memory.set(MEMORY.CURRENT_RAZ_USER_TYPE, record.USER_TYPE)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AdministratorLoginService: AdministratorLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.center.administrator_login.service')
  .type('service')
  .name('AdministratorLoginService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoI18nService',
    'RsaUtilService',
    'CenterUtilService',
    'LoginService',
    'Router',
    'Injector',
  ])
  .action((...services) => new AdministratorLoginService(...services))
  .build()
