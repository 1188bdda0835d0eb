import './RouterConfig'
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { type CityRecord, type UrlInfoParams } from '@/common/records'
import { resumeAt } from '@/common/TransitScreen'
import type { Injector } from '@/screen_framework/injector'
import type { Params, Router } from '@/screen_framework/router'
import { decodeLeniently, type RecordOf, type StateName } from '@/screen_framework/states'
import type { AppScope } from '@/vumo_framework/AppScope'
import { aesEncrypt } from '@/vumo_framework/cipher'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CacheServiceBus } from './CacheServiceBus'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import { DeploymentConfig } from './DeploymentConfig'
import {
  declineLink,
  ENTRIES,
  hospitalOf,
  type InsuranceUserInfo,
  isInsurancePage,
  isMessageLink,
  keptOpenId,
  readLaunchAddress,
  reportLinkKind,
  serverBaseAt,
  takeLaunchAddress,
  type TelUserInfo,
  unescapeAddress,
  withoutLogin,
} from './launch_address'
import { isLinkUsedUp } from './launch_link'
import type { LaunchParam } from './launch_params'
import '@/modules/business/home/HomeService'
import '@/app/HttpServiceBus'
import '@/modules/business/launch/WebUrlParamsService'
import '@/modules/business/login/LoginService'
import '@/vumo_framework/VumoUtilsService'
import '@/modules/business/launch/WXByHalstedService'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

const MEDICAL_GUIDE = 'zerede->MAIN_TAB.medicalGuide'
const LOGIN_COMMAND = 'hv_login_'
const ARTICLE_COMMAND = 'hv_healthInfo_detail_'

const ORDERS = ['consult_order_detail', 'consult_pay', 'wait_chatting', 'consult_satisfaction']
const MESSAGES = [
  'medical_record_reminder',
  'medical_orders_reminder',
  'report_reminder',
  'zerede_inpatient_payment',
  'medication_push',
]

/** `Object.assign` that knows the fields of a service. */
const handOver = <T extends object>(service: T, fields: Partial<T>) => Object.assign(service, fields)

/**
 * What the address that opened the app asks for, and what the pages around the app ask for later. The services
 * of many features get something handed over here; each is taken from the injector when it is its turn.
 */
export class LaunchHandlingService {
  /** The insurance page that the launch address asks for. */
  riskData = { page: '', riskCode: '' }
  private readonly launch

  constructor(
    private readonly current: Current,
    private readonly services: Injector,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly caches: CacheServiceBus,
  ) {
    const launch = readLaunchAddress(takeLaunchAddress())
    if (!isLinkUsedUp() && this.isForOther(launch.params)) {
      declineLink()
      services.get('VumoMessageService').broadcast({ content: '此链接属于其他账号' })
    }
    this.launch = isLinkUsedUp() ? withoutLogin(launch, this.storage.get(STORAGE_CACHE.USER_ID)) : launch
  }

  /** Reports and messages are shown to nobody else, and who uses the device stays. */
  private isForOther(launch: UrlInfoParams) {
    const isPersonal = isMessageLink(launch) || reportLinkKind(launch) === 1
    const isSomebodyHere = isPersonal && !!this.services.get('CredentialService').read()
    return isSomebodyHere && !isSameId(launch.userId, this.storage.get(STORAGE_CACHE.USER_ID))
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
  private get storage() {
    return this.caches.getStorageCache()
  }

  /** Decides where the app starts and who it starts for; `next`: the page was loaded anew on the way to that address. */
  handleLaunchAddress(next: string | null = null) {
    if (next) this.keepChannel(next)
    else this.forwardToUrl()
    const { params, appParams } = this.launch
    const isForward = location.href.includes('wx_forward')
    this.services.get('WebUrlParamsService').dealWithUrlParams({ ...(isForward ? params : appParams) })
    const openId = keptOpenId()
    if (openId) this.memory.set(MEMORY_CACHE.CURRENT_USER_OPEN_ID, openId)

    const launchRecord = this.current.launch
    const { hospitalID, businessType, isShowAllTab, showAllRouter, PublicServiceType } = launchRecord
    if (hospitalID && !businessType && !isShowAllTab && showAllRouter !== '1')
      this.appScope.isHospitalFixed = true
    if (PublicServiceType === '020064' && hospitalID && hospitalID === DeploymentConfig.NO_MENU_HOSPITAL_ID)
      this.appScope.hideRightMenu = true
  }

  /** A launch address may move the app to another of the build's servers. */
  initServerUrl() {
    const servers = DeploymentConfig.SERVER_URL_REGISTRY
    const { address } = this.launch.appParams
    servers.default = serverBaseAt(address, servers.default ?? '', DeploymentConfig.SERVER_HOSTS)
  }

  forwardToUrl() {
    const { params, telephone, insurance } = this.launch
    const target = this.targetOf(params)
    if (target) this.router.startPath = `/${target}`
    if (params.isShortMessageUrl) this.shortMessageUrlToReportCtr(params)
    if (telephone) this.enterFromChannel(STORAGE_CACHE.TEL_USER_INFO, telephone, '/tel_appointment')
    if (insurance) this.enterFromChannel(STORAGE_CACHE.INSURANCE_USER_INFO, insurance, '/insurance_back_app')
  }

  /** Of the link only the channel still counts, and whom it has logged in: they are so again before they go on. */
  private keepChannel(next: string) {
    const { params } = this.launch
    const { id } = this.current.hospital
    const hospital = params.hospitalID && id ? { hospitalID: id, hospitalId: id, HOSPITAL_ID: id } : {}
    const entry = this.entryAgain
    this.dealDataInfo({ ...params, ...hospital, wx_forward: entry ?? 'home', pushType: undefined })
    if (!entry) return
    this.router.startPath = `/${entry}`
    resumeAt(next)
  }
  private get entryAgain() {
    const { storage } = this
    const isIn = storage.get(STORAGE_CACHE.USER_ID) && !this.services.get('CredentialService').read()
    if (!isIn) return undefined
    if (storage.get(STORAGE_CACHE.INSURANCE_USER_INFO)) return 'insurance_back_app'
    if (storage.get(STORAGE_CACHE.TEL_USER_INFO)) return 'tel_appointment'
    return ENTRIES.find((entry) => entry === this.launch.params.wx_forward)
  }

  private targetOf(launch: UrlInfoParams) {
    const evaluation = launch.varnelAppQuickEvaluated
    let target = ''
    if (launch.wx_forward) {
      this.dealDataInfo(launch)
      target = this.dealWxForwardParams(launch)
    } else if (evaluation === 'sms_quick_evaluate' || evaluation === 'triageMain') {
      this.dealDataInfo(launch)
      target = evaluation
      if (target === 'triageMain') this.services.get('LoginService').fromVarnel = true
    }
    if (target === 'medicalGuide' || target === 'appoint_medicalGuide') return 'zerede->MAIN_TAB/medicalGuide'
    return target === 'home' ? 'home->MAIN_TAB' : target
  }

  private enterFromChannel(key: string, user: TelUserInfo | InsuranceUserInfo, path: string) {
    this.storage.set(key, { ...user, KEY: user.KEY && aesEncrypt(user.KEY) })
    this.router.startPath = path
  }

  /** Stores the launch record and what it says of the channel. */
  dealDataInfo(launch: UrlInfoParams) {
    this.memory.set(MEMORY_CACHE.URL_INFO_HOSPITAL, launch)
    if (launch.hospitalID) this.services.get('WXByHalstedService').getWXHospitalInfro(launch)
    const channel = {
      [MEMORY_CACHE.CURRENT_USER_SOURCE]: launch.userSource,
      [MEMORY_CACHE.CURRENT_USER_PUBLIC_SERVER_TYPE]: launch.PublicServiceType,
      [MEMORY_CACHE.CURRENT_USER_OPEN_ID]: launch.openid,
      [MEMORY_CACHE.NO_LOGIN_AND_PATIENT]: launch.noLoginAndPatient,
      [MEMORY_CACHE.TOLK_WX_FLAG]: launch.isTolkWx,
    }
    for (const [key, value] of Object.entries(channel)) if (value) this.memory.set(key, value)
  }

  /** Hands the target screen what the address brings for it; gives the path to start at, without its "/". */
  dealWxForwardParams(launch: UrlInfoParams): string {
    this.memory.set(MEMORY_CACHE.WX_OPEN_PATIENT, 1)
    let target = this.prepareTarget(launch)
    if (target === 'insuranceWeb' || target === 'insuranceInfoConfirm') {
      this.riskData = { page: target, riskCode: launch.riskCode ?? '' }
      target = 'insuranceWeb'
    }
    if (target === 'login' && launch.riskUrl) {
      this.clearStorageHistory()
      Object.assign(this.router.startRecord, this.forInsurance(unescapeAddress(launch.riskUrl)))
    }
    if (target === 'goods') {
      this.memory.set(MEMORY_CACHE.IS_LOGIN, false)
      this.router.go('goods', { goodsInfo: launch.goodsInfo })
    }
    if (launch.wxPublicService) this.dealPatientsGroupMessageUrl(launch)
    return target
  }

  private prepareTarget(launch: UrlInfoParams): string {
    const target = launch.wx_forward ?? ''
    const { deptCode, deptName } = launch
    switch (target) {
      case 'message_main':
        return 'message->MAIN_TAB'
      case 'medication_push':
        return launch.zenthMsgType ? 'message->MAIN_TAB' : target
      case 'hospital_navigation':
        return this.openWith(target, {
          fixedPositionInfro: { HOSPITAL_ID: hospitalOf(launch), DEPT_NAME: decodeLeniently(deptName ?? '') },
        })
      case 'clinic_payment_revise':
        this.SMSparameterConfiguration(launch.SEND_ID)
        return target
      case 'hospital_selector':
        return this.prepareHospitalChoice(launch)
      case 'consult_doctor_list':
        if (!deptCode || !deptName) return target
        return this.openWith(target, { defaultDept: { code: deptCode, name: decodeLeniently(deptName) } })
      case 'abouthelv_feedback':
        return 'abouthelv/newFeedback'
      default:
        return target.replace(/\./g, '/')
    }
  }

  private openWith<N extends StateName>(state: N, record: RecordOf<N>) {
    this.router.startRecord = { ...(record as Params) }
    return state
  }

  private prepareHospitalChoice(launch: UrlInfoParams) {
    if (launch.userSource === '12') {
      this.presetRegion(DeploymentConfig.REGION_SOURCE_12)
    } else if (launch.PublicServiceType === '020073') {
      this.presetRegion(DeploymentConfig.REGION_SERVICE_020073)
      if (this.current.hospital.id) return 'home->MAIN_TAB'
    }
    return 'hospital_selector'
  }

  private presetRegion(region: CityRecord | null) {
    if (region) this.storage.set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, region)
  }

  /** Tells the server that the link of a text message was followed. */
  SMSparameterConfiguration(SEND_ID?: string) {
    if (!SEND_ID) return
    this.services.get('HttpServiceBus').connect({
      url: 'payment/action/PaymentActionC.jspx',
      params: { op: 'updateSmsClickFlag', SEND_ID },
      showLoading: false,
    })
  }

  /** A message of the public account opens its own screen, after the login of the one it is meant for. */
  dealPatientsGroupMessageUrl(launch: UrlInfoParams) {
    if (!isMessageLink(launch)) return
    const wxRecord = recordOf(launch)
    Object.assign(this.router.startRecord, wxRecord)
    handOver(this.services.get('LoginService'), {
      isWeiXinReqFlag: 1,
      wxParamObj: {
        wxForward: launch.wx_forward,
        wxRecord,
        wxUserId: launch.userId,
        wxUserVsId: launch.userVsId,
        wxUserSource: launch.userSource,
        wxOpenId: launch.openId,
        wxPatientType: launch.patientType,
        wxHospitalId: hospitalOf(launch),
        wxZenthMsgType: launch.zenthMsgType,
        wxDeptCode: launch.deptCode,
        wxPushType: launch.pushType,
      },
    })
  }

  /** The report link of a text message leads through the login or the registration of its user. */
  shortMessageUrlToReportCtr(launch: UrlInfoParams) {
    const kind = reportLinkKind(launch)
    if (!kind) return
    this.clearStorageHistory()
    this.router.startPath = kind === 1 ? '/login' : '/regist'
    handOver(this.services.get('LoginService'), {
      isShortMesReqFlag: kind,
      smParamObj: {
        smHospitalId: hospitalOf(launch),
        smUserVsId: launch.userVsId,
        smUserId: launch.userId,
        smName: decodeLeniently(launch.name ?? ''),
      },
    })
  }

  /** Forgets the logged-in user: a link may be meant for another one. */
  clearStorageHistory() {
    this.services.get('LoginService').loginOff({ isOfEntry: true })
  }

  /** Replaces the whole page by an insurance page. */
  initInsurancePageUrl(page = this.riskData.page, riskCode = this.riskData.riskCode) {
    if (!page) return
    const query =
      page === 'insuranceInfoConfirm'
        ? { source: 'WEIXIN', way: 'article', insurancePage: page, riskCode }
        : { source: 'WEIXIN', way: 'submenu', insurancePage: 'myInsurance' }
    this.services.get('HomeService').getInsurancePageUrl(query, null, (address) => {
      const openId = page === 'insuranceWeb' && this.memory.get(MEMORY_CACHE.CURRENT_USER_OPEN_ID)
      const url = this.services.get('VumoUtilsService').getUrl(address)
      if (url) location.replace(openId ? `${url}&openid=${openId}` : url)
    })
  }

  /** Pages around the app or in its frames may send commands; the health-information site may open its articles. */
  obeyPage(command: string, origin: string) {
    const { HEALTH_URL } = this.services.get('HomeService')
    const isArticle = command.startsWith(ARTICLE_COMMAND) && HEALTH_URL.startsWith(`${origin}/`)
    if (!isArticle && !DeploymentConfig.EMBEDDING_ORIGINS.includes(origin)) return
    if (command === 'hv_close') this.router.back()
    else if (command === 'hv_to_medicalGuide') this.router.go('appointment_regist_list')
    else this.obey(command)
  }

  /** A command of an insurance page, which the native shell showed in a window of its own. */
  onCallFromBX(command: string) {
    const shown = this.memory.get<string>(MEMORY_CACHE.CURRENT_VIEW_ROUTER)
    if (command === 'hv_to_medicalGuide') this.router.go(MEDICAL_GUIDE)
    else if (command !== 'hv_close')
      this.obey(command.replace('http//', 'http://').replace('https//', 'https://'))
    else if (shown) this.router.goTo(shown, {}, { reload: true })
  }

  private obey(command: string) {
    if (command.startsWith(LOGIN_COMMAND)) {
      this.router.go('login', this.forInsurance(command.slice(LOGIN_COMMAND.length)))
    } else if (command.startsWith(ARTICLE_COMMAND)) {
      const code = command.slice(ARTICLE_COMMAND.length)
      // An article may lead to another one.
      this.router.go('health_consultation_detail', { code })
    }
  }

  /** The login leads on to this page and gives it the user's data. */
  private forInsurance(insuranceUrl: string) {
    return isInsurancePage(insuranceUrl, DeploymentConfig.INSURANCE_HOSTS) ? { insuranceUrl } : {}
  }
}

/** Which message or order the screen loads. */
function recordOf(launch: UrlInfoParams): Params {
  const named = (key: LaunchParam) =>
    Object.entries(launch).find(([name]) => name.toLowerCase() === key.toLowerCase())?.[1]
  const { wx_forward = '', messagePkValue: messageId } = launch
  if (ORDERS.includes(wx_forward)) return { consultOrderID: named('consultOrderID') }
  if (wx_forward === 'purchase_medince' || wx_forward === 'video_interrogation')
    return { REG_ID: named('regId'), HOSPITAL_ID: named('hospitalId'), isForRating: true }
  return MESSAGES.includes(wx_forward) && !launch.zenthMsgType ? { messageId } : {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    LaunchHandlingService: LaunchHandlingService
  }
}

VumoModule()
  .group('vumo.helvaran.bootstrap.launch.service')
  .type('service')
  .name('LaunchHandlingService')
  .params(['Current', 'Injector', 'Router', 'AppScope', 'CacheServiceBus'])
  .action((...services) => new LaunchHandlingService(...services))
  .build()
