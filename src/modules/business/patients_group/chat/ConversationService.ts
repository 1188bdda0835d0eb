/*
 * Opens a group's chat and removes one from the user's lists. Opening looks the group up first:
 * without a `tid` a notice takes the chat's place, otherwise the user may be asked about their
 * nickname before the router gets the group. One flag, shared by all groups, keeps that question
 * from coming back until `forgetPerson` clears it.
 */
import { Current } from '@/common/Current'
import { whileHere } from '@/common/navigation'
import type { KeepsPerson } from '@/common/person'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { GroupDetailsService, type GroupInfo } from '../groups/GroupDetailsService'
import { IMDispatch } from '../im/IMDispatch'
import { SessionListService } from '../im/SessionListService'
import { PersonalSettingService } from '../people/PersonalSettingService'
import { NicknamePanel } from './NicknamePanel'

declare module '@/screen_framework/states' {
  interface Opened {
    conversation: { groupInfo: GroupInfo }
  }
}

/** The chats of groups. */
export class ConversationService implements KeepsPerson {
  /**
   * Set before the panel opens, so closing it without a change counts as asked too.
   */
  private isNameAsked = false

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly details: GroupDetailsService,
    private readonly sessions: SessionListService,
    private readonly dispatch: IMDispatch,
    private readonly profiles: PersonalSettingService,
    private readonly current: Current,
  ) {}

  forgetPerson() {
    this.isNameAsked = false
  }

  goConversation(groupId: string) {
    this.details.queryGroupInfo(
      groupId,
      whileHere(({ tid, ...group }) => {
        // The spread makes a copy, so the nickname written later doesn't reach the object that the
        // details service handed over.
        if (tid) return this.confirmName({ ...group, tid })
        const content = this.i18n.get('conversation.groupDismissed', '该群组已解散')
        this.message.broadcast({ content, duration: 3000 })
      }),
    )
  }
  /** The others see the name that patients were registered with until they choose one: asked once a login. */
  private confirmName(group: GroupInfo) {
    const { userPetname } = this.profiles.stored
    // An empty petname, or one that already differs from `NAME`, leads straight to the chat.
    if (this.isNameAsked || !userPetname || userPetname !== this.current.user.NAME)
      return this.goGroupChat(group)
    this.isNameAsked = true
    const panel = new NicknamePanel(userPetname, (name, onDone) =>
      this.profiles.modifyNickName(name, () => {
        // Comes before `onDone`, which closes the panel: closing opens the chat with this same
        // object.
        group.userGroupPetname = name
        onDone()
      }),
    )
    // Runs on dismissal too, so nobody has to change their name to get in.
    panel.open(whileHere(() => this.goGroupChat(group)))
  }
  goGroupChat(groupInfo: GroupInfo) {
    this.router.go('conversation', { groupInfo })
  }

  /** The group is no longer among the user's chats. */
  deteleSessionByTId(tid: string) {
    this.sessions.remove(tid)
    this.dispatch.deleteRecentContact(tid, 1)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ConversationService: ConversationService
  }
}

// `params` has to keep the constructor's order, since `action` spreads the services by position.
VumoModule()
  .group('vumo.helvaran.patients_group.conversation.service')
  .type('service')
  .name('ConversationService')
  .params([
    'Router',
    'VumoMessageService',
    'VumoI18nService',
    'GroupDetailsService',
    'SessionListService',
    'IMDispatch',
    'PersonalSettingService',
    'Current',
  ])
  .action((...services) => new ConversationService(...services))
  .build()
