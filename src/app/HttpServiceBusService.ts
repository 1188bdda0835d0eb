import { endLogin } from '@/common/person'
import { isCode, isSameId } from '@/common/flags'
import { wherever } from '@/screen_framework/answers'
import { type Code, type HospitalInfo, noHospital, type UrlInfoParams } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { baseController } from '@/vumo_framework/bridge'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoLogger } from '@/vumo_framework/VumoLogger'
import type { OutgoingRequest } from '@/vumo_framework/VumoMessagerService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { AppConfig } from './AppConfig'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import { CacheServiceBus } from './CacheServiceBus'
import { DeploymentConfig } from './DeploymentConfig'
import type { ConnectOptions } from './HttpServiceBus'

/** What every server operation answers. */
export interface ServerResult<T = unknown> {
  success: boolean
  message?: string
  resultCode?: string
  data: T
  /** The server's clock. */
  time?: string
  /** false: show `message` and stop. */
  next?: boolean
  /** "ALERT": `message` is meant for the user. */
  alertType?: string
}

/** Told to every scope when a reply has ended the login; the service that logs people in and out listens. */
export const LOGIN_ENDED = 'loginEnded'

interface RushData {
  status: number | string
  message?: string
  /** What the screen that it leads to shows. */
  detail?: { BUSSINESS_TYPE?: Code; POST_DATA?: Record<string, unknown>; [field: string]: unknown }
}

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const SEPARATOR = '@@'
const HOME = 'home->MAIN_TAB'
/** The fields of a reply that are not what was asked for. */
const ENVELOPE = ['success', 'message', 'resultCode', 'time', 'next', 'alertType']
const hasText = (value: unknown) => value !== null && value !== undefined && value !== ''
const isFalse = (value: unknown) => value === false || value === 0 || value === '0' || value === ''

/** Editions with a fixed hospital: the entry that chose it deals with its closing. */
const FIXED_HOSPITAL_EDITIONS = ['22', '50', '51', '52']
/** Screens that stay when the current hospital turns out to be closed. */
const STAY_WHEN_CLOSED = [
  'multiple_query',
  'multiple_query.multiple_hospitalInfo',
  'multiple_query.multiple_deptInfo',
  'multiple_query.multiple_doctorInfo',
  'multiple_query.disease_info_query',
  'triageSelectDept',
  'diagnosticInfo',
  'patient_card_hospital',
  'patient_card_add',
  'appointment_regist_detil',
  'login',
]
/** The hospitals that parameters name, each in its own way; those of records that travel as JSON text as well. */
const NAMED_HOSPITALS = /hospital?_?(?:id|code)\w*\\*":\\*"?(?!null)([^"\\,}]+)/gi
const SURVEYS = ['satisfaction_menu.satisfaction_doctor', 'satisfaction_menu.satisfaction_hospital']

/** Addresses, parameters and check codes of requests, and the filter that every reply passes. */
export class HttpServiceBusService {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly utils: VumoUtilsService,
    private readonly message: VumoMessageService,
    private readonly router: Router,
    private readonly appScope: AppScope,
  ) {}

  prepareParams(options: Pick<ConnectOptions, 'params' | 'paramsWiper'>) {
    const params: Record<string, unknown> = {
      ...AppConfig.SERVICE_BUS.http.default_params,
      ...options.params,
    }
    for (const name of options.paramsWiper ?? []) delete params[name]
    return params
  }

  /** Which hospitals a request asks: those it names, or else the one that is current when it leaves. */
  hospitalsAsked(params: ConnectOptions['params'] = {}) {
    const text = JSON.stringify(params, (_, value) => (typeof value === 'function' ? value() : value))
    const named = [...text.matchAll(NAMED_HOSPITALS)].map(([, id]) => id)
    return named.length ? named : [this.currentHospital]
  }

  private get currentHospital() {
    return this.caches.getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)?.id ?? ''
  }

  parseUrl(path: string) {
    const [, name, rest] = /^([^:]*):(.*)$/s.exec(path) ?? ['', 'default', path]
    return AppConfig.SERVER_URL_REGISTRY[name] + rest
  }

  generateFullCheckCode4GET(request: Pick<OutgoingRequest, 'urlParamsString'>) {
    return this.checkCode(request.urlParamsString ?? '')
  }

  /** Lists and records travel as the very text that the code is made of. */
  generateFullCheckCode4POST(request: OutgoingRequest) {
    const data = (request.data = { ...request.data })
    const pairs = Object.keys(data)
      .sort()
      .filter((name) => data[name] !== null && data[name] !== undefined)
      .map((name) => {
        if (typeof data[name] === 'object') data[name] = JSON.stringify(data[name])
        return `${name}=${data[name]}`
      })
    request.urlParamsString = pairs.join('&')
    return this.checkCode(request.urlParamsString)
  }

  private checkCode(text: string) {
    const { md5 } = this.utils.SecurityUtils
    return md5(md5(text) + SEPARATOR + this.caches.getMemoryCache().get(MEMORY_CACHE.TOKEN_4_FULL_CHECK))
  }

  /** Neither a refusal nor a reply that says nothing is kept: the next try may get more. */
  doDefaultBeforeCacheAction(reply?: unknown) {
    if (!reply || typeof reply !== 'object' || Array.isArray(reply)) return !!reply
    if (!('success' in reply)) return !!Object.keys(reply).length
    const said = Object.entries(reply).filter(([name, value]) => !ENVELOPE.includes(name) && hasText(value))
    return String(reply.success) !== 'false' && !!said.length
  }

  /** Deals itself with results that concern the whole app; the asking screen hears nothing of most of them. */
  filter(
    reply: ServerResult,
    pass: () => void,
    fail: () => void,
    asked = [this.currentHospital],
    stop = () => {},
  ) {
    if (!reply || !isFalse(reply.success)) return pass()
    VumoLogger.warn(`HttpServiceBus：请求不成功，resultCode=${reply.resultCode}`)
    if (isFalse(reply.next)) {
      this.message.refused(reply)
      return stop()
    }

    const data = (reply.data ?? {}) as { type?: string; message?: string; rushData?: RushData }
    if (data.type === 'CLOSEHOS') return this.hospitalClosed(asked, data.message, pass, fail)
    if (data.type === 'LOCKEDUSER') return this.userLocked(data.message)
    if (data.type === 'VERSIONUP') {
      this.appScope.upgrade_page_src = this.utils.getUrl(data.message)
      return void wherever(() => this.router.go('upgrade'))
    }
    if (data.type === 'SC_VERSIONUP' && reply.resultCode === '0000503' && this.router.name !== HOME) {
      this.caches.getStorageCache().set(STORAGE_CACHE.PATIENTS_GROUP_UPGRADE_URL, data.message)
      return void this.router.go('patient_group_upgrade')
    }
    if (data.type === 'RUSHSTATUS') return wherever(() => this.showRushStatus(data.rushData))
    if (reply.resultCode === '0000502') return wherever(() => this.loggedOff(reply.message))
    pass()
  }

  tellRefusal(
    reply: ServerResult,
    { refusal, refusalText, refusalTime }: Pick<ConnectOptions, 'refusal' | 'refusalText' | 'refusalTime'>,
  ) {
    if (refusal === 'TOAST') this.message.refused(reply, refusalText, refusalTime)
    if (refusal === 'ALERT' && reply.alertType === 'ALERT' && reply.message) this.message.refused(reply)
  }

  /** Another hospital than the current one may close without anybody having to leave. */
  private hospitalClosed(asked: string[], message: string | undefined, pass: () => void, fail: () => void) {
    const current = this.currentHospital
    const isCurrent = !current || asked.every((id) => isSameId(id, current))
    if (isCurrent) this.caches.getStorageCache().set(STORAGE_CACHE.HOSPITAL_INFO, noHospital())
    // A link that allows this one alone would leave nothing to choose.
    const launch = this.caches.getMemoryCache().get<UrlInfoParams>(MEMORY_CACHE.URL_INFO_HOSPITAL)
    if (launch?.hospitalID && asked.includes(launch.hospitalID)) this.appScope.isHospitalFixed = false
    if (FIXED_HOSPITAL_EDITIONS.includes(AppConfig.BRANCH_VERSION)) {
      this.caches.getMemoryCache().set(MEMORY_CACHE.IS_CLOSE_HOSPITAL, true)
    } else if (SURVEYS.includes(this.router.name)) {
      return pass()
    } else if (this.router.name !== 'appointment_regist_detil') {
      this.message.refused({ message }, undefined, 1500)
      if (isCurrent) this.handleHospitalClosed()
    }
    fail()
  }

  handleHospitalClosed() {
    if (!STAY_WHEN_CLOSED.includes(this.router.name)) wherever(() => this.router.go('hospital_selector'))
  }

  private userLocked(message?: string) {
    this.endLogin()
    if (this.appScope.tabBar?._vumo_framwwork_modal?.length) return
    this.message.refused({ message })
    this.askToLogIn()
  }

  /** What lies behind was the person's who is gone. */
  private askToLogIn() {
    const onBack = () => void this.router.go(HOME)
    if (this.router.name !== 'login') wherever(() => this.router.go('login', { onBack }))
  }

  /** What the person left goes in any case, whether or not the code that logs people in has come. */
  private endLogin() {
    this.appScope.call({ name: LOGIN_ENDED })
    endLogin(this.caches)
  }

  /** Only an answer counts: a dialog that the back key or another one closed changes nothing. */
  private loggedOff(message?: string) {
    if (this.message.isPopupShown()) return
    this.message.confirm({
      title: '下线通知',
      content: message,
      okText: '重新登录',
      cancelText: '退出',
      onSelect: (isOk) => {
        if (isOk === undefined) return
        if (isOk) baseController.bridgeReady(() => void baseController.send('offline', {}))
        const page = DeploymentConfig.PARTNER_LOGIN_PAGE
        // Who logs in again at the partner's comes back to an app that has been loaded anew.
        if (!isOk || !page) this.endLogin()
        if (page) location.href = page
        else if (isOk) this.askToLogIn()
        else this.router.go(HOME)
      },
    })
  }

  /** A grabbed or released slot, told with whatever reply comes next. */
  showRushStatus(rush?: RushData) {
    const notice = rush && rushNotices[String(rush.status)]
    if (!notice) return
    const isReleased = String(rush.status) === '1'
    const isRegistration = isCode(rush.detail?.BUSSINESS_TYPE, 1)
    if (isReleased) this.appScope.searchCount = rush.message
    this.message.confirm({
      title: isReleased ? '' : '抢号',
      content: notice.text + (String(rush.status) === '4' ? (rush.message ?? '') : ''),
      template: isReleased ? CLINIC_MESSAGE : undefined,
      cssClass: isReleased ? 'message_dialog_only_content' : undefined,
      cancelText: '知道了',
      okText: notice.go,
      onSelect: (isOk) => {
        this.appScope.searchCount = undefined
        if (!isOk) return
        const state = notice.state ?? (isRegistration ? 'regist_confirm' : 'appoint_confirm')
        // The same screen may show another record now.
        this.router.goTo(state, notice.opens(rush.detail ?? {}), { reload: true })
      },
    })
  }
}

const CLINIC_MESSAGE = 'modules/business/appointment/views/clinic_reminder_management/clinic_message'

interface RushNotice {
  text: string
  go: string
  /** Absent: the page that confirms the number. */
  state?: string
  /** What the screen is opened with. */
  opens: (detail: NonNullable<RushData['detail']>) => Record<string, unknown>
}
const asRecord = (DOCTOR_INFO: object) => ({ DOCTOR_INFO })
const rushNotices: Record<string, RushNotice> = {
  1: { text: '', go: '立即预约挂号', opens: (found) => ({ found }) },
  2: {
    text: '您添加的一单抢号已过期',
    go: '重新抢号',
    state: 'add_clinic_management_new',
    // The one that is over stays: this becomes another one.
    opens: ({ HOSPITAL_ID, POST_DATA }) =>
      asRecord({ ...POST_DATA, HOSPITAL_ID, RUSH_ID: undefined, ADD_CLINIC_TYPE: POST_DATA?.TYPE }),
  },
  3: {
    text: '恭喜您抢号成功，请按时就医！',
    go: '查看详情',
    state: 'rush_clinic_success',
    opens: asRecord,
  },
  4: { text: '您有一单抢号失败了，原因：', go: '查看详情', state: 'rush_clinic_detail', opens: asRecord },
  5: { text: '您添加的一单抢号已过期', go: '查看详情', state: 'rush_clinic_detail', opens: asRecord },
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HttpServiceBusService: HttpServiceBusService
  }
}

VumoModule()
  .group('vumo.helvaran.service_bus.http.service')
  .type('service')
  .name('HttpServiceBusService')
  .params(['CacheServiceBus', 'VumoUtilsService', 'VumoMessageService', 'Router', 'AppScope'])
  .action((...services) => new HttpServiceBusService(...services))
  .build()
