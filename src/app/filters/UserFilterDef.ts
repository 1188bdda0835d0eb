import { isDataBlank } from '@/common/identity'
import { injector, isRegistered } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppConfig } from '../AppConfig'
import { CACHE_CONSTANTS } from '../CACHE_CONSTANTS'
import { CacheServiceBus } from '../CacheServiceBus'
import { Filter } from './Filter'

const { LOGIN_TYPE, SECURITY_CODE } = CACHE_CONSTANTS.STORAGE_CACHE

/** The user is logged in. */
export class UserFilterDef extends Filter {
  protected readonly isStoppable = true

  constructor(
    caches: CacheServiceBus,
    router: Router,
    private readonly i18n: VumoI18nService,
  ) {
    super(caches, router)
  }

  getShortname() {
    return this.i18n.get('commonText.loginTips', '登录')
  }

  test() {
    if (this.needsNobody) return true
    const isLoggedIn = Number(this.memory('IS_LOGIN')) === 1
    if (!isLoggedIn) this.partnerHost?.login()
    return isLoggedIn
  }

  doFilter() {
    if (this.isLoginSilence()) this.loginSilently()
    else if (!this.partnerHost) this.router.go('login')
  }

  /** A launch from outside may log in without a screen, if the code for it has come along. */
  isLoginSilence() {
    const { wx_forward, openid, isNeedAutoRegister } = this.launch
    if (!wx_forward || !isRegistered('LoginService') || !isRegistered('UnionLoginService')) return false
    return (
      this.hasCredentials() ||
      (!!openid && isNeedAutoRegister === '1') ||
      injector.get('UnionLoginService').client === 'tesmor'
    )
  }

  private hasCredentials() {
    const storage = this.caches.getStorageCache()
    const { user, pwd } = injector.get('LoginService').getLocalUserInfo()
    const secret = storage.get(LOGIN_TYPE) === '1' ? storage.get(SECURITY_CODE) : pwd
    return !isDataBlank(user) && !isDataBlank(secret)
  }

  /** A silent login that is under way lets the request go on as well; one that has failed is not tried again. */
  private loginSilently() {
    const login = injector.get('LoginService')
    if (login.silentLogin === 'running') return
    if (login.silentLogin === 'failed') return void this.router.go('login')
    login.autoLoginFlag = 2
    login.autoLoad()
  }

  /** A login without a screen goes on, and then what was asked for opens. */
  get isLoggingIn() {
    return this.isUnseen && !this.partnerHost
  }

  /** In edition "03" the partner app logs its user in; outside it the app does. */
  get partnerHost() {
    const isAsked = AppConfig.BRANCH_VERSION === '03' && this.memory('TOLK_WX_FLAG') !== '1'
    return isAsked ? window.myObject : undefined
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    UserFilterDef: UserFilterDef
  }
}

VumoModule()
  .group('vumo.helvaran.filters.impl.user')
  .type('service')
  .name('UserFilterDef')
  .params(['CacheServiceBus', 'Router', 'VumoI18nService'])
  .action((...services) => new UserFilterDef(...services))
  .build()
