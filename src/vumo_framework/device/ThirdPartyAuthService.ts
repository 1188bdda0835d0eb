import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

/** A WeChat or QQ account as its app gives it. */
interface PlatformUserInfo {
  unionid?: string
  uid?: string
  name?: string
  iconurl?: string
  gender?: string
  /** 1 female, 0 male, 2 unknown. */
  sex?: number
  platform?: string
}

/** Asks another app who its user is. */
export class ThirdPartyAuthService {
  getPlatformInfo(kind: 'qqlogin' | 'wxlogin', onSuccess: OnDone<string | PlatformUserInfo>, onFail: OnFail) {
    const { device, umengSocial, ThirdPartyLogin } = plugins()
    const isQQ = kind === 'qqlogin'
    if (device?.platform === 'Android') umengSocial?.authorize(onSuccess, onFail, [isQQ ? 'QQ' : 'WeiXin'])
    else if (isQQ) ThirdPartyLogin?.callQQFunction(onSuccess, onFail)
    else ThirdPartyLogin?.callWeiXinFunction(onSuccess, onFail)
  }

  /** `info` is what `getPlatformInfo` gave: on iOS a JSON text. */
  formatPlatformUserInfo(platform: string, info?: string | PlatformUserInfo | null) {
    if (!info) return
    const user: PlatformUserInfo = typeof info === 'string' ? JSON.parse(info) : info
    if (plugins().device?.platform === 'Android' || platform === 'QQ')
      user.sex = user.gender === '女' ? 1 : user.gender === '男' ? 0 : 2
    user.platform = platform
    return user
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ThirdPartyAuthService: ThirdPartyAuthService
  }
}

VumoModule()
  .group('vumo.framework.service.third_party_auth')
  .type('service')
  .name('ThirdPartyAuthService')
  .action(() => new ThirdPartyAuthService())
  .build()
