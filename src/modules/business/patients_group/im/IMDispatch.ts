import { Current } from '@/common/Current'
import { plugins } from '@/screen_framework/plugins'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { IMChatting } from './IMChatting'
import { IMEventService } from './IMEventService'
import { CURRENT_VERSION, IMUtil, kitSessionId, sceneWord } from './IMUtil'
import type { KitMessage, KitSession, KitTeam, KitTeamMember, KitUser, MessagingKit } from './kit'
import { messageIn, readEach, recordIn, sessionIn } from './reading'
import {
  CONNECT_STATE as STATE,
  type ChattingPage,
  type Done,
  type Failed,
  type IMMessage,
  type IMMessageOf,
  type IMScene,
  type IMSession,
  type IMSysNotice,
  type IMTeam,
  type IMUser,
  type MessageAnchor,
  type RemoteExtension,
} from './records'
import { YX } from './YX'

type Answer<T> = (error: unknown, result: T) => void
/** How an operation is done in a browser: the question to the kit, and what its answer is in the app's records. */
interface InBrowser<Result, Raw> {
  ask: (kit: MessagingKit, answer: Answer<Raw>) => unknown
  /** It is about what the kit keeps on the device. */
  isLocal?: boolean
  read?: (raw: Raw) => Result
}

/** All there are: these replace the list of the user's chats. */
const LOCAL_SESSIONS = 100
/** What the plugin's codes for a failed login say of the connection. */
const LOGIN_FAILURES: Record<string, number> = {
  408: STATE.TIMED_OUT,
  415: STATE.TIMED_OUT,
  431: STATE.CONNECTED,
  422: STATE.BLOCKED,
  302: STATE.WRONG_TOKEN,
  514: STATE.FROZEN,
}
const GENDERS = ['unknown', 'male', 'female'] as const

const stamped = <M extends { remoteExtension?: RemoteExtension }>(message: M): M => ({
  ...message,
  remoteExtension: { ...message.remoteExtension, ver: CURRENT_VERSION },
})

/**
 * Everything the app does with the messaging service: on a phone through the shell's plugin, in a browser through the
 * service's kit. Operations that only phones have do nothing in a browser.
 */
export class IMDispatch {
  constructor(
    private readonly events: IMEventService,
    private readonly service: YX,
    private readonly chatting: IMChatting,
    private readonly current: Current,
  ) {}

  // Log-in

  loginNIM(appKey: string, account: string, token: string) {
    if (!IMUtil.isDeviceAvailable()) return this.service.connect(appKey, account, token)
    this.ask(
      'loginNIM',
      { appKey, account, token },
      () => {
        this.events.onConnectStateListener(STATE.CONNECTED)
        this.queryRecentContacts((sessions) => this.events.receiveSession(sessions))
      },
      (code) => {
        this.events.onError(`外壳登录错误，登录状态为：${code}`)
        const state = LOGIN_FAILURES[String(code)]
        if (state !== undefined) this.events.onConnectStateListener(state)
      },
    )
  }
  logOutNIM(isElsewhere?: boolean) {
    if (!IMUtil.isDeviceAvailable()) return this.service.disconnect(isElsewhere)
    this.ask('logoutNIM')
    this.events.onConnectStateListener(STATE.LOGGED_OUT)
  }
  /** Puts other devices of the account offline. */
  kick(deviceIds: string[], done?: Done, failed?: Failed) {
    // The kit's types have it that there is never a device.
    const ask = (kit: MessagingKit, answer: Answer<unknown>) =>
      kit.kick({ deviceIds: deviceIds as [], done: answer })
    this.inBrowser({ ask }, done, failed)
  }

  // Messages: `onPending` gets what is on its way; "sendMsgDone" says what came of it

  sendTextMessage(message: IMMessageOf<'text'>, onPending?: Done<IMMessage>, failed?: Failed) {
    this.send('sendTextMessage', stamped(message), onPending, failed)
  }
  sendImageMessage(message: IMMessageOf<'image'>, onPending?: Done<IMMessage>, failed?: Failed) {
    this.send('sendImageMessage', stamped(message), onPending, failed)
  }
  sendFileMessage(message: IMMessageOf<'file'>, onPending?: Done<IMMessage>, failed?: Failed) {
    this.send('sendFileMessage', stamped(message), onPending, failed)
  }
  sendTipMessage(message: IMMessageOf<'tip'>, onPending?: Done<IMMessage>, failed?: Failed) {
    this.send('sendTipMessage', stamped(message), onPending, failed)
  }
  sendCustomMessage(message: IMMessageOf<'custom'>, onPending?: Done<IMMessage>, failed?: Failed) {
    this.send('sendCustomMessage', message, onPending, failed)
  }
  sendAudioMessage(message: IMMessageOf<'audio'>, onPending?: Done<IMMessage>, failed?: Failed) {
    this.onPhone('sendAudioMessage', message, onPending, failed)
  }
  private send(name: string, message: IMMessage, onPending?: Done<IMMessage>, failed?: Failed) {
    if (!IMUtil.isDeviceAvailable()) return this.chatting.sendMessage(message, onPending)
    // Of a message that is not named "sendMsgDone" will tell.
    const take = (sent?: IMMessage) => sent?.id && onPending?.(sent)
    this.ask(name, message, take, failed, messageIn)
  }

  startAudioRecording(
    clip: Pick<IMMessage, 'scene' | 'to' | 'remoteExtension'>,
    done?: Done<IMMessage>,
    failed?: Failed,
  ) {
    const take = (told: unknown) => done?.((messageIn(told) ?? recordIn(told) ?? {}) as IMMessage)
    this.onPhone('startAudioRecording', stamped(clip), take, failed)
  }
  endAudioRecording(done?: Done, failed?: Failed) {
    this.onPhone('endAudioRecording', undefined, done, failed)
  }
  cancelAudioRecording(done?: Done, failed?: Failed) {
    this.onPhone('cancelAudioRecording', undefined, done, failed)
  }
  playAudio(msg: IMMessage, audioStreamType: number, done?: Done, failed?: Failed) {
    this.onPhone('playAudio', { msg, audioStreamType }, done, failed)
  }
  stopPlayAudio(done?: Done, failed?: Failed) {
    this.onPhone('stopPlayAudio', undefined, done, failed)
  }

  revokeMessage(message: IMMessage, done?: Done, failed?: Failed) {
    const msg = IMUtil.reDealMsg({ ...message, flow: 0, status: 'success' })
    const ask = (kit: MessagingKit, answer: Answer<unknown>) =>
      kit.recallMsg({ msg, done: (error) => answer(error, undefined) })
    this.carry('revokeMessage', message, done, failed, { ask })
  }
  createForwardMessage(
    msg: IMMessage,
    to: string,
    scene: IMScene,
    onPending?: Done<IMMessage>,
    failed?: Failed,
  ) {
    if (!IMUtil.isDeviceAvailable()) this.chatting.createForwardMessage(msg, to, scene, onPending)
    else this.ask('createForwardMessage', { msg, to, scene }, onPending, failed)
  }
  /** The newest come first. */
  getMessageList(
    msg: MessageAnchor,
    limit: number,
    endTime?: number,
    done?: Done<IMMessage[]>,
    failed?: Failed,
  ) {
    const { scene, to, idServer: lastMsgId } = msg
    const web: InBrowser<IMMessage[], { msgs: KitMessage[] }> = {
      ask: (kit, answer) =>
        kit.getHistoryMsgs({ scene: sceneWord(scene), to, limit, endTime, lastMsgId, done: answer }),
      read: ({ msgs }) => IMUtil.dealMsgs(msgs),
    }
    const read = (told: unknown) => readEach(told, messageIn)
    this.carry('getMessageList', { msg, limit, endTime }, done, failed, web, read)
  }
  markMsgRead(message: IMMessage) {
    if (IMUtil.isDeviceAvailable()) return
    this.service.ask((kit) => kit.markMsgRead({ msgs: [IMUtil.reDealMsg(message)] }))
  }
  /** Tells the other person that this message and those before it have been read. */
  sendMessageReceipt(message: IMMessage, done?: Done, failed?: Failed) {
    const msg = IMUtil.reDealMsg(message)
    const ask = (kit: MessagingKit, answer: Answer<unknown>) =>
      kit.sendMsgReceipt({ msg, done: (error) => answer(error, undefined) })
    this.carry('sendMessageReceipt', message, done, failed, { ask })
  }
  /** In browsers only: `done` when the other person has read the message, else `failed`. */
  isMsgRemoteRead(message: IMMessage, done?: Done<true>, failed?: Failed) {
    if (IMUtil.isDeviceAvailable()) return
    const msg = IMUtil.reDealMsg({ ...message, status: 'success' })
    this.service.ask((kit) => (kit.isMsgRemoteRead({ msg }) ? done?.(true) : failed?.(false)))
  }
  saveTipMessageToLocal(
    scene: IMScene,
    sessionId: string,
    content: string,
    time: number,
    done?: Done,
    failed?: Failed,
  ) {
    this.onPhone('saveTipMessageToLocal', { scene, sessionId, content, time }, done, failed)
  }
  updateMessageExt(
    msgId: string,
    localExtension: IMMessage['localExtension'],
    message: IMMessage,
    done?: Done,
    failed?: Failed,
  ) {
    this.onPhone('updateMessageExt', { msgId, localExtension, message }, done, failed)
  }
  downloadAttachment(message: IMMessage, done?: Done<IMMessage>, failed?: Failed) {
    this.onPhone('downloadAttachment', message, done, failed)
  }
  deleteChattingHistory(message: IMMessage, done?: Done, failed?: Failed) {
    this.onPhone('deleteChattingHistory', message, done, failed)
  }
  clearChattingHistory(account: string, scene: IMScene, done?: Done, failed?: Failed) {
    this.onPhone('clearChattingHistory', { account, scene }, done, failed)
  }
  clearMessageData(done?: Done, failed?: Failed) {
    this.onPhone('clearMessageData', undefined, done, failed)
  }

  // Sessions

  queryRecentContacts(done?: Done<IMSession[]>, failed?: Failed) {
    const web: InBrowser<IMSession[], { sessions: KitSession[] }> = {
      isLocal: true,
      ask: (kit, answer) => kit.getLocalSessions({ limit: LOCAL_SESSIONS, done: answer }),
      read: ({ sessions }) => IMUtil.dealSessions(sessions),
    }
    const read = (told: unknown) => readEach(told, sessionIn)
    this.carry('queryRecentContacts', undefined, done, failed, web, read)
  }
  /** What is on the screen: messages of the chat that is read don't count as unread. */
  setChattingAccount(page: ChattingPage, done?: Done, failed?: Failed) {
    if (IMUtil.isDeviceAvailable()) return this.ask('setChattingAccount', page, done, failed)
    if (page.pageType !== 'CHAT') return
    const id = kitSessionId(page.sessionId, page.sessionType)
    this.service.askLocal((kit) => (page.isIn ? kit.setCurrSession(id) : kit.resetCurrSession(id)))
  }
  getTotalUnreadCount(done?: Done<number>, failed?: Failed) {
    this.onPhone('getTotalUnreadCount', undefined, done, failed)
  }
  clearUnreadCount(to: string, scene: IMScene, done?: Done, failed?: Failed) {
    if (IMUtil.isDeviceAvailable()) return this.ask('clearUnreadCount', { to, scene }, done, failed)
    const heard = (error: unknown) => error && this.events.onError(error)
    this.service.askLocal((kit) => kit.resetSessionUnread(kitSessionId(to, scene), heard))
  }
  deleteRecentContact(to: string, scene: IMScene) {
    this.carry('deleteRecentContact', { to, scene }, undefined, undefined, {
      isLocal: true,
      // The history stays; without the messages for other devices the chat does not come back with the next start.
      ask: (kit, done: Answer<unknown>) =>
        kit.deleteLocalSession({ id: kitSessionId(to, scene), isDeleteRoaming: true, done }),
    })
  }
  /** The kit's own session is the answer. */
  saveMessageToLocal(session: { to: string; scene: IMScene }, done?: Done, failed?: Failed) {
    const { to, scene } = session
    this.carry('saveMessageToLocal', session, done, failed, {
      isLocal: true,
      ask: (kit, answer: Answer<unknown>) =>
        kit.insertLocalSession({ scene: sceneWord(scene), to, done: answer }),
    })
  }
  /** In browsers only. */
  updateLocalSession(session: IMSession & { localCustom?: string }, done?: Done, failed?: Failed) {
    const { id, scene, localCustom } = session
    if (IMUtil.isDeviceAvailable()) return
    const ask = (kit: MessagingKit, answer: Answer<unknown>) =>
      kit.updateLocalSession({ id: kitSessionId(id, scene), localCustom, done: answer })
    this.inBrowser({ ask, isLocal: true }, done, failed)
  }
  setRecentContactAited(
    mark: { atMsg: IMSession['atMsg']; sessionId: string },
    done?: Done,
    failed?: Failed,
  ) {
    this.onPhone('setRecentContactAited', mark, done, failed)
  }
  clearRecentContactAited(sessionId: string, done?: Done, failed?: Failed) {
    this.onPhone('clearRecentContactAited', { sessionId }, done, failed)
  }

  // Groups

  getAllMyTeams(done?: Done<IMTeam[]>, failed?: Failed) {
    this.carry('getAllMyTeams', undefined, done, failed, {
      ask: (kit, answer: Answer<KitTeam[]>) => kit.getTeams({ done: answer }),
      read: (teams) => teams.map(IMUtil.dealGroup),
    })
  }
  /** The kit's own record, with `messageNotifyType` 0 where the user gets notices, 2 where not. */
  getTeamInfoByTeamId(teamId: string, done?: Done<KitTeam & { messageNotifyType: 0 | 2 }>, failed?: Failed) {
    this.carry('getTeamInfoByTeamId', { teamId }, done, failed, {
      ask: (kit, answer: Answer<KitTeam & { messageNotifyType: 0 | 2 }>) =>
        kit.getTeam({
          teamId,
          done: (error, team) => {
            if (error) return answer(error, team as never)
            const addNotices = (refusal: unknown, notices: Record<string, number>) =>
              refusal
                ? failed?.(refusal)
                : answer(null, { ...team, messageNotifyType: teamId in notices ? 0 : 2 })
            kit.notifyForNewTeamMsg({ teamIds: [teamId], done: addNotices })
          },
        }),
    })
  }
  fetchTeamMembers(teamId: string, done?: Done<{ members: KitTeamMember[] }>, failed?: Failed) {
    this.carry('fetchTeamMembers', { teamId }, done, failed, {
      ask: (kit, answer: Answer<{ members: KitTeamMember[] }>) =>
        kit.getTeamMembers({ teamId, done: answer }),
    })
  }
  fetchTeamMutedMembers(teamId: string, done?: Done<{ members: KitTeamMember[] }>, failed?: () => void) {
    this.carry('fetchTeamMutedMembers', { teamId }, done, failed && (() => failed()), {
      ask: (kit, answer: Answer<{ members: KitTeamMember[] }>) =>
        kit.getMutedTeamMembers({ teamId, done: answer }),
    })
  }
  notifyForNewTeamMsg(teamIds: string[], done?: Done<Record<string, number>>, failed?: Failed) {
    const ask = (kit: MessagingKit, answer: Answer<Record<string, number>>) =>
      kit.notifyForNewTeamMsg({ teamIds, done: answer })
    this.inBrowser({ ask }, done, failed)
  }
  updateNickInTeam(teamId: string, account: string, nickInTeam: string, done?: Done, failed?: Failed) {
    const change = { account, teamId, nickInTeam }
    this.carry('updateNickInTeam', change, done, failed, {
      ask: (kit, answer: Answer<unknown>) =>
        kit.updateNickInTeam({ ...change, done: (error) => answer(error, undefined) }),
    })
  }
  queryTeamMember(teamId: string, account: string, done?: Done, failed?: Failed) {
    this.onPhone('queryTeamMember', { account, teamId }, done, failed)
  }

  // Notices of the service

  markSysMsgRead(notices: IMSysNotice[], done?: Done, failed?: Failed) {
    this.carry('markSysMsgReadDone', notices, done, failed, {
      ask: (kit, answer: Answer<unknown>) => {
        const sysMsgs = notices.map(({ id, ...notice }) => ({ ...notice, idServer: id }))
        kit.markSysMsgRead({ sysMsgs: sysMsgs as never, done: (error) => answer(error, undefined) })
      },
    })
  }
  getLocalSysMsgs(lastIdServer: string, limit: number, done?: Done<IMSysNotice[]>, failed?: Failed) {
    this.onPhone('getLocalSysMsgs', { lastIdServer, limit }, done, failed)
  }
  sendCustomSysMsg(
    notice: { to: string; scene: IMScene; content: string; remoteExtension?: RemoteExtension },
    done?: Done<IMSysNotice>,
    failed?: Failed,
  ) {
    const { to, scene, content } = notice
    this.carry('sendCustomSysMsg', stamped(notice), done, failed, {
      ask: (kit, answer: Answer<Parameters<typeof IMUtil.dealSysNotice>[0]>) =>
        kit.sendCustomSysMsg({
          ...{ to, content, scene: sceneWord(scene), done: answer },
          apnsText: content,
          sendToOnlineUsersOnly: false,
        }),
      read: IMUtil.dealSysNotice,
    })
  }

  // People

  getUser(account: string, done?: Done<IMUser>, failed?: Failed) {
    this.carry('getUser', { account }, done, failed, {
      ask: (kit, answer: Answer<KitUser>) => kit.getUser({ account, done: answer }),
      read: IMUtil.dealUser,
    })
  }
  getUsers(accounts: string[], done?: Done<IMUser[]>, failed?: Failed) {
    this.carry('getUsers', { accounts }, done, failed, {
      ask: (kit, answer: Answer<KitUser[]>) => kit.getUsers({ accounts, done: answer }),
      read: (users) => users.map(IMUtil.dealUser),
    })
  }
  updateMyInfo(info: Omit<IMUser, 'account' | 'custom'> & { custom?: unknown }, done?: Done) {
    const { nick, avatar, gender, custom } = info
    this.carry('updateMyInfo', info, done, undefined, {
      ask: (kit, answer: Answer<unknown>) =>
        kit.updateMyInfo({
          ...{ nick, avatar, done: answer },
          gender: gender ? (GENDERS[gender] ?? 'unknown') : undefined,
          custom: JSON.stringify(custom),
        }),
    })
  }

  // The phone itself

  saveImgToGallery(imgUrl: string, done?: Done, failed?: Failed) {
    this.onPhone('saveImgToGallery', { imgUrl }, done, failed)
  }
  isBadgeCounterSupported(done?: Done<boolean>, failed?: Failed) {
    this.onPhone('isBadgeCounterSupported', {}, done, failed)
  }
  updateBadgerCount(unreadNum: number, done?: Done, failed?: Failed) {
    this.onPhone('updateBadgerCount', { unreadNum }, done, failed)
  }

  private carry<Result, Raw = Result>(
    name: string,
    params: unknown,
    done: Done<Result>,
    failed: Failed,
    web: InBrowser<Result, Raw>,
    read?: (told: unknown) => Result,
  ) {
    if (IMUtil.isDeviceAvailable()) this.ask(name, params, done, failed, read)
    else this.inBrowser(web, done, failed)
  }
  private onPhone<Result>(name: string, params: unknown, done: Done<Result>, failed: Failed) {
    if (IMUtil.isDeviceAvailable()) this.ask(name, params, done, failed)
  }

  private ask<Result>(
    name: string,
    params?: unknown,
    done?: Done<Result>,
    failed?: Failed,
    read = (told: unknown) => told as Result,
  ) {
    const request = { function: name, ...(params !== undefined && { params }) }
    plugins().NeteaseIMPlugin?.imMethod(
      this.whileSame((told) => this.hear(() => read(told), done, failed)),
      this.whileSame((error) => failed?.(error)),
      request,
    )
  }
  private inBrowser<Result, Raw>(
    { ask, read, isLocal }: InBrowser<Result, Raw>,
    done: Done<Result>,
    failed: Failed,
  ) {
    const answer: Answer<Raw> = this.whileSame((error, raw) => {
      if (!error) return this.hear(() => (read ? read(raw) : (raw as unknown as Result)), done, failed)
      this.events.onError(error)
      failed?.(error)
    })
    const question = (kit: MessagingKit) => ask(kit, answer)
    if (isLocal) this.service.askLocal(question, failed && this.whileSame(() => failed()))
    else this.service.ask(question)
  }
  /** An answer that can't be read is a failure. */
  private hear<Result>(read: () => Result, done: Done<Result>, failed: Failed) {
    let result: Result
    try {
      result = read()
    } catch (error) {
      this.events.onError(error)
      return failed?.(error)
    }
    done?.(result)
  }

  /** An answer that comes after a log-off is nothing for whoever uses the app next. */
  private whileSame<A extends unknown[]>(hear: (...answer: A) => void) {
    return this.current.whileSame(hear, 'user')
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    IMDispatch: IMDispatch
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.imdispatch.service')
  .type('service')
  .name('IMDispatch')
  .params(['IMEventService', 'YX', 'IMChatting', 'Current'])
  .action((...services) => new IMDispatch(...services))
  .build()
