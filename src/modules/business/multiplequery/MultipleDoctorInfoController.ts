import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import { MultipleQueryService, type SearchRow } from './MultipleQueryService'

/** All doctors that the search has found. */
export class MultipleDoctorInfoController extends Scope {
  constructor(
    private readonly search: MultipleQueryService,
    private readonly found: FoundItemsService,
  ) {
    super()
  }

  get multipleDoctorInfo() {
    return this.search.allMetipleInfo.doctorData
  }

  selectMultipleDoctor(row: SearchRow) {
    this.found.open(row)
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.doctorinfo.controller')
  .type('controller')
  .name('MultipleDoctorInfoController')
  .params(['MultipleQueryService', 'FoundItemsService'])
  .action((...services) => new MultipleDoctorInfoController(...services))
  .build()
