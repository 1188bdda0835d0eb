/*
 * Runs the chat of one group on top of the common chat screen: who said what, what notifications
 * mean, whom a message mentions, and the announcement. Nearly all of it reads `groupInfo`, which
 * starts as what the opener passed and is replaced when the server's answer brings members. Names
 * of people outside that list are fetched separately and kept in `others`. Choosing a mention
 * leaves for another screen, and `isChoosing` bridges the time until the return.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { leaveScreen } from '@/common/navigation'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { GroupDetailsService, type GroupInfo, type GroupMember } from '../groups/GroupDetailsService'
import { roleOf, TEAM_EVENT, userIdOf, type IMMessage, type IMNotification } from '../im/records'
import { MessageService } from '../message/MessageService'
import type { ChatRow } from './ChatRows'
import { ChatScreen, type Sender } from './ChatScreen'
import { ChatService } from './ChatService'
import { GroupComposer } from './GroupComposer'
import './ConversationService'

const { GROUP_ANNOUNCEMENT } = CACHE_CONSTANTS.STORAGE_CACHE

/**
 * The name set in the group goes before the user's own; '' means that there is neither.
 */
const nameOf = ({ nick, user }: GroupMember) => nick || user?.name || ''

/** The chat of a patient group. */
export class ConversationController extends ChatScreen {
  /**
   * `declare` only narrows the inherited type. A real field here could be initialised after
   * `super()` and wipe the composer that the base class holds.
   */
  declare readonly composer: GroupComposer
  /**
   * Any part may be missing until the group is loaded, so readers need a fallback for each.
   */
  groupInfo: Partial<GroupInfo>
  /** Names of people who are no members any more, by account. */
  private readonly others: Record<string, string> = {}
  private isChoosing = false

  constructor(
    chat: ChatService,
    private readonly router: Router,
    private readonly details: GroupDetailsService,
    private readonly caches: CacheServiceBus,
    private readonly names: MessageService,
  ) {
    // Read before `super()`, which needs the group's id; `this` cannot be used until then.
    const { groupInfo = {} } = router.opened('conversation') as { groupInfo?: Partial<GroupInfo> }
    super(chat, { scene: 1, id: groupInfo.tid ?? '' })
    this.groupInfo = groupInfo
    // Whoever has chosen a member goes on writing.
    const goOn = () => {
      // Coming back from other screens, such as the group's details, leaves the focus alone.
      if (this.isChoosing) this.composer.focusCount++
      this.isChoosing = false
    }
    chat.listeners.regist({ when: 'ENTER', direction: 'back', action: goOn })
  }

  protected newComposer() {
    // The members are read only when the callback runs, so a list loaded in the meantime counts.
    return new GroupComposer(this.chat.emoji, () => this.chooseMentioned())
  }
  /** The members may have changed since the group was opened. */
  protected started() {
    if (this.rows.last) this.loadGroup()
  }
  private loadGroup() {
    this.details.queryGroupInfo(this.peer.id, (group) => {
      // An answer without members is dropped, since names and mentions would be lost with the
      // list.
      if (group.members) this.groupInfo = group
    })
  }
  back() {
    if (this.router.behind) leaveScreen()
    else this.router.go('message->MAIN_TAB')
  }

  // Who says what

  private memberOf(account?: string) {
    return this.groupInfo.members?.find(({ accid }) => accid === account)
  }
  senderOf({ from, fromNick }: ChatRow): Sender {
    const member = this.memberOf(from)
    // The role is read from the account itself, so a doctor who is no longer in the list still
    // shows as one; only photo and sex then stay empty.
    return {
      name: (member && nameOf(member)) || fromNick,
      photo: member?.user?.icon,
      sex: member?.user?.gender,
      isDoctor: roleOf(from) === 2,
    }
  }
  protected takenBack({ from, fromNick }: IMMessage) {
    const member = this.memberOf(from)
    // Only a member is named: by the nick in the group, then the user's own, then the one in the
    // message. For anyone else the text stands alone.
    const name = member ? member.nick || member.user?.nick || fromNick || '' : ''
    return name + textsOf('conversation')('revoked', '撤回了一条消息')
  }

  /** What has happened in the group, and to whom. */
  protected noticeText({ type, attach, localExtension }: IMMessage) {
    if (type !== 'notification' || !attach) return ''
    const text = textsOf('conversation')
    switch (attach.type) {
      case TEAM_EVENT.UPDATED:
        return text('updated', '群信息更新了')
      case TEAM_EVENT.DISMISSED:
        return text('dismissed', '群组被解散了')
      case TEAM_EVENT.OWNER_CHANGED:
        return text('ownerChanged', '本群群主已变更')
    }
    // People named by the message itself, used for accounts that are not in the member list.
    const known = [...(attach.users ?? []), ...(localExtension?.users ?? [])]
    const names = (attach.accounts ?? []).map((account) => {
      const member = this.memberOf(account)
      // `||` rather than `??`: an empty name, such as the '' that `came` puts into `others`, must
      // fall through to the next source.
      return (
        (member && nameOf(member)) ||
        known.find((user) => user.account === account)?.nick ||
        this.others[account] ||
        ''
      )
    })
    // Two added members give "小明 小红 加入了群聊"; accounts without a name are left out.
    return [...names.filter(Boolean), deedOf(attach)].join(' ')
  }

  protected received(message: IMMessage) {
    if (message.type !== 'notification') return
    // Any notification may have changed the members or the announcement, so the group is loaded
    // again whatever its type.
    this.loadGroup()
    if (message.attach?.type !== TEAM_EVENT.DISMISSED) return
    const content = textsOf('conversation')('dismissedByOwner', '该群已被管理员解散了')
    this.chat.message.broadcast({ content, duration: 1000 })
    // A dismissed group leaves both the session list shown here and the recent contacts of the
    // messaging service.
    this.chat.sessions.remove(this.peer.id)
    this.chat.dispatch.deleteRecentContact(this.peer.id, 1)
  }
  /** Who was in the group once is known to the server alone. */
  protected came(messages: IMMessage[]) {
    const unnamed = messages.flatMap((message) => {
      const { accounts = [], users = [] } = (message.type === 'notification' && message.attach) || {}
      // An account is asked for only if it is no member, its message brings no users along, and it
      // was not asked for before.
      return accounts.filter(
        (account) => !this.memberOf(account) && !users.length && !(account in this.others),
      )
    })
    if (!unnamed.length) return
    // Marked before the request goes out, so that messages arriving meanwhile do not ask again.
    // The mark stays '' when the request fails, and the account is then not asked for a second
    // time by this screen.
    for (const account of unnamed) this.others[account] = ''
    // One request covers all the messages; the set removes accounts that occur in several of them.
    this.names.getUsersInfo(
      JSON.stringify([...new Set(unnamed)]),
      null,
      (people) => {
        for (const account of unnamed) this.others[account] = people[account]?.userPetname ?? ''
      },
      () => {},
    )
  }

  // Mentions

  protected get addition(): Partial<IMMessage> {
    // Taken from the text as it stands, so a mention that was deleted again notifies nobody.
    const accounts = this.composer.mentioned
    if (!accounts.length) return {}
    return { remoteExtension: { atList: accounts }, apns: { accounts, forcePush: true } }
  }
  private chooseMentioned() {
    const members = (this.groupInfo.members ?? []).filter(({ accid }) => accid !== this.chat.me)
    // Oneself is not offered, and neither is a member without a name, for whom nothing could be
    // written after the "@".
    const named = members.map((member) => ({ ...member, name: nameOf(member) })).filter(({ name }) => name)
    // Must come before the flag is set: without the trip to the other screen, a later return from
    // elsewhere would take the focus.
    if (!named.length) return
    this.isChoosing = true
    this.router.go('choose_at_members', {
      members: named,
      onChosen: ({ accid, name }) => this.composer.chooseMember({ accid, name }),
    })
  }

  // The announcement

  private get closed() {
    // Read from the storage on each use, so closing the announcement shows in `groupAnnouncement`
    // without a field to keep in step.
    return this.caches.getStorageCache().get<Record<string, boolean>>(GROUP_ANNOUNCEMENT) ?? {}
  }
  /** Until the user closes it; a new one shows again. */
  get groupAnnouncement() {
    return this.closed[this.peer.id] === true ? '' : (this.groupInfo.announcement ?? '')
  }
  deleteAnnouncement() {
    // One record serves all groups, keyed by id; spreading the old one keeps what was closed in
    // the others.
    this.caches.getStorageCache().set(GROUP_ANNOUNCEMENT, { ...this.closed, [this.peer.id]: true })
  }
  goAnnouncementDetail() {
    this.router.go('group_announcement', { groupId: this.peer.id })
  }

  goGroupDetails() {
    this.router.go('group_details', { groupId: this.peer.id })
  }
  goPersonalDetails({ from = '' }: ChatRow) {
    // Doctors are opened by their messaging account, everyone else by the user id derived from it.
    if (roleOf(from) === 2) this.router.go('my_doctor_details', { doctorInfo: { yxUser: from, userRole: 2 } })
    else this.router.go('personal_home', { userId: userIdOf(from), fromGroupId: this.peer.id })
  }
}

/**
 * Says what happened to the people named before it. Updates, dismissal and a change of owner
 * concern the whole group and are answered in `noticeText` before it gets here.
 */
function deedOf({ type, mute }: IMNotification) {
  const text = textsOf('conversation')
  const deeds: Record<string | number, string> = {
    [TEAM_EVENT.ADDED]: text('added', '加入了群聊'),
    [TEAM_EVENT.REMOVED]: text('removed', '被踢出群聊'),
    [TEAM_EVENT.LEFT]: text('left', '退出了群聊'),
    [TEAM_EVENT.APPLICATION_PASSED]: text('applicationPassed', '通过入群申请'),
    [TEAM_EVENT.MANAGERS_ADDED]: text('managerAdded', '被添加为管理员'),
    [TEAM_EVENT.MANAGERS_REMOVED]: text('managerRemoved', '被移除管理员权限了'),
    [TEAM_EVENT.INVITATION_ACCEPTED]: text('invitationAccepted', '接受入群邀请'),
    [TEAM_EVENT.MUTE_CHANGED]: mute ? text('muted', '被禁言了') : text('unmuted', '被解除禁言'),
  }
  // An unlisted type gives '', which leaves the names alone in the line.
  return deeds[type ?? ''] ?? ''
}

VumoModule()
  .group('vumo.helvaran.patients_group.conversation.controller')
  .type('controller')
  .name('ConversationController')
  .params(['ChatService', 'Router', 'GroupDetailsService', 'CacheServiceBus', 'MessageService'])
  .action((...services) => new ConversationController(...services))
  .build()
