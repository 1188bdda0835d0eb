/*
 * Lists departments handed over by the screen before, either from a search or from a disease, and
 * opens a tapped one through `FoundItemsService`.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import type { SearchRow } from './MultipleQueryService'

/** All departments that the search has found, or those that treat a disease. */
export class MultipleDeptInfoController extends Scope {
  readonly multipleDeptInfo: SearchRow[]

  constructor(
    router: Router,
    private readonly found: FoundItemsService,
  ) {
    super()
    // Read once on opening; a missing list becomes an empty one.
    this.multipleDeptInfo = router.opened('multiple_query.multiple_deptInfo').deptData ?? []
  }

  /**
   * Rows that come from a disease have no `INFO_TYPE`, which `open` treats as a department, so
   * both origins take the same way.
   */
  selectMultipleDept(row: SearchRow) {
    this.found.open(row)
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.deptinfo.controller')
  .type('controller')
  .name('MultipleDeptInfoController')
  .params(['Router', 'FoundItemsService'])
  .action((...services) => new MultipleDeptInfoController(...services))
  .build()
