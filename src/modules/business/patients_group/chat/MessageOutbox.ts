import { serverNow } from '@/common/server_clock'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { isCode } from '@/common/flags'
import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { LoginService } from '@/modules/business/login/LoginService'
import { textsOf } from '@/common/text'
import { attempt } from '@/screen_framework/exception'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { IMDispatch } from '../im/IMDispatch'
import { forgetPicture, forgetPictures, keepPicture, keptPicture } from '../im/kept_pictures'
import { messageIn } from '../im/reading'
import { CARD, type IMMessage, type IMMessageOf } from '../im/records'
import { IMUtilService } from '../IMUtilService'

const { UNSENT_MESSAGES } = CACHE_CONSTANTS.STORAGE_CACHE

/** So begins the id of a message that the messaging service has not taken yet. */
const OWN_ID = 'new-'
const isTaken = ({ id }: IMMessage) => !!id && !id.startsWith(OWN_ID)
/** On phones a picture is a file, in browsers the message itself holds it. */
const holdsPicture = ({ filePath = '' }: IMMessage) => filePath.startsWith('data:')
const LONGEST_SENDING = 60_000
const NO_ANSWER = 408
/** The service has forgotten the login. */
const LOGGED_OUT = ['408', '1000']

declare module '@/vumo_framework/VumoBroadcastService' {
  interface Broadcasts {
    /** The messaging service has taken a message, which was known as `id` until now. */
    messageTaken: { id: string; message: IMMessage }
  }
}

/** Sends messages, and keeps those that have not arrived: they stay in their chat and can be sent again. */
export class MessageOutbox implements KeepsPerson {
  private unsent: IMMessage[]
  /** What came of messages before the service said that it had taken them. */
  private readonly early = new Map<string, IMMessage>()
  private readonly timers = new Map<string, ReturnType<typeof setTimeout>>()
  /** Lines that say of a picture that the device has lost it: they are read once. */
  private readonly lost = new Set<IMMessage>()

  constructor(
    private readonly dispatch: IMDispatch,
    private readonly login: LoginService,
    private readonly caches: CacheServiceBus,
    private readonly broadcasts: VumoBroadcastService,
    private readonly utils: IMUtilService,
    private readonly appScope: AppScope,
  ) {
    // Nothing of an earlier run is still on its way.
    this.unsent = this.onDevice.map(failed)
    const pictures = this.unsent.filter((message) => message.type === 'image')
    for (const message of pictures) void this.bringBack(message)
    // Somebody may have logged off without a network.
    if (!pictures.length) void forgetPictures()
    broadcasts.doRegister(appScope, 'sendMsgDone', (message) => this.settle(message))
  }

  /** Other tabs keep theirs there too. */
  private get onDevice() {
    return this.caches.getStorageCache().get<IMMessage[]>(UNSENT_MESSAGES) ?? []
  }

  private async bringBack(message: IMMessageOf<'image'>) {
    if (message.filePath || message.attach?.url) return
    const { id = '' } = message
    const filePath = await keptPicture(id)
    if (!this.unsent.includes(message)) return
    const content = textsOf('patientsGroup')('pictureLost', '有一张图片未能发送，请重新选择')
    const found: IMMessage = filePath
      ? { ...message, filePath, attach: { filePath } }
      : { ...message, type: 'tip', attach: undefined, content }
    if (!filePath) this.lost.add(found)
    this.keep(id, found)
    this.broadcasts.doSend('messageTaken', { id, message: found })
  }

  /** What did not reach this person or group, the oldest first. */
  of(from: string, to: string) {
    const left = new Set(this.onDevice.map(({ id }) => id))
    // Another tab may have sent it by now.
    const unsent = this.unsent.filter((message) => left.has(message.id) || this.lost.has(message))
    // Who was logged out of the service meanwhile has written without an account.
    return unsent.filter((message) => (!message.from || message.from === from) && message.to === to)
  }

  /** `show` gets the message as it stands in the chat until "sendMsgDone" says what came of it. */
  send(message: IMMessage, show: (own: IMMessage) => void = () => {}) {
    const id = message.id ?? OWN_ID + this.utils.uuid()
    const own = { ...message, id, flow: 0, status: 'sending', time: message.time ?? serverNow() } as IMMessage
    delete own.errorCode
    this.keep(id, own)
    show(own)
    this.awaitEnd(own)
    const copy = { ...own, ...(isTaken(own) ? { resend: true } : { id: undefined }) }
    this.pass(
      copy,
      (sent) => isTaken(own) || this.take(id, sent),
      (error) => {
        const { id: newId, errorCode, statusCode } = Object(error) as Partial<IMMessage>
        this.fail({ ...own, id: newId ?? id, preId: id, statusCode }, errorCode ?? NO_ANSWER)
      },
    )
  }

  private awaitEnd(message: IMMessage) {
    const end = () => {
      // The account is taken back from another device by people only.
      if (this.appScope.isMessagingElsewhere) this.tellFailure(message, NO_ANSWER)
      else this.fail(message, NO_ANSWER)
    }
    const timer = setTimeout(end, LONGEST_SENDING)
    this.timers.set(message.id!, timer)
  }

  /** The service tells of a message of its own accord; true when nobody knew that it had arrived. */
  arrived(message: IMMessage) {
    const isNews = this.unsent.some(({ id }) => id === message.id)
    if (isNews) this.settle({ ...message, errorCode: undefined })
    return isNews
  }
  forget(id?: string) {
    this.keep(id)
  }
  forgetPerson() {
    for (const timer of this.timers.values()) clearTimeout(timer)
    this.timers.clear()
    this.early.clear()
    this.lost.clear()
    this.unsent = []
  }

  private pass(message: IMMessage, onTaken: (sent: IMMessage) => void, onFail: (error?: unknown) => void) {
    const { dispatch } = this
    if (message.type === 'text') dispatch.sendTextMessage(message, onTaken, onFail)
    else if (message.type === 'image') dispatch.sendImageMessage(message, onTaken, onFail)
    else if (message.type === 'audio') dispatch.sendAudioMessage(message, onTaken, onFail)
    else if (message.type === 'custom') dispatch.sendCustomMessage(message, onTaken, onFail)
    else if (message.type === 'tip') dispatch.sendTipMessage(message, onTaken, onFail)
  }

  private take(id: string, sent: IMMessage) {
    const done = this.early.get(sent.id ?? '')
    const message: IMMessage = done ?? { ...sent, status: 'sending' }
    const timer = this.timers.get(id)
    this.timers.delete(id)
    clearTimeout(timer)
    if (timer && !done && sent.id) this.awaitEnd(message)
    this.keep(id, done && !done.errorCode ? undefined : message)
    this.broadcasts.doSend('messageTaken', { id, message })
  }

  /**
   * What a phone has recorded but not sent stays in its chat like every other message. Nothing when it told only why, or
   * not even that.
   */
  takeRecording(error: unknown, place: Pick<IMMessage, 'scene' | 'from' | 'to' | 'sessionId'>) {
    const { errorCode = error, statusCode } = Object(error) as Partial<IMMessage>
    this.logInAgain(errorCode, statusCode)
    const told = messageIn(error)
    if (told?.type !== 'audio') return
    const { id = OWN_ID + this.utils.uuid(), time = serverNow() } = told
    const message = failed({ ...told, ...place, id, time, flow: 0 })
    this.keep(id, message)
    return message
  }

  private logInAgain(errorCode: unknown, statusCode?: Code) {
    if (LOGGED_OUT.includes(String(errorCode)) && Number(statusCode) !== 2) this.login.getIMLoginInfo()
  }
  private fail(message: IMMessage, errorCode: number | string) {
    this.logInAgain(errorCode, message.statusCode)
    this.tellFailure(message, errorCode)
  }
  private tellFailure(message: IMMessage, errorCode: number | string) {
    this.broadcasts.doSend('sendMsgDone', { ...message, errorCode })
  }

  private settle(message: IMMessage) {
    const { id = '', preId, errorCode, type } = message
    // Each consultation's doctor gets the card of the patient once.
    if (message.type === 'custom' && !errorCode && isCode(message.attach?.scMsgType ?? '', CARD.PATIENT))
      localStorage.setItem(String(message.attach?.scRecordId), 'true')
    const known = [preId, id].find((one) => this.unsent.some((unsent) => unsent.id === one))
    if (known === undefined) {
      if (this.unsent.some((unsent) => !isTaken(unsent))) this.early.set(id, message)
      return
    }
    clearTimeout(this.timers.get(known))
    this.timers.delete(known)
    // A refusal for good has become a line that says so.
    this.keep(known, errorCode && type !== 'tip' ? failed(message) : undefined)
  }

  private keep(id?: string, message?: IMMessage) {
    const before = put(this.unsent, id, message)
    if (!before && !message) return
    if (message && holdsPicture(message)) void keepPicture(message.id!, message.filePath!)
    if (before && holdsPicture(before) && before.id !== message?.id) void forgetPicture(before.id!)
    const { onDevice } = this
    put(onDevice, id, message && !this.lost.has(message) ? light(message) : undefined)
    attempt(() => this.caches.getStorageCache().set(UNSENT_MESSAGES, onDevice))
  }
}

/** Puts the message in the place of the one with this id, or takes that away; gives what was there. */
function put(messages: IMMessage[], id?: string, message?: IMMessage): IMMessage | undefined {
  const at = messages.findIndex((one) => one.id === id)
  const [before] = messages.splice(
    at < 0 ? messages.length : at,
    at < 0 ? 0 : 1,
    ...(message ? [message] : []),
  )
  return before
}

/** Pictures are too large for the store that keeps the texts. */
const light = (message: IMMessage): IMMessage =>
  holdsPicture(message) ? { ...message, filePath: undefined, attach: undefined } : message

const failed = (message: IMMessage): IMMessage => ({
  ...message,
  status: 'fail',
  errorCode: message.errorCode ?? NO_ANSWER,
})

declare module '@/screen_framework/injector' {
  interface Injectables {
    MessageOutbox: MessageOutbox
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.outbox.service')
  .type('service')
  .name('MessageOutbox')
  .params([
    'IMDispatch',
    'LoginService',
    'CacheServiceBus',
    'VumoBroadcastService',
    'IMUtilService',
    'AppScope',
  ])
  .action((...services) => new MessageOutbox(...services))
  .build()
