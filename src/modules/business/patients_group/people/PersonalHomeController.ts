/*
 * Shows another member, with their groups, and leads on to a chat, a remark or a report. The
 * person is loaded first, and the groups are asked for only from within that reply. When the
 * screen was opened from a chat, going back hands the person to that chat instead of merely
 * leaving.
 */
import { isCode } from '@/common/flags'
import { patientPicture } from '@/common/identity'
import { LoadedList, LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { needAccount } from '../account'
import { type GroupEntry, GroupListService } from '../groups/GroupListService'
import { isEndOfWay } from '../groups/room'
import { revisited } from '../revisited'
import { type GroupUser, PersonalHomeService } from './PersonalHomeService'

const STATE = 'personal_home'
const CHAT = 'personal_chat'

/** Somebody else of the patient groups. */
export class PersonalHomeController extends Scope {
  readonly user: LoadedRecord<GroupUser>
  /** The groups of that user. */
  groups: LoadedList<GroupEntry> | null = null
  /** The place of the picture that is shown large. */
  largePicture: number | null = null
  private readonly opened

  constructor(
    private readonly router: Router,
    service: PersonalHomeService,
    private readonly lists: GroupListService,
  ) {
    super()
    needAccount()
    this.opened = router.opened(STATE)
    const { userId = '' } = this.opened
    // Taken once while the screen opens, so each later reload of the person goes by the same
    // answer.
    const isEnd = isEndOfWay(router)
    this.user = revisited<GroupUser>((onReply, onError) =>
      service.getUserInfoByUserId(
        userId,
        (reply) => {
          // onReply runs first and tells whether the reply still counts; an outdated or failed
          // one, or one without a person, must not start the loading of groups.
          const counts = onReply(reply)
          if (counts && reply.success && reply.data && !isEnd) this.loadGroups(userId)
          return counts
        },
        onError,
      ),
    )
    onBack(() => this.back())
  }

  get isFriend() {
    return isCode(this.user.data?.isMyFriend, 1)
  }
  get picture() {
    return patientPicture(this.user.data?.userPhoto, this.user.data?.sex)
  }

  /**
   * The first call builds the list and later ones reload that same object, so a repeated load of
   * the person does not replace it.
   */
  private loadGroups(userId: string) {
    if (this.groups) this.groups.load()
    else
      this.groups = new LoadedList<GroupEntry>('person', (...answer) =>
        this.lists.getGroupListDataByUserId(userId, ...answer),
      )
  }

  openGroup({ groupId }: GroupEntry) {
    this.router.go('group_details', { groupId })
  }
  sendMessage() {
    // Needs a loaded person; `back` checks for one before it comes here.
    const { userId, yxUser, userPetname, remark, sex, userPhoto } = this.user.data!
    const record = { receiverInfo: { userId, yxUser, userPetname, remark, sex, userPhoto } }
    // Who comes from the chat goes on with it; a new remark shows there.
    if (this.router.behind === CHAT) this.router.returnTo(CHAT, record)
    else this.router.go(CHAT, record)
  }
  /**
   * Both the message button and this way back use sendMessage, so the chat gets the person as last
   * loaded. If the person never arrived there is nothing to hand over, and the screen is simply
   * left.
   */
  private back() {
    if (this.router.behind === CHAT && this.user.data) this.sendMessage()
    else leaveScreen()
  }
  changeRemark() {
    this.router.go('set_remark', { friendInfo: this.user.data! })
  }
  /**
   * The group where they met is called fromGroupId here and formGroupId in the report; it is
   * undefined if the screen was opened without one.
   */
  report() {
    this.router.go('patients_report', {
      reportedUserId: this.user.data!.userId,
      formGroupId: this.opened.fromGroupId,
    })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.personal_home.controller')
  .type('controller')
  .name('PersonalHomeController')
  .params(['Router', 'PersonalHomeService', 'GroupListService'])
  .action((...services) => new PersonalHomeController(...services))
  .build()
