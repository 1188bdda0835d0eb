/*
 * Runs the message tab. Each entry tells the dispatch that the session list is on screen, asks for
 * the notices and, if no chats are held yet, for those too. The chats stay in
 * `SessionListService`: `rows` and `state` are worked out from it at every read, so this class has
 * no copy to keep in step. Clearing and deleting therefore act twice, once on the messaging
 * service and once on that list.
 */
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { followPerson } from '@/common/follow_person'
import type { Code } from '@/common/records'
import { whenShownAgain } from '@/common/shown_again'
import { textsOf } from '@/common/text'
import { MessagingLoginService } from '@/modules/business/login/MessagingLoginService'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { needAccount } from '../account'
import { ChatDraftService } from '../chat/ChatDraftService'
import { ConversationService } from '../chat/ConversationService'
import { IMDispatch } from '../im/IMDispatch'
import { CARD, ownTextOf, roleOf, userIdOf, type IMMessage, type IMSession } from '../im/records'
import { SessionListService } from '../im/SessionListService'
import { IMUtilService } from '../IMUtilService'
import { PatientsGroupMessageService } from '../PatientsGroupMessageService'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The part that the tab opens on; 0: the sessions. */
    'message->MAIN_TAB': { menuTabFlag?: number }
  }
}

const STATE = 'message->MAIN_TAB'
/**
 * Milliseconds that `loadSessions` waits before the tab calls the loading failed: 15 seconds.
 */
const PATIENCE = 15_000
const { USER_ACT_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
/**
 * The keys are text, and `previewOf` turns the type into text as well, so 3 and '3' find the same
 * label.
 */
const CARDS: Record<string, string> = { [CARD.APPLICATION]: '[购药开单信息]', [CARD.PATIENT]: '[患者信息]' }

/** What a chat shows of its last message. */
export function previewOf(message?: IMMessage) {
  if (!message) return ''
  const { content = '' } = message
  switch (message.type) {
    case 'image':
      return '[图片]'
    case 'audio':
      return '[语音]'
    case 'notification':
      return '[群通知消息]'
    case 'custom':
      return CARDS[String(message.attach?.scMsgType)] ?? ''
    case 'tip':
      // Sender and receiver can read different words: with `flow` 0 the `localContent` wins if
      // anything is left of it after trimming, with `flow` 1 `content` is shown.
      return ownTextOf(message) || content
    default:
      // Matches the whole text, so a message that merely contains the reminder is shown as
      // written. Files and places come through here too and show their `content`, or nothing if
      // they have none.
      return content === '正在等您回复，请尽快查看' ? '提醒信息已为您发送' : content
  }
}

/** The message tab: the user's chats and the newest notice. */
export class MessageController extends Scope {
  isPulled = false
  /** The chats that there are could not be learned. */
  hasFailed = false
  private timer?: ReturnType<typeof setTimeout>
  private readonly text = textsOf('messagecenter')

  constructor(
    private readonly router: Router,
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly monitor: OperationMonitor,
    listeners: VumoListenerRegister,
    private readonly list: SessionListService,
    private readonly dispatch: IMDispatch,
    private readonly times: IMUtilService,
    private readonly chats: ConversationService,
    private readonly notices: PatientsGroupMessageService,
    private readonly drafts: ChatDraftService,
    private readonly appScope: AppScope,
    messaging: MessagingLoginService,
  ) {
    super()
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ focus: STATE, when: 'LEAVE', action: () => this.leave() })
    // `$isShown` is read when the app comes back, not now, so `takeBack` is called only if this
    // tab is the one on screen at that moment.
    this.$onDestroy(whenShownAgain(() => this.$isShown && messaging.takeBack()))
    // There is nothing to forget here, since the chats belong to the list service; loading repeats
    // the steps of an entry.
    followPerson({ forget: () => {}, load: () => this.enter() })
  }

  private enter() {
    needAccount()
    this.tellShown(true)
    this.refresh()
  }
  private leave() {
    this.tellShown(false)
    // A push may lead on while it is open.
    this.message.hideFloatmenu()
  }
  private tellShown(isIn: boolean) {
    this.dispatch.setChattingAccount({ isIn, pageType: 'SESSION' })
  }

  refresh() {
    // Handed over for success and for failure, so that the pull ends either way.
    const end = () => (this.isPulled = false)
    this.notices.queryMessages(false, end, end)
    this.hasFailed = false
    // Covers both null, when the chats are not known yet, and an empty list. A list with chats in
    // it is not asked for again.
    if (!this.list.sessions?.length) this.loadSessions()
  }
  loadSessions() {
    this.hasFailed = false
    // Stops the timer of an earlier attempt. After a retry at 10 seconds it would otherwise report
    // a failure 5 seconds into the new attempt.
    clearTimeout(this.timer)
    // Without a line the service answers only once there is one again.
    this.timer = setTimeout(() => (this.hasFailed = true), PATIENCE)
    this.dispatch.queryRecentContacts(
      this.current.whileSame((sessions: IMSession[]) => this.list.receiveSession(sessions), 'user'),
      () => (this.hasFailed = true),
    )
  }

  get profile() {
    return this.caches.getStorageCache().get<{ userPhoto?: string; sex?: Code }>(USER_ACT_INFO)
  }
  get notice() {
    const { newest } = this.notices
    return newest && { text: newest.MESSAGE_DESCRIPTION, time: this.dateOf(newest.CREATE_DATE) }
  }
  get unreadNotices() {
    return this.appScope.unreadMessageCount
  }
  private dateOf(date?: string) {
    return date ? this.times.formatSessionDate(this.times.getDateTime(date).getTime()) : ''
  }

  get state(): 'empty' | 'failed' | 'loading' {
    // Has to come first: the timer of `loadSessions` is not stopped by an answer and may set
    // `hasFailed` later, which must not hide chats that are known. "empty" is returned for a
    // filled list as well, so the value has a meaning only while `rows` is empty.
    if (this.list.sessions) return 'empty'
    return this.hasFailed ? 'failed' : 'loading'
  }
  get rows() {
    return (this.list.sessions ?? []).map((session) => {
      const { id, scene, lastMsg, lastMsgTime, unreadCount, petname, sessionIcon, atMsg } = session
      const isGroup = scene === 1
      // A draft takes the place of the last message in the row and also suppresses the mark of a
      // failed sending.
      const draft = this.drafts.of(id)?.text
      // The nickname in the last message names the chat only if it was received from a single
      // person: in a group it is one member's, and on a sent message the user's own. The mark for
      // a mention needs unread messages besides a filled `atMsg`, which is -1 once the mentions
      // were seen.
      return {
        session,
        isGroup,
        isDoctor: roleOf(id) === 2,
        name: petname || (lastMsg?.flow === 1 && !isGroup && lastMsg.fromNick) || this.text('noName', '聊天'),
        icon: sessionIcon,
        isDraft: !!draft,
        text: draft ?? previewOf(lastMsg),
        isFailed: !draft && lastMsg?.status === 'fail',
        time: lastMsgTime ? this.times.formatSessionDate(lastMsgTime) : '',
        unread: Number(unreadCount) || 0,
        isAt: isGroup && Array.isArray(atMsg) && atMsg.length > 0 && Number(unreadCount) > 0,
      }
    })
  }

  /** The chat counts as read once its messages have come. */
  onMessageClick({ id, scene, petname, sessionIcon }: IMSession) {
    if (scene === 1) return this.chats.goConversation(id)
    const receiverInfo = { yxUser: id, userRole: roleOf(id), userPetname: petname, userPhoto: sessionIcon }
    this.router.go('personal_chat', { receiverInfo })
  }
  /** Of a doctor, or of another patient. */
  goPersonalPage({ id }: IMSession) {
    this.monitor.record('msgPersonalHome', STATE)
    // The two pages want different keys: the doctor's takes the messaging account, the other the
    // app's own id, which is the account without its four leading characters, "hvpa12" becoming
    // "12".
    if (roleOf(id) === 2) this.router.go('my_doctor_details', { doctorInfo: { yxUser: id, userRole: 2 } })
    else this.router.go('personal_home', { userId: userIdOf(id) })
  }

  clearUnreadCount({ id, scene }: IMSession) {
    this.dispatch.clearUnreadCount(id, scene)
    // Changes the row at once instead of waiting for the service.
    this.list.change(id, { unreadCount: 0 })
  }
  deleteSession({ id, scene, petname }: IMSession) {
    this.message.confirm({
      content: this.text('deleteChat', '删除后，此聊天不再显示在列表中。'),
      about: petname,
      okText: this.text('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) => {
        // Nothing is touched before the user agrees; then the chat goes from the service and from
        // the shown list, as either one alone would leave the other with it.
        if (!isOk) return
        this.dispatch.deleteRecentContact(id, scene)
        this.list.remove(id)
      },
    })
  }

  goMessageCenter() {
    this.monitor.record('msgMessageCenter', STATE)
    this.router.go('patients_group_message')
  }
  goMyGroupList() {
    this.monitor.record('msgGroupList', STATE)
    this.router.go('group_list')
  }
  goPersonalSetting() {
    this.monitor.record('msgPersonalSetting', STATE)
    this.router.go('personal_setting')
  }
  onRightPopoverMenu(event: MouseEvent) {
    // Each entry carries its own way on, so the click handler only calls `open` and a new entry
    // needs no change there.
    const data = [
      { text: this.text('addGroupName', '添加群'), open: () => this.router.go('search_group_list') },
      { text: this.text('addFriendsName', '添加好友'), open: () => this.router.go('add_friends') },
      { text: this.text('addDoctors', '添加医生'), open: () => this.router.go('my_doctor_list') },
    ]
    this.message.floatmenu({ data, event, onClick: ({ open }) => open() })
  }
}

// The names below reach the constructor by position, so both lists have to be changed together and
// in the same order.
VumoModule()
  .group('vumo.helvaran.patients_group.message.controller')
  .type('controller')
  .name('MessageController')
  .params([
    'Router',
    'Current',
    'CacheServiceBus',
    'VumoMessageService',
    'OperationMonitor',
    'VumoListenerRegister',
    'SessionListService',
    'IMDispatch',
    'IMUtilService',
    'ConversationService',
    'PatientsGroupMessageService',
    'ChatDraftService',
    'AppScope',
    'MessagingLoginService',
  ])
  .action((...services) => new MessageController(...services))
  .build()
