import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import { type FoundDept, MultipleQueryService, type SearchRow } from './MultipleQueryService'

/** All hospitals that the search has found. */
export class MultipleHospitalInfoController extends Scope {
  constructor(
    private readonly search: MultipleQueryService,
    private readonly found: FoundItemsService,
  ) {
    super()
  }

  get multipleHospitalInfo() {
    return this.search.allMetipleInfo.hospitalData
  }

  selectMultipleHospital(row: SearchRow) {
    this.found.openHospital(row)
  }
  goFeatureDept({ HOSPITAL_ID }: SearchRow, department: FoundDept) {
    this.found.openDept(department, HOSPITAL_ID)
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.hospitalinfo.controller')
  .type('controller')
  .name('MultipleHospitalInfoController')
  .params(['MultipleQueryService', 'FoundItemsService'])
  .action((...services) => new MultipleHospitalInfoController(...services))
  .build()
