/*
 * Shows the plan of a hospital and leads to a department on it. The floor plans load first; their
 * reply marks the wanted place, looking it up if only its name is known, and then loads the
 * departments, from which buildings, floors and search results are derived. The chosen area and
 * place live in the router's parameters for this state, not in fields, and the getters read them
 * from there. Each way of choosing a department ends in `showPlace`, which switches the area and
 * shows the bubble for a while.
 */
import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoEffectService } from '@/vumo_framework/VumoEffectService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type Timer, VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import type { Overlay } from '@/vumo_framework/widgets/VumoOverlayDirective.vue'
import { searchDepartments } from './department_search'
import {
  HospitalNavigationService,
  type NavigationBar,
  type NavigationPlace,
  type PlacedDepartment,
  type PlanArea,
  placeOf,
} from './HospitalNavigationService'
import { circleTaps } from './tap_circle'

const STATE = 'hospital_navigation'
const BUBBLE_TIME = 7000
/** On a wide window the app stands in its middle. */
const FRAME_WIDTH = 768

/** The plan of a hospital: its buildings, their floors, and the way to a department. */
export class HospitalNavigationController extends Scope {
  readonly plan: LoadedList<PlanArea>
  words = ''
  /**
   * Both indexes count within the area shown, the floor within its building, so a change further
   * up has to reset them.
   */
  buildIndex = 0
  floorIndex = 0
  isBubbleShown = false
  /** The departments did not come. */
  isBarMissing = false
  /**
   * The departments arranged as areas, buildings and floors; empty until they have come, which
   * leaves the getters below with empty lists.
   */
  private bar: NavigationBar[] = []
  private overlay?: Overlay
  private bubbleTimer?: Timer
  /** Every department that has a place on the plan. */
  private readonly deptDate: PlacedDepartment[] = []
  private readonly hospitalId: string
  /**
   * Taken once at the opening. It does not follow later choices and goes to the other screens as
   * `checkDeptName`.
   */
  private readonly wantedName?: string
  /**
   * Shared with the router and written to here: replacing `fixedPositionInfro` or `currentArea`
   * moves the marker or the plan.
   */
  private readonly opened: Partial<Opened[typeof STATE]>

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly i18n: VumoI18nService,
    private readonly message: VumoMessageService,
    private readonly utils: VumoUtilsService,
    effects: VumoEffectService,
    listeners: VumoListenerRegister,
    private readonly service: HospitalNavigationService,
  ) {
    super()
    this.opened = router.opened(STATE)
    const { fixedPositionInfro } = this.opened
    // An empty id also falls back to the current hospital.
    this.hospitalId = fixedPositionInfro?.HOSPITAL_ID || current.hospital.id
    // Written back because `place` compares the ids: a place that came without one would otherwise
    // get no marker.
    if (fixedPositionInfro) fixedPositionInfro.HOSPITAL_ID = this.hospitalId
    this.wantedName = fixedPositionInfro?.DEPT_NAME
    // The reply is handed to the list first, since `showPlan` looks up the area in `plan.data`. A
    // reply without data loads no departments either.
    this.plan = new LoadedList('opened', (onReply, onError) =>
      service.queryfloor(
        (reply) => {
          onReply(reply)
          if (reply.data) this.showPlan()
        },
        onError,
        this.hospitalId,
      ),
    )

    circleTaps(effects, listeners, STATE)
    // Without this the timer could still fire after the screen has gone.
    this.$onDestroy(() => utils.cancelDelay(this.bubbleTimer))
  }

  /** The hospital shown, which need not be the current one. */
  get title() {
    const { id, name: current } = this.current.hospital
    // The name of another hospital is known only from its departments, so the general title stands
    // until they have come.
    const name = id === this.hospitalId ? current : this.deptDate[0]?.HOSPITAL_NAME
    return name || this.i18n.get('hospital_navigation.title', '医院导航')
  }
  get areas() {
    return this.plan.data ?? []
  }
  get area(): PlanArea | undefined {
    // An area that is not set, or that this plan does not have, gives the first one; before the
    // plan has loaded there is none.
    return this.areas.find(({ HOSPITAL_AREA }) => HOSPITAL_AREA === this.opened.currentArea) ?? this.areas[0]
  }
  /** The department with a marker. */
  get place() {
    // A place without coordinates, or one in another hospital, gets no marker.
    const { fixedPositionInfro } = this.opened
    return fixedPositionInfro?.DEPT_COORD && fixedPositionInfro.HOSPITAL_ID === this.hospitalId
      ? fixedPositionInfro
      : undefined
  }
  get buildings() {
    const name = this.area?.HOSPITAL_AREA
    // Departments without an area name serve any area that has no entry of its own.
    return (this.bar.find(({ AREA_NAME }) => AREA_NAME === name) ?? this.unnamedArea)?.AREA ?? []
  }
  get floors() {
    return this.buildings[this.buildIndex]?.INFO ?? []
  }
  get floorPanel() {
    const { width, height } = this.utils.getInnerSize()
    // Measured against the app's frame, not the window: 1024 by 800 gives 768 - 100 = 668 wide and
    // 800 / 2 + 200 = 600 high.
    return { width: Math.min(width, FRAME_WIDTH) - 100, height: height / 2 + 200 }
  }
  get departments() {
    return this.floors[this.floorIndex]?.DEPT ?? []
  }

  /** The name of the building at a hot spot. */
  buildingAt(corners: string) {
    // Corners are compared as text, so they must be written exactly alike. The first department
    // there names the building.
    return this.deptDate.find(({ HOSPITAL_COORD }) => HOSPITAL_COORD === corners)?.HOSPITAL_BUILD_NUMBER
  }

  areaSwitch(index: number) {
    this.showArea(this.areas[index].HOSPITAL_AREA)
    // Changing the area by hand drops the marker. It is null and not undefined on purpose:
    // `showPlan` looks up a place only while its coordinates are undefined, so a reload does not
    // bring this one back.
    Object.assign(this.opened.fixedPositionInfro ?? {}, { DEPT_COORD: null, DEPT_ROUTE: null })
  }
  selectBuild(index: number) {
    this.buildIndex = index
    // The old floor index may not exist in the new building.
    this.floorIndex = 0
  }
  selectFloor(index: number) {
    this.floorIndex = index
    this.overlay?.show()
  }
  selectDept(index: number) {
    this.locate(this.departments[index])
    this.closeFloor()
  }
  closeFloor() {
    this.overlay?.hide()
  }
  bind(overlay: Overlay) {
    this.overlay = overlay
  }

  OpenNavigationDetail(navigationId: string) {
    this.router.go('navigation_deptinfo', { ...this.departmentsHere, navigationID: navigationId })
  }
  loadDepartments() {
    // Cleared at the start, so that a new attempt hides the earlier failure.
    this.isBarMissing = false
    this.service.querySearchDept(
      (departments) => {
        // The screens that were opened meanwhile hold the same list.
        this.deptDate.splice(0, Infinity, ...departments)
        this.bar = this.service.formatNavigationBar(departments)
      },
      () => (this.isBarMissing = true),
      this.hospitalId,
    )
  }
  openDepartmentColumn() {
    this.router.go('department_column', this.departmentsHere)
  }

  get results() {
    return searchDepartments(this.deptDate, this.words.trim())
  }
  onLocationSearch(index: number) {
    // Comes before the words are cleared: `results` is computed from them, and the index would
    // point into another list.
    this.locate(this.results[index])
    this.groundClick()
  }
  groundClick() {
    this.words = ''
  }
  goDeptInfo() {
    const words = this.words.trim()
    if (!words) {
      return this.warnMessage(
        this.i18n.get(
          'hospital_navigation.searchInfoMsg',
          '您当前没有选择要查询的科室，请输入要搜索的科室名！',
        ),
      )
    }
    this.router.go('navigation_deptinfo', { ...this.departmentsHere, deptInfo: words })
  }

  warnMessage(content: string) {
    this.message.broadcast({ content, duration: 3000 })
  }

  private get departmentsHere() {
    // Hands over the array itself, not a copy, which is why `loadDepartments` refills it in place.
    const { hospitalId, deptDate, wantedName: checkDeptName } = this
    return { hospitalId, deptDate, checkDeptName }
  }
  private get unnamedArea() {
    return this.bar.find(({ AREA_NAME }) => !AREA_NAME)
  }

  private showPlan() {
    const { place } = this
    // Three cases: a known place is shown at once, one with only a name is looked up, and one
    // whose coordinates are null was dropped or not found and is left alone.
    const wanted = this.opened.fixedPositionInfro
    if (place) this.showPlace(place)
    else if (wanted?.DEPT_NAME && wanted.DEPT_COORD === undefined) this.lookUp(wanted)
    // Runs in all these cases and does not wait for the lookup.
    this.loadDepartments()
  }

  private lookUp(wanted: NavigationPlace) {
    this.service.queryDepartFloor(({ success, data }) => {
      // An answer without coordinates counts as not found, even if it reports success.
      const found = success && data?.HOSPITAL_COORD ? data : undefined
      // Written into the same object before the check below, so the result is kept even if the
      // screen has closed. Null records a vain search and prevents another one.
      Object.assign(wanted, {
        DEPT_COORD: found?.HOSPITAL_COORD ?? null,
        DEPT_ROUTE: found?.ROUTE,
        HOSPITAL_AREA: found?.HOSPITAL_AREA,
      })
      // Another one may have been chosen meanwhile.
      if (this.$destroyed || wanted !== this.opened.fixedPositionInfro) return
      if (found) this.showPlace(wanted)
      else this.warnMessage(this.i18n.get('hospital_navigation.noPlace', '暂未标注该科室的位置'))
    }, wanted)
  }

  private locate(department: PlacedDepartment) {
    const place = placeOf(department, this.hospitalId)
    // A new object, so a lookup still under way sees that its place is no longer the current one
    // and does not move the plan.
    this.opened.fixedPositionInfro = place
    this.showPlace(place)
  }

  private showPlace({ HOSPITAL_AREA }: NavigationPlace) {
    this.showArea(HOSPITAL_AREA)
    this.isBubbleShown = true
    // Otherwise the earlier timer would hide the new bubble too soon: with a second place chosen
    // after 5 of the 7 seconds, it would vanish after 2.
    this.utils.cancelDelay(this.bubbleTimer)
    this.bubbleTimer = this.utils.delay({ action: () => (this.isBubbleShown = false), time: BUBBLE_TIME })
  }

  private showArea(name?: string) {
    const before = this.area
    this.opened.currentArea = name
    // Compares the areas that result, not the names: a place in the area already shown keeps the
    // chosen building and floor, and an unknown name counts as the first area.
    if (this.area !== before) this.selectBuild(0)
  }
}

// The services are passed on by position, so the names in `params` must keep the order of the
// constructor.
VumoModule()
  .group('vumo.helvaran.hospitalNavigation.controller')
  .type('controller')
  .name('HospitalNavigationController')
  .params([
    'Current',
    'Router',
    'VumoI18nService',
    'VumoMessageService',
    'VumoUtilsService',
    'VumoEffectService',
    'VumoListenerRegister',
    'HospitalNavigationService',
  ])
  .action((...services) => new HospitalNavigationController(...services))
  .build()
