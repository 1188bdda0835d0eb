/*
 * Backs the frequent_info screen with a login flag and a few actions that hand over to the shared
 * services. A listener copies the login mark from the memory cache into the flag before the screen
 * is entered, from either direction. Logging off asks first and then leaves the work to the login
 * service.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'
import { LoginService } from '../login/LoginService'

/** What is needed often, opened by its address only. */
export class FrequentInfoController extends Scope {
  isLogin = false

  constructor(
    caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly views: VumoViewService,
    listeners: VumoListenerRegister,
    private readonly login: LoginService,
  ) {
    super()
    listeners.regist({
      focus: 'frequent_info',
      when: 'BEFORE_ENTER',
      direction: 'both',
      // The double negation makes a missing cache entry false. Nothing here updates the flag while
      // the screen stays open, so it is as old as the last entry.
      action: () => (this.isLogin = !!caches.getMemoryCache().get(CACHE_CONSTANTS.MEMORY_CACHE.IS_LOGIN)),
    })
  }

  bankCards() {
    this.message.broadcast({ content: this.i18n.get('frequent_info.notAvailable', '此功能暂不可用') })
  }
  openModal(url: string) {
    this.views.openModalFromUrl({ url, scope: this })
  }

  logOff() {
    this.message.confirm({
      title: this.i18n.get('update_user.sms', '消息'),
      content: this.i18n.get('frequent_info.sureNeedAccount', '确认需要注销？'),
      okText: this.i18n.get('frequent_info.logOff', '注销'),
      onSelect: (isOk) => {
        // A declined question changes nothing.
        if (isOk) this.login.changeUser()
      },
    })
  }
}

// The names in params stand in the order of the constructor's parameters, because they are passed
// on by position.
VumoModule()
  .group('vumo.helvaran.frequent_info.controller')
  .type('controller')
  .name('FrequentInfoController')
  .params([
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'VumoViewService',
    'VumoListenerRegister',
    'LoginService',
  ])
  .action((...services) => new FrequentInfoController(...services))
  .build()
