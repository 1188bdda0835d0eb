import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { leaveScreen, onBack } from '@/common/navigation'
import { realNameText } from '@/common/real_name'
import type { CurrentUserRecord } from '@/common/records'
import { AuthenticationService } from '@/modules/business/center/AuthenticationService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AccountAuthenticationService } from './AccountAuthenticationService'
import type { LoginPurpose } from './login_records'
import { LoginService } from './LoginService'

declare module '@/screen_framework/states' {
  interface Opened {
    account_authentication: {
      /** The account has just been made: saving, skipping and going back lead on instead of back. */
      isNew?: boolean
      /** What it was made for. */
      purpose?: LoginPurpose
      onSaved?: () => void
    }
  }
}

const { MEMORY_CACHE: MEMORY, STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS
const HOME = 'home->MAIN_TAB'
const STATE = 'account_authentication'

/** Shows the account's real name and its verification, or asks for name and ID number. */
export class AccountAuthenticationController extends Scope {
  user = { phone: '', name: '', idNo: '' }
  /** What the server has stored. */
  userSuccess: CurrentUserRecord = {}
  state: 'loading' | 'failed' | 'ready' = 'ready'
  isAuthSuccess = false
  /** Who has just registered or logged in may do this later. */
  isShow = false
  private readonly opened: Partial<RecordOf<typeof STATE>>

  constructor(
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly monitor: OperationMonitor,
    listeners: VumoListenerRegister,
    readonly service: AccountAuthenticationService,
    private readonly login: LoginService,
    private readonly pictures: AuthenticationService,
  ) {
    super()
    this.opened = router.opened(STATE)
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enterFun() })
    onBack(() => this.backToFrom())
  }

  enterFun() {
    const record = this.current.user
    this.isAuthSuccess = !!(record.NAME && record.ID_NO)
    this.isShow = this.opened.isNew || ['regist_user', 'login'].includes(this.router.behind ?? '')
    this.user.phone = record.PHONE_NUMBER || this.caches.getMemoryCache().get(MEMORY.CURRENT_USER) || ''
    if (!this.isAuthSuccess) return
    this.state = 'loading'
    this.service.queryUserInfo(record.USER_ID, (data) => {
      this.state = data ? 'ready' : 'failed'
      this.userSuccess = data ?? {}
    })
  }

  get CertificationStatus() {
    return realNameText(this.i18n, this.userSuccess.FLAG)
  }

  /** A name that has passed needs no picture; one that is being looked at is told to wait. */
  get canVerify() {
    return this.isAuthSuccess && [-1, 0, 2].includes(Number(this.userSuccess.FLAG))
  }

  goAuthUser() {
    const name = this.user.name.trim()
    const idNo = this.user.idNo.trim().toUpperCase()
    this.service.goAuthUser(this.user.phone, name, idNo, () => {
      this.goOn(name)
      this.caches.getStorageCache().apply(STORAGE.YX_LOGIN_INFO, 'userPetname', name)
    })
  }

  private goOn(name: string) {
    const { isNew, purpose, onSaved } = this.opened
    const hasInsurance = !!purpose?.insuranceUrl
    if (isNew && !hasInsurance && this.service.smRegFlag === 1) this.openReports(name)
    else if (onSaved && !hasInsurance) onSaved()
    else if (isNew) this.login.goOnFor(purpose)
    else leaveScreen()
  }

  /** A report that an SMS announced shows when its patient has registered, in its hospital. */
  private openReports(name: string) {
    const { login, service } = this
    this.monitor.record('notAppUserReport', 'reportFromShortMessage', true)
    if (name === service.smRegName) {
      const goOn = () => login.getSelectCustomInfo()
      const how = { onDone: goOn, onStay: goOn, isOfLogin: true }
      if (login.selectHospital(service.smRegHospitalId, how)) return
    }
    service.smRegFlag = 0
    const isThere = name === service.smRegName && login.isHospitalEqualsCache === 1
    login.isHospitalEqualsCache = 0
    this.router.go(isThere ? 'index_hosp' : HOME)
  }

  /** Not now. */
  afterInput() {
    this.login.forgetLink()
    this.login.goOnFor(this.opened.purpose)
    Object.assign(this.current.user, { ID_NO: '', NAME: '' })
  }

  backToFrom() {
    if (!this.opened.isNew) return leaveScreen()
    this.login.forgetLink()
    this.login.goOnFor(this.opened.purpose)
  }

  /** 1: proves the name by a picture; 2: asks for another name or ID number. */
  goAuthUserPicture(kind: 1 | 2) {
    const { NAME, ID_NO, FLAG } = this.userSuccess
    if (Number(FLAG) === 0) {
      const content = this.i18n.get('account_authentication.wait', ' 审核中，请稍后再试！')
      return this.message.broadcast({ content })
    }
    this.pictures.openFor(
      this,
      { OFTEN_NAME: NAME, ID_NO, PHONE: this.user.phone, FLAG },
      { AUTH_TYPE: kind - 1, AUTH_SOURCE: 1, onDone: () => this.enterFun() },
    )
  }
}

VumoModule()
  .group('vumo.helvaran.login.account_authentication.controller')
  .type('controller')
  .name('AccountAuthenticationController')
  .params([
    'Current',
    'CacheServiceBus',
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'OperationMonitor',
    'VumoListenerRegister',
    'AccountAuthenticationService',
    'LoginService',
    'AuthenticationService',
  ])
  .action((...services) => new AccountAuthenticationController(...services))
  .build()
