/*
 * Lists the diseases handed over by the screen before and leads from a tapped one to its summary
 * and departments.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { diseaseOf, MultipleQueryService, type SearchRow } from './MultipleQueryService'

/** All diseases that the search has found. */
export class DiseaseListController extends Scope {
  readonly diseaseList: SearchRow[]

  constructor(
    router: Router,
    private readonly search: MultipleQueryService,
  ) {
    super()
    // Opened without a record, the screen shows an empty list.
    this.diseaseList = router.opened('multiple_query.disease_list_query').diseaseData ?? []
  }

  /**
   * Passes on what `diseaseOf` makes of the row, since the next screen reads `diseaseName` and
   * `diseaseId` from its record, not a search row.
   */
  goTodiseaseInfo(row: SearchRow) {
    this.search.ChangeRouter(
      'multiple_query.disease_list_query',
      'multiple_query.disease_info_query',
      diseaseOf(row),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.diseaselist.controller')
  .type('controller')
  .name('DiseaseListController')
  .params(['Router', 'MultipleQueryService'])
  .action((...services) => new DiseaseListController(...services))
  .build()
