import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import { MultipleQueryService, type SearchRow } from './MultipleQueryService'

/** What the search has found in the current hospital. */
export class CurrentMultipleInfoController extends Scope {
  constructor(
    private readonly search: MultipleQueryService,
    private readonly found: FoundItemsService,
  ) {
    super()
  }

  get currentHosData() {
    return this.search.allCurrentHosData
  }

  selectMultipleDoctor(row: SearchRow) {
    this.found.open(row)
  }
  selectMultipleDept(row: SearchRow) {
    this.found.open(row)
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.currentinfo.controller')
  .type('controller')
  .name('CurrentMultipleInfoController')
  .params(['MultipleQueryService', 'FoundItemsService'])
  .action((...services) => new CurrentMultipleInfoController(...services))
  .build()
