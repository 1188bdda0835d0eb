import { Current } from '@/common/Current'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isDataBlank } from '@/common/identity'
import type { UrlInfoParams } from '@/common/records'
import { LinkScreen } from '@/common/TransitScreen'
import { LoginService } from '@/modules/business/login/LoginService'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MessageSkipService, type UserInfoStatusReply } from './MessageSkipService'

const { MEMORY_CACHE: MEMORY } = CACHE_CONSTANTS
/** Stands in links for the "->" of a state's name. */
const ARROW = '@_@'

/** Leads from the link of a business message to what the message is about. */
export class MessageSkipController extends LinkScreen {
  constructor(
    private readonly current: Current,
    listeners: VumoListenerRegister,
    router: Router,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly links: MessageSkipService,
    private readonly login: LoginService,
  ) {
    super('message_skip_controller', listeners, router)
  }

  protected lead() {
    this.login.loginOff({ isOfEntry: true })
    const memory = this.caches.getMemoryCache()
    const known = this.current.launch
    if (!Object.keys(known).length) {
      const content = this.i18n.get('message_skip.noLink', '链接信息不完整，请从短信重新打开')
      this.message.broadcast({ content })
      return this.goHome()
    }
    const route = known.skipRoute ?? ''
    const skipRoute = route.indexOf(ARROW) > 0 ? route.split(ARROW).join('->') : known.skipRoute
    const launch = { ...known, skipRoute }
    memory.set(MEMORY.URL_INFO_HOSPITAL, launch)
    this.links.addRecord(launch)
    this.links.queryUserInfoStatus(
      true,
      launch,
      memory.get(MEMORY.TOKEN_4_FULL_CHECK),
      (reply) => this.follow(launch, reply),
      this.fail,
    )
  }

  private follow({ userVsId, skipRoute, hospitalId }: UrlInfoParams, reply?: UserInfoStatusReply | null) {
    if (!reply) return this.giveUp()
    if (!reply.success) {
      this.message.refused(reply)
      return this.goHome()
    }
    this.login.MDT_AND_RPP = reply.MDT_AND_RPP
    const [user, patient] = [Number(reply.userIdStatus), Number(reply.userVsIdStatus)]
    if (user !== 1 && user !== 2) this.goHome()
    else if (patient === 1) this.leadTo('extract_code_info')
    else if (user === 2 && patient === 2) {
      const { userData } = reply
      if (userData) this.login.messageAutoLogin({ userData }, skipRoute, hospitalId, userVsId)
      else this.giveUp()
    } else if (isDataBlank(userVsId)) this.leadTo('extract_all_info')
    else this.giveUp()
  }

  private giveUp() {
    this.refuse(this.i18n.get('message_skip.noWay', '暂时无法打开此消息，请登录后查看'))
  }
}

VumoModule()
  .group('vumo.helvaran.messageSkip.controller')
  .type('controller')
  .name('MessageSkipController')
  .params([
    'Current',
    'VumoListenerRegister',
    'Router',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'MessageSkipService',
    'LoginService',
  ])
  .action((...services) => new MessageSkipController(...services))
  .build()
