import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { isCode } from '@/common/flags'
import { lateForUser } from '@/common/late'
import { MessagingPageService } from '@/common/MessagingPageService'
import { leaveScreen } from '@/common/navigation'
import { noHospital, type HospitalRow, type UrlInfoParams } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live, type Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoLogger } from '@/vumo_framework/VumoLogger'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { HOSPITAL_DATA, type Slide, type SudokuEntry } from './HOSPITAL_DATA'
import { isBookingRight, type ModuleRight } from './module_rights'

export interface HomeScreen extends Scope {
  /** Shows the stored hospital with these modules. */
  showHospital(modules: SudokuEntry[]): void
}

export interface HomeData {
  rights: ModuleRight[]
  /** The last grid built for the current hospital. */
  sudokuData?: SudokuEntry[]
}

const { STORAGE_CACHE } = CACHE_CONSTANTS
const HOME = 'home->MAIN_TAB'
const modules = lateForUser('HospitalModuleService', () => import('./HospitalModuleService'))

/** The current hospital's modules and how they open. */
export class HospitalService extends Live {
  hasLogin = false
  /** The home tab's screen, once it has been built. */
  ctrlScope: HomeScreen | null = null
  /** The hospital is fixed: nothing opens the chooser. */
  isHospitalSelecterBtnDisabled = false
  /** One shot: the next patient selection follows a switch of hospital. */

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly utils: VumoUtilsService,
    private readonly router: Router,
    private readonly messagingPage: MessagingPageService,
  ) {
    super()
  }

  /** Stores the empty hospital when none is stored. */
  init() {
    if (this.caches.getStorageCache().get(STORAGE_CACHE.HOSPITAL_INFO)) return
    this.caches.getStorageCache().set(STORAGE_CACHE.HOSPITAL_INFO, noHospital())
    VumoLogger.debug('已经初始化 HOSPITAL_INFO 的默认值于 StorageCache 中')
  }

  /** The grid before anything was asked of the server. */
  loadSudokuData(): SudokuEntry[] {
    const known = Object.values(HOSPITAL_DATA.homeSudokuMetaData.data) as SudokuEntry[]
    return this.homeData?.sudokuData ?? known.filter((entry) => entry.default)
  }

  /** null when no hospital is current. Entries are the table's own records: a visible grid changes in place. */
  updateSudokuData(): SudokuEntry[] | null {
    const { hospital } = this.current
    if (!hospital.id) return null
    const rights = (this.homeData?.rights ?? []).filter(({ IS_VISIBLE }) => !isCode(IS_VISIBLE, 0))
    const firstBooking = rights.find(isBookingRight)
    return rights.flatMap((right) => {
      const isBooking = isBookingRight(right)
      if (isBooking && right !== firstBooking) return []
      const code = isBooking ? 'APPOINTREGIST' : right.MODULE_CODE
      const entry = HOSPITAL_DATA.homeSudokuMetaData.data[code]
      if (!entry) {
        VumoLogger.warn(`没有找到 CODE=${code} 的主页按钮！`)
        return []
      }
      entry.name = this.i18n.get(entry.name_key, entry.name_org)
      entry.shortcuts_image_url = this.i18n.get(entry.shortcuts_image_url_key, entry.shortcuts_image_url_org)
      if (isBooking) entry.red = true
      entry.enable = isBooking ? hospital.is_home_appoint_enable : right.IS_ENABLE
      if (isCode(entry.enable, 0)) entry.disableInfo = right.DISABLEINFO
      return [entry]
    })
  }

  /** Shows the current hospital on the home tab, which asks for it itself whenever it is entered. */
  updateUI() {
    const grid = this.updateSudokuData()
    if (grid) this.caches.getStorageCache().apply(STORAGE_CACHE.HOME_DATA, 'sudokuData', grid)
    if (this.router.name === HOME) this.ctrlScope?.showHospital(grid ?? this.loadSudokuData())
  }

  loadAdvData(): Slide[] {
    const slides = this.current.hospital.advs
    return Array.isArray(slides) ? slides : HOSPITAL_DATA.defaultSlideboxData()
  }

  openModule(entry: SudokuEntry, showMessage = false) {
    const hospitalId = this.current.hospital.id
    if (!hospitalId) {
      if (!this.isHospitalSelecterBtnDisabled) this.chooseFirst(entry.elementCode)
      return
    }
    if (isCode(entry.enable, 0)) {
      if (showMessage) this.tell(entry.disableInfo || '此功能暂未开放，敬请期待！')
      return
    }
    modules((service) => service.open(entry.href, hospitalId))
  }

  /** Goes on to the module once a hospital is chosen, if that one has it. */
  private chooseFirst(module: string) {
    this.router.go('hospital_selector', {
      onChosen: () => {
        leaveScreen()
        const entry = this.updateSudokuData()?.find(({ elementCode }) => elementCode === module)
        if (entry) this.openModule(entry, true)
      },
    })
  }

  /** The schedules, from which a doctor can be booked. */
  toAppointDoctorPage() {
    this.router.go('schedule')
  }

  /** Asks for settings of a hospital by name; every reply comes back, with the values under their names in `data`. */
  getParamValueByName<T = Partial<Record<string, string | number>>>(
    hospitalId: string,
    names: string,
    onReply: (reply: ServerResult<T | undefined>) => void,
    onError?: () => void,
  ) {
    this.http.connect<T | undefined>({
      url: '/hospitalInform/action/HospitalinforActionC.jspx',
      params: { op: 'queryHospitalParam', hospitalId, paramName: names },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /** Scans a code inside the messaging app's browser. */
  scanCode(pageAddress: string, onText: (text: string) => void) {
    this.messagingPage.open(pageAddress, ['scanQRCode'], (page) =>
      page.scanQRCode({
        needResult: 1,
        scanType: ['qrCode', 'barCode'],
        success: ({ resultStr }) => onText(resultStr),
      }),
    )
  }

  /** Fetches the medicine that a drugstore keeps for the person. */
  getScanInfo(
    { phoneNum, patientName }: { phoneNum?: string; patientName?: string },
    onReply: (reply: ServerResult) => void,
  ) {
    this.http.connect({
      url: 'drugstore/action/FetchDrugsActionC.jspx',
      params: { op: 'fetchDrugs', phone: phoneNum, patientName },
      onSuccess: (reply) => reply.success && onReply(reply),
    })
  }

  /** Tells the server what was opened, some seconds later. */
  addRecord({ skipRoute, hospitalID, USER_ID }: { skipRoute: string; hospitalID?: string; USER_ID: string }) {
    const record = {
      PAGE_CODE: 'home->EMAIN_TAB',
      ELEMENT_CODE: skipRoute,
      OPERATE_TIME: this.utils.DateUtils.getNow('YYYY-MM-DD HH:mm:ss'),
      HOSPITAL_ID: hospitalID,
      USER_ID,
    }
    const send = () =>
      this.http.connect({
        url: '/CloudManagement/operation/action/OperationRecordsActionC.jspx?',
        params: { op: 'monitorRecords', monitorRecords: [record] },
        type: 'POST',
        showLoading: false,
      })
    this.utils.delay({ action: send, time: 5000 })
  }

  /** The hospital that the launch address names. */
  queryCurrentHospital(
    launch: UrlInfoParams,
    onReply: (reply: ServerResult<{ rows?: HospitalRow[] }>) => void,
    onSettled?: () => void,
  ) {
    this.http.connect<{ rows?: HospitalRow[] }>({
      url: '/area/action/AreaHospitalActionImplC.jspx',
      params: { op: 'queryHospitalName', USER_TYPE: 0, individual_Hospital: launch.hospitalID },
      onSuccess: (reply) => reply.success && onReply(reply),
      onSettled,
    })
  }

  setHospitalSelecterBtnDisabled(isDisabled: boolean) {
    this.isHospitalSelecterBtnDisabled = isDisabled
  }

  private get homeData() {
    return this.caches.getStorageCache().get<HomeData>(STORAGE_CACHE.HOME_DATA)
  }

  private tell(content: string, title = this.i18n.get('commonText.warmTipMsg', '温馨提示')) {
    this.message.message({ title, content, okText: this.i18n.get('home->MAIN_TAB.iKnow', '我知道了') })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalService: HospitalService
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.service')
  .type('service')
  .name('HospitalService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'VumoUtilsService',
    'Router',
    'MessagingPageService',
  ])
  .action((...services) => new HospitalService(...services))
  .build()
