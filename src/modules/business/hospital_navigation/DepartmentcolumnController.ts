import { groupByLetter, type LetterGroup } from '@/common/letters'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalNavigationService, type PlacedDepartment } from './HospitalNavigationService'
import { NavigationDeptInfoService } from './NavigationDeptInfoService'

interface Row {
  text: string
  value: string
  pinyin?: string | null
  deptData: PlacedDepartment
}

/** The departments that have a place on the plan. */
export class DepartmentcolumnController extends Scope {
  readonly groups: LetterGroup<Row>[]

  constructor(
    private readonly router: Router,
    private readonly plan: HospitalNavigationService,
    private readonly building: NavigationDeptInfoService,
  ) {
    super()
    const rows = plan.deptDate.map((deptData) => ({
      text: deptData.HOSPITAL_FLOOR_DEPT,
      value: '666',
      pinyin: deptData.HOSPITAL_FLOOR_DEPT_PINYIN,
      deptData,
    }))
    this.groups = groupByLetter(rows, ({ pinyin }) => pinyin)
  }

  selectDept({ deptData }: Row) {
    this.plan.locate(deptData, this.building.hospitalId)
    this.router.go('hospital_navigation')
  }
}

VumoModule()
  .group('vumo.helvaran.departmentcolumn.controller')
  .type('controller')
  .name('DepartmentcolumnController')
  .params(['Router', 'HospitalNavigationService', 'NavigationDeptInfoService'])
  .action((...services) => new DepartmentcolumnController(...services))
  .build()
