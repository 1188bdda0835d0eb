import type { LoadedList } from '@/common/LoadedRecord'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { revisitedList } from '../revisited'
import { type GroupEntry, GroupListService, type GroupPlace } from './GroupListService'

declare module '@/screen_framework/states' {
  interface Opened {
    recommend_group: { recommendGroupsParams: GroupPlace }
  }
}

/** The groups of one department. */
export class RecommendGroupController extends Scope {
  readonly groups: LoadedList<GroupEntry>

  constructor(
    private readonly router: Router,
    lists: GroupListService,
  ) {
    super()
    const { recommendGroupsParams = {} } = router.opened('recommend_group')
    this.groups = revisitedList<GroupEntry>(
      (...answer) => lists.getGroupByHospitalDept(recommendGroupsParams, ...answer),
      textsOf('recommend_group')('empty', '该科室暂无群组'),
    )
  }

  open({ groupId }: GroupEntry) {
    this.router.go('group_details', { groupId })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.recommend_group.controller')
  .type('controller')
  .name('RecommendGroupController')
  .params(['Router', 'GroupListService'])
  .action((...services) => new RecommendGroupController(...services))
  .build()
