import { chooseHospital } from '@/common/choosing'
import { Current } from '@/common/Current'
import type { LoadedList } from '@/common/LoadedRecord'
import { onBack } from '@/common/navigation'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { revisitedList } from '../revisited'
import { type GroupEntry, GroupListService } from './GroupListService'

/** Where groups are found: those of the city, by a word or by hospital and department. */
export class SearchGroupListController extends Scope {
  readonly recommended: LoadedList<GroupEntry>

  constructor(
    readonly router: Router,
    private readonly current: Current,
    lists: GroupListService,
  ) {
    super()
    this.recommended = revisitedList<GroupEntry>(
      (onReply, onError) => {
        if (current.hospital.id) lists.getRecommendGroup(onReply, onError)
        else onReply({ success: true, data: [] })
      },
      textsOf('search_group_list')('empty', '暂无推荐的群组'),
    )
    onBack(() => router.go('message->MAIN_TAB'))
  }

  open({ groupId }: GroupEntry) {
    this.router.go('group_details', { groupId })
  }

  /** The hospital first, then its department. */
  selectHospitalDept() {
    const { router, current } = this
    chooseHospital(router, current, {
      onChosen: () =>
        router.go('appointment', {
          onChosen: ({ DEPT_CODE }) => {
            const { id, provinceCode } = current.hospital
            router.go('recommend_group', {
              recommendGroupsParams: { provinceCode, hospitalId: id, deptCode: DEPT_CODE },
            })
          },
        }),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.search_group_list.controller')
  .type('controller')
  .name('SearchGroupListController')
  .params(['Router', 'Current', 'GroupListService'])
  .action((...services) => new SearchGroupListController(...services))
  .build()
