import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CurrentUserRecord } from '@/common/records'
import { textsOf } from '@/common/text'
import { LoginService } from '@/modules/business/login/LoginService'
import { RsaUtilService } from '@/modules/business/login/RsaUtilService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { enterFromPartner } from './partner_login'

const MEMORY = CACHE_CONSTANTS.MEMORY_CACHE

interface DirectoryUser {
  USER_CODE?: string
  [field: string]: unknown
}

/** Login of the phone-directory partner's user. */
export class HomeForQuillonService {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly rsa: RsaUtilService,
    private readonly login: LoginService,
  ) {}

  FormQuillonToRegisterOrLogin(
    mobile?: string,
    userId?: string,
    email?: string,
    account?: string,
    password?: string,
    publicServiceType?: string,
    openId?: string,
  ) {
    // The partner's account comes with its launches.
    if (!account || !password) return
    const memory = this.caches.getMemoryCache()
    memory.set(MEMORY.CURRENT_USER_SOURCE, 1)
    memory.set(MEMORY.CURRENT_USER_ID_FROM_QUILLON, userId)
    memory.set(MEMORY.CURRENT_USER_OPEN_ID, openId)
    memory.set(MEMORY.CURRENT_USER_PUBLIC_SERVER_TYPE, publicServiceType)
    this.loginAutoForQuillon({
      USER_CODE: mobile,
      USER_SOURCE: 1,
      CO_USERCODE: userId,
      EMAIL: email,
      SEX: 1,
      PUBLIC_SERVICE_TYPE: publicServiceType,
      OPEN_ID: openId,
      P_USER_CODE: account,
      P_PASSWORD: this.rsa.getRsaResult(password),
    })
  }

  loginAutoForQuillon(user: DirectoryUser) {
    const { login } = this
    const TOKEN = this.caches.getMemoryCache().get(MEMORY.TOKEN_4_FULL_CHECK)
    login.connectSilently<CurrentUserRecord | null>({
      url: '/user/action/LoginAction.jspx',
      params: { op: 'loginForQuillon', postdata: { ...user, TOKEN } },
      onSuccess: ({ success, message, data }) => {
        if (!success) {
          const content = message || textsOf('commonText')('refusedTips', '暂时无法办理，请稍后再试')
          return void this.message.message({ title: '提示', content, okText: '知道了' })
        }
        if (!data) return login.login(user.USER_CODE ?? '')
        enterFromPartner(login, data, user.USER_CODE ?? '', () => login.queryUserHospital())
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HomeForQuillonService: HomeForQuillonService
  }
}

VumoModule()
  .group('vumo.helvaran.homeforquillon.service')
  .type('service')
  .name('HomeForQuillonService')
  .params(['CacheServiceBus', 'VumoMessageService', 'RsaUtilService', 'LoginService'])
  .action((...services) => new HomeForQuillonService(...services))
  .build()
