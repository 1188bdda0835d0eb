/*
 * Fills a list with the user's groups through GroupListService and hands a chosen entry on to the
 * members screen.
 */
import type { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type GroupEntry, GroupListService } from '../groups/GroupListService'
import { revisitedList } from '../revisited'

/** Where other patients are found: by name, or among the members of one's groups. */
export class AddFriendsController extends Scope {
  readonly groups: LoadedList<GroupEntry>

  constructor(
    readonly router: Router,
    lists: GroupListService,
  ) {
    super()
    // The list's reply and error callbacks go through as they come, and the arrow function keeps
    // `lists` as the receiver of the call.
    this.groups = revisitedList<GroupEntry>(
      (...answer) => lists.getGroupListData(...answer),
      textsOf('group_list')('empty', '您还没有加入群组'),
    )
  }

  open({ groupId, groupName, groupMemberCounts }: GroupEntry) {
    // The count is renamed on the way: groupMemberCounts of the entry goes out as memberCount.
    this.router.go('group_members', { groupId, groupName, memberCount: groupMemberCounts })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.add_friends.controller')
  .type('controller')
  .name('AddFriendsController')
  .params(['Router', 'GroupListService'])
  .action((...services) => new AddFriendsController(...services))
  .build()
