import { isCode } from '@/common/flags'
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { UserFilterDef } from '@/app/filters/UserFilterDef'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { LoginService } from '../login/LoginService'
import { ChangeLanguageService } from './ChangeLanguageService'

const { MEMORY_CACHE } = CACHE_CONSTANTS

/** The account and the app's settings; here people log off. */
export class SetUpController extends Scope {
  isLogin = false
  /** What the account is known by. */
  user = ''
  phone = ''
  /** Whether the account has a name and an ID number. */
  authStatus = ''
  /** The state that lets an administrator act as another account; empty for everybody else. */
  displayAdministratorScope = ''
  /** A second language may be chosen. */
  languageSwitch = false
  readonly hasHealthRecords = !!DeploymentConfig.HEALTH_RECORDS_SITE
  /** The partner app around this one keeps the account, its password and its login. */
  readonly isOfPartner: boolean

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
    loginGate: UserFilterDef,
    private readonly login: LoginService,
    languages: ChangeLanguageService,
  ) {
    super()
    this.isOfPartner = !!loginGate.partnerHost
    languages.queryLanguageSwitch((value) => (this.languageSwitch = Number(value) === 1))
    listeners.regist({
      focus: 'set_up',
      when: 'BEFORE_ENTER',
      direction: 'both',
      action: () => this.refresh(),
    })
  }

  private refresh() {
    const memory = this.caches.getMemoryCache()
    this.isLogin = this.current.isLoggedIn
    const record = (this.isLogin && this.current.user) || {}
    const { USER_TYPE, USER_CODE = '', PHONE_NUMBER = '', NAME, ID_NO } = record
    const names: Record<string, string> = { 0: PHONE_NUMBER || USER_CODE, 1: USER_CODE }
    const typed = this.isLogin && memory.get<string>(MEMORY_CACHE.CURRENT_USER)
    this.user = names[String(USER_TYPE)] ?? (typed || '')
    this.phone = PHONE_NUMBER
    this.displayAdministratorScope = isCode(USER_TYPE, 2) ? 'administrator_login' : ''

    const isComplete = !!(NAME && ID_NO)
    this.authStatus = isComplete
      ? this.i18n.get('set_up.success', '已完善')
      : this.i18n.get('set_up.noSuccess', '未完善')
  }

  go(state: string) {
    this.router.goTo(state)
  }
  displayAdministratorLogin() {
    this.router.goTo(this.displayAdministratorScope)
  }

  openDravelNet() {
    const name = this.i18n.get('set_up.healthyArchive', '健康档案查询')
    this.router.go('jiankangdangan', { webUrl: DeploymentConfig.HEALTH_RECORDS_SITE, name })
  }

  Cancellation() {
    this.message.confirm({
      title: this.i18n.get('set_up.sms', '消息'),
      content: this.i18n.get('set_up.sureNeedAccount', '确认需要退出？'),
      okText: this.i18n.get('set_up.logOff', '退出登录'),
      onSelect: (isOk) => {
        if (!isOk) return
        this.login.changeUser()
      },
    })
  }
}

VumoModule()
  .group('vumo.helvaran.center.set_up.controller')
  .type('controller')
  .name('SetUpController')
  .params([
    'Current',
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
    'UserFilterDef',
    'LoginService',
    'ChangeLanguageService',
  ])
  .action((...services) => new SetUpController(...services))
  .build()
