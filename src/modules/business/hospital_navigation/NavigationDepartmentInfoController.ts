/*
 * Drives a list of one hospital's departments from which one can be picked. The parameters it was
 * opened with decide the hospital and the department to mark, the service delivers rows already
 * grouped by letter, and the search by words is left to the list widget that is handed over
 * through `bind`. A picked row goes back to the plan with nothing but hospital and name, so the
 * coordinates still have to be looked up there.
 */
import type { LetterGroup } from '@/common/letters'
import { LoadedList } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { IndexedList } from '@/vumo_framework/widgets/indexed_list/VumoIndexedListDirective.vue'
import { type DepartmentRow, NavigationDepartmentInfoService } from './NavigationDepartmentInfoService'

/** All departments of the hospital; the plan looks for the chosen one. */
export class NavigationDepartmentInfoController extends Scope {
  readonly departments: LoadedList<LetterGroup<DepartmentRow>>
  words = ''
  private readonly checkDeptName?: string
  private list?: IndexedList

  constructor(
    private readonly router: Router,
    service: NavigationDepartmentInfoService,
  ) {
    super()
    const { hospitalId = '', checkDeptName } = router.opened('navigation_departmentInfo')
    this.checkDeptName = checkDeptName
    this.departments = new LoadedList('opened', (onReply, onError) =>
      service.queryDepatmentInfro(hospitalId, onReply, onError),
    )
  }

  isChecked({ text }: DepartmentRow) {
    // Compares names, not codes; with no name to mark, no row is checked.
    return text === this.checkDeptName
  }
  bind(list: IndexedList) {
    this.list = list
  }
  searchDept(text: string) {
    // Before a widget is bound, a search does nothing.
    this.list?.search(text.trim())
  }

  onClick({ deptData: { HOSPITAL_ID, DEPT_NAME } }: DepartmentRow) {
    this.router.returnTo('hospital_navigation', { fixedPositionInfro: { HOSPITAL_ID, DEPT_NAME } })
  }
}

VumoModule()
  .group('vumo.helvaran.navigationDepartmentInfo.controller')
  .type('controller')
  .name('NavigationDepartmentInfoController')
  .params(['Router', 'NavigationDepartmentInfoService'])
  .action((...services) => new NavigationDepartmentInfoController(...services))
  .build()
