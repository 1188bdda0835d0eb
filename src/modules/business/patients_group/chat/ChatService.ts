import { markRaw } from 'vue'
import { login } from '@/modules/business/login/late_login'
import { MessagingLoginService } from '@/modules/business/login/MessagingLoginService'
import { VumoCameraService } from '@/vumo_framework/device/VumoCameraService'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { IMDispatch } from '../im/IMDispatch'
import type { IMMessage, IMScene } from '../im/records'
import { SessionListService } from '../im/SessionListService'
import { IMUtilService } from '../IMUtilService'
import { PersonalSettingService } from '../people/PersonalSettingService'
import { ChatDraftService } from './ChatDraftService'
import { EmojiService } from './EmojiService'
import { MessageOutbox } from './MessageOutbox'

/** Whom one writes to. */
export interface Peer {
  scene: IMScene
  /** An account or a group. */
  id: string
}

const PAGE = 5
const LOGIN_WAIT = 3000
const PATIENCE = 15_000

/** What every chat works with. */
export class ChatService {
  constructor(
    readonly dispatch: IMDispatch,
    readonly outbox: MessageOutbox,
    readonly drafts: ChatDraftService,
    readonly sessions: SessionListService,
    readonly utils: IMUtilService,
    readonly emoji: EmojiService,
    readonly message: VumoMessageService,
    readonly camera: VumoCameraService,
    readonly broadcasts: VumoBroadcastService,
    readonly listeners: VumoListenerRegister,
    readonly profiles: PersonalSettingService,
    readonly messaging: MessagingLoginService,
  ) {
    // The screens that hold it follow their own fields, not those of the services.
    markRaw(this)
  }

  /** The user's own account. */
  get me() {
    return this.sessions.account ?? ''
  }

  /** Goes on when the account is known, or after a while without it; returns what gives up waiting. */
  whenLoggedIn(action: () => void) {
    if (this.me) {
      this.messaging.takeBack()
      action()
      return () => {}
    }
    login((service) => service.getIMLoginInfo())
    const end = Date.now() + LOGIN_WAIT
    const timer = setInterval(() => {
      if (!this.me && Date.now() < end) return
      clearInterval(timer)
      action()
    }, 100)
    return () => clearInterval(timer)
  }

  /** Nothing that has come so far is unread any more. */
  setRead(id: string) {
    const { lastMsg, atMsg } = this.sessions.sessions?.find((session) => session.id === id) ?? {}
    if (lastMsg) this.dispatch.markMsgRead(lastMsg)
    if (atMsg) this.dispatch.clearRecentContactAited(id)
    this.sessions.change(id, { unreadCount: 0, ...(atMsg && { atMsg: -1 }) })
  }

  /** The messages before this one, the newest first. `onDone` gets nothing when no answer came. */
  getMessageList({ scene, id }: Peer, before: IMMessage | undefined, onDone: (page?: IMMessage[]) => void) {
    let isOver = false
    const end = (page?: IMMessage[]) => {
      if (isOver) return
      isOver = true
      clearTimeout(timer)
      onDone(page)
    }
    // Without a login the service answers only once there is one again.
    const timer = setTimeout(end, PATIENCE)
    const anchor = { ...before, scene, to: id }
    this.dispatch.getMessageList(anchor, PAGE, before?.time, end, () => end())
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ChatService: ChatService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.chat.service')
  .type('service')
  .name('ChatService')
  .params([
    'IMDispatch',
    'MessageOutbox',
    'ChatDraftService',
    'SessionListService',
    'IMUtilService',
    'EmojiService',
    'VumoMessageService',
    'VumoCameraService',
    'VumoBroadcastService',
    'VumoListenerRegister',
    'PersonalSettingService',
    'MessagingLoginService',
  ])
  .action((...services) => new ChatService(...services))
  .build()
