/*
 * Lists the departments handed over by the screen that opened it, grouped by the letter of their
 * pinyin, and takes the chosen one back to the plan. It asks no server: the rows are built once,
 * from the router's parameters.
 */
import { groupByLetter, type LetterGroup } from '@/common/letters'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type PlacedDepartment, placeOf } from './HospitalNavigationService'

interface Row {
  text: string
  value: string
  pinyin?: string | null
  deptData: PlacedDepartment
}

/** The departments that have a place on the plan. */
export class DepartmentcolumnController extends Scope {
  readonly groups: LetterGroup<Row>[]
  private readonly hospitalId: string

  constructor(private readonly router: Router) {
    super()
    // Opened without parameters, the screen shows an empty list instead of failing.
    const { hospitalId = '', deptDate = [] } = router.opened('department_column')
    this.hospitalId = hospitalId
    const rows = deptDate.map((deptData) => ({
      text: deptData.HOSPITAL_FLOOR_DEPT,
      value: '666',
      pinyin: deptData.HOSPITAL_FLOOR_DEPT_PINYIN,
      deptData,
    }))
    this.groups = groupByLetter(rows, ({ pinyin }) => pinyin)
  }

  selectDept({ deptData }: Row) {
    // `placeOf` turns the department into the place that the plan reads from its own parameters.
    this.router.returnTo('hospital_navigation', { fixedPositionInfro: placeOf(deptData, this.hospitalId) })
  }
}

VumoModule()
  .group('vumo.helvaran.departmentcolumn.controller')
  .type('controller')
  .name('DepartmentcolumnController')
  .params(['Router'])
  .action((router) => new DepartmentcolumnController(router))
  .build()
