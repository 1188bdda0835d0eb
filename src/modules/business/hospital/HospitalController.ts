import { AppConfig } from '@/app/AppConfig'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { isCode, isOn } from '@/common/flags'
import type { CurrentUserRecord, CustomPatient, HospitalInfo, UrlInfoParams } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoBroadcastService } from '@/vumo_framework/VumoBroadcastService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ConsultDoctorMainService, type NewStatus } from '../consultation/ConsultDoctorMainService'
import { HealthService } from '../health_serve/HealthService'
import { HomeService } from '../home/HomeService'
import { OutNavigationService } from '../hospital_navigation/OutNavigationService'
import { MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import { MultipleQueryService } from '../multiplequery/MultipleQueryService'
import { PatientsGroupMessageService } from '../patients_group/PatientsGroupMessageService'
import {
  type MarketingPicture,
  PrecisionMarketingService,
} from '../precisionMarketing/PrecisionMarketingService'
import { FloatingButton } from './FloatingButton'
import type { Slide, SudokuEntry } from './HOSPITAL_DATA'
import './HomeScanner'
import { HomeScanner } from './HomeScanner'
import { HospitalSelectorService, type KnownHospital } from './HospitalSelectorService'
import { type HomeData, type HomeScreen, HospitalService } from './HospitalService'
import './PopUpNotices'
import { PopUpNotices } from './PopUpNotices'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const HOME = 'home->MAIN_TAB'
/** The home tab's number among the pages with a marketing picture. */
const MARKETING_PAGE = 2

/** The current hospital and what it offers. */
export class HospitalController extends Scope implements HomeScreen {
  hospital: HospitalInfo | null = null
  slideboxData: Slide[] = []
  sudokuData: SudokuEntry[] = []
  pictureData: MarketingPicture | null = null
  /** There is an emergency call where the device is. */
  showHelpAtOnce = false
  userPhoto = ''
  newActions: NewStatus = {}
  canScan = false
  isRefreshing = false

  readonly bell = new FloatingButton('bellPosition', { width: 40, height: 44 }, { top: 430, side: 'left' })
  readonly help = new FloatingButton(
    'bellPosition1',
    { width: 136, height: 56 },
    { top: 300, side: 'always right' },
  )
  readonly marketing = new FloatingButton(
    'bellPosition2',
    { width: 80, height: 80 },
    { top: 370, side: 'right' },
  )

  constructor(
    readonly notices: PopUpNotices,
    readonly scanner: HomeScanner,
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly monitor: OperationMonitor,
    private readonly hospitals: HospitalService,
    private readonly selector: HospitalSelectorService,
    private readonly home: HomeService,
    private readonly cities: MultipleQueryCityService,
    private readonly search: MultipleQueryService,
    private readonly route: OutNavigationService,
    private readonly marketingPictures: PrecisionMarketingService,
    private readonly doctors: ConsultDoctorMainService,
    private readonly groupMessages: PatientsGroupMessageService,
    private readonly health: HealthService,
    listeners: VumoListenerRegister,
    broadcasts: VumoBroadcastService,
  ) {
    super()
    home.init()
    hospitals.ctrlScope = this
    listeners.regist({ focus: HOME, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({ focus: HOME, when: 'LEAVE', action: () => notices.stop() })
    broadcasts.doRegister(this, 'LoginFinish', () => this.loadProfile())
  }

  get canBeSelect() {
    return !this.hospitals.isHospitalSelecterBtnDisabled
  }
  get noticeNum() {
    return this.appScope.noticeNum
  }

  /** To whoever led here: the list of surrounding hospitals or the host app. */
  get goBack(): (() => void) | null {
    if (this.selector.surroundingGoBack) return () => this.router.go('surrounding_hospital')
    const host = DeploymentConfig.BRANCH_VER_CODE === '03' && window.myObject
    return host ? () => host.goBack() : null
  }

  showHospital(modules: SudokuEntry[]) {
    const shownId = this.hospital?.id
    this.hospital = this.storage.get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
    this.slideboxData = this.hospitals.loadAdvData()
    this.sudokuData = modules
    if (this.hospital?.id !== shownId) this.loadMarketing()
  }
  forgetPerson() {
    this.userPhoto = ''
    this.newActions = {}
  }

  // Taps

  selectHospital() {
    if (this.canBeSelect) this.router.go('hospital_selector')
  }
  viewHospitalDetail(slide: Slide | undefined = this.slideboxData[0]) {
    this.monitor.record('viewHospitalDetail')
    if (!this.hospital?.id) return
    this.hospitals.clickedAdvId = slide?.id ?? null
    this.router.go('hospital_detail')
  }
  toMap() {
    this.route.openNavigationOut()
  }
  openModule(entry: SudokuEntry) {
    this.hospitals.openModule(entry, true)
  }
  goToMultipleQuery() {
    this.search.keyWords.keyWordsValue = ''
    const { USER_ID = '-1' } = this.memory.get<CurrentUserRecord>(MEMORY_CACHE.CURRENT_USER_RECORD) ?? {}
    this.hospitals.addRecord({ skipRoute: 'multiple_query', hospitalID: this.hospital?.id, USER_ID })
    this.router.go('multiple_query')
  }
  goForHelp() {
    this.router.go('callAmbulance')
  }
  goToSat() {
    this.router.go('sms_quick_evaluate')
  }
  toPMdetial() {
    if (this.pictureData) this.marketingPictures.openPicture(MARKETING_PAGE, this.pictureData)
  }
  /** From now on the doctors' new posts count as seen. */
  viewComment() {
    const actions = this.newActions
    this.newActions = {}
    this.doctors.markSeen()
    this.router.go('new_actions', { actions })
  }

  refresh() {
    this.loadCounts()
    this.syncHospital(() => (this.isRefreshing = false))
  }

  // Every visit shows what is stored and asks for what is new

  private enter() {
    const wasInClinic = this.returnFromClinic()
    this.canScan = this.scanner.isAvailable
    for (const button of [this.bell, this.help, this.marketing]) button.restore()
    this.hospitals.updateUI()

    const isFirst = !this.home.isSyncHospitalData
    this.home.isSyncHospitalData = true
    const wanted = this.launchHospital
    // The start itself has asked for the hospital that the address names.
    if (wanted && !isFirst) this.switchToLaunchHospital(wanted)
    else if (!wanted && (isFirst || wasInClinic)) this.syncHospital(undefined, !wasInClinic)
    this.loadProfile()
    this.loadCounts()
    this.offerHelp()
  }

  /** A clinic is the current hospital only while it is visited. */
  private returnFromClinic(): boolean {
    if (this.storage.get<{ type?: string }>(STORAGE_CACHE.HOSPITAL_TYPE)?.type !== '0') return false
    this.storage.set(STORAGE_CACHE.HOSPITAL_TYPE, { type: '1' })
    const hospital = this.storage.get<HospitalInfo>(STORAGE_CACHE.OLD_HOSPITAL_INFO)
    if (!hospital?.id) return false
    this.storage.set(STORAGE_CACHE.HOSPITAL_INFO, hospital)
    this.storage.set(STORAGE_CACHE.HOME_DATA, this.storage.get<HomeData>(STORAGE_CACHE.OLD_HOME_DATA))
    return true
  }

  /** The hospital to show, named by the address that opened the app, as long as it could not be shown. */
  private get launchHospital(): UrlInfoParams | null {
    const launch = this.memory.get<UrlInfoParams>(MEMORY_CACHE.URL_INFO_HOSPITAL)
    const isNamed = launch?.hospitalID && isCode(launch.businessType, 0)
    return isNamed && launch.hospitalID !== this.hospital?.id ? launch : null
  }
  private switchToLaunchHospital(launch: UrlInfoParams) {
    this.hospitals.queryCurrentHospital(launch, ({ data }) => {
      const row = data?.rows?.[0]
      if (row) this.selector.selectRow(row, '正在加载医院信息...')
    })
  }

  /** Brings the stored hospital up to date without a sign of it; a clinic has left another card behind. */
  private syncHospital(onSettled?: () => void, keepsPatient = true) {
    const { hospital } = this
    if (!hospital?.id) return onSettled?.()
    const update = (record: KnownHospital) => {
      // Another one may have been chosen while more was asked about this one.
      if (this.hospital?.id !== hospital.id) return onSettled?.()
      const { id, name, address, provinceCode, provinceName, cityCode, cityName } = hospital
      const place = [provinceCode, provinceName, cityCode, cityName] as const
      const how = [false, keepsPatient, onSettled] as const
      this.selector.selectHospitalAction(id, name, address, ...place, '', undefined, record, ...how)
    }
    if (hospital.level && isKnown(hospital.mainPageFlag)) update(hospital)
    else this.home.getHospitalLevel(hospital.id, (row) => update({ ...hospital, ...row }))
  }

  private loadMarketing() {
    const hospitalId = this.hospital?.id
    this.pictureData = null
    this.marketingPictures.queryPMPicture(MARKETING_PAGE, 0, 2, (reply) => {
      if (this.hospital?.id === hospitalId) this.pictureData = this.marketingPictures.pictureOf(reply)
    })
  }

  /** The photo of the logged-in user, and how many new posts the doctors have written. */
  private loadProfile() {
    const profile = this.storage.get<{ userPhoto?: string }>(STORAGE_CACHE.USER_ACT_INFO)
    this.userPhoto = profile?.userPhoto ?? ''
    if (this.hospitals.hasLogin) this.doctors.getNewStatus((status) => (this.newActions = status))
  }

  /** Unread messages, and the switch that says who counts them. */
  private loadCounts() {
    const { appScope, home } = this
    appScope.noticeNum = 0
    appScope.unreadMessageCount = 0
    const hasPatient = !!this.memory.get<CustomPatient>(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT)?.USER_VS_ID
    const waits = AppConfig.BRANCH_VERSION === '00' && appScope.IS_SHELL_LOAD
    if (hasPatient && !waits) home.loadMessageNum()
    home.getNetParams((...values) => {
      const hasGroups = isOn(values[7])
      this.storage.set(STORAGE_CACHE.PATIENTS_GROUP_SWITCH, hasGroups)
      this.health.HEALTH_URL = values[11]
      if (hasGroups) this.hospitals.hosQueryNum = true
      if (!hasPatient || !waits) return
      if (hasGroups) this.groupMessages.loadUnreadMessageNum()
      else home.loadMessageNum()
    })
  }

  private offerHelp() {
    this.home.getUserLocationInfo((city) => {
      if (!city) return
      this.cities.queryShowHelp(city.CITY_CODE, city.PLACE_CODE ?? '', ({ ShowHelp }) => {
        this.showHelpAtOnce = isOn(ShowHelp)
      })
    })
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
  private get storage() {
    return this.caches.getStorageCache()
  }
}

const isKnown = (value: unknown) => !['undefined', 'null', ''].includes(String(value))

VumoModule()
  .group('vumo.helvaran.hospital.controller')
  .type('controller')
  .name('HospitalController')
  .params([
    'PopUpNotices',
    'HomeScanner',
    'CacheServiceBus',
    'Router',
    'AppScope',
    'OperationMonitor',
    'HospitalService',
    'HospitalSelectorService',
    'HomeService',
    'MultipleQueryCityService',
    'MultipleQueryService',
    'OutNavigationService',
    'PrecisionMarketingService',
    'ConsultDoctorMainService',
    'PatientsGroupMessageService',
    'HealthService',
    'VumoListenerRegister',
    'VumoBroadcastService',
  ])
  .action((...services) => new HospitalController(...services))
  .build()
