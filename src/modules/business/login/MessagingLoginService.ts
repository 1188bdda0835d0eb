import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isDataBlank } from '@/common/identity'
import { late } from '@/common/late'
import type { CurrentUserRecord } from '@/common/records'
import { Sending } from '@/common/Sending'
import { serverNow } from '@/common/server_clock'
import { HospitalService } from '@/modules/business/hospital/HospitalService'
import { CONNECT_STATE, type IMSession } from '@/modules/business/patients_group/im/records'
import { unreadIn } from '@/modules/business/patients_group/im/unread'
import { plugins } from '@/screen_framework/plugins'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoLogger } from '@/vumo_framework/VumoLogger'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { MessagingAccount } from './login_records'
import { LoginService } from './LoginService'
import { videoAccount } from './video_account'

const { STORAGE_CACHE: STORAGE } = CACHE_CONSTANTS
/** The patient groups ask for an upgrade, which the result filter shows. */
const NEEDS_UPGRADE = '0000503'
const nothing = () => {}
/** Most visitors never write a message. */
const messaging = late('IMDispatch', () => import('@/modules/business/patients_group/im/IMDispatch'))

declare module '@/vumo_framework/VumoBroadcastService' {
  interface Broadcasts {
    /** The messaging account is used here again, after another device or tab. */
    messagingBack: undefined
  }
}

/** The user's accounts outside the app: messages and video calls. */
export class MessagingLoginService {
  readonly takingBack = new Sending()
  private askedAt = Infinity

  constructor(
    private readonly current: Current,
    private readonly login: LoginService,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly broadcasts: VumoBroadcastService,
    private readonly hospitals: HospitalService,
    private readonly appScope: AppScope,
  ) {}

  getIMLoginInfo() {
    // The device knows the chats before the messaging service has been reached.
    const chats = this.caches.getStorageCache().get<IMSession[]>(STORAGE.SESSION_LIST)
    this.broadcasts.doSend('unreadImMessage', unreadIn(chats))
    this.ask<MessagingAccount>('third:userManage/user/accountinfo/get/yx', (account) => {
      // The device keeps no token: every login asks for one.
      this.askedAt = Date.now()
      const kept = { ...account, yxToken: undefined, askedAt: this.askedAt }
      this.caches.getStorageCache().set(STORAGE.YX_LOGIN_INFO, kept)
      if (account.userPetname !== undefined && account.userPetname !== null) this.getIMUserInfo()
      sessionStorage.setItem(`receipts-${account.yxUser}`, '{}')
      this.loginNIM(account)
    })
  }

  getIMUserInfo() {
    this.ask<{ scUserId: string }>('third:userManage/user/accountinfo/get', (profile) => {
      const storage = this.caches.getStorageCache()
      storage.set(STORAGE.USER_ACT_INFO, profile)
      this.hospitals.hasLogin = true
      storage.set(STORAGE.LOGIN_TIME, serverNow())
      this.broadcasts.doSend('LoginFinish', profile.scUserId)
    })
  }

  private ask<T>(url: string, onData: (data: T) => void) {
    this.http.connect<T | null>({
      url,
      showLoading: false,
      onSuccess: ({ success, message, resultCode, data }) => {
        if (success && data) return onData(data)
        if (resultCode === NEEDS_UPGRADE) return
        const noReason = this.i18n.get('commonText.networkErrorMsg', '网络异常，请稍后重试！')
        this.message.broadcast({ content: message || noReason, duration: 2000 })
      },
    })
  }

  loginNIM({ appkey, yxUser, yxToken }: MessagingAccount) {
    messaging((service) => service.loginNIM(appkey, yxUser, yxToken))
  }
  logOutNIM(isElsewhere?: boolean) {
    this.appScope.isMessagingElsewhere = false
    messaging((service) => service.logOutNIM(isElsewhere))
  }
  onDisconnect(state: number) {
    const { appScope } = this
    if (Number(state) === CONNECT_STATE.CONNECTED && appScope.isMessagingElsewhere) {
      appScope.isMessagingElsewhere = false
      this.broadcasts.doSend('messagingBack')
    }
    if (Number(state) !== CONNECT_STATE.TAKEN_OVER) return
    appScope.isMessagingElsewhere = true
    const storage = this.caches.getStorageCache()
    // It was another tab, which goes on with what it has stored.
    const { askedAt = 0 } = storage.get<MessagingAccount>(STORAGE.YX_LOGIN_INFO) ?? {}
    if (askedAt <= this.askedAt) storage.remove(STORAGE.YX_LOGIN_INFO)
  }
  /**
   * Only for who taps or comes back to their messages: two devices that did so by themselves would put each other
   * offline in turns.
   */
  takeBack() {
    if (this.appScope.isMessagingElsewhere) this.takingBack.start(() => this.getIMLoginInfo())
  }

  loginTY(record?: CurrentUserRecord | null) {
    const { TyRtc } = plugins()
    if (!isPhone() || !TyRtc) return
    const account = videoAccount(record ?? this.current.user)
    this.trySafely('*******登录失败！*******', () => TyRtc.login(nothing, nothing, account))
  }

  logoutRongLian() {
    if (isDataBlank(this.login.hasNetRecord) || !isPhone()) return
    const { TyRtc } = plugins()
    if (!TyRtc) {
      const text = this.i18n.get('login.failLoadComponents', '*******视频插件初始化失败！*******')
      return VumoLogger.info(text)
    }
    this.trySafely('*******网络科室登出失败！*******', () => TyRtc.logout(nothing, nothing, []))
  }

  private trySafely(failText: string, action: () => void) {
    try {
      action()
    } catch {
      VumoLogger.info(this.i18n.get('login.FailLoadInetDep', failText))
    }
  }
}

const isPhone = () => ['Android', 'iOS'].includes(plugins().device?.platform ?? '')

declare module '@/screen_framework/injector' {
  interface Injectables {
    MessagingLoginService: MessagingLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.login.messaging.service')
  .type('service')
  .name('MessagingLoginService')
  .params([
    'Current',
    'LoginService',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'VumoBroadcastService',
    'HospitalService',
    'AppScope',
  ])
  .action((...services) => new MessagingLoginService(...services))
  .build()
