/*
 * Asks the server for system settings, adverts, notice counts, insurance pages and queue
 * parameters, and turns the replies into values or screen changes. Most methods take callbacks,
 * and several turn a refused reply into defaults or null so that the caller can carry on. Settings
 * received by `getNetParams` stay in fields that other screens read, so those fields hold their
 * initial values until a reply has come. Adverts and the queue flag go into the memory cache, and
 * the badge counts into `AppScope`.
 */
import { Current } from '@/common/Current'
import { AppConfig } from '@/app/AppConfig'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { chooseCityAndHospital } from '@/common/choosing'
import { isCode, isSameId } from '@/common/flags'
import { isMessagingBrowser } from '@/common/messaging_browser'
import { isWebAddress, openOutside, whereFrom } from '@/common/outside'
import { type Code, type CurrentUserRecord, type HospitalRow } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HOSPITAL_DATA } from '../hospital/HOSPITAL_DATA'
import { MultipleQueryCityService, type OnCity } from '../multiplequery/MultipleQueryCityService'
import { NOTICES, type NoticeMessage, type NoticeStore } from '../messagecenter/notices'
import { queueState, type QueueSortParams } from '../queue/queue_state'

/**
 * An advert as the screens use it; `slideOf` makes it from the server's `AdvertRecord`.
 */
export interface AdvertSlide {
  id?: string
  url: string
  web_url?: string
  adv_name?: string
  /** 2: the insurance advert. */
  adv_class?: Code
  adv_share?: Code | boolean
  adv_share_title?: string
  adv_share_desc?: string
}

interface AdvertRecord {
  ADV_ID: string
  ADV_URL: string
  ADV_LOCAL?: string
  ADV_NAME?: string
  ADV_CLASS?: Code
  ADV_IS_SHARE?: Code | boolean
  ADV_SHARE_TITLE?: string
  ADV_SHARE_DESCRIBE?: string
}

/** System-wide switches ("1" on) and page addresses. */
export type NetParams = [
  networkSwitch: Code,
  diagnosisSwitch: Code,
  diagnosisUrl: string,
  diagnosisUrlWeixin: string,
  cusServiceUrl: string,
  secureKey: string,
  cusServiceSwitch: Code,
  patientsGroupSwitch: Code,
  riskSwitch: string,
  riskUrl: string,
  riskUrlWeixin: string,
  healthUrl: string,
]

/**
 * The keys are the names listed in `SYSTEM_PARAMS`; a new setting has to be added in both places,
 * or it is never asked for.
 */
interface SystemParams {
  NETWORK_SWITCH: Code
  DIAGNOSIS_SWITCH: Code
  DIAGNOSIS_URL: string
  DIAGNOSIS_URL_WEIXIN: string
  CUS_SERVICE_URL: string
  SECURE_KEY: string
  CUS_SERVICE_SWITCH: Code
  PATIENTS_GROUP_SWITCH: Code
  RISK_SWITCH: string
  RISK_URL: string
  RISK_URL_WEIXIN: string
  HEALTH_URL?: string
  INTELLIGENT_GUIDE_URL?: string
  ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN?: Code
}
const SYSTEM_PARAMS =
  'NETWORK_SWITCH,DIAGNOSIS_SWITCH,DIAGNOSIS_URL,DIAGNOSIS_URL_WEIXIN,CUS_SERVICE_URL,SECURE_KEY,CUS_SERVICE_SWITCH,PATIENTS_GROUP_SWITCH,RISK_SWITCH,RISK_URL,RISK_URL_WEIXIN,HEALTH_URL,INTELLIGENT_GUIDE_URL,ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN'

interface InsuranceQuery {
  source: string
  way: string
  insurancePage: string
  riskCode?: string
}

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const ADVERTS = '/advertisement/action/AdvappActionC.jspx'
/** In the address of adverts that come first. */
const APP_BANNER = '?uid=88888889&way=app_banner'

/** What the home and health tabs share. */
export class HomeService extends Live {
  cusServiceUrl = ''
  secureKey = ''
  /**
   * The configured address serves until the server sends one that is not empty.
   */
  intelligentGuideUrl = DeploymentConfig.INTELLIGENT_GUIDE_URL
  /** 1: the platform has the electronic health card. */
  ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN?: Code
  /** The stored hospital has been brought up to date in this run. */
  isSyncHospitalData = false
  /** Base address of the health-information site. */
  HEALTH_URL = ''

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly cities: MultipleQueryCityService,
  ) {
    super()
  }

  getUserLocationInfo(onCity: OnCity) {
    this.cities.selectDevice(undefined, onCity, true)
  }
  queryCityByName(city: string, district: string, onCity: OnCity) {
    this.cities.queryCityByName(city, district, undefined, onCity)
  }

  /** What was received once stays in force when a later reply lacks it. */
  getNetParams(onValues?: (...values: NetParams) => void, onError?: () => void) {
    this.http.connect<SystemParams | undefined>({
      url: '/config/action/ParamsystemActionC.jspx',
      params: { op: 'querySysParams', PARA_CODE: SYSTEM_PARAMS },
      cache: { by: 'TIME', value: 86400 },
      showLoading: false,
      onSuccess: ({ success, data }) => {
        // Set before the reply is judged, so a refused reply also leaves the configured address
        // here.
        this.HEALTH_URL = data?.HEALTH_URL || DeploymentConfig.HEALTH_URL
        // A refusal still reaches `onValues`, with fixed defaults: the seventh value, the customer
        // service switch, is on and the other switches are off. The fields below keep what they
        // had.
        if (!success || !data)
          return onValues?.('0', '0', '', '', '', '', '1', '0', 'false', '', '', this.HEALTH_URL)
        // With `||` an empty text counts as missing too, so it cannot wipe out an address or key
        // received earlier.
        this.cusServiceUrl = data.CUS_SERVICE_URL || this.cusServiceUrl
        this.secureKey = data.SECURE_KEY || this.secureKey
        this.intelligentGuideUrl = data.INTELLIGENT_GUIDE_URL || this.intelligentGuideUrl
        // `Number` lets both "1" and 1 pass; any other value leaves the field as it was.
        if (Number(data.ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN) === 1) this.ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN = 1
        // A user of type 1 gets the network switch as on, whatever the server says. The addresses
        // go out as received, without the fallbacks kept in the fields.
        onValues?.(
          Number(this.current.user.USER_TYPE) === 1 ? 1 : data.NETWORK_SWITCH,
          data.DIAGNOSIS_SWITCH,
          data.DIAGNOSIS_URL,
          data.DIAGNOSIS_URL_WEIXIN,
          data.CUS_SERVICE_URL,
          data.SECURE_KEY,
          data.CUS_SERVICE_SWITCH,
          data.PATIENTS_GROUP_SWITCH,
          data.RISK_SWITCH,
          data.RISK_URL,
          data.RISK_URL_WEIXIN,
          this.HEALTH_URL,
        )
      },
      onError,
    })
  }

  /** The badges of the tab bar; needs a login. */
  loadMessageNum() {
    // The ids are taken when the request starts, so that the reply can be compared with whoever is
    // logged in when it arrives.
    const userId = this.current.user.USER_ID
    const patient = this.current.patient.USER_VS_ID
    // Notices stored on the device; the dates in it tell the server since when to count for this
    // user and patient.
    const store = this.caches.getStorageCache().get<NoticeStore>(NOTICES)
    this.http.inBackground(() =>
      this.http.connect<{ messageWindowNum: number; messageCenterNum: Code } | null>({
        url: '/messageCenter/action/MessageCenterActionC.jspx',
        params: {
          op: 'queryMessageNum',
          USER_LAST_DATE: store?.COMM_LAST_DATE?.[userId ?? ''],
          LAST_DATE: store?.LAST_DATE?.[patient ?? ''] ?? '',
        },
        showLoading: false,
        onSuccess: ({ success, data }) => {
          // Another account's or patient's count would be wrong by now.
          if (!success || !data || !isSameId(userId, this.current.user.USER_ID)) return
          // A notice counts when it belongs to the patient, or when it is of type 7 or 13 and
          // belongs to the account. One of type 5 for another patient is left out. The check on
          // `patient` keeps notices without a patient from matching a missing one.
          const isOurs = ({ USER_VS_ID, USER_ID, MESSAGE_TYPE }: NoticeMessage) =>
            (!!patient && isSameId(USER_VS_ID, patient)) ||
            (['7', '13'].includes(String(MESSAGE_TYPE)) && isSameId(USER_ID, userId))
          const unread = (store?.UNREAD_MESSAGE_DATA ?? []).filter(isOurs).length
          this.appScope.noticeNum = data.messageWindowNum
          // The server's count plus the unread notices on the device: "3" and two of them give 5.
          // A count that is no number is taken as 0, so the badge never shows NaN.
          this.appScope.unreadMessageCount = (Number.parseInt(String(data.messageCenterNum)) || 0) + unread
        },
      }),
    )
  }

  loadHomeAdv(onSlides: (slides: AdvertSlide[]) => void, onError?: () => void) {
    this.http.connect<AdvertRecord[] | undefined>({
      url: ADVERTS,
      params: { op: 'queryHomeAdvActionC' },
      showLoading: false,
      // `success` is not looked at: a refused reply without a list ends in the default pictures.
      onSuccess: ({ data }) => onSlides(this.setHomeAdv(data)),
      onError,
    })
  }

  setHomeAdv(adverts?: AdvertRecord[]): AdvertSlide[] {
    // The server's adverts are used in edition 00 only. Other editions, an empty list and a reply
    // that is no list all get the default pictures.
    const own = Array.isArray(adverts) && AppConfig.BRANCH_VERSION === '00' ? adverts.map(slideOf) : []
    const slides: AdvertSlide[] = own.length ? own : HOSPITAL_DATA.defaultSlideboxData()
    const isFirst = ({ web_url }: AdvertSlide) => !!web_url?.includes(APP_BANNER)
    // App banners come first in reverse order, the rest keeps its own: banner A, advert x, banner
    // B become B, A, x. `filter` makes a new array, so `reverse` leaves `slides` untouched.
    const ordered = [...slides.filter(isFirst).reverse(), ...slides.filter((slide) => !isFirst(slide))]
    this.memory.set(MEMORY_CACHE.HOME_ADV, ordered)
    return ordered
  }

  /** null when the server does not know it. */
  getHospitalLevel(
    hospitalId: string,
    onLevel: (hospital: Pick<HospitalRow, 'HOSPITAL_LEVEL' | 'C_MAINPAGEFLAG'> | null) => void,
  ) {
    this.http.connect<HospitalRow | undefined>({
      url: ADVERTS,
      params: { op: 'queryHospitalIntroduceActionC', hospitalId },
      showLoading: false,
      // A refusal, a success without data and a failed request all arrive as null, so the caller
      // is answered in each case.
      onSuccess: ({ success, data }) => onLevel((success && data) || null),
      onError: () => onLevel(null),
    })
  }

  isWeiXin() {
    return isMessagingBrowser()
  }

  /** Calls back with a web address only. */
  getInsurancePageUrl(
    query: InsuranceQuery,
    user: CurrentUserRecord | null,
    onAddress: (address: string) => void,
  ) {
    this.http.connect<string>({
      url: 'advertisement/action/AdvappActionC.jspx',
      params: { op: 'getInsurancePageUrl', ...query, userInfo: user?.USER_ID ? user : null },
      // The type promises text, but a refused reply may bring something else. Nothing is called
      // back then, and the user stays on the present screen.
      onSuccess: ({ success, data }) => success && isWebAddress(data) && onAddress(data),
    })
  }

  openInsurancePage() {
    const query = { source: whereFrom(), way: 'advertisement', insurancePage: 'advertisement' }
    this.getInsurancePageUrl(query, this.current.user, (address) => {
      // The open id is added only inside the messaging browser, and only when one is in the memory
      // cache.
      const openId = this.isWeiXin() && this.memory.get<string>(MEMORY_CACHE.CURRENT_USER_OPEN_ID)
      openOutside(openId ? `${address}&openid=${encodeURIComponent(openId)}` : address, {
        returnTo: 'home->MAIN_TAB',
        frame: (url) => this.router.go('insuranceWeb', { url }),
      })
    })
  }

  /** The address with the user's identity; none without a user. */
  getRiskUrl(address: string, user?: CurrentUserRecord | null) {
    if (!user?.USER_ID) return undefined
    const identity = {
      loginUid: user.USER_ID,
      loginName: user.NAME,
      loginIDType: '01',
      loginIDNo: user.ID_NO,
      loginPhone: user.PHONE_NUMBER,
    }
    // Encoding keeps a name such as "陈&x=1" within its own parameter, and a missing value becomes
    // an empty one, not the text "undefined".
    const pairs = Object.entries(identity).map(
      ([name, value]) => `${name}=${encodeURIComponent(value ?? '')}`,
    )
    return address + (address.indexOf('?') > 0 ? '&' : '?') + pairs.join('&')
  }

  /** Opens the queue screen that suits the hospital. */
  goQueueView() {
    this.openQueue('home')
  }

  openQueue(from: 'home' | 'hosp') {
    // The sort parameters lie beside `success` in the reply itself and not under `data`, hence the
    // second type argument.
    this.http.connect<unknown, QueueSortParams>({
      url: '/sortquery/action/SortQueryActionC.jspx',
      params: { op: 'getSortParams' },
      onSuccess: (reply) => {
        if (!reply.success) return this.refuseQueue(from, reply)
        // Stored before the screen changes, so that the queue screen finds the flag when it opens.
        this.memory.set(MEMORY_CACHE.QUEUE_JUMP_VIEW, reply.ONLY_USERQUEUE_INFO)
        this.router.goTo(queueState(reply, from))
      },
    })
  }

  /** Leads through the choice of a hospital into its booking, for a day that was chosen already. */
  goToAppointment(selDateStr?: string) {
    const storage = this.caches.getStorageCache()
    // Runs once the choice is made and reads the hospital only then; read earlier, it would be the
    // previous one.
    const onChosen = () => {
      const { is_home_appoint_enable } = this.current.hospital
      // Only the text "1" opens the booking. Otherwise the user is told so and lands on the home
      // tab.
      if (is_home_appoint_enable === '1') return void this.router.go('appointment', { selDateStr })
      const content = this.i18n.get('home->MAIN_TAB.appointmentNotOpen', '该医院预约挂号功能暂未开通')
      this.message.broadcast({ content })
      this.router.go('home->MAIN_TAB')
    }
    // With a city remembered from before, the choice starts at the hospitals; otherwise the city
    // is chosen first.
    if (storage.get(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)) this.router.go('hospital_selector', { onChosen })
    else chooseCityAndHospital(this.router, { onChosen })
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }

  private refuseQueue(from: 'home' | 'hosp', { alertType, message }: ServerResult) {
    // The notice is recognised by its exact wording, and only on the way from a hospital. It then
    // gets a dialog to confirm, unless the server marked it as an ALERT; all else is shown as an
    // ordinary refusal.
    const isClosed = from === 'hosp' && message === '此功能暂未开放，敬请期待！'
    if (isClosed && alertType !== 'ALERT')
      this.message.message({ title: '温馨提示', content: message, okText: '我知道了' })
    else this.message.refused({ message })
  }
}

/**
 * The share texts are copied only when the share flag is set and is not 0, so other slides lack
 * these keys altogether.
 */
const slideOf = (advert: AdvertRecord): AdvertSlide => ({
  id: advert.ADV_ID,
  url: advert.ADV_URL,
  web_url: advert.ADV_LOCAL,
  adv_name: advert.ADV_NAME,
  adv_class: advert.ADV_CLASS,
  adv_share: advert.ADV_IS_SHARE,
  ...(!!advert.ADV_IS_SHARE &&
    !isCode(advert.ADV_IS_SHARE, 0) && {
      adv_share_title: advert.ADV_SHARE_TITLE,
      adv_share_desc: advert.ADV_SHARE_DESCRIBE,
    }),
})

/**
 * Lets `app.get('HomeService')` and the parameter lists of other modules know the type behind the
 * name.
 */
declare module '@/screen_framework/injector' {
  interface Injectables {
    HomeService: HomeService
  }
}

// The names are resolved in this order and spread into the constructor, so both lists must change
// together.
VumoModule()
  .group('vumo.helvaran.home.service')
  .type('service')
  .name('HomeService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'Router',
    'AppScope',
    'MultipleQueryCityService',
  ])
  .action((...services) => new HomeService(...services))
  .build()
