/*
 * Lists the user's groups and opens the chat of the one chosen. `GroupListService` fetches the
 * entries, and `ConversationService` takes over once a group is picked.
 */
import type { LoadedList } from '@/common/LoadedRecord'
import { onBack } from '@/common/navigation'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ConversationService } from '../chat/ConversationService'
import { revisitedList } from '../revisited'
import { type GroupEntry, GroupListService } from './GroupListService'

/** The groups of the user, each of which leads to its chat. */
export class GroupListController extends Scope {
  readonly groups: LoadedList<GroupEntry>

  constructor(
    readonly router: Router,
    lists: GroupListService,
    private readonly chats: ConversationService,
  ) {
    super()
    this.groups = revisitedList<GroupEntry>(
      (...answer) => lists.getGroupListData(...answer),
      textsOf('group_list')('empty', '您还没有加入群组'),
    )
    // Back has a fixed target, the main tab, whichever screen led here. `GroupDetailsController`
    // sends users here when it has no better way back, so simply stepping back could return them
    // to that screen.
    onBack(() => router.go('message->MAIN_TAB'))
  }

  /**
   * An entry carries two ids; the chat is opened by `tid`, not by `groupId`.
   */
  open({ tid }: GroupEntry) {
    this.chats.goConversation(tid)
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_list.controller')
  .type('controller')
  .name('GroupListController')
  .params(['Router', 'GroupListService', 'ConversationService'])
  .action((...services) => new GroupListController(...services))
  .build()
