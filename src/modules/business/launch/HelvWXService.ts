import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { CurrentUserRecord, UrlInfoParams } from '@/common/records'
import { LoginService } from '@/modules/business/login/LoginService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const MEMORY = CACHE_CONSTANTS.MEMORY_CACHE

/** For the page that hosts the app: logs a user in by the open id of the launch address. */
export class HelvWXService {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly login: LoginService,
  ) {}

  loginForWX(launch: UrlInfoParams) {
    const { login } = this
    const memory = this.caches.getMemoryCache()
    login.connectSilently<CurrentUserRecord | null>({
      url: '/user/action/LoginAction.jspx',
      params: {
        op: 'WXLogin',
        userSource: memory.get(MEMORY.CURRENT_USER_SOURCE),
        PUBLIC_SERVICE_TYPE: launch.PublicServiceType,
        OPEN_ID: launch.openid,
        TOKEN: memory.get(MEMORY.TOKEN_4_FULL_CHECK),
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        if (!data) return login.login('')
        login.takeOverLogin(data, () => {
          login.login(login.getLocalUserInfo().user, data)
          login.savaPushUserId(data)
          login.queryUserHospital()
          login.checkUserIsWhite(data.USER_ID)
        })
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HelvWXService: HelvWXService
  }
}

VumoModule()
  .group('vumo.helvaran.helvwx.service')
  .type('service')
  .name('HelvWXService')
  .params(['CacheServiceBus', 'LoginService'])
  .action((...services) => new HelvWXService(...services))
  .build()
