import type { LetterGroup } from '@/common/letters'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { IndexedList } from '@/vumo_framework/widgets/indexed_list/VumoIndexedListDirective.vue'
import { HospitalNavigationService } from './HospitalNavigationService'
import { type DepartmentRow, NavigationDepartmentInfoService } from './NavigationDepartmentInfoService'

/** All departments of the hospital; the plan looks for the chosen one. */
export class NavigationDepartmentInfoController extends Scope {
  readonly departments: LoadedRecord<LetterGroup<DepartmentRow>[]>
  words = ''
  private list?: IndexedList

  constructor(
    private readonly router: Router,
    private readonly plan: HospitalNavigationService,
    private readonly service: NavigationDepartmentInfoService,
  ) {
    super()
    this.departments = new LoadedRecord((onReply, onError) =>
      service.queryDepatmentInfro(service.hospitalId, onReply, onError),
    )
  }

  isChecked({ text }: DepartmentRow) {
    return text === this.service.checkDeptName
  }
  bind(list: IndexedList) {
    this.list = list
  }
  searchDept(text: string) {
    this.list?.search(text.trim())
  }

  onClick({ deptData: { HOSPITAL_ID, DEPT_NAME } }: DepartmentRow) {
    Object.assign(this.plan, {
      fixedPositionInfro: { HOSPITAL_ID, DEPT_NAME },
      lastClassName: 'navigation_departmentInfo',
    })
    this.router.go('hospital_navigation')
  }
}

VumoModule()
  .group('vumo.helvaran.navigationDepartmentInfo.controller')
  .type('controller')
  .name('NavigationDepartmentInfoController')
  .params(['Router', 'HospitalNavigationService', 'NavigationDepartmentInfoService'])
  .action((...services) => new NavigationDepartmentInfoController(...services))
  .build()
