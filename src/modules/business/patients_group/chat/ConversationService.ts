import { whileHere } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { GroupDetailsService, type GroupInfo } from '../groups/GroupDetailsService'
import { IMDispatch } from '../im/IMDispatch'
import { SessionListService } from '../im/SessionListService'

declare module '@/screen_framework/states' {
  interface Opened {
    conversation: { groupInfo: GroupInfo }
  }
}

/** The chats of groups. */
export class ConversationService {
  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly details: GroupDetailsService,
    private readonly sessions: SessionListService,
    private readonly dispatch: IMDispatch,
  ) {}

  goConversation(groupId: string) {
    this.details.queryGroupInfo(
      groupId,
      whileHere(({ tid, ...group }) => {
        if (tid) return this.goGroupChat({ ...group, tid })
        const content = this.i18n.get('conversation.groupDismissed', '该群组已解散')
        this.message.broadcast({ content, duration: 3000 })
      }),
    )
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
  ])
  .action((...services) => new ConversationService(...services))
  .build()
