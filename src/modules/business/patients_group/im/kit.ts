import type NIM from '@yxim/nim-web-sdk/dist/SDK/NIM_Web_NIM'

/** What the app uses of the messaging service's kit for browsers. Whoever plays the service fulfils it as the kit does. */
export type MessagingKit = Pick<
  NIM,
  | 'destroy'
  | 'kick'
  | 'sendText'
  | 'sendFile'
  | 'sendCustomMsg'
  | 'sendTipMsg'
  | 'resendMsg'
  | 'forwardMsg'
  | 'recallMsg'
  | 'markMsgRead'
  | 'sendMsgReceipt'
  | 'isMsgRemoteRead'
  | 'getHistoryMsgs'
  | 'getLocalSessions'
  | 'insertLocalSession'
  | 'updateLocalSession'
  | 'deleteLocalSession'
  | 'setCurrSession'
  | 'resetCurrSession'
  | 'resetSessionUnread'
  | 'getTeam'
  | 'getTeams'
  | 'getTeamMembers'
  | 'getMutedTeamMembers'
  | 'notifyForNewTeamMsg'
  | 'updateNickInTeam'
  | 'markSysMsgRead'
  | 'sendCustomSysMsg'
  | 'getUser'
  | 'getUsers'
  | 'updateMyInfo'
>
export type KitOptions = ConstructorParameters<typeof NIM>[0]
/** What the kit's module gives. */
export interface KitClass {
  getInstance(options: KitOptions): MessagingKit
}

type Argument<N extends keyof MessagingKit> = Parameters<MessagingKit[N]>[0]
type Heard<N extends keyof KitOptions> = Parameters<Extract<KitOptions[N], (...args: never[]) => unknown>>[0]

export type KitMessage = Heard<'onmsg'>
export type KitSession = Heard<'onupdatesession'>
export type KitNotice = Heard<'onsysmsg'>
export type KitDisconnect = Heard<'ondisconnect'>
export type KitTeam = Heard<'onsynccreateteam'>
export type KitTeamMember = Heard<'onMyTeamMembers'>[number]
export type KitUser = Heard<'onmyinfo'>
export type KitScene = KitMessage['scene']
/** What every kind of message is sent with. */
export type KitSend = Omit<Argument<'sendText'>, 'text' | 'done'> & {
  /** A failed upload answers with the message among other things. */
  done(error: unknown, answer?: KitMessage | { msg: KitMessage }): void
}
/** The kit takes a picture's data address too, though its types don't say so. */
export type KitPicture = KitSend & { type: 'image' | 'file'; dataURL: string }
