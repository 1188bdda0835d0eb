import { serverNow } from '@/common/server_clock'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { type KeepsPerson, RECEIPTS } from '@/common/person'
import { parsed } from '@/common/text'
import { login } from '@/modules/business/login/late_login'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { IMDispatch } from './IMDispatch'
import { messageIn, readEach, receiptIn, sessionIn } from './reading'
import {
  TEAM_EVENT,
  type IMMessage,
  type IMMessageType,
  type IMSession,
  type IMSysNotice,
  type LoginPort,
  type ReadReceipt,
} from './records'
import { SessionListService } from './SessionListService'

const { GROUP_ANNOUNCEMENT, LOGIN_TIME } = CACHE_CONSTANTS.STORAGE_CACHE

/** A message of somebody who is muted, or no longer in the group. */
const NOT_ALLOWED = 802

/** What chats show; of the rest they know nothing. */
const SHOWN: IMMessageType[] = ['text', 'image', 'audio', 'custom', 'tip', 'notification']

/** Takes in whatever the messaging service reports, from a phone's shell and from a browser's kit alike. */
export class IMEventService implements KeepsPerson {
  /** Messages that mention the user, by session, while no session is known yet. */
  private firstAt: Record<string, string[] | undefined> = {}

  constructor(
    private readonly sessions: SessionListService,
    private readonly caches: CacheServiceBus,
    private readonly broadcasts: VumoBroadcastService,
    private readonly dispatch: IMDispatch,
  ) {}

  forgetPerson() {
    this.firstAt = {}
  }

  receiveMsg(told: IMMessage) {
    const message = messageIn(told)
    if (!message || !SHOWN.includes(message.type)) return
    this.takeNews(message)
    this.broadcasts.doSend('receiveMsg', message)
  }
  /**
   * What a login to the service brings. News is only what no device has had yet, `newsSince` says since when: the
   * service may tell of a message more than once.
   */
  receiveSynced(messages: IMMessage[], newsSince = Infinity) {
    const shown = messages.filter(({ type }) => SHOWN.includes(type))
    for (const message of shown) if ((message.time ?? 0) > newsSince) this.takeNews(message)
    this.broadcasts.doSend('receiveSyncedMsgs', shown)
  }
  private takeNews(message: IMMessage) {
    if (message.type === 'text') this.markMention(message)
    if (message.type === 'notification') this.takeTeamEvent(message)
  }

  private markMention({ id = '', sessionId = '', remoteExtension }: IMMessage) {
    const { account, sessions: list } = this.sessions
    if (!account || !remoteExtension?.atList?.includes(account)) return
    const session = list?.find((candidate) => candidate.id === sessionId)
    if (session) {
      const atMsg = Array.isArray(session.atMsg) ? [...session.atMsg, id] : [id]
      this.dispatch.setRecentContactAited({ atMsg, sessionId })
      this.sessions.change(sessionId, { atMsg })
    } else {
      const atMsg = [...(this.firstAt[sessionId] ?? []), id]
      this.firstAt[sessionId] = atMsg
      this.dispatch.setRecentContactAited({ atMsg, sessionId })
    }
  }

  /** A new announcement shows in the chat again, whoever has closed the one before. */
  private takeTeamEvent({ attach, sessionId = '', to = '' }: IMMessage & { type: 'notification' }) {
    if (attach?.type !== TEAM_EVENT.UPDATED || !attach.team) return
    const { name, avatar, announcement } = attach.team
    const storage = this.caches.getStorageCache()
    if (announcement)
      storage.set(GROUP_ANNOUNCEMENT, { ...storage.get<object>(GROUP_ANNOUNCEMENT), [sessionId]: false })
    this.sessions.change(to, { ...(name && { petname: name }), ...(avatar && { sessionIcon: avatar }) })
  }

  receiveSession(told?: IMSession[], keepsUnread?: boolean | 0 | 1) {
    // The service may still tell of the chats of an account that has logged off.
    if (!told || !this.sessions.account) return
    const marked = readEach(told, sessionIn).map((session) => {
      const atMsg = this.firstAt[session.id]
      if (atMsg) delete this.firstAt[session.id]
      return atMsg ? { ...session, atMsg } : session
    })
    this.sessions.receiveSession(marked, keepsUnread)
  }

  sendMsgDone(told: IMMessage) {
    const message = messageIn(told)
    if (!message || this.isOfOther(message)) return
    const refused = Number(message.errorCode) === NOT_ALLOWED
    const done: IMMessage = refused
      ? { ...message, type: 'tip', content: '您已被禁言或已不是本群成员', attach: undefined }
      : message
    const { sessionId = '', scene = 1, content = '' } = done
    if (refused) this.dispatch.saveTipMessageToLocal(scene, sessionId, content, serverNow())
    this.sessions.setLastMessage(sessionId, done)
    this.broadcasts.doSend('sendMsgDone', done)
  }

  /** What somebody sent before this user logged in on the device is nothing for their eyes. */
  private isOfOther({ from }: IMMessage) {
    const { account } = this.sessions
    return !!from && !!account && from.toLowerCase() !== account.toLowerCase()
  }

  /** `isLive`: just now; of what was taken back earlier the service tells at several starts. */
  revokeListener(told: IMMessage, isLive = true) {
    const message = messageIn(told)
    if (!message) return
    const { scene = 0, from = '', to = '', fromNick, time = serverNow() } = message
    const sessionId = scene === 0 ? from : to
    const content = scene === 0 ? '对方撤回了一条消息' : `${fromNick || '有成员'}撤回了一条消息`
    const session = this.sessions.sessions?.find(({ id }) => id === sessionId)
    if (session && (isLive || session.lastMsg?.id === message.id)) {
      this.dispatch.saveTipMessageToLocal(scene, sessionId, content, time)
      this.sessions.setLastMessage(sessionId, { type: 'text', content, scene, sessionId, time })
    }
    this.broadcasts.doSend('revokeMsg', message)
  }

  messageReceiptsListener(told?: ReadReceipt) {
    const { account } = this.sessions
    const receipt = receiptIn(told)
    if (!receipt?.sessionId || !account) return
    const key = RECEIPTS + account
    const receipts = { ...parsed<object>(localStorage.getItem(key)), [receipt.sessionId]: receipt.time }
    localStorage.setItem(key, JSON.stringify(receipts))
    this.broadcasts.doSend('messageReceiptsListener', receipt)
  }

  onConnectStateListener(state: number) {
    login((service) => service.onDisconnect(state))
  }
  /** The newest login of an account stays. */
  onLoginPortsChange({ deviceId, time }: LoginPort) {
    const loginTime = this.caches.getStorageCache().get<number>(LOGIN_TIME)
    if (loginTime && loginTime > time) this.dispatch.kick([deviceId])
  }
  onSyncDone() {
    this.dispatch.queryRecentContacts((sessions) => this.receiveSession(sessions))
  }
  /** What else an error of the service carries may be the message itself. */
  onError(error: unknown) {
    const { oculark } = globalThis as { oculark?: { customError(text: string): void } }
    const { code, message } = Object(error) as { code?: unknown; message?: string }
    oculark?.customError(JSON.stringify(typeof error === 'object' ? { code, message } : error))
  }

  // What nothing in the app needs to know
  receiveTeam(_team: unknown) {}
  receiveSysNotice(_notice: IMSysNotice) {}
  receiveBroadcastMsg(_message: unknown) {}
  receiveFileMessage(_message: unknown) {}
  receiveGroupNoticeMessage(_message: unknown) {}
  notifyForNewTeamMsgDone(_answer: unknown) {}
  updateNickInTeamDone(_answer: unknown) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    IMEventService: IMEventService
  }
}

VumoModule()
  .group('vumo.helvaran.im.events')
  .type('service')
  .name('IMEventService')
  .params(['SessionListService', 'CacheServiceBus', 'VumoBroadcastService', 'IMDispatch'])
  .action((...services) => new IMEventService(...services))
  .build()
