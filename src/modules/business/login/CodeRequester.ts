import { Current } from '@/common/Current'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import type { ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { type CodeReply, Countdown } from '@/common/Countdown'
import type { Code } from '@/common/records'
import { CenterUtilService } from '@/modules/business/center/CenterUtilService'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type { LoginService } from './LoginService'
import { RsaUtilService } from './RsaUtilService'

export const ACCOUNT = '/user/action/LoginAction.jspx'
const CODES = '/user/action/DataValidationActionC.jspx'

/** What the server knows of a phone that wants a code. */
interface PhoneBinding {
  IS_PHONE_BIND?: boolean | Code
  /** The account was not used for long: a code alone does not open it. */
  NEED_CHECK?: boolean | Code
}

interface SmsOptions {
  messageType?: '2' | '3'
  onSent?: (message?: string) => void
  onOffline?: () => void
}

/** A form that needs a verification code: has it sent and counts down until another one may be asked for. */
export abstract class CodeRequester extends Live {
  readonly countdown = new Countdown()
  private sending = 0
  private turn = 0

  constructor(
    protected readonly current: Current,
    protected readonly http: HttpServiceBus,
    protected readonly caches: CacheServiceBus,
    protected readonly message: VumoMessageService,
    protected readonly i18n: VumoI18nService,
    protected readonly checks: CenterUtilService,
    protected readonly rsa: RsaUtilService,
  ) {
    super()
  }

  /** The form is left or emptied: replies that are still on their way concern nobody. */
  clearTask() {
    this.turn++
    this.countdown.stop()
    this.sending = 0
  }

  /** The filled-in form is on its way: its button waits. */
  get isSending() {
    return this.sending > 0
  }

  /** The action, which does nothing once the user has left the form. */
  protected whileHere<A extends unknown[]>(action: (...values: A) => void) {
    const { turn } = this
    return (...values: A) => {
      if (turn === this.turn) action(...values)
    }
  }

  protected ask<T, R extends object = object>(options: ConnectOptions<T, R>) {
    const { onSuccess = () => {} } = options
    this.http.connect<T, R>({ ...options, onSuccess: this.whileHere(onSuccess) })
  }

  protected submit<T>(options: ConnectOptions<T>) {
    this.sending++
    this.http.connect<T>({ ...options, onSettled: this.whileHere(() => this.sending--) })
  }

  /** Leads on once a notice could be read. */
  protected soon(action: () => void) {
    setTimeout(this.whileHere(action), 1000)
  }

  /** Whether the phone has an account, and whether a code opens it. */
  protected askBinding(PHONE_NUMBER: string, onKnown: (binding: PhoneBinding) => void) {
    this.countdown.lock()
    this.ask<PhoneBinding | null>({
      url: ACCOUNT,
      params: { op: 'phoneNumExistForLogin', PHONE_NUMBER },
      onSettled: () => this.countdown.release(),
      onSuccess: ({ success, data }) => {
        if (!success) this.refused({ message: this.i18n.get('bindMSCard.netMiss', '网络异常！') })
        else if (data) onKnown(data)
      },
    })
  }

  protected demandPassword(usePassword: () => void) {
    const content = this.i18n.get(
      'login.needToPwdLogin',
      '该账号长时间未登录，为确保账户安全请您使用密码登录。',
    )
    this.toast(content, 3000)
    this.soon(usePassword)
  }

  protected sendSms(phone: string, { messageType = '2', onSent, onOffline }: SmsOptions = {}) {
    this.countdown.lock()
    this.ask<CodeReply | null>({
      url: CODES,
      params: {
        op: 'sendRegCheckCodeActionC',
        hospitalId: this.current.hospital.id,
        PHONE_NUMBER: this.rsa.getRsaResult(phone),
        modId: '10001',
        messageType,
        businessType: '0',
      },
      onSuccess: (reply) => {
        if (!reply.success) return this.refused(reply)
        this.countdown.startForCode(reply.data)
        onSent?.(reply.data?.SECURITY_CODE === '007' ? undefined : reply.message)
      },
      onError: onOffline,
      onSettled: () => this.countdown.release(),
    })
  }

  protected callWithCode(phone: string, countdown: Countdown, onSent: () => void) {
    countdown.lock()
    this.ask({
      url: CODES,
      params: {
        op: 'requestVoiceCodeActionC',
        HOSPITAL_ID: this.current.hospital.id,
        PHONE_NUMBER: this.rsa.getRsaResult(phone),
        MOD_ID: '100698',
        VOICE_TYPE: '6',
        businessType: '0',
      },
      onSuccess: (reply) => (reply.success ? onSent() : this.refused(reply)),
      onSettled: () => countdown.release(),
    })
  }

  protected toast(content?: string, duration?: number) {
    if (content) this.message.broadcast({ content, duration })
  }
  protected refused(reply: Pick<ServerResult, 'message'>, duration?: number) {
    this.message.refused(reply, this.netFailed, duration)
  }
  protected get netFailed() {
    return this.i18n.get('login.netFailed', '网络连接异常！')
  }
}

/** For the next login; the code that logged in last would be of no use to another phone. */
export function rememberAccount(login: LoginService, phone: string, password = '') {
  login.rememberUser(phone)
  login.rememberPassword(password)
  login.rememberCode('')
}

/** The form is done, and with it the screens before it that led there. */
export function leadToLogin(router: Router, screens: number) {
  router.makeBehindCurrent(screens)
  router.go('login')
}

/** What every such service is built from. */
export const CODE_REQUESTER_PARAMS = [
  'Current',
  'HttpServiceBus',
  'CacheServiceBus',
  'VumoMessageService',
  'VumoI18nService',
  'CenterUtilService',
  'RsaUtilService',
] as const
