import { Current } from '@/common/Current'
import { lateForUser, late } from '@/common/late'
import { login } from '@/modules/business/login/late_login'
import { type Injector, isRegistered } from '@/screen_framework/injector'
import { plugins, SHELL_EVENTS } from '@/screen_framework/plugins'
import type { ChangeEvent, Router } from '@/screen_framework/router'
import { decodeLeniently } from '@/screen_framework/states'
import type { AppScope } from '@/vumo_framework/AppScope'
import type { FilterChainInvoker } from '@/vumo_framework/FilterChainInvoker'
import { VumoFileService } from '@/vumo_framework/device/VumoFileService'
import { VumoPushService } from '@/vumo_framework/device/VumoPushService'
import { leaveClinic } from '@/modules/business/hospital/own_hospital'
import { attempt } from '@/screen_framework/exception'
import { VumoActionHolderDelegate } from '@/vumo_framework/VumoActionHolderDelegate'
import { VumoEnv } from '@/vumo_framework/VumoEnv'
import { VumoLogger } from '@/vumo_framework/VumoLogger'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'
import { AppConfig } from './AppConfig'
import { CacheServiceBus } from './CacheServiceBus'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import { DeploymentConfig } from './DeploymentConfig'
import { DOCTOR_STATES, FilterConfig } from './FilterConfig'
import { HttpServiceBus } from './HttpServiceBus'
import { launch } from './late_launch'
import { takeNextScreen } from './after_reload'
import { DOCTOR_ROLE, tabStates } from './tabs'
import '@/app/services/OperationMonitor'
import '@/vumo_framework/directives/VumoOperationMonitorService'

const cities = late(
  'MultipleQueryCityService',
  () => import('@/modules/business/multiplequery/MultipleQueryCityService'),
)
const hospitals = late(
  'HospitalSelectorService',
  () => import('@/modules/business/hospital/HospitalSelectorService'),
)
const homeNews = late('HomeNewsService', () => import('@/modules/business/hospital/HomeNewsService'))
const language = late(
  'ChangeLanguageService',
  () => import('@/modules/business/center/ChangeLanguageService'),
)
const topUp = lateForUser(
  'PatientCardRechargeService',
  () => import('@/modules/business/patient_card_recharge/PatientCardRechargeService'),
)

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const WHOLE_COUNTRY = '0000000'
/** Start paths that a reload keeps. */
const START_PATHS = [
  '/home->MAIN_TAB',
  '/health->MAIN_TAB',
  '/zerede->MAIN_TAB/medicalGuide',
  '/center->MAIN_TAB',
  '/my_health_archive',
]
const DEVICE_ID_FILE = { directory: 'hvrec', name: 'stores.txt' }

declare global {
  interface Window {
    /** Asks users of a browser on iOS to put the app on their home screen. */
    addToHomeScreenPrompt?: (options: Record<string, number | boolean>) => void
  }
}

/** Starts the app and guards every change of state. */
export class BootstrapService {
  constructor(
    private readonly current: Current,
    private readonly services: Injector,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly caches: CacheServiceBus,
    private readonly http: HttpServiceBus,
    private readonly views: VumoViewService,
    private readonly env: VumoEnv,
    private readonly files: VumoFileService,
    private readonly push: VumoPushService,
    private readonly actionHolder: VumoActionHolderDelegate,
  ) {}

  private get memory() {
    return this.caches.getMemoryCache()
  }
  private get storage() {
    return this.caches.getStorageCache()
  }
  /** Who opens the app by a link has brought it along. */
  private get launch() {
    return isRegistered('LaunchHandlingService') ? this.services.get('LaunchHandlingService') : null
  }

  // Before the platform is ready

  prepareAppConfigOnInit() {
    // The hospital of the page comes back with it.
    const next = takeNextScreen()
    leaveClinic(this.caches)
    if (window.VumoMonitor) {
      new window.VumoMonitor.FrontEndMonitor(DeploymentConfig.MONITOR_CODE, AppConfig.VERSION)
      localStorage.setItem('appVersion', AppConfig.VERSION)
    }
    this.initMemoryCacheData()
    const isOnWeb = !location.href.includes('file:///') || isShellServer()
    if (next) this.router.startPath = next
    else if (isOnWeb || history.state) this.judgeHomePageUrl()
    // Whatever a link says, the app starts.
    if (isOnWeb) attempt(() => this.launch?.handleLaunchAddress(next))
    this.initIFrameNestingListener()
    this.appScope.IS_SHELL_LOAD = true
  }

  initMemoryCacheData() {
    const { PUBLIC_SERVICE_TYPE, GROUP_HOSPITAL_FLAG, SINGLE_HOSPITAL_ID } = DeploymentConfig
    this.memory.set(MEMORY_CACHE.CURRENT_USER_SOURCE, '0')
    this.memory.set(MEMORY_CACHE.CURRENT_USER_PUBLIC_SERVER_TYPE, PUBLIC_SERVICE_TYPE)
    this.memory.set(MEMORY_CACHE.GROUP_HOSPITAL_FLAG, GROUP_HOSPITAL_FLAG)
    this.memory.set(MEMORY_CACHE.TOKEN_4_FULL_CHECK, newCheckText())
    // The first login uses the build's hospital up and leaves the empty text.
    const isUsedUp = this.storage.get(STORAGE_CACHE.CURRENT_UNIQUE_HOSPITAL_ID) === ''
    this.storage.set(STORAGE_CACHE.CURRENT_UNIQUE_HOSPITAL_ID, isUsedUp ? '' : SINGLE_HOSPITAL_ID)
  }

  judgeHomePageUrl() {
    const path = decodeLeniently(this.router.startPath.split('?')[0])
    if (!START_PATHS.includes(path)) this.router.startPath = '/home->MAIN_TAB'
  }

  /** Elements marked for it record their taps; pages around the app or in its frames may send commands. */
  initIFrameNestingListener() {
    this.appScope.OperationMonitor = this.services.get('OperationMonitor')
    Object.assign(this.services.get('VumoOperationMonitorService'), {
      monitorServiceName: 'OperationMonitor',
      monitorMethodName: 'record',
    })
    addEventListener('message', ({ data, origin }) => {
      if (typeof data === 'string' && data.startsWith('hv_')) launch((it) => it.obeyPage(data, origin))
    })
  }

  private get launchRecord() {
    return this.current.launch
  }

  // When the platform is ready

  prepareAppConfigOnFinash() {
    this.initAppUUID()
    this.actionHolder.init({ cacheKey: STORAGE_CACHE.CURR_HOSPITAL_VAH })
    this.openBaiDuPush()
    VumoLogger.setLevel(AppConfig.LOG_LEVEL)
    this.enableAddToHomeScreenPlugins()
    this.launch?.initServerUrl()
  }

  /** Only Android devices are told apart by an id of the server's. */
  initAppUUID() {
    if (!this.storage.get(STORAGE_CACHE.APP_UUID)) this.setAppUUID('readFile')
  }

  /** The id outlives the app's own data in a file of the device. */
  setAppUUID(mode: 'writeFile' | 'readFile', id = '') {
    if (plugins().device?.platform !== 'Android') return
    const { directory, name } = DEVICE_ID_FILE
    if (mode === 'writeFile') {
      if (!id) return
      this.storage.set(STORAGE_CACHE.APP_UUID, id)
      this.files.writeFile(
        () => {},
        () => {},
        [id, directory, name],
      )
      return
    }
    this.files.readFile(
      ({ target }) => {
        if (target.result) this.storage.set(STORAGE_CACHE.APP_UUID, target.result)
        else this.getAppUUID()
      },
      () => this.getAppUUID(),
      `${directory}/${name}`,
    )
  }

  getAppUUID() {
    this.http.connect<{ APP_UUID: string }>({
      url: '/user/action/LoginAction.jspx',
      params: { op: 'getAppUUID' },
      showLoading: false,
      onSuccess: ({ success, data }) => success === true && this.setAppUUID('writeFile', data.APP_UUID),
    })
  }

  openBaiDuPush() {
    const { device } = plugins()
    if (!device) return
    if (device.platform === 'Android') this.push.init('')
    else this.push.init()
    setTimeout(() => this.memory.set(MEMORY_CACHE.CHANNEL_ID, this.push.getChannelId()), 3000)
  }

  enableAddToHomeScreenPlugins() {
    if (AppConfig.MODE !== 'DEPLOYMENT' || this.env.PLATFORM !== 'ios') return
    window.addToHomeScreenPrompt?.({
      skipFirstVisit: false,
      startDelay: 2,
      lifespan: 0,
      displayPace: 0,
      privateModeOverride: true,
      maxDisplayCount: 0,
    })
  }

  prepareAppData() {
    if (location.href.includes('file:///') || isShellServer())
      document.addEventListener(SHELL_EVENTS.resume, () => this.initCityData())
    this.initCityData(() =>
      login((service) => {
        if (service.autoLoginFlag === 2) return
        service.autoLoginFlag = 1
        service.autoLoad()
      }),
    )
    language((service) => {
      service.updateRootScopeLangText()
      this.http.inBackground(() => service.checkLanguageSwitch())
    })
    this.services.get('OperationMonitor').sendOperationRecordsOnStartUp()
    this.launch?.initInsurancePageUrl()
  }

  /** Refreshes the regions and hospitals; `onDone` hears of the first hospital list only. */
  initCityData(onDone?: () => void) {
    hospitals((service) => service.getHospitalListData(WHOLE_COUNTRY, WHOLE_COUNTRY, true, () => onDone?.()))
    cities((service) => {
      this.http.inBackground(() => service.getProvinceListData(true))
      this.http.inBackground(() => service.getCityListData('0', WHOLE_COUNTRY, true))
    })
  }

  prepareRootScope() {
    Object.assign(this.appScope, {
      openRightMenu: () => this.views.toggleSideMenu({ direction: 'RIGHT', status: true }),
      rightMenuGo: (state: string) => this.rightMenuGo(state),
      isShowClientPage: () => !this.launchRecord.hospitalID || !!this.launchRecord.businessType,
    } satisfies Partial<AppScope>)
    window.trailo?.routeRecord(location.hash.slice(1))
    this.router.onChangeDone((state) => window.trailo?.routeRecord(`/${state}`))
  }

  private rightMenuGo(state: string) {
    this.views.toggleSideMenu({ direction: 'RIGHT', status: false })
    const hasGroups = this.appScope.IS_SHELL_LOAD && this.storage.get(STORAGE_CACHE.PATIENTS_GROUP_SWITCH)
    const target = state === 'messagecenter' && hasGroups ? 'message->MAIN_TAB' : state
    if (target !== 'messagecenter') this.router.clearKept()
    this.router.goTo(target)
  }

  // With every change of state

  /** Marks the tab of a tab state. A clinic that was only looked at ends there. */
  initTabMenu(stateName: string) {
    const at = tabStates(this.appScope).findIndex((state) => state === stateName)
    if (at < 0) return
    this.views.selectTabView('tabbar', at)
    if (leaveClinic(this.caches)) homeNews((service) => service.returnFromClinic())
  }

  /** Stops a change whose preconditions fail and leads the user through them. */
  initFilter(stateName: string, event: ChangeEvent, invoker: FilterChainInvoker) {
    if (DOCTOR_STATES.includes(stateName) && !this.isDoctor) {
      event.preventDefault()
      // A login that knows of no doctor has ended the role.
      if (Number(this.appScope.ROLE_CODE) === DOCTOR_ROLE) this.appScope.ROLE_CODE = null
      return void this.router.go('home->MAIN_TAB')
    }
    const entry = FilterConfig.viewFilter[stateName]
    if (!entry) return
    // The code of a text message has let somebody in, to the visits of that message alone.
    if (stateName === 'sp_medical_record' && event.toParams.messageId) return
    // A patient who is handed over to be corrected needs no current one beside them.
    const isHandedOver = stateName === 'comm_patient_detail' && event.toParams.item
    const id = isHandedOver ? 'USER_LOGIN_FILTER' : entry.chainId
    if (invoker.isPass({ id })) return
    invoker.invokeChain({
      id,
      token: stateName,
      event,
      onFinash: () =>
        entry.needCustomFinishFn
          ? this.customFinishFn(entry.returnView)
          : this.router.goTo(entry.returnView, event.toParams),
    })
  }

  private get isDoctor() {
    return Number(this.appScope.ROLE_CODE) === DOCTOR_ROLE && !!this.current.user.DOCTOR_CODE
  }

  customFinishFn(returnView: string) {
    if (returnView !== 'patient_card_recharge' && returnView !== 'wallet_card_recharge')
      return void this.router.goTo(returnView)
    topUp((recharge) => recharge.getModule((state, module) => this.router.goTo(state, { ...module })))
  }
}

/** Signs the requests: 18 digits, the first not 0, that nobody can guess. */
function newCheckText() {
  const [first, ...others] = crypto.getRandomValues(new Uint32Array(18))
  return [1 + (first % 9), ...others.map((number) => number % 10)].join('')
}

/** The shell of the test devices brings its pages over a server of its own. */
const isShellServer = () => location.href.includes('localhost:8080/var')

declare module '@/screen_framework/injector' {
  interface Injectables {
    BootstrapService: BootstrapService
  }
}

VumoModule()
  .group('vumo.helvaran.bootstrap.service')
  .type('service')
  .name('BootstrapService')
  .params([
    'Current',
    'Injector',
    'Router',
    'AppScope',
    'CacheServiceBus',
    'HttpServiceBus',
    'VumoViewService',
    'VumoEnv',
    'VumoFileService',
    'VumoPushService',
    'VumoActionHolderDelegate',
  ])
  .action((...services) => new BootstrapService(...services))
  .build()
