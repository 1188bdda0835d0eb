/*
 * Keeps the server and the memory cache informed about the phone that a user logs in on. The
 * phone's model, version and platform digit go into the memory cache, its push ids are registered
 * for the user, and a white-list check may start the version plugin. That platform digit ties the
 * parts together: onTestBtnBtnTap writes it and checkUserIsWhite reads it back, so the tap handler
 * has to run first. Both requests run in the background without a loading indicator.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { CurrentUserRecord } from '@/common/records'
import { plugins } from '@/screen_framework/plugins'
import { VumoPushService } from '@/vumo_framework/device/VumoPushService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const MEMORY = CACHE_CONSTANTS.MEMORY_CACHE
const nothing = () => {}

/** What a login tells the server of the phone, and the phone of the user. */
export class LoginDeviceService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly push: VumoPushService,
  ) {}

  private get memory() {
    return this.caches.getMemoryCache()
  }

  onTestBtnBtnTap() {
    const { device } = plugins()
    // On another platform, or without the device plugin, neither branch runs and the cache keeps
    // what it held.
    if (device?.platform === 'Android') {
      this.memory.set(MEMORY.PHONE_TYPE, device.model)
      this.memory.set(MEMORY.VERSION_NUM, device.version)
      this.memory.set(MEMORY.OPERATING_SYS, '0')
    } else if (device?.platform === 'iOS') {
      // iOS stores the platform digit alone, so a model or version written earlier must not stay
      // beside it.
      this.memory.remove(MEMORY.PHONE_TYPE)
      this.memory.remove(MEMORY.VERSION_NUM)
      this.memory.set(MEMORY.OPERATING_SYS, '1')
    }
  }

  /** Push messages for the user come to this phone. */
  savaPushUserId(record: CurrentUserRecord) {
    const { device, push } = plugins()
    // Empty or absent ids become '0'. Called without arguments, it registers '0' for both ids and
    // for the type.
    const save = (userId?: string | null, channelId?: string | null, type = '0') =>
      this.savaPushUserIdToYun(record, userId || '0', channelId || '0', type)
    if (device?.platform === 'Android') {
      // The ids arrive in a callback, so the request starts only when the plugin answers. Without
      // the plugin nothing is registered.
      push?.getParams?.(({ userid, channelid }) => save(userid, channelid, '3'), nothing)
    } else if (device?.platform === 'iOS') save(this.push.getUserId(), this.push.getChannelId(), '4')
    else save()
  }

  savaPushUserIdToYun(record: CurrentUserRecord, userId: string, channelId: string, deviceType: string) {
    const postdata = {
      APP_USER_ID: record.USER_ID,
      BAIDU_USER_ID: userId,
      BAIDU_CHANNEL_ID: channelId,
      Device_Type: deviceType,
    }
    this.http.inBackground(() =>
      this.http.connect({
        url: '/baidupush/action/AppPushActionC.jspx',
        params: { op: 'registerBaiduPushUserActionC', postdata },
        showLoading: false,
        onSuccess: ({ success, message }) => {
          if (success) return
          // The text about the network appears only when the refusal brings no message of its own.
          const noReason = this.i18n.get('login.noInternet', '网络连接断开，请检查网络')
          this.message.broadcast({ content: message || noReason })
        },
      }),
    )
  }

  /** Users on the white list get new versions early. */
  checkUserIsWhite(USER_ID = '') {
    // Read once, so that the request and the reaction to its reply use the same platform. A value
    // other than '1', even none, is sent as ANDROID, but only '0' or '1' starts a version check.
    const system = this.memory.get(MEMORY.OPERATING_SYS)
    this.http.inBackground(() =>
      this.http.connect<{ FLAG?: string } | null>({
        url: '/version/action/VersionManagerActionC.jspx',
        params: {
          op: 'checkUserIsWhite',
          USER_ID,
          userSource: this.memory.get(MEMORY.CURRENT_USER_SOURCE),
          PHONE_SYSTEM: system === '1' ? 'IOS' : 'ANDROID',
        },
        showLoading: false,
        onSuccess: ({ success, data }) => {
          // FLAG is compared as text: a boolean true or a reply without data ends here.
          if (!success || data?.FLAG !== 'true') return
          const { versionCheck } = plugins()
          if (system === '0') versionCheck?.checkVersion(nothing, nothing, USER_ID)
          if (system === '1') versionCheck?.updateJS4WhiteList?.(nothing, nothing, [USER_ID])
        },
      }),
    )
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    LoginDeviceService: LoginDeviceService
  }
}

// The names stand in the order of the constructor's parameters, because the action spreads the
// services straight into it.
VumoModule()
  .group('vumo.helvaran.login.device.service')
  .type('service')
  .name('LoginDeviceService')
  .params(['HttpServiceBus', 'CacheServiceBus', 'VumoMessageService', 'VumoI18nService', 'VumoPushService'])
  .action((...services) => new LoginDeviceService(...services))
  .build()
