/*
 * Translates messages, sessions, groups, users and notices of the browser kit into the app's
 * records, and messages back again. Words turn into numbers through the tables below, and session
 * ids lose their scene prefix. A message enters at `dealAnyMsg`, gets its shared fields from
 * `common`, and its type then decides what becomes `content` and `attach`. Lists go through
 * `readEach` one entry at a time. Nothing is kept between calls.
 */
import { plugins } from '@/screen_framework/plugins'
import type { KitMessage, KitNotice, KitSession, KitTeam, KitUser } from './kit'
import { messageIn, readEach, recordIn, sessionIn } from './reading'
import {
  MESSAGE_FLAGS,
  type IMMessage,
  type IMNotification,
  type IMScene,
  type IMSession,
  type IMSysNotice,
  type IMTeam,
  type IMUser,
  type MessageFlags,
} from './records'

export const CURRENT_VERSION = '0.0'

/**
 * A word that isn't listed reaches the app unchanged, as `common` falls back to the kit's own
 * value.
 */
const CLIENTS: Record<string, number> = {
  UNKNOW: 0,
  Android: 1,
  iOS: 2,
  Windows: 4,
  WP: 8,
  Web: 16,
  REST: 32,
  MAC: 64,
}
/**
 * The position is the number the app gets: 'leaveTeam' becomes 2 and 'acceptTeamInvite' 9.
 * Inserting or reordering words would change the meaning of every event after them.
 */
const TEAM_EVENTS = [
  'addTeamMembers',
  'removeTeamMembers',
  'leaveTeam',
  'updateTeam',
  'dismissTeam',
  'passTeamApply',
  'transferTeam',
  'addTeamManagers',
  'removeTeamManagers',
  'acceptTeamInvite',
  'updateTeamMute',
]
/**
 * The numbers skip 4 and 5, so they can't be derived from the order. A type without an entry ends
 * up as undefined.
 */
const NOTICES: Record<string, number> = {
  applyTeam: 0,
  rejectTeamApply: 1,
  teamInvite: 2,
  rejectTeamInvite: 3,
  addFriend: 6,
  applyFriend: 7,
  passFriendApply: 8,
  rejectFriendApply: 9,
}
const NOTICE_STATES: Record<string, number> = { init: 0, passed: 1, rejected: 2 }
/**
 * 'rejectAll' shares 1 with 'needVerify'; as 0 it would look like a group that anybody may join.
 */
const JOIN_MODES = { noVerify: 0, needVerify: 1, rejectAll: 1 }
/**
 * The numbers run opposite to those of `JOIN_MODES`: here 0 is the mode that asks first.
 */
const INVITEE_MODES = { needVerify: 0, noVerify: 1 }
const RIGHTS = { manager: 0, all: 1 }
const GENDERS: Record<string, number> = { male: 1, female: 2 }

/**
 * Whatever isn't 0 counts as a group, a missing scene included.
 */
export const sceneWord = (scene?: IMScene) => (scene === 0 ? 'p2p' : 'team')
/** The id by which the kit knows a session. */
export const kitSessionId = (id: string, scene?: IMScene) => `${sceneWord(scene)}-${id}`

/**
 * An unknown or missing word gives undefined, and callers that need a scene fall back to 1
 * themselves.
 */
const sceneOf = (word?: string) => (({ p2p: 0, team: 1 }) as Record<string, IMScene>)[word ?? '']
const flowOf = (word?: string) => (({ in: 1, out: 0 }) as Record<string, 0 | 1>)[word ?? '']
/**
 * Cuts at the first hyphen only, so 'team-66-001' gives '66-001'. An id without a hyphen stays
 * whole, since -1 + 1 is 0. Apply it once: a second pass would turn '66-001' into '001'.
 */
const bareId = (sessionId?: string) => sessionId?.slice(sessionId.indexOf('-') + 1)
/** A record that others have written: what is none counts as empty. */
const record = (value: unknown): object => recordIn(value) ?? {}

/** What the fields of every message are, whatever its type. */
function common(message: KitMessage) {
  // Fields are picked by name, so what belongs to a single type, such as `text` or `file`, gets
  // through only where the caller adds it.
  const { fromNick, from, to, status, time, idServer, resend, pushPayload, pushContent, needPushNick, apns } =
    message
  // The kit has the flags on the message itself, the app in one record; `reDealMsg` spreads them
  // out again.
  const flags: MessageFlags = {}
  for (const flag of MESSAGE_FLAGS) flags[flag] = message[flag]
  return {
    id: message.idClient,
    ...{ fromNick, from, to, status, time, idServer, resend, pushPayload, pushContent, needPushNick, apns },
    scene: sceneOf(message.scene),
    flow: flowOf(message.flow),
    fromClientType: CLIENTS[message.fromClientType ?? ''] ?? message.fromClientType,
    customMessageConfig: flags,
    sessionId: bareId(message.sessionId),
    remoteExtension: record(message.custom),
  }
}

/**
 * Returns a copy, so the kit's record stays untouched; without a file there is no attachment
 * either.
 */
function withPath<T extends object>(file?: T & { url?: string }) {
  return file && { ...file, filePath: file.url }
}

/** Between the records of the kit for browsers and those of the app, which the phone's plugin speaks as well. */
export const IMUtil = {
  /** On a phone the shell's plugin carries the messages. */
  isDeviceAvailable: () => ['Android', 'iOS'].includes(plugins().device?.platform ?? ''),

  // Its 'custom' case serves direct calls, because `dealAnyMsg` sends such messages to
  // `dealCustomMsg`. Here the raw `content` is kept beside the parsed `attach`.
  dealMsg(message: KitMessage): IMMessage {
    const fields = common(message)
    switch (message.type) {
      case 'image':
      case 'file':
        return { ...fields, type: message.type, attach: withPath(message.file) }
      case 'audio':
        return {
          ...fields,
          type: 'audio',
          attach: withPath(message.file),
          content: '[语音]',
          remark: '网页版暂不支持语音消息，请下载岚禾诊APP查看',
        }
      case 'geo':
        return { ...fields, type: 'geo', attach: message.geo }
      case 'notification':
        // `remoteExtension` comes after `fields` and so replaces what the message carried in
        // `custom`.
        return IMUtil.dealNotification({
          ...fields,
          type: 'notification',
          attach: message.attach as IMNotification | undefined,
          remoteExtension: { ver: CURRENT_VERSION },
        })
      case 'custom':
        return { ...fields, type: 'custom', content: message.content, attach: record(message.content) }
      case 'tip':
        return { ...fields, type: 'tip', content: message.tip }
      default:
        // Any type without a case lands here and keeps its own name at run time; the cast is for
        // the compiler alone.
        return { ...fields, type: message.type as 'text', content: message.text }
    }
  },
  dealCustomMsg(message: KitMessage): IMMessage {
    const fields = common(message)
    // The card is in `attach`, and content that can't be parsed gives an empty record. An unknown
    // scene counts as a group.
    return { ...fields, type: 'custom', scene: fields.scene ?? 1, attach: record(message.content) }
  },
  /** By the type of the message. */
  dealAnyMsg: (message: KitMessage) =>
    message.type === 'custom' ? IMUtil.dealCustomMsg(message) : IMUtil.dealMsg(message),

  /** What can be read of them. */
  dealMsgs: (messages: KitMessage[]) =>
    readEach(messages, (one) => messageIn(IMUtil.dealAnyMsg(one as KitMessage))),

  dealNotification(message: IMMessage): IMMessage {
    if (message.type !== 'notification' || !message.attach) return message
    const { account, accounts, users, type } = message.attach
    // A type that is already a number isn't found and stays, so converting 9 again leaves 9.
    const event = TEAM_EVENTS.indexOf(String(type))
    // Works on a copy, as the caller may still hold the attachment that came in.
    const attach: IMNotification = { ...message.attach, type: event < 0 ? type : event }
    // A single `account` wins over everything, existing `accounts` come next, and `users` are read
    // only when both are missing. So { account: 'hvpa2' } gives ['hvpa2'].
    if (account) attach.accounts = [account]
    else if (!accounts && Array.isArray(users)) attach.accounts = users.map((user) => user.account)
    return { ...message, attach }
  },

  /** For operations that hand a message back to the kit. */
  reDealMsg(message: IMMessage): KitMessage {
    // Without a scene the message goes back as one of a group, and any flow but 1 as 'out'. Scene
    // 1 with '66-001' becomes 'team-66-001' again.
    const { id = '', sessionId = '', scene, flow, type, content, attach, remoteExtension } = message
    const { fromNick, from, fromClientType, to, status, time, idServer, resend } = message
    const { pushPayload, pushContent, needPushNick, apns } = message
    // These types keep their file in `attach`; for the others `attach` must not be passed on as a
    // file.
    const file = type === 'image' || type === 'audio' || type === 'file' ? attach : undefined
    return {
      ...{ type, fromNick, from, fromClientType, to, status, time, idServer, resend },
      ...{ pushPayload, pushContent, needPushNick, apns },
      ...message.customMessageConfig,
      idClient: id,
      target: sessionId,
      sessionId: kitSessionId(sessionId, scene),
      scene: sceneWord(scene),
      flow: flow === 1 ? 'in' : 'out',
      custom: JSON.stringify(remoteExtension ?? {}),
      ...(type === 'tip' && { tip: content }),
      ...(type === 'text' && { text: content }),
      ...(type === 'custom' && { content: JSON.stringify(attach ?? {}) }),
      ...(type === 'geo' && { geo: attach }),
      ...(file && { file }),
    } as KitMessage
  },

  dealSession(session: KitSession): IMSession {
    // The last message is converted in full, by the same path as a message that arrives alone.
    const { lastMsg, msgReceiptTime, updateTime, scene, id, unread } = session
    return {
      id: bareId(id) ?? '',
      scene: sceneOf(scene) ?? 1,
      lastMsg: lastMsg && IMUtil.dealAnyMsg(lastMsg),
      lastMsgTime: updateTime,
      msgReceiptTime,
      unreadCount: unread,
    }
  },

  /** The latest first. */
  dealSessions: (sessions: KitSession[]): IMSession[] =>
    readEach(sessions, (one) => sessionIn(IMUtil.dealSession(one as KitSession))).sort(
      (one, other) => (other.lastMsgTime ?? 0) - (one.lastMsgTime ?? 0),
    ),

  // Modes the tables don't list become undefined. `isMyTeam` needs both flags of the kit and is
  // undefined, not false, when one is missing.
  dealGroup(team: KitTeam): IMTeam {
    const { teamId, name, avatar, announcement, intro, owner, mute } = team
    return {
      ...{ teamId, name, avatar, announcement, intro, owner, mute },
      isMyTeam: team.valid && team.validToCurrentUser,
      extension: team.serverCustom,
      joinMode: JOIN_MODES[team.joinMode],
      beInviteMode: INVITEE_MODES[team.beInviteMode],
      inviteMode: RIGHTS[team.inviteMode],
      updateTeamMode: RIGHTS[team.updateTeamMode],
      updateCustomMode: RIGHTS[team.updateCustomMode],
    }
  },

  dealUser({ account, nick, avatar, custom, gender }: KitUser): IMUser {
    // A gender that is missing or unlisted counts as 0.
    return { account, nick, avatar, custom, gender: GENDERS[gender ?? ''] ?? 0 }
  },

  dealSysNotice(notice: KitNotice): IMSysNotice {
    // Without a state the status is undefined, which differs from 'init' with its 0.
    const { time, read, from, to, idServer, ps, type, state = '', attach } = notice
    return {
      ...{ time, read, from, to },
      id: idServer,
      content: ps,
      type: NOTICES[type],
      status: NOTICE_STATES[state],
      ...(attach && { attach }),
    }
  },
}
