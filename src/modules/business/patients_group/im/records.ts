import type { Code } from '@/common/records'

/** 0 with one other person, 1 in a group. */
export type IMScene = 0 | 1

/** What a message is. A "notification" tells of an event in a group, a "tip" is a line between the messages. */
export type IMMessageType = 'text' | 'image' | 'audio' | 'file' | 'geo' | 'custom' | 'notification' | 'tip'

/** A picture, a voice clip or a file. */
export interface IMFile {
  url?: string
  filePath?: string
  /** On the phone: the small picture, and the clip. */
  thumbPath?: string
  path?: string
  name?: string
  size?: number
  ext?: string
  /** Pixels. */
  w?: number
  h?: number
  /** Milliseconds of a clip. */
  dur?: number
}
interface IMPlace {
  title?: string
  lat: number
  lng: number
}

/** What a group's event was. */
export const TEAM_EVENT = {
  ADDED: 0,
  REMOVED: 1,
  LEFT: 2,
  UPDATED: 3,
  DISMISSED: 4,
  APPLICATION_PASSED: 5,
  OWNER_CHANGED: 6,
  MANAGERS_ADDED: 7,
  MANAGERS_REMOVED: 8,
  INVITATION_ACCEPTED: 9,
  MUTE_CHANGED: 10,
} as const

export interface IMNotification {
  /** A `TEAM_EVENT`; names that the app does not know stay names. */
  type?: number | string
  accounts?: string[]
  account?: string
  users?: { account: string; nick?: string }[]
  team?: { name?: string; avatar?: string; announcement?: string }
  mute?: boolean
}

/** The `scMsgType` of what is sent as a card. */
export const CARD = { APPLICATION: 3, PATIENT: 5 } as const

/** The patient card of a consultation, or an application for medicine or examinations. */
export interface IMCustomAttach {
  scMsgType?: Code
  /** Of the consultation's order. */
  scRecordId?: Code
  visitName?: string
  consultType?: Code
  /** 1 male, 2 otherwise. */
  sex?: Code
  age?: Code
  diseaseName?: string
  diseaseDesc?: string
  /** The doctor who receives an application. */
  userName?: string
  hospitalLogo?: string
  buyMedicine?: unknown
  inspection?: unknown
}

/** Tags of tips; cards have `customTag`. */
export const TIP_TAG = { CONSULTATION_ENDED: 'hvpa-tip-1002', DOCTOR_REMINDED: 'hvpa-tip-1003' } as const
export const customTag = (scMsgType: Code) => `hvpa-custom-${scMsgType}`

/** What the app itself sends along with a message. */
export interface RemoteExtension {
  ver?: string
  /** The tag. */
  type?: string
  /** What the sender's own screens show in place of a tip's `content`. */
  localContent?: string
  /** The accounts that a text in a group mentions. */
  atList?: string[]
}

/** What the sender reads of a tip. Its first character may be one that nothing can show. */
export const ownTextOf = ({ flow, remoteExtension }: Pick<IMMessage, 'flow' | 'remoteExtension'>) =>
  (flow === 0 && remoteExtension?.localContent?.replace('\b', '').trim()) || ''

/** How operations answer: later, once at most, and only whoever wants to hear it. */
export type Done<T = unknown> = ((result: T) => void) | undefined
export type Failed = ((error?: unknown) => void) | undefined

export const MESSAGE_FLAGS = [
  'isHistoryable',
  'isRoamingable',
  'isSyncable',
  'isPushable',
  'isUnreadable',
  'isLocal',
  'isOfflinable',
] as const
export type MessageFlags = { [flag in (typeof MESSAGE_FLAGS)[number]]?: boolean }

interface Common {
  /** The sender's own id of it: by this a message is known again. */
  id?: string
  /** The server's id, which anchors the pages of the history. */
  idServer?: string
  from?: string
  fromNick?: string
  fromClientType?: number | string
  /** An account or a group. */
  to?: string
  /** The other person's account, or the group. */
  sessionId?: string
  scene?: IMScene
  /** 1 received, 0 sent. */
  flow?: 0 | 1
  /** "sending", "fail", "success", "read" for a clip that was played; others as the service says them. */
  status?: string
  time?: number
  content?: string
  remark?: string
  remoteExtension?: RemoteExtension
  customMessageConfig?: MessageFlags
  /** A failed message is to be sent again. */
  resend?: boolean
  pushContent?: string
  pushPayload?: string
  needPushNick?: boolean
  /** Who is told even though they have silenced the group. */
  apns?: { accounts?: string[]; forcePush?: boolean; content?: string }
  /** A picture to be sent: its path on a phone, its data address in a browser. */
  filePath?: string
  /** Why it was not sent. */
  errorCode?: Code
  statusCode?: Code
  /** On phones: the message that this one replaces. */
  preId?: string
  localExtension?: { users?: { account: string; nick?: string }[] }
}
interface Attachments {
  text: never
  tip: never
  image: IMFile
  audio: IMFile
  file: IMFile
  geo: IMPlace
  custom: IMCustomAttach
  notification: IMNotification
}
/** A message of one type: `IMMessageOf<'image'>` has a file attached. */
export type IMMessageOf<T extends IMMessageType> = Common & { type: T; attach?: Attachments[T] }
/** A message: its `type` tells what is attached. */
export type IMMessage = { [T in IMMessageType]: IMMessageOf<T> }[IMMessageType]

export interface IMSession {
  /** The other person's account, or the group. */
  id: string
  scene: IMScene
  lastMsg?: IMMessage
  lastMsgTime?: number
  /** Until when the other person has read. */
  msgReceiptTime?: number
  unreadCount?: number
  petname?: string
  sessionIcon?: string
  /** Whether the user has silenced the group, as the server says it. */
  muteTeam?: Code
  /** Unread messages that mention the user; -1 once they have been seen. */
  atMsg?: string[] | -1
  extension?: { atMsg?: string[] | -1 }
  stickStatus?: Code
  stickTime?: number
}

export interface IMTeam {
  teamId: string
  name?: string
  avatar?: string
  announcement?: string
  intro?: string
  owner?: string
  isMyTeam?: boolean
  extension?: string
  mute?: boolean
  /** 0 anyone joins, 1 somebody has to agree. */
  joinMode?: number
  /** 0 the invited person has to agree. */
  beInviteMode?: number
  /** 0 managers only, 1 everybody. */
  inviteMode?: number
  updateTeamMode?: number
  updateCustomMode?: number
}

export interface IMUser {
  account: string
  nick?: string
  avatar?: string
  custom?: string
  /** 1 male, 2 female. */
  gender?: number
}

export interface IMSysNotice {
  time?: number
  id?: string
  read?: boolean
  content?: string
  from?: string
  to?: string
  /**
   * 0 to 3: somebody applies to a group, is refused, is invited, refuses; 6 to 9: friend added, application, passed,
   * refused.
   */
  type?: number
  /** 0 open, 1 passed, 2 refused. */
  status?: number
  attach?: unknown
}

/** Another login of the account. */
export interface LoginPort {
  deviceId: string
  time: number
}

/** The other person of a session has read until `time`. */
export interface ReadReceipt {
  sessionId: string
  time: number
}

/** From which message on the history is asked for; without an `idServer` from the newest. */
export interface MessageAnchor {
  /** The other person's account, or the group, whoever wrote the message. */
  to: string
  scene: IMScene
  idServer?: string
  time?: number
}

/** What the user is looking at, or (`isIn` false) has just left. */
export type ChattingPage =
  | { pageType: 'CHAT'; isIn: boolean; sessionType: IMScene; sessionId: string }
  | { pageType: 'SESSION'; isIn: boolean }

/** What becomes of the connection. */
export const CONNECT_STATE = {
  FROZEN: 0,
  LOGGED_OUT: 1,
  TIMED_OUT: 2,
  RECONNECTING: 3,
  CONNECTED: 6,
  /** Another device took the account over. */
  TAKEN_OVER: 7,
  BLOCKED: 9,
  WRONG_TOKEN: 11,
} as const

const PREFIX_LENGTH = 4
const PATIENT = 'hvpa'
const DOCTOR = 'hvdr'

/** The app's own id of who has a messaging account. */
export const userIdOf = (account: string) => account.slice(PREFIX_LENGTH)
/** 1 patient, 2 doctor, -1 neither. */
export const roleOf = (account = '') => (account.includes(PATIENT) ? 1 : account.includes(DOCTOR) ? 2 : -1)

declare module '@/vumo_framework/VumoBroadcastService' {
  interface Broadcasts {
    /** A message has come. */
    receiveMsg: IMMessage
    /** A login to the service has brought these of a chat: new ones, and such as other devices have had. */
    receiveSyncedMsgs: IMMessage[]
    /** A message was sent, or with an `errorCode` was not. */
    sendMsgDone: IMMessage
    /** A message was taken back. */
    revokeMsg: IMMessage
    /** The stored sessions have changed: all of them. */
    SESSION_LIST: IMSession[]
    messageReceiptsListener: ReadReceipt
  }
}
