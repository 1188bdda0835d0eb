/*
 * Leads from a notice about a group or a person to a screen: the chat itself where there can be
 * one, else the details page of that group or person. Groups and patients are first looked up
 * through `PersonalHomeService`, and the answer's callback picks the route. Doctors skip the
 * lookup, as the notice itself brings their account and name. Both kinds of person end in `open`,
 * which settles on one account and enters the chat only if that account shows a known role.
 */
import { isCode, isOn } from '@/common/flags'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import type { RecordOf } from '@/screen_framework/states'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ConversationService } from '../chat/ConversationService'
import { roleOf } from '../im/records'
import { IMUtilService } from '../IMUtilService'
import { type GroupUser, PersonalHomeService } from '../people/PersonalHomeService'

const [PATIENT, DOCTOR] = [1, 2]
type Receiver = RecordOf<'personal_chat'>['receiverInfo']

/** Whom a notice wants to be written to. */
interface Correspondent {
  userRole?: Code
  userId?: string
  yxUser?: string
  rlUser?: string
  doctorName?: string
  doctorPhoto?: string
  doctorSex?: Code
  scUserVsId?: string
  visitName?: string
}

/** From a notice into a chat, or to who would have to be a friend for that. */
export class ChatLinkService {
  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly people: PersonalHomeService,
    private readonly groups: ConversationService,
    private readonly accounts: IMUtilService,
  ) {}

  openGroup({ groupId = '' }: { groupId?: string }) {
    // Membership alone is not enough: `goConversation` is handed the group's properties, so a
    // member whose answer lacks them also lands on the details page.
    this.people.isInGroup(groupId, ({ isInGroup, groupProterties }) => {
      if (isOn(isInGroup) && groupProterties) this.groups.goConversation(groupProterties)
      else this.router.go('group_details', { groupId })
    })
  }

  openChat(other: Correspondent) {
    if (isCode(other.userRole, DOCTOR)) return this.openDoctor(other)
    // Serves a refusal and a failed request alike; the latter has no reply, so an empty object
    // stands in for it.
    const fail = (reply?: { message?: string }) => this.message.refused(reply ?? {}, undefined, 2000)
    this.people.getUserInfoByUserId(
      other.userId ?? '',
      (reply) => {
        if (!reply.success || !reply.data) return fail(reply)
        // Whoever is not a friend yet is shown by the `userId` of the reply, not by the one in the
        // notice, which may be absent.
        if (isCode(reply.data.isMyFriend, 1)) this.openFriend(reply.data)
        else this.router.go('personal_home', { userId: reply.data.userId })
      },
      () => fail(),
    )
  }

  private openDoctor({ doctorName, doctorPhoto, doctorSex: sex, ...other }: Correspondent) {
    const { scUserVsId, visitName } = other
    this.open(other, { userPetname: doctorName, userPhoto: doctorPhoto, sex, scUserVsId, visitName }, DOCTOR)
  }
  private openFriend({ userPetname, remark, sex, userPhoto, ...friend }: GroupUser) {
    this.open(friend, { userPetname, remark, sex, userPhoto: userPhoto ?? undefined }, PATIENT)
  }

  private open({ yxUser, rlUser }: { yxUser?: string; rlUser?: string }, receiver: Receiver, userRole: Code) {
    // Some notices name an account only by the app that it belongs to, or one of a service that is no more.
    const account = this.accounts.formatSessionId(yxUser || rlUser)
    // `roleOf` gives 1 for "hvpa", 2 for "hvdr" and -1 for the rest, an empty account included, so
    // only the first two open a chat. The `userRole` passed on is the caller's, not the one found
    // here.
    if (roleOf(account) > 0)
      return this.router.go('personal_chat', { receiverInfo: { ...receiver, yxUser: account, userRole } })
    const content = textsOf('messagecenter')('noAccount', '暂时无法与对方聊天')
    this.message.broadcast({ content, duration: 2000 })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ChatLinkService: ChatLinkService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.chat_link.service')
  .type('service')
  .name('ChatLinkService')
  .params(['Router', 'VumoMessageService', 'PersonalHomeService', 'ConversationService', 'IMUtilService'])
  .action((...services) => new ChatLinkService(...services))
  .build()
