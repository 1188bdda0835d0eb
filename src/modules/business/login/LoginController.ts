import { isCode } from '@/common/flags'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { isDataBlank } from '@/common/identity'
import { onBack } from '@/common/navigation'
import { plugins } from '@/screen_framework/plugins'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { ThirdPartyAuthService } from '@/vumo_framework/device/ThirdPartyAuthService'
import { VumoDeviceMsgService } from '@/vumo_framework/device/VumoDeviceMsgService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AccountAuthenticationService } from './AccountAuthenticationService'
import { LoginService } from './LoginService'
import { QuickloginService } from './QuickloginService'
import { RegistService } from './RegistService'
import { ThirdPartyRegisterService } from './ThirdPartyRegisterService'

const { MEMORY_CACHE: MEMORY } = CACHE_CONSTANTS
const WEIXIN = '0'
const QQ = '1'

/** Logs in by password, SMS code, WeChat or QQ; the last two are bound to a phone number first. */
export class LoginController extends Scope {
  /** "0" password, "1" SMS code, "2" binding: phone and code, "3" binding: confirmation. */
  isQuickLogin: '0' | '1' | '2' | '3' = '0'
  /** The way to log in that a binding began with. */
  private lastPage: '0' | '1' = '0'
  userInfo = { user: '', pwd: '' }
  user = { phone: '', checkCode: '', thirdPhone: '', thirdCheckCode: '' }
  isShowRegist: boolean
  isShowLogo = false
  /** "1": shown. */
  isAndOrIos = '0'
  isShowWeixin = '0'
  isShowQQ = '0'
  THIRD_LOGIN_TYPE = WEIXIN

  constructor(
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly monitor: OperationMonitor,
    private readonly listeners: VumoListenerRegister,
    private readonly messageReader: VumoDeviceMsgService,
    private readonly thirdParty: ThirdPartyAuthService,
    readonly login: LoginService,
    readonly quick: QuickloginService,
    readonly binding: ThirdPartyRegisterService,
    private readonly regist: RegistService,
    private readonly authentication: AccountAuthenticationService,
  ) {
    super()
    this.isShowRegist = router.opened('login').isShowRegist ?? true
    onBack(() => this.backToHome())
    // Another state shows this screen too, and leaves it as it is.
    const focus = 'login'
    if (router.name !== focus) return
    listeners.regist({ focus, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ focus, when: 'BEFORE_LEAVE', action: () => this.stopWaiting() })
  }

  private enter() {
    this.loginByPwd()
    this.findOtherApps()
  }

  private stopWaiting() {
    this.login.stopLock()
    this.quick.clearTask()
    this.binding.clearTask()
  }

  /** Sets up one of the two ways to log in, with what is remembered. */
  private reset(mode = this.lastPage) {
    this.lastPage = this.isQuickLogin = mode
    const memory = this.caches.getMemoryCache()
    this.stopWaiting()
    const remembered = this.login.getLocalUserInfo()
    if (mode === '0') this.userInfo = remembered
    else Object.assign(this.user, { phone: remembered.user, checkCode: '' })
    this.isShowLogo =
      memory.get(MEMORY.CURRENT_USER_SOURCE) === '0' &&
      memory.get(MEMORY.CURRENT_USER_PUBLIC_SERVER_TYPE) !== '020064'
  }

  private findOtherApps() {
    const { device, ThirdPartyLogin } = plugins()
    const isOwnUser = this.caches.getMemoryCache().get(MEMORY.CURRENT_USER_SOURCE) === '0'
    if (!device || !isOwnUser) return
    if (device.platform === 'Android') {
      this.isAndOrIos = this.isShowWeixin = this.isShowQQ = '1'
      return
    }
    if (device.platform !== 'iOS') {
      this.isAndOrIos = '0'
      return
    }
    ThirdPartyLogin?.isTirdPartyPlatform(
      ({ isInstallQQ, isInstallWeiXin }) => {
        this.isShowQQ = isInstallQQ === 'YES' ? '1' : '0'
        this.isShowWeixin = isInstallWeiXin === 'YES' ? '1' : '0'
        if (this.isShowQQ === '1' || this.isShowWeixin === '1') this.isAndOrIos = '1'
      },
      () => (this.isAndOrIos = '0'),
    )
  }

  quick_login() {
    this.reset('1')
  }
  loginByPwd() {
    this.reset('0')
  }
  private demandPassword() {
    this.loginByPwd()
    this.userInfo = { user: '', pwd: '' }
  }

  doLogin(mode: '0' | '1') {
    const { login } = this
    // Who came by an SMS link to register has an account after all.
    if (login.isShortMesReqFlag === 2) login.isShortMesReqFlag = 3
    login.doLogin(mode === '1' ? this.user : this.userInfo, (kind) => this.afterLogin(kind), mode)
  }

  private afterLogin(kind?: string) {
    if (kind === '2') return this.bind()
    this.login.afterLogin()
    this.listeners.uninstallOnce()
  }

  /** The remembered password belongs to the remembered user only. */
  userChange() {
    const remembered = this.login.getLocalUserInfo()
    const isRemembered = !!remembered.user && this.userInfo.user === remembered.user
    this.userInfo.pwd = isRemembered ? remembered.pwd : ''
  }

  getValiteCode() {
    this.quick.getCodeByPhone(this.user.phone, () => this.demandPassword())
    this.readCode('1', (code) => {
      this.user.checkCode = code
      this.doLogin('1')
    })
  }

  /** The phone reads the code out of the message, perhaps when the user is elsewhere already. */
  private readCode(mode: string, onCode: (code: string) => void) {
    this.messageReader.getMessage((code) => {
      if (this.isQuickLogin === mode && this.router.shown?.scope === this) onCode(code)
    })
  }

  findPassword() {
    this.router.go('find_password', { phone: this.userInfo.user })
  }
  doRegist() {
    this.router.go('regist_user', this.login.purpose)
  }

  // WeChat and QQ

  loginByWeixin() {
    this.loginByOtherApp(WEIXIN)
  }
  loginByQQ() {
    this.loginByOtherApp(QQ)
  }
  private loginByOtherApp(type: string) {
    const isQQ = type === QQ
    this.message.loading({ duration: 3000 })
    this.THIRD_LOGIN_TYPE = type
    this.monitor.record(isQQ ? 'clickByQQ' : 'clickByWeixin', 'login')
    this.thirdParty.getPlatformInfo(
      isQQ ? 'qqlogin' : 'wxlogin',
      (info) => {
        const account = this.thirdParty.formatPlatformUserInfo(isQQ ? 'QQ' : 'WeiXin', info)
        if (!account) return
        this.login.thirdUserInfo = {
          AUTHS_CODE: account.unionid,
          AUTHS_NAME: account.name,
          U_ID: account.uid,
          AUTHS_SEX: account.sex === 1 ? '2' : '1',
          HEAD_IMG_URL: account.iconurl,
          THIRD_LOGIN_TYPE: type,
        }
        this.login.doLogin(null, (kind) => this.afterLogin(kind), '2')
      },
      () => {},
    )
  }

  private bind() {
    this.user.thirdCheckCode = ''
    this.user.thirdPhone ||= this.login.getLocalUserInfo().user
    this.isQuickLogin = '2'
  }

  getValiteCodeOnWeixin() {
    this.binding.getCodeByPhoneWinXin(this.user.thirdPhone, () => {
      this.isAndOrIos = '0'
      this.demandPassword()
    })
    this.readCode('2', (code) => {
      this.user.thirdCheckCode = code
      this.getAPPuserOrRegister()
    })
  }

  getAPPuserOrRegister() {
    const { thirdPhone, thirdCheckCode } = this.user
    this.binding.getAPPuserOrRegister(thirdPhone, thirdCheckCode, (account) => {
      if (!account || isDataBlank(account.USER_ID)) return
      const { USER_ID, PHONE_NUMBER, IS_NEW_APP_USER } = account
      Object.assign(this.login.thirdUserInfo, { USER_ID, PHONE_NUMBER, IS_NEW_APP_USER })
      this.isQuickLogin = '3'
    })
  }

  thirdPartyLogin() {
    const bind = () => this.binding.bindThirdPartyUser((result) => isCode(result, 1) && this.bound())
    if (this.binding.mayBeBound) this.logInBound(bind)
    else bind()
  }

  private bound() {
    const isNew = this.isNewAccount
    if (isNew) this.regist.getUMengInfo({ USER_CODE: this.login.thirdUserInfo.PHONE_NUMBER })
    this.logInBound()
    const app = this.THIRD_LOGIN_TYPE === QQ ? 'QQ' : 'Weixin'
    this.monitor.record(`${isNew ? 'new' : 'old'}BindSuccessBy${app}`, 'login')
  }

  private logInBound(onUnbound = () => this.bind()) {
    this.caches.getMemoryCache().set(MEMORY.CURRENT_USER, this.user.thirdPhone)
    const onDone = (kind?: string) => {
      if (kind === '2') onUnbound()
      else if (this.isNewAccount) this.authentication.openForNewAccount()
      else this.afterLogin()
    }
    this.login.doLogin(null, onDone, '2')
  }
  private get isNewAccount() {
    return isCode(this.login.thirdUserInfo.IS_NEW_APP_USER, 1)
  }

  backToHome() {
    if (this.isQuickLogin === '2') return this.reset()
    if (this.isQuickLogin === '3') {
      this.binding.clearTask()
      return this.bind()
    }
    this.login.backToHome()
    this.listeners.uninstallOnce()
  }
}

VumoModule()
  .group('vumo.helvaran.login.controller')
  .type('controller')
  .name('LoginController')
  .params([
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'OperationMonitor',
    'VumoListenerRegister',
    'VumoDeviceMsgService',
    'ThirdPartyAuthService',
    'LoginService',
    'QuickloginService',
    'ThirdPartyRegisterService',
    'RegistService',
    'AccountAuthenticationService',
  ])
  .action((...services) => new LoginController(...services))
  .build()
