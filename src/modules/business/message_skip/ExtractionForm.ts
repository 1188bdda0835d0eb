import { Sending } from '@/common/Sending'
import { Current } from '@/common/Current'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { UrlInfoParams } from '@/common/records'
import { LoginService } from '@/modules/business/login/LoginService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type { AccountReply } from './MessageSkipService'

const { MEMORY_CACHE: MEMORY } = CACHE_CONSTANTS

interface TypedData {
  activationCode: string
  userName?: string
  idNum?: string
}

export type FormServices = [
  VumoListenerRegister,
  Router,
  CacheServiceBus,
  VumoMessageService,
  VumoI18nService,
  LoginService,
  Current,
]
export const FORM_SERVICES = [
  'VumoListenerRegister',
  'Router',
  'CacheServiceBus',
  'VumoMessageService',
  'VumoI18nService',
  'LoginService',
  'Current',
] as const

/** Asks for the extraction code of a message, then logs in whom the message is for. */
export abstract class ExtractionForm extends Scope {
  objParams: TypedData = { activationCode: '' }
  readonly sending = new Sending()

  constructor(
    focus: string,
    listeners: VumoListenerRegister,
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    protected readonly login: LoginService,
    private readonly current: Current,
  ) {
    super()
    const empty = () => (this.objParams = { activationCode: '', userName: '', idNum: '' })
    listeners.regist({ focus, when: 'BEFORE_ENTER', direction: 'both', action: empty })
  }

  protected abstract send(launch: UrlInfoParams): void

  confirm() {
    // The code was right, only the patients could not be read after it.
    if (this.current.isLoggedIn) return this.sending.start(() => this.login.getSelectCustomInfo())
    if (!/^[0-9]{4}$/.test(this.objParams.activationCode)) {
      const content = this.i18n.get('message_skip.inputErrorHint', '请输入4位数字格式的提取码')
      return this.message.broadcast({ content })
    }
    const memory = this.caches.getMemoryCache()
    const known = this.current.launch
    const token = String(memory.get(MEMORY.TOKEN_4_FULL_CHECK))
    const launch = { ...known, ...this.objParams, token }
    memory.set(MEMORY.URL_INFO_HOSPITAL, launch)
    this.submit(launch)
  }
  protected submit(launch: UrlInfoParams) {
    this.sending.start(() => this.send(launch))
  }

  protected follow({ skipRoute, hospitalId, userVsId }: UrlInfoParams, reply?: AccountReply | null) {
    const userData = reply?.userData
    if (reply && !reply.success) this.message.refused(reply)
    else if (userData) this.login.messageAutoLogin({ userData }, skipRoute, hospitalId, userVsId)
    else this.cancle()
  }

  cancle() {
    this.router.go('home->MAIN_TAB')
  }
}
