/*
 * Answers the calls a page makes to a phone's messaging plugin by passing them to the demo
 * messaging kit. imMethod is the entrance: it finds the requested function in a table and runs it
 * with the caller's onDone and onFail. Login creates the kit that the other operations share, so
 * it has to come first. What arrives without being asked for, such as messages, sessions and
 * receipts, goes to the listeners of the global jsInterface object instead. One recording and one
 * playback timer are kept in module variables between calls.
 */
import type { jsInterface } from '../../src/app/jsInterface'
import { IMChatting } from '../../src/modules/business/patients_group/im/IMChatting'
import { IMUtil, kitSessionId, sceneWord } from '../../src/modules/business/patients_group/im/IMUtil'
import type { MessagingKit } from '../../src/modules/business/patients_group/im/kit'
import type {
  ChattingPage,
  IMMessage,
  MessageAnchor,
} from '../../src/modules/business/patients_group/im/records'
import type { OnDone, OnFail } from '../../src/screen_framework/plugins'
import demoKit from './kit'

// The messaging plugin of a phone's shell: the same service as in browsers, in the app's own records.

interface Login {
  appKey: string
  account: string
  token: string
}
interface History {
  msg: MessageAnchor
  limit: number
  endTime?: number
}
type Place = Pick<MessageAnchor, 'to' | 'scene'>

let kit: MessagingKit | undefined
/**
 * Set when recording starts and taken away when it ends or is cancelled. No sound is captured:
 * only the start time is kept, from which the length is worked out.
 */
let recording: { clip: Partial<IMMessage>; onSent: OnDone; since: number } | undefined
let playing: ReturnType<typeof setTimeout> | undefined

/**
 * Looked up on window at each use, so the object need not exist yet when this module loads.
 */
const app = () => (window as unknown as { jsInterface: typeof jsInterface }).jsInterface
const TAKEN_OVER = 7
const SHORTEST_CLIP = 1000

/** Voices that browsers can't play have another text there. */
const forPhone = (message: IMMessage): IMMessage =>
  message.type === 'audio' ? { ...message, content: '', remark: undefined } : message

/**
 * onDone waits for the kit's onsyncdone, so a page goes on only after the kit has reported its
 * data as synchronised.
 */
function logIn(login: Login, onDone: OnDone) {
  kit = demoKit.getInstance({
    ...login,
    db: false,
    onsyncdone: () => onDone(null),
    onmsg: (message) => app().receiveMsg(forPhone(IMUtil.dealAnyMsg(message))),
    onofflinemsgs: ({ msgs }) =>
      msgs.forEach((message) => app().receiveMsg(forPhone(IMUtil.dealAnyMsg(message)))),
    // A receipt time is reported twice, to the receipts listener and again inside the session.
    // Sessions without one skip the first call.
    onupdatesession(session) {
      const { id, msgReceiptTime, ...known } = IMUtil.dealSession(session)
      if (msgReceiptTime) app().messageReceiptsListener({ sessionId: id, time: msgReceiptTime })
      app().receiveSession([{ id, msgReceiptTime, ...known }])
    },
    onsysmsg(notice) {
      const { msg } = notice as unknown as { msg: Parameters<typeof IMUtil.dealMsg>[0] }
      app().revokeListener(IMUtil.dealMsg(msg))
    },
    // Only being kicked out is passed on; other reasons for a disconnect stay silent here.
    ondisconnect: ({ code }) => code === 'kicked' && app().onConnectStateListener(TAKEN_OVER),
  })
}

/**
 * Reuses the browser's IMChatting with just enough around it: the service hands over the kit
 * directly, and finished messages go to the app. The casts hide the other members of both objects
 * from the type check, so a new use of one inside IMChatting would fail only at run time.
 */
function send(message: IMMessage, onPending: OnDone) {
  const service = { send: (question: (kit: MessagingKit) => void) => question(kit!) }
  const events = { sendMsgDone: (done: IMMessage) => app().sendMsgDone(done), onError: () => {} }
  new IMChatting(service as never, events as never).sendMessage(message, onPending)
}

function endRecording() {
  if (!recording) return
  const { clip, onSent, since } = recording
  // Cleared before anything is sent, so a second end, or an end after a cancel, does nothing.
  recording = undefined
  const dur = Date.now() - since
  // A clip of 999 ms is answered as too short, while one of exactly 1000 ms is sent.
  if (dur < SHORTEST_CLIP) return onSent({ recordStatus: 'recordBelowMinTime' })
  const { to = '', scene, remoteExtension } = clip
  const custom = JSON.stringify(remoteExtension)
  const done = (error: unknown, sent: unknown) => {
    const message = forPhone(IMUtil.dealAnyMsg(sent as never))
    app().sendMsgDone(error ? { ...message, errorCode: 415 } : message)
  }
  const voice = {
    type: 'audio',
    dataURL: `data:audio/wav;dur=${dur}`,
    to,
    custom,
    scene: sceneWord(scene),
    done,
  }
  // The record returned by sendFile answers the earlier startAudioRecording call, whose onSent was
  // kept. The outcome of the sending comes separately, through done.
  onSent(forPhone(IMUtil.dealAnyMsg(kit!.sendFile(voice as never))))
}

/** What the plugin can do. Whatever else it is asked, it only says that it is done. */
const operations: Record<string, (params: never, onDone: OnDone, onFail: OnFail) => unknown> = {
  loginNIM: (login: Login, onDone) => logIn(login, onDone),
  logoutNIM: () => kit?.destroy({}),
  sendTextMessage: send,
  sendImageMessage: send,
  sendTipMessage: send,
  sendCustomMessage: send,
  startAudioRecording: (clip: Partial<IMMessage>, onSent) =>
    (recording = { clip, onSent, since: Date.now() }),
  endAudioRecording: endRecording,
  cancelAudioRecording: () => (recording = undefined),
  // Playback is only a timer: the end is reported after two seconds, whatever the clip's length.
  // Stopping clears the timer, so onEnd is then not called.
  playAudio: (_, onEnd) => (playing = setTimeout(onEnd, 2000)),
  stopPlayAudio: () => clearTimeout(playing),
  revokeMessage: (message: IMMessage, onDone, onFail) =>
    kit!.recallMsg({
      msg: IMUtil.reDealMsg({ ...message, flow: 0, status: 'success' }),
      done: (error) => (error ? onFail(error) : onDone(null)),
    }),
  sendMessageReceipt: (message: IMMessage) => kit!.sendMsgReceipt({ msg: IMUtil.reDealMsg(message) }),
  getMessageList: ({ msg: { scene, to, idServer }, limit, endTime }: History, onDone, onFail) =>
    kit!.getHistoryMsgs({
      ...{ scene: sceneWord(scene), to, limit, endTime, lastMsgId: idServer },
      done: (error, answer) =>
        error ? onFail(error) : onDone(answer.msgs.map((message) => forPhone(IMUtil.dealAnyMsg(message)))),
    }),
  queryRecentContacts: (_, onDone) =>
    kit!.getLocalSessions({ done: (_error, { sessions }) => onDone(IMUtil.dealSessions(sessions)) }),
  setChattingAccount(page: ChattingPage) {
    // Other kinds of page leave the current session as it is.
    if (page.pageType !== 'CHAT') return
    if (page.isIn) kit!.setCurrSession(kitSessionId(page.sessionId, page.sessionType))
    else kit!.resetCurrSession('')
  },
  clearUnreadCount: ({ to, scene }: Place) => kit!.resetSessionUnread(kitSessionId(to, scene), () => {}),
  deleteRecentContact: ({ to, scene }: Place) =>
    kit!.deleteLocalSession({ id: kitSessionId(to, scene), isDeleteRoaming: true }),
}

export function imMethod(onDone: OnDone, onFail: OnFail, request: { function: string; params?: unknown }) {
  const operation = operations[request.function]
  // An unknown function counts as done even before login, since this test comes first. A known one
  // without a kit fails with 1000, which also protects the kit! assertions above.
  if (!operation) return onDone(null)
  if (!kit && request.function !== 'loginNIM') return onFail(1000)
  operation(request.params as never, onDone, onFail)
}
