/*
 * Shows the user's new friends as a list loaded through ContractsListService, and opens the home
 * screen of the one who is chosen.
 */
import type { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { revisitedList } from '../revisited'
import { ContractsListService } from './ContractsListService'
import type { GroupUser } from './PersonalHomeService'

/** Who has become a friend of the user. */
export class NewFriendsController extends Scope {
  readonly friends: LoadedList<GroupUser>

  constructor(
    readonly router: Router,
    service: ContractsListService,
  ) {
    super()
    this.friends = revisitedList<GroupUser>(
      (...answer) => service.getNewFriendsData(...answer),
      textsOf('new_friends')('empty', '暂无新的朋友'),
    )
  }

  open({ userId }: GroupUser) {
    // Only the id goes along, as the home screen loads the person by it. No group is named, so a
    // report made from there carries an empty group id.
    this.router.go('personal_home', { userId })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.new_friends.controller')
  .type('controller')
  .name('NewFriendsController')
  .params(['Router', 'ContractsListService'])
  .action((...services) => new NewFriendsController(...services))
  .build()
