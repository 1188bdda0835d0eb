/*
 * Loads the announcements of one group for a screen that lists them. The group's id comes from the
 * parameters with which the screen was opened, and `GroupDetailsService` fetches the list.
 * `revisitedList` gets the request as a function, along with the text for an empty list.
 */
import type { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { revisitedList } from '../revisited'
import { type GroupAnnouncement, GroupDetailsService } from './GroupDetailsService'

const STATE = 'group_announcement'

/** What the doctors of a group have announced. */
export class GroupAnnouncementController extends Scope {
  readonly announcements: LoadedList<GroupAnnouncement>

  constructor(router: Router, details: GroupDetailsService) {
    super()
    // The id is read once, here, so the request below asks for the same group however often it
    // runs.
    const { groupId = '' } = router.opened(STATE)
    this.announcements = revisitedList<GroupAnnouncement>(
      (...answer) => details.getAnnouncementList(groupId, ...answer),
      textsOf(STATE)('empty', '暂无群公告'),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.group_announcement.controller')
  .type('controller')
  .name('GroupAnnouncementController')
  .params(['Router', 'GroupDetailsService'])
  .action((...services) => new GroupAnnouncementController(...services))
  .build()
