import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { LoadedRecord } from '@/common/LoadedRecord'
import { leaveScreen } from '@/common/navigation'
import type { HospitalInfo } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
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
} from './HospitalNavigationService'
import { NavigationDepartmentInfoService } from './NavigationDepartmentInfoService'
import { NavigationDeptInfoService } from './NavigationDeptInfoService'
import { circleTaps } from './tap_circle'

const STATE = 'hospital_navigation'
const HOME = 'home->MAIN_TAB'
/** Screens from which a department is brought back to the plan. */
const CHOICES = ['navigation_deptinfo', 'navigation_departmentInfo', 'department_column']
const BUBBLE_TIME = 7000
/** On a wide window the app stands in its middle. */
const FRAME_WIDTH = 768

/** The plan of a hospital: its buildings, their floors, and the way to a department. */
export class HospitalNavigationController extends Scope {
  readonly plan: LoadedRecord<PlanArea[]>
  words = ''
  buildIndex = 0
  floorIndex = 0
  isBubbleShown = false
  /** The departments did not come. */
  isBarMissing = false
  private bar: NavigationBar[] = []
  private overlay?: Overlay
  private bubbleTimer?: Timer
  private readonly hospital: HospitalInfo | null | undefined
  private readonly hospitalId: string

  constructor(
    caches: CacheServiceBus,
    private readonly router: Router,
    private readonly i18n: VumoI18nService,
    private readonly message: VumoMessageService,
    private readonly utils: VumoUtilsService,
    effects: VumoEffectService,
    listeners: VumoListenerRegister,
    private readonly service: HospitalNavigationService,
    private readonly building: NavigationDeptInfoService,
    departmentList: NavigationDepartmentInfoService,
  ) {
    super()
    this.hospital = caches.getStorageCache().get<HospitalInfo>(CACHE_CONSTANTS.STORAGE_CACHE.HOSPITAL_INFO)
    const { wanted } = this
    this.hospitalId = wanted?.HOSPITAL_ID || this.hospital?.id || ''
    if (wanted) wanted.HOSPITAL_ID = this.hospitalId
    building.hospitalId = this.hospitalId
    Object.assign(departmentList, { hospitalId: this.hospitalId, checkDeptName: wanted?.DEPT_NAME })
    service.deptDate = []
    this.plan = new LoadedRecord((onReply, onError) =>
      service.queryfloor(
        (reply) => {
          onReply(reply)
          if (reply.data) this.showPlan()
        },
        onError,
        this.hospitalId,
      ),
    )

    circleTaps(effects, listeners, STATE, (to) => {
      if (!CHOICES.includes(to)) service.forget()
    })
    listeners.regist({
      focus: STATE,
      when: 'HARDWARE_BACK',
      action: ({ stopAction }) => {
        stopAction()
        this.goBack()
      },
    })
    this.$onDestroy(() => utils.cancelDelay(this.bubbleTimer))
  }

  /** The hospital shown, which need not be the current one. */
  get title() {
    const isCurrent = this.hospital?.id === this.hospitalId
    const name = isCurrent ? this.hospital?.name : this.service.deptDate[0]?.HOSPITAL_NAME
    return name || this.i18n.get('hospital_navigation.title', '医院导航')
  }
  get areas() {
    return this.plan.data ?? []
  }
  get area(): PlanArea | undefined {
    return this.areas.find(({ HOSPITAL_AREA }) => HOSPITAL_AREA === this.service.currentArea) ?? this.areas[0]
  }
  /** The department with a marker. */
  get place() {
    const { fixedPositionInfro } = this.service
    return fixedPositionInfro?.DEPT_COORD && fixedPositionInfro.HOSPITAL_ID === this.hospitalId
      ? fixedPositionInfro
      : undefined
  }
  get buildings() {
    const name = this.area?.HOSPITAL_AREA
    return (this.bar.find(({ AREA_NAME }) => AREA_NAME === name) ?? this.unnamedArea)?.AREA ?? []
  }
  get floors() {
    return this.buildings[this.buildIndex]?.INFO ?? []
  }
  get floorPanel() {
    const { width, height } = this.utils.getInnerSize()
    return { width: Math.min(width, FRAME_WIDTH) - 100, height: height / 2 + 200 }
  }
  get departments() {
    return this.floors[this.floorIndex]?.DEPT ?? []
  }

  /** The name of the building at a hot spot. */
  buildingAt(corners: string) {
    return this.service.deptDate.find(({ HOSPITAL_COORD }) => HOSPITAL_COORD === corners)
      ?.HOSPITAL_BUILD_NUMBER
  }

  goBack() {
    const { ROUTE_STATE } = this.service
    // Who has come from the list of departments goes on there.
    if (ROUTE_STATE && this.router.behind && !CHOICES.includes(this.router.behind))
      this.router.returnTo(ROUTE_STATE)
    else leaveScreen()
  }

  areaSwitch(index: number) {
    this.showArea(this.areas[index].HOSPITAL_AREA)
    Object.assign(this.service.fixedPositionInfro ?? {}, { DEPT_COORD: null, DEPT_ROUTE: null })
  }
  selectBuild(index: number) {
    this.buildIndex = index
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
    Object.assign(this.building, { navigationID: navigationId, flag: 1 })
    this.service.deptInfo = ''
    this.router.go('navigation_deptinfo')
  }
  loadDepartments() {
    this.isBarMissing = false
    this.service.querySearchDept(
      (bar) => (this.bar = bar),
      () => (this.isBarMissing = true),
      this.hospitalId,
    )
  }
  openDepartmentColumn() {
    this.router.go('department_column')
  }

  get results() {
    return searchDepartments(this.service.deptDate, this.words.trim())
  }
  onLocationSearch(index: number) {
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
    this.service.deptInfo = words
    this.building.flag = 2
    this.router.go('navigation_deptinfo')
  }

  warnMessage(content: string) {
    this.message.broadcast({ content, duration: 3000 })
  }

  /** What another screen has handed over to be shown. */
  private get wanted() {
    return this.service.lastClassName === HOME ? undefined : this.service.fixedPositionInfro
  }
  private get unnamedArea() {
    return this.bar.find(({ AREA_NAME }) => !AREA_NAME)
  }

  private showPlan() {
    const { place, wanted } = this
    if (place) this.showPlace(place)
    else if (wanted?.DEPT_NAME && wanted.DEPT_COORD === undefined) this.lookUp(wanted)
    this.loadDepartments()
  }

  private lookUp(wanted: NavigationPlace) {
    this.service.queryDepartFloor(({ success, data }) => {
      const found = success && data?.HOSPITAL_COORD ? data : undefined
      Object.assign(wanted, {
        DEPT_COORD: found?.HOSPITAL_COORD ?? null,
        DEPT_ROUTE: found?.ROUTE,
        HOSPITAL_AREA: found?.HOSPITAL_AREA,
      })
      // Another one may have been chosen meanwhile.
      if (this.$destroyed || wanted !== this.service.fixedPositionInfro) return
      if (found) this.showPlace(wanted)
      else this.warnMessage(this.i18n.get('hospital_navigation.noPlace', '暂未标注该科室的位置'))
    }, wanted)
  }

  private locate(department: PlacedDepartment) {
    this.service.locate(department, this.hospitalId)
    this.showPlace(this.service.fixedPositionInfro!)
  }

  private showPlace({ HOSPITAL_AREA }: NavigationPlace) {
    this.showArea(HOSPITAL_AREA)
    this.isBubbleShown = true
    this.utils.cancelDelay(this.bubbleTimer)
    this.bubbleTimer = this.utils.delay({ action: () => (this.isBubbleShown = false), time: BUBBLE_TIME })
  }

  private showArea(name?: string) {
    const before = this.area
    this.service.currentArea = name
    if (this.area !== before) this.selectBuild(0)
  }
}

VumoModule()
  .group('vumo.helvaran.hospitalNavigation.controller')
  .type('controller')
  .name('HospitalNavigationController')
  .params([
    'CacheServiceBus',
    'Router',
    'VumoI18nService',
    'VumoMessageService',
    'VumoUtilsService',
    'VumoEffectService',
    'VumoListenerRegister',
    'HospitalNavigationService',
    'NavigationDeptInfoService',
    'NavigationDepartmentInfoService',
  ])
  .action((...services) => new HospitalNavigationController(...services))
  .build()
