/*
 * Holds the doctors of one search result for their page and passes a tapped one to
 * FoundItemsService, which opens it.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import type { SearchRow } from './MultipleQueryService'

/** All doctors that the search has found. */
export class MultipleDoctorInfoController extends Scope {
  readonly multipleDoctorInfo: SearchRow[]

  constructor(
    router: Router,
    private readonly found: FoundItemsService,
  ) {
    super()
    // Taken once, when the controller is built; a page opened without doctorData gets an empty
    // list instead of undefined.
    this.multipleDoctorInfo = router.opened('multiple_query.multiple_doctorInfo').doctorData ?? []
  }

  selectMultipleDoctor(row: SearchRow) {
    this.found.open(row)
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.doctorinfo.controller')
  .type('controller')
  .name('MultipleDoctorInfoController')
  .params(['Router', 'FoundItemsService'])
  .action((...services) => new MultipleDoctorInfoController(...services))
  .build()
