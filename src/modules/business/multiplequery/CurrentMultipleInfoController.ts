/*
 * Shows the departments and doctors found in one hospital, which the router hands over when the
 * screen opens, and passes a tapped row on to `FoundItemsService`.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import type { HospitalResult, SearchRow } from './MultipleQueryService'

/** What the search has found in the current hospital. */
export class CurrentMultipleInfoController extends Scope {
  readonly currentHosData: HospitalResult

  constructor(
    router: Router,
    private readonly found: FoundItemsService,
  ) {
    super()
    // Opened without a result, the screen gets two empty lists, so that a template can loop over
    // them.
    const { currentHosData = { deptData: [], doctorData: [] } } = router.opened(
      'multiple_query.multiple_current_info',
    )
    this.currentHosData = currentHosData
  }

  selectMultipleDoctor(row: SearchRow) {
    this.found.open(row)
  }
  /**
   * Same call as for a doctor: `open` decides by the row's `INFO_TYPE`, not by the list it was
   * tapped in.
   */
  selectMultipleDept(row: SearchRow) {
    this.found.open(row)
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.currentinfo.controller')
  .type('controller')
  .name('CurrentMultipleInfoController')
  .params(['Router', 'FoundItemsService'])
  .action((...services) => new CurrentMultipleInfoController(...services))
  .build()
