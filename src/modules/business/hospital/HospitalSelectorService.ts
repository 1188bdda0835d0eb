import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import {
  EXPERIENCE_HOSPITAL,
  type Code,
  type CityRecord,
  type HospitalInfo,
  type HospitalRow,
} from '@/common/records'
import { markRaw } from 'vue'
import { defaultCard } from '@/common/cards'
import { isCode, isSameId } from '@/common/flags'
import { rowsIn } from '@/common/text'
import { answerNow, dealWith } from '@/screen_framework/answers'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { type ActionHolderConfig, VumoActionHolderDelegate } from '@/vumo_framework/VumoActionHolderDelegate'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ChangeLanguageService } from '../center/ChangeLanguageService'
import { CustomPatientService } from '../center/CustomPatientService'
import { HOSPITAL_DATA } from './HOSPITAL_DATA'
import { HospitalService } from './HospitalService'
import { evaluateRights, inDisplayOrder, readRights, type ModuleRight } from './module_rights'

/** Settings of a hospital that travel in its record. */
export interface HosParam {
  IS_DEPT_GRADE?: Code
  isAppointToRegistCardPwd?: Code
  isRegistCardPwd?: Code
  CONSULT_DOCTOR?: Code
  NETWORK_CLINIC?: Code
  SHOW_CLINIC_NUMBER?: Code
  HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN?: unknown
}
const HOS_PARAMS =
  'IS_DEPT_GRADE,isAppointToRegistCardPwd,isRegistCardPwd,CONSULT_DOCTOR,NETWORK_CLINIC,SHOW_CLINIC_NUMBER,HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN'

interface HospitalConfig {
  ShowRush?: Code
  CAN_REFERRAL?: Code
  REG_ID?: string
  ADV?: { ADV_ID: string; ADV_URL: string }[]
}
interface HospitalConfigExtras {
  /** JSON text with the rights under `data`. */
  ModuleTOAPP?: string
  AppPageConfig?: ActionHolderConfig
  HosParam?: HosParam
}

/** A row of the hospital list, a stored hospital, or part of either. */
export type KnownHospital = Partial<HospitalRow & HospitalInfo> & {
  /** 0: a clinic, which is the current hospital only while it is visited. */
  HOSPITAL_TYPE?: Code
}
/** A hospital with its place, as the hospital list has it. */
type PlacedHospital = Pick<
  HospitalRow,
  'HOSPITAL_ID' | 'HOSPITAL_NAME' | 'PROVINCE_CODE' | 'PROVINCE_NAME' | 'CITY_CODE' | 'CITY_NAME'
> &
  KnownHospital

export interface HospitalSwitch {
  /** Called after a successful switch only; with the hospital's text when its booking is closed. */
  onDone?: (disableText?: string) => void
  /** The hospital is still the one before: the other one is closed, was refused or can't be had. */
  onStay?: () => void
  /** The caller goes on to choose the patient. */
  isOfLogin?: boolean
  /** Runs once in any case. */
  onSettled?: () => void
}
interface Quietly {
  showLoading?: boolean
  /** Nothing is chosen: the reply counts only while the hospital still is the current one. */
  isRefresh?: boolean
}

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const WHOLE_COUNTRY = '0000000'
const UYGHUR_PROVINCE = '650000'
const isBlank = (value: unknown) => value === undefined || value === null || value === ''
const uyghur = (text: string) => `<br><span class="uygLookAndFeel">(${text})</span>`

/**
 * The one door by which another hospital becomes the current one: only while whoever asked for it is still on the screen
 * where they did. What was begun elsewhere since belongs to the hospital before.
 */
export class HospitalSelectorService extends Live {
  /** Whether the latest switch succeeded. */
  hospitalIsOpen: 0 | 1 = 1
  canReferral?: Code
  regId?: string

  /** Hospitals that have answered that they are closed. */
  readonly closed = markRaw(new Set<string>())
  /** Counts the choices: only the latest one counts. */
  private choice = 0

  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly elementRules: VumoActionHolderDelegate,
    private readonly hospitals: HospitalService,
    private readonly patients: CustomPatientService,
    private readonly language: ChangeLanguageService,
    private readonly router: Router,
  ) {
    super()
  }

  selectHospital(hospital: PlacedHospital, how: HospitalSwitch = {}) {
    if (String(hospital.HOSPITAL_ID) !== EXPERIENCE_HOSPITAL) return this.selectHospitalAction(hospital, how)
    const isHere = this.router.place()
    this.message.message({
      title: this.i18n.get('hospital_selector.message', '温馨提示'),
      content: this.i18n.get(
        'hospital_selector.experienceHospitalDataIsReference',
        '体验医院仅供用户参考，不能作为实际就诊依据',
      ),
      // A change of screen closes it, too.
      onOk: () =>
        dealWith({ ...answerNow(), hasLeft: !isHere() }, () => this.selectHospitalAction(hospital, how)),
    })
  }

  /** Brings the stored hospital up to date without a sign of it. */
  refresh(
    stored: HospitalInfo & KnownHospital,
    how: Pick<HospitalSwitch & Quietly, 'isRefresh' | 'onSettled'> = {},
  ) {
    const hospital = {
      ...stored,
      HOSPITAL_ID: stored.id,
      HOSPITAL_NAME: stored.name,
      MAILING_ADDRESS: stored.address,
      PROVINCE_CODE: stored.provinceCode,
      PROVINCE_NAME: stored.provinceName,
      CITY_CODE: stored.cityCode,
      CITY_NAME: stored.cityName,
    }
    this.selectHospitalAction(hospital, { isRefresh: true, ...how, showLoading: false })
  }

  private selectHospitalAction(
    hospital: PlacedHospital,
    {
      onDone,
      onStay,
      isOfLogin = false,
      showLoading = true,
      isRefresh = false,
      onSettled,
    }: HospitalSwitch & Quietly,
  ) {
    const { HOSPITAL_ID: id, PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME } = hospital
    const isCurrent = () => isSameId(this.current.hospital.id, id)
    // Who has logged in without a hospital can have begun nothing in another one.
    const isFirst = () => isOfLogin && !this.current.hospital.id
    const isTooLate = () => answerNow().hasLeft && !isCurrent() && !isFirst()
    const choice = isRefresh || isTooLate() ? this.choice : ++this.choice
    const counts = () => (isRefresh ? isCurrent() : choice === this.choice)
    // A login goes on wherever the user is; nobody else who has left is led on.
    const tell = (next?: () => void) => (isOfLogin || !answerNow().hasLeft) && next?.()
    const stay = () => {
      if (isRefresh || !counts()) return
      this.hospitalIsOpen = 0
      tell(onStay)
    }
    if (isTooLate()) {
      stay()
      return onSettled?.()
    }

    if (this.current.hospital.id && !isCurrent()) this.storage.remove(STORAGE_CACHE.DEPT_INFO)
    const known = this.detailsOf(hospital)
    this.storage.set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, {
      CITY_CODE,
      CITY_NAME,
      PROVINCE_CODE,
      PROVINCE_NAME,
    })

    this.http.connect<HospitalConfig | undefined, HospitalConfigExtras>({
      url: '/hospitalInform/action/HospitalinforActionC.jspx',
      params: { op: 'queryHosConfig', hospitalID: id, hospitalId: id, USER_ROLE: '0', paramName: HOS_PARAMS },
      showLoading,
      onSuccess: (reply) => {
        if (!counts()) return
        if (!reply.success) this.message.refused(reply)
        if (!reply.success || isTooLate()) return stay()
        const { ShowRush, CAN_REFERRAL, REG_ID, ADV } = reply.data ?? {}
        this.closed.delete(String(id))
        // A clinic that is visited already stays a visit.
        if (!isRefresh && !isCurrent()) this.keepForReturn(String(id), isCode(hospital.HOSPITAL_TYPE, 0))
        this.storage.set(STORAGE_CACHE.HOSPITAL_INFO, {
          id,
          name: hospital.HOSPITAL_NAME,
          address:
            hospital.MAILING_ADDRESS ||
            this.i18n.get('hospital_selector.thisHospitalNoAddress', '该医院暂无地址信息'),
          provinceCode: PROVINCE_CODE,
          provinceName: PROVINCE_NAME,
          cityCode: CITY_CODE,
          cityName: CITY_NAME,
          ...known,
          showRush: ShowRush,
        } satisfies HospitalInfo)
        if (!isRefresh) this.patients.loseCards()
        this.canReferral = CAN_REFERRAL
        this.regId = REG_ID
        this.followLaunchRecord(id)
        const disableText = this.setConfigs(readRights(reply.ModuleTOAPP))
        this.setElement(reply.AppPageConfig)
        this.setHosParam(reply.HosParam)
        this.setAdv(ADV)
        this.hospitals.updateUI()

        if (!isRefresh) this.hospitalIsOpen = 1
        const user = this.current.user
        if (isRefresh || !user.USER_ID || isOfLogin) return onDone?.(disableText)
        const goOn = () => counts() && tell(() => onDone?.(disableText))
        // Of several cards only the default one is chosen here.
        this.patients.renew({ onDone: goOn, onLost: goOn, findCard: defaultCard })
      },
      onError: (reason) => {
        if (typeof reason === 'object') this.closed.add(String(id))
        stay()
      },
      onStopped: stay,
      onSettled,
    })
  }

  selectHospitalById(id: string, onDone?: HospitalSwitch['onDone']) {
    const row = this.list?.find(({ HOSPITAL_ID }) => isSameId(HOSPITAL_ID, id))
    if (row) this.selectHospital(row, { onDone })
  }

  /** The list holds the whole country; `onRows` gets the place's part of it. */
  getHospitalListData(
    provinceCode: string,
    cityCode: string,
    refresh: boolean,
    onRows?: (rows: HospitalRow[]) => void,
    onFail?: () => void,
  ) {
    const userType = this.current.user.USER_TYPE ?? '0'
    const { list } = this
    if (list && !refresh) return onRows?.(this.hospitalFilter(list, provinceCode, cityCode, userType))

    const launch = this.current.launch
    const group = this.memory.get<string>(MEMORY_CACHE.GROUP_HOSPITAL_FLAG)
    this.http.connect<{ rows?: HospitalRow[] } | undefined>({
      url: '/area/action/AreaHospitalActionImplC.jspx',
      params: {
        op: 'queryHospitalName',
        PROVINCE_CODE: WHOLE_COUNTRY,
        CITY_CODE: WHOLE_COUNTRY,
        USER_TYPE: '1',
        GROUP_HOSPITAL_FLAG: !group || /^null$/i.test(group) ? '' : group,
        isOnlyQueryHealthCardHos: Number(launch.isOnlyQueryHealthCardHos) === 1 ? 1 : 0,
      },
      cache: { by: 'TIME', value: 1800 },
      showLoading: !refresh,
      onSuccess: ({ data }) => {
        if (!data?.rows) return onFail?.()
        this.memory.set(MEMORY_CACHE.HOSPITAL_LIST, markRaw(data.rows))
        this.refreshStored(data.rows)
        if (!list) onRows?.(this.hospitalFilter(data.rows, provinceCode, cityCode, userType))
      },
      onError: () => onFail?.(),
      onStopped: onFail,
    })
  }

  /** Runs once the list of hospitals is there, or cannot be had. */
  whenListed(action: () => void) {
    if (this.list) action()
    else this.getHospitalListData(WHOLE_COUNTRY, WHOLE_COUNTRY, true, action, action)
  }

  hospitalFilter(rows: HospitalRow[], provinceCode: string, cityCode: string, userType: Code): HospitalRow[] {
    if (provinceCode === WHOLE_COUNTRY && cityCode === WHOLE_COUNTRY) return this.list ?? []
    const allowed = isCode(userType, 1) ? rows : this.withOwnHospitals(rows)
    return provinceCode === cityCode
      ? allowed.filter(({ PROVINCE_CODE }) => String(PROVINCE_CODE) === provinceCode)
      : allowed.filter(({ CITY_CODE }) => String(CITY_CODE) === cityCode)
  }

  /** Offers the Uyghur language once in the province that speaks it. */
  changeLaguage(byHospital: boolean, scope: AppScope) {
    const city = this.storage.get<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)
    const province = byHospital ? this.current.hospital.provinceCode : city?.PROVINCE_CODE
    if (province !== UYGHUR_PROVINCE) return
    if (this.storage.get(STORAGE_CACHE.HAS_SELECT_UYG) !== null) return
    if (this.i18n.getCurrLangName() === 'uyg') return
    this.language.queryLanguageSwitch((value) => {
      if (Number(value) !== 1 || this.message.isPopupShown()) return
      this.message.confirm({
        title: '温馨提示 (سەمىمي ئەسكەرتىش)',
        content: `您可以切换语言到维语版，是否想要切换？${uyghur('سىز تىلنى ئۇيغۇرچە بەتكە يۆتكىسىڭىز بۇلىدۇ، يۆتكىگىڭىز بارمۇ؟')}`,
        cancelText: '否 (ياق)',
        okText: '是 (ھە)',
        onSelect: (isOk) => {
          if (isOk === undefined) return
          this.storage.set(STORAGE_CACHE.HAS_SELECT_UYG, isOk)
          if (!isOk) return
          void this.i18n.use('uyg', scope).then(() => this.language.updateRootScopeLangText())
        },
      })
    })
  }

  /** The account remembers its hospital. */
  saveHidInUserInfo(userId: string, hospitalId: string) {
    this.http.connect({
      url: '/user/action/LoginAction.jspx',
      params: { op: 'updateUserHospital', hospitalId, userId },
      refusal: 'TOAST',
    })
  }

  /** Returns the hospital's text when its booking is closed. */
  setConfigs(rights: ModuleRight[]): string | undefined {
    const ordered = inDisplayOrder(rights)
    this.storage.set(STORAGE_CACHE.HOME_DATA, { rights: ordered })
    const { switches, disableText } = evaluateRights(ordered)
    this.addToStored(switches)
    return disableText
  }

  setHosParam(params: HosParam = {}) {
    this.addToStored({
      is_dept_grade: params.IS_DEPT_GRADE,
      CONSULT_DOCTOR: params.CONSULT_DOCTOR,
      NETWORK_CLINIC: params.NETWORK_CLINIC,
      SHOW_CLINIC_NUMBER: params.SHOW_CLINIC_NUMBER,
      is_appoint_to_regist_card_pwd: params.isAppointToRegistCardPwd,
      is_regist_card_pwd: params.isRegistCardPwd,
    })
    this.memory.set(
      MEMORY_CACHE.HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN,
      params.HOS_ELECTRONIC_HEALTH_CARD_RHCM_ISOPEN,
    )
  }

  setAdv(adverts?: HospitalConfig['ADV']) {
    const slides = rowsIn(adverts).map(({ ADV_ID, ADV_URL }) => ({ id: ADV_ID, url: ADV_URL }))
    this.addToStored({ advs: slides.length ? slides : HOSPITAL_DATA.defaultSlideboxData() })
  }

  setElement(config?: ActionHolderConfig) {
    this.storage.set(STORAGE_CACHE.CURR_HOSPITAL_VAH, config)
    this.elementRules.refreshData()
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
  private get storage() {
    return this.caches.getStorageCache()
  }
  private get list() {
    return this.memory.get<HospitalRow[]>(MEMORY_CACHE.HOSPITAL_LIST)
  }

  private addToStored(fields: Partial<HospitalInfo>) {
    const { hospital } = this.current
    if (hospital.id) this.storage.set(STORAGE_CACHE.HOSPITAL_INFO, { ...hospital, ...fields })
  }

  /** What the caller knows of the hospital, completed from the hospital list. */
  private detailsOf(given: PlacedHospital) {
    const listed = this.list?.find(({ HOSPITAL_ID }) => String(HOSPITAL_ID) === String(given.HOSPITAL_ID))
    return {
      level: given.level || given.HOSPITAL_LEVEL || listed?.HOSPITAL_LEVEL,
      mainPageFlag: [given.mainPageFlag, given.C_MAINPAGEFLAG, listed?.C_MAINPAGEFLAG].find(
        (flag) => !isBlank(flag),
      ),
      isOnline: given.isOnline ?? given.IS_ONLINE ?? listed?.IS_ONLINE,
      hospitalPhoto: given.hospitalPhoto ?? given.LOGO_PHOTO ?? listed?.LOGO_PHOTO,
    }
  }

  /** The home tab brings back the hospital that was current before the first of the clinics visited. */
  private keepForReturn(id: string, isClinic: boolean) {
    const { storage } = this
    if (isClinic && !this.isVisit) {
      storage.set(STORAGE_CACHE.OLD_HOSPITAL_INFO, this.current.hospital)
      storage.set(STORAGE_CACHE.OLD_HOME_DATA, storage.get(STORAGE_CACHE.HOME_DATA))
    }
    storage.set(STORAGE_CACHE.HOSPITAL_TYPE, { type: isClinic ? '0' : '1' })
    const others = this.visitedClinics.filter((clinic) => clinic !== id)
    storage.set(STORAGE_CACHE.VISITED_CLINICS, isClinic ? [...others, id] : others)
  }
  /** The current hospital is a clinic that is only visited. */
  get isVisit() {
    return this.storage.get<{ type?: string }>(STORAGE_CACHE.HOSPITAL_TYPE)?.type === '0'
  }
  /** Most records name a hospital by its id alone: from these, too, a clinic is only visited. */
  get visitedClinics() {
    return this.storage.get<string[]>(STORAGE_CACHE.VISITED_CLINICS) ?? []
  }

  /** Requests that speak for the launch address's hospital go on with the one chosen since. */
  private followLaunchRecord(id: string) {
    const launch = this.current.launch
    if (!launch.hospitalID) return
    const ids = { hospitalID: id, HOSPITAL_ID: id, hospitalId: id }
    this.memory.set(MEMORY_CACHE.URL_INFO_HOSPITAL, { ...launch, ...ids })
  }

  private refreshStored(rows: HospitalRow[]) {
    const row = rows.find(({ HOSPITAL_ID }) => String(HOSPITAL_ID) === String(this.current.hospital.id))
    if (row) this.addToStored({ level: row.HOSPITAL_LEVEL, mainPageFlag: row.C_MAINPAGEFLAG })
  }

  /** Ordinary users see the open hospitals and their own. */
  private withOwnHospitals(rows: HospitalRow[]) {
    const open = rows.filter(({ STATUS }) => isCode(STATUS, 1))
    const user = this.current.user
    const own = this.memory.get<HospitalRow[]>(MEMORY_CACHE.USER_TEMP_HOSPITAL)
    if (!user.USER_ID || !Array.isArray(own) || !own.length) return open
    const listed = new Set(open.map(({ HOSPITAL_ID }) => HOSPITAL_ID))
    return [...open, ...own.filter(({ HOSPITAL_ID }) => !listed.has(HOSPITAL_ID))].sort((a, b) =>
      String(a.HOSPITAL_ID) < String(b.HOSPITAL_ID) ? -1 : 1,
    )
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HospitalSelectorService: HospitalSelectorService
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospital_selector.service')
  .type('service')
  .name('HospitalSelectorService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'VumoActionHolderDelegate',
    'HospitalService',
    'CustomPatientService',
    'ChangeLanguageService',
    'Router',
  ])
  .action((...services) => new HospitalSelectorService(...services))
  .build()
