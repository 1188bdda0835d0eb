/*
 * Holds the hospitals of one search result for their page and passes a tapped hospital, or one of
 * its featured departments, to FoundItemsService.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import type { FoundDept, SearchRow } from './MultipleQueryService'

/** All hospitals that the search has found. */
export class MultipleHospitalInfoController extends Scope {
  readonly multipleHospitalInfo: SearchRow[]

  constructor(
    router: Router,
    private readonly found: FoundItemsService,
  ) {
    super()
    // Taken once, when the controller is built; a page opened without hospitalData gets an empty
    // list.
    this.multipleHospitalInfo = router.opened('multiple_query.multiple_hospitalInfo').hospitalData ?? []
  }

  selectMultipleHospital(row: SearchRow) {
    this.found.openHospital(row)
  }
  /**
   * A FoundDept carries no hospital id, so it is taken from the hospital row under which the
   * department stands.
   */
  goFeatureDept({ HOSPITAL_ID }: SearchRow, department: FoundDept) {
    this.found.openDept(department, HOSPITAL_ID)
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.hospitalinfo.controller')
  .type('controller')
  .name('MultipleHospitalInfoController')
  .params(['Router', 'FoundItemsService'])
  .action((...services) => new MultipleHospitalInfoController(...services))
  .build()
