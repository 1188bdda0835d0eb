/*
 * Backs one screen with two uses: the floors of a building, if it was opened with a
 * `navigationID`, or the results of a search by words. The first use fills `floors`, the second
 * `found`, which is replaced at each submitted search. Both rely on `deptDate`, the placed
 * departments handed over on opening: it gives the suggestions while one types and tells where a
 * tapped name lies. A choice ends in `show`, which returns to the plan with the coordinates
 * already settled, either known or null.
 */
import { LoadedList } from '@/common/LoadedRecord'
import { leaveScreen } from '@/common/navigation'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoEffectService } from '@/vumo_framework/VumoEffectService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { searchDepartments } from './department_search'
import { type PlacedDepartment, placeOf } from './HospitalNavigationService'
import { type BuildingFloor, NavigationDeptInfoService } from './NavigationDeptInfoService'
import { circleTaps } from './tap_circle'

/** The floors of a building, or what a search has found; a department chosen here is shown on the plan. */
export class NavigationDeptInfoController extends Scope {
  words: string
  /** The words that `found` answers. */
  private asked: string
  /**
   * Set in the constructor or not at all; it stays null when the screen was opened by words.
   */
  readonly floors: LoadedList<BuildingFloor> | null = null
  found: LoadedList<PlacedDepartment> | null = null
  private readonly hospitalId: string = ''
  private readonly deptDate: PlacedDepartment[] = []
  private readonly checkDeptName?: string

  constructor(
    private readonly router: Router,
    private readonly i18n: VumoI18nService,
    private readonly message: VumoMessageService,
    private readonly service: NavigationDeptInfoService,
    effects: VumoEffectService,
    listeners: VumoListenerRegister,
  ) {
    super()
    circleTaps(effects, listeners, 'navigation_deptinfo')
    const opened = router.opened('navigation_deptinfo')
    const { hospitalId = '', deptDate = [], checkDeptName } = opened
    // Has to come before the search below, which reads `hospitalId` from the instance; until here
    // the fields hold their empty defaults.
    Object.assign(this, { hospitalId, deptDate, checkDeptName })
    this.words = this.asked = 'deptInfo' in opened ? (opened.deptInfo ?? '') : ''
    if (!('navigationID' in opened)) this.searchFloorDept()
    else
      this.floors = new LoadedList('opened', (onReply, onError) =>
        service.queryFloorInfo(onReply, onError, hospitalId, opened.navigationID ?? ''),
      )
  }

  get title() {
    return (
      this.floors?.data?.[0]?.HOSPITAL_BUILD_NUMBER ??
      this.i18n.get('navigation_deptinfo.yardNavigation', '院内导航')
    )
  }

  /** While one types, the departments of the plan; else what the server has found. */
  get rows(): PlacedDepartment[] {
    const words = this.words.trim()
    // After '眼科' is submitted, `asked` equals the words and the server's rows show. Typing on to
    // '眼科门' makes them differ, so `deptDate` is searched until the next submit. Cleared words
    // bring back the last answer.
    return words && words !== this.asked ? searchDepartments(this.deptDate, words) : (this.found?.data ?? [])
  }

  searchFloorDept() {
    const words = this.words.trim()
    if (!words) return
    this.asked = words
    // A new list replaces the old one instead of refilling it, so `rows` no longer reads the list
    // made for earlier words.
    this.found = new LoadedList('opened', (onReply, onError) =>
      this.service.querySearchDept(onReply, onError, this.hospitalId, words),
    )
  }

  onLocationSearch(index: number) {
    // The index counts in `rows` as it is now, so it must come from the list that the current
    // words give.
    this.show(this.rows[index])
  }

  /** Departments of one name may be in several buildings. */
  selectDeptJump(name: string, floor: BuildingFloor) {
    const named = this.deptDate.filter(({ HOSPITAL_FLOOR_DEPT }) => HOSPITAL_FLOOR_DEPT === name)
    const inside = named.filter(
      ({ HOSPITAL_BUILD_NUMBER }) => HOSPITAL_BUILD_NUMBER === floor.HOSPITAL_BUILD_NUMBER,
    )
    const here = inside.find(
      ({ HOSPITAL_FLOOR_NUMBER }) => HOSPITAL_FLOOR_NUMBER === floor.HOSPITAL_FLOOR_NUMBER,
    )
    // Same building and floor first, then the same building, then the first department of that
    // name anywhere. If a name is in buildings A and B and a floor of B was tapped, B wins even
    // when the floor numbers don't match.
    const department = here ?? inside[0] ?? named[0]
    if (department) this.show(department)
    else
      this.message.broadcast({
        content: this.i18n.get('hospital_navigation.noPlace', '暂未标注该科室的位置'),
        duration: 3000,
      })
  }

  goDepartmentInfo() {
    const { hospitalId, checkDeptName } = this
    this.router.go('navigation_departmentInfo', { hospitalId, checkDeptName })
  }
  backView() {
    leaveScreen()
  }

  private show(department: PlacedDepartment) {
    this.router.returnTo('hospital_navigation', { fixedPositionInfro: placeOf(department, this.hospitalId) })
  }
}

VumoModule()
  .group('vumo.helvaran.navigationDeptInfo.controller')
  .type('controller')
  .name('NavigationDeptInfoController')
  .params([
    'Router',
    'VumoI18nService',
    'VumoMessageService',
    'NavigationDeptInfoService',
    'VumoEffectService',
    'VumoListenerRegister',
  ])
  .action((...services) => new NavigationDeptInfoController(...services))
  .build()
