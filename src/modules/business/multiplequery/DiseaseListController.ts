import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { DiseaseInfoQueryService } from './DiseaseInfoQueryService'
import { MultipleQueryService, type SearchRow } from './MultipleQueryService'

/** All diseases that the search has found. */
export class DiseaseListController extends Scope {
  constructor(
    private readonly search: MultipleQueryService,
    private readonly diseases: DiseaseInfoQueryService,
  ) {
    super()
  }

  get diseaseList() {
    return this.search.resultData.diseaseData
  }

  goTodiseaseInfo(row: SearchRow) {
    this.diseases.show(row)
    this.search.ChangeRouter('multiple_query.disease_list_query', 'multiple_query.disease_info_query')
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.diseaselist.controller')
  .type('controller')
  .name('DiseaseListController')
  .params(['MultipleQueryService', 'DiseaseInfoQueryService'])
  .action((...services) => new DiseaseListController(...services))
  .build()
