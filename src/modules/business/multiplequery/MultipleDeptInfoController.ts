import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import { MultipleQueryService, type SearchRow } from './MultipleQueryService'

/** All departments that the search has found, or those that treat a disease. */
export class MultipleDeptInfoController extends Scope {
  constructor(
    private readonly search: MultipleQueryService,
    private readonly found: FoundItemsService,
  ) {
    super()
  }

  get multipleDeptInfo() {
    return this.search.allMetipleInfo.deptData
  }

  selectMultipleDept(row: SearchRow) {
    this.found.open(row)
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.deptinfo.controller')
  .type('controller')
  .name('MultipleDeptInfoController')
  .params(['MultipleQueryService', 'FoundItemsService'])
  .action((...services) => new MultipleDeptInfoController(...services))
  .build()
