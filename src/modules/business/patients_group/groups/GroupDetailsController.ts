/*
 * Drives the screen of one patient group: it loads the group, answers what the screen asks about
 * it, and carries out joining, quitting, muting and clearing. Requests go through
 * `GroupDetailsService`, and the loaded `group` is the state that the getters and actions share.
 * Joining and quitting load it anew once they are done, while the notice switch changes the loaded
 * record in place. If a join or quit fails, the server is asked whether it took effect after all.
 * The way back depends on the screen behind this one and on whether the user is a member.
 */
import type { LoadedRecord } from '@/common/LoadedRecord'
import { isCode, isOn } from '@/common/flags'
import { onBack } from '@/common/navigation'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { StateName } from '@/screen_framework/states'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { needAccount } from '../account'
import { ConversationService } from '../chat/ConversationService'
import { IMDispatch } from '../im/IMDispatch'
import { SessionListService } from '../im/SessionListService'
import { IMUtilService } from '../IMUtilService'
import { revisited } from '../revisited'
import { GroupDetailsService, type GroupInfo, type GroupMember } from './GroupDetailsService'
import { firstOf } from './room'

const STATE = 'group_details'
/** Where a way leads back to that passed here: back goes on there. */
const WAY: (StateName | null)[] = [
  'personal_home',
  'my_doctor_details',
  'search_group_list',
  'group_search',
  'recommend_group',
  'patients_group_message',
]
/** In px: what stands in the row of members besides them. */
const REST = 92

/** One patient group, for members and for those who may want to be. */
export class GroupDetailsController extends Scope {
  /**
   * Its `data` is empty until the group has loaded and also when the group is no more. Getters
   * therefore allow for a missing record, while the actions that write `data!` may only be offered
   * once it is there.
   */
  readonly group: LoadedRecord<GroupInfo>
  readonly sending = new Sending()
  /**
   * The id with which the screen was opened, which may be either of the group's two ids. Loading
   * and `lookUp` use it; the actions take `tid` from the loaded record instead.
   */
  private readonly groupId: string

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly details: GroupDetailsService,
    private readonly chats: ConversationService,
    private readonly sessions: SessionListService,
    private readonly dispatch: IMDispatch,
    private readonly utils: IMUtilService,
  ) {
    super()
    this.groupId = router.opened(STATE).groupId ?? ''
    needAccount()
    // A reply without a `tid` counts as no group: its data becomes null, even if other fields came
    // with it. Past this point a loaded record has a `tid`, on which the actions rely.
    this.group = revisited<GroupInfo>(
      (onReply, onError) =>
        details.loadGroupInfo(
          this.groupId,
          (reply) => onReply({ ...reply, data: reply.data?.tid ? (reply.data as GroupInfo) : null }),
          onError,
        ),
      textsOf('conversation')('groupDismissed', '该群组已解散'),
    )
    onBack(() => this.back())
  }

  get isMember() {
    return isOn(this.group.data?.isInGroup)
  }
  get hasNotices() {
    return isCode(this.group.data?.muteTeam, 1)
  }
  /**
   * Only null or undefined passes on to the second name; an empty `groupPetName` is kept as it is.
   */
  get card() {
    const { groupPetName, userGroupPetname } = this.group.data ?? {}
    return groupPetName ?? userGroupPetname ?? ''
  }
  /** As many as fit in a row. */
  get firstMembers() {
    return firstOf(this.group.data?.members ?? [], REST)
  }

  goMembers() {
    const { tid = '', tname, members } = this.group.data ?? {}
    this.router.go('group_members', { groupId: tid, groupName: tname, memberCount: members?.length })
  }
  goDoctor({ accid }: GroupMember) {
    this.router.go('my_doctor_details', { doctorInfo: { yxUser: accid, userRole: 2 } })
  }
  goAnnouncements() {
    this.router.go('group_announcement', { groupId: this.group.data!.tid })
  }
  goCard() {
    this.router.go('modify_group_card', { group: this.group.data!, groupCard: this.card })
  }

  /**
   * The switch shows its new position before the server has answered. Turning notices on sets
   * `muteTeam` from 2 to 1 at once; if the request is refused or fails, it goes back to 2. The
   * list of chats is changed only after success, so it needs no undoing.
   */
  switchNotices(isOn: boolean) {
    const group = this.group.data!
    const show = (isOn: boolean) => (group.muteTeam = isOn ? 1 : 2)
    this.sending.start(() => {
      show(isOn)
      this.details.doSwitchNoticeStatus(group, isOn, (isDone) => {
        if (isDone) this.sessions.change(group.tid, { muteTeam: group.muteTeam })
        else show(!isOn)
      })
    })
  }

  /** Only phones keep the messages of a group. */
  get hasMessages() {
    return this.utils.isDeviceAvailable()
  }
  clearMessages() {
    const { tid, tname } = this.group.data!
    this.message.confirm({
      title: textsOf(STATE)('tip', '提示'),
      about: tname,
      content: textsOf(STATE)('clearQuestion', '确认删除聊天记录？'),
      okText: textsOf(STATE)('clear', '清空聊天记录'),
      isLoss: true,
      // Nothing is removed before the user agrees. The history is then cleared through `dispatch`,
      // and `done` runs only as its success callback; on failure the kept screens stay and a
      // refusal is told.
      onSelect: (isOk) => {
        if (!isOk) return
        this.details.clearCurGroupData(tid)
        const done = () => {
          // The chat behind this screen is built anew, without them.
          this.router.clearKept()
          this.message.broadcast({ content: textsOf(STATE)('cleared', '聊天记录已清空'), duration: 2000 })
        }
        this.dispatch.clearChattingHistory(tid, 1, done, () => this.message.refused(null))
      },
    })
  }

  joinGroup() {
    const group = this.group.data!
    // Runs after a plain success, with the server's words if it sent some, or from `lookUp`
    // without any. An empty text also falls back to the standard one.
    const finish = (text?: string) => {
      const content = text || textsOf(STATE)('joined', '加群成功')
      this.message.broadcast({ content, duration: 2000 })
      this.group.load()
      // The answer can come after the user has left this screen; then they are not pulled into the
      // chat.
      if (this.$isShown) this.chats.goConversation(group.tid)
    }
    this.sending.start(() => {
      this.details.clearCurGroupData(group.tid)
      this.details.doApplyJoinGroup(group, finish, () => this.lookUp(true, finish))
    })
  }
  /** The answer may have been lost once it was done: `finish` runs if the user is a member now, or is none. */
  private lookUp(isMember: boolean, finish: () => void) {
    this.details.loadGroupInfo(
      this.groupId,
      ({ data }) => data?.tid && isOn(data.isInGroup) === isMember && finish(),
      () => {},
    )
  }

  quitGroup() {
    const { tid, tname } = this.group.data!
    // Leaving also drops the group's cached entry and its chat session, then loads the group again
    // so that `isMember` and what hangs on it follow.
    const finish = () => {
      this.details.clearCurGroupData(tid)
      this.chats.deteleSessionByTId(tid)
      this.group.load()
    }
    this.message.confirm({
      title: textsOf(STATE)('tip', '提示'),
      about: tname,
      content: textsOf(STATE)('quitQuestion', '确认退出该群组？'),
      okText: textsOf(STATE)('quit', '退出群组'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk &&
        this.sending.start(() => this.details.doQuitGroup(tid, finish, () => this.lookUp(false, finish))),
    })
  }

  /** Who has left the group does not come back to its chat. */
  private back() {
    const { router, isMember } = this
    const { behind } = router
    const group = this.group.data
    // With the chat behind, a loaded group without membership goes back two screens, past the
    // chat. A member goes back one, and so does a user whose group has not loaded, since their
    // membership is unknown.
    if (behind === 'conversation') router.back(group && !isMember ? 2 : 1)
    else if (WAY.includes(behind as StateName)) router.back()
    else if (group && isMember) {
      // Back from the chat does not lead here again.
      router.makeBehindCurrent()
      this.chats.goGroupChat(group)
    } else router.go('group_list')
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_details.controller')
  .type('controller')
  .name('GroupDetailsController')
  .params([
    'Router',
    'VumoMessageService',
    'GroupDetailsService',
    'ConversationService',
    'SessionListService',
    'IMDispatch',
    'IMUtilService',
  ])
  .action((...services) => new GroupDetailsController(...services))
  .build()
