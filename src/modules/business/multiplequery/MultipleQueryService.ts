import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { leaveScreen } from '@/common/navigation'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { RecordOf, StateName } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'

const { MEMORY_CACHE } = CACHE_CONSTANTS
const SEARCH = '/multipleQuery/action/MultipleQueryActionC.jspx'

/** What the search has found, so far as the server counts the taps on it. */
export interface FoundItem {
  INFO_MAPPING_ID?: string
  INFO_TYPE?: Code
  CITY_ID?: string
}

export interface FoundDept extends FoundItem {
  DEPT_CODE?: string
  DEPT_NAME?: string
}

export interface SearchRow extends FoundDept {
  RESULT_TYPE?: Code
  /** The department's category. */
  SENIOR_CODE?: string | null
  HOSPITAL_ID?: string
  HOSPITAL_NAME?: string
  MAILING_ADDRESS?: string
  PROVINCE_CODE?: string
  PROVINCE_NAME?: string
  CITY_CODE?: string
  CITY_NAME?: string
  /** Of a hospital: the departments it is known for. */
  FEATURE_DEPTS?: FoundDept[]
  DOCTOR_CODE?: string
  DOCTOR_NAME?: string
  DOCTOR_TITLE?: string
  DOCTOR_DESC?: string
  /** The doctor's introduction. */
  DOCTOR_DIC?: string
  DISEASE_ID?: string
  DISEASE_NAME?: string
  /** The parts of the search word that were found. */
  PARTI_CIPLES_KEYS?: string[] | null
  /** The row's name, and what is marked in it. */
  showText?: string
  marks?: string[]
}

export interface HospitalResult {
  deptData: SearchRow[]
  doctorData: SearchRow[]
}
export interface SearchResult extends HospitalResult {
  hospitalData: SearchRow[]
  diseaseData: SearchRow[]
  /** What was found in the current hospital stands apart. */
  currentHosData: HospitalResult
  RESULT_TYPE: Code
}

/** The pages of the search are one screen: what one of them was opened with, the others still find. */
declare module '@/screen_framework/states' {
  interface Opened {
    multiple_query: {
      /** What stands in the search box. */
      keyWordsValue?: string
      /** The pages that back returns to. */
      historyStack?: SearchPage[]
    }
    'multiple_query.multiple_hospitalInfo': { hospitalData: SearchRow[] }
    'multiple_query.multiple_deptInfo': { deptData: SearchRow[] }
    'multiple_query.multiple_doctorInfo': { doctorData: SearchRow[] }
    'multiple_query.multiple_current_info': { currentHosData: HospitalResult }
    'multiple_query.disease_list_query': { diseaseData: SearchRow[] }
    'multiple_query.disease_info_query': Disease
  }
}
type SearchPage = Extract<StateName, 'multiple_query' | `multiple_query.${string}`>

export interface Disease {
  diseaseName: string
  diseaseId: string
}
export const diseaseOf = ({ DISEASE_NAME = '', DISEASE_ID = '' }: SearchRow): Disease => ({
  diseaseName: DISEASE_NAME,
  diseaseId: DISEASE_ID,
})

export const INFO_TYPES = { hospital: '1', doctor: '2', dept: '3', disease: '4' } as const

const nothing = (): SearchResult => ({
  hospitalData: [],
  deptData: [],
  doctorData: [],
  diseaseData: [],
  currentHosData: { deptData: [], doctorData: [] },
  RESULT_TYPE: 3,
})

const lists = {
  [INFO_TYPES.hospital]: { list: 'hospitalData', name: 'HOSPITAL_NAME' },
  [INFO_TYPES.doctor]: { list: 'doctorData', name: 'DOCTOR_NAME' },
  [INFO_TYPES.dept]: { list: 'deptData', name: 'DEPT_NAME' },
  [INFO_TYPES.disease]: { list: 'diseaseData', name: 'DISEASE_NAME' },
} as const

/** The search across hospitals. Its pages share one screen and have a way back of their own. */
export class MultipleQueryService extends Live {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
  ) {
    super()
  }

  queryMultipleInfo(
    userType: Code | undefined,
    cityCode: string,
    cityName: string,
    keyword: string,
    onResult: (result: SearchResult) => void,
    onFail?: () => void,
  ) {
    this.http.connect<{ rows?: SearchRow[] } | undefined>({
      url: SEARCH,
      params: {
        op: 'queryMultipleInfo',
        CITY_CODE: cityCode,
        CITY_NAME: cityName,
        KEY_WORDS: keyword,
        USER_TYPE: userType,
      },
      cache: { by: 'TIME', value: 60 },
      onSuccess: ({ success, message, data }) => {
        if (success) return onResult(this.formatResult(keyword, this.ofRegion(data?.rows ?? [])))
        this.message.message({
          title: this.i18n.get('multiple_query.reminder', '提示'),
          content: message || this.i18n.get('commonText.refusedTips', '暂时无法办理，请稍后再试'),
        })
        onFail?.()
      },
      onError: () => onFail?.(),
    })
  }

  formatResult(keyword: string, rows: SearchRow[]): SearchResult {
    const hospital = this.current.hospital
    const result = nothing()
    const here = result.currentHosData
    result.RESULT_TYPE = rows[0]?.RESULT_TYPE ?? result.RESULT_TYPE
    for (const row of rows) {
      const type = String(row.INFO_TYPE) as keyof typeof lists
      if (!(type in lists)) continue
      const { list, name } = lists[type]
      const parts = [...(row.PARTI_CIPLES_KEYS ?? [])].filter((part) => part !== 'g' && part !== '$')
      const marks = type === INFO_TYPES.disease ? [keyword, ...parts] : parts
      const isHere = !!hospital.id && String(row.HOSPITAL_ID) === String(hospital.id)
      const target = isHere && (list === 'deptData' || list === 'doctorData') ? here[list] : result[list]
      target.push({ ...row, showText: row[name], marks })
    }
    return result
  }

  saveSearchHotInfo({ INFO_MAPPING_ID, INFO_TYPE, CITY_ID }: FoundItem) {
    this.tell('saveSearchHotInfo', { INFO_MAPPING_ID, INFO_TYPE, CITY_ID })
  }
  saveSearchKeyWord(keyword: string) {
    this.tell('saveSearchKeyWord', { KEY_WORDS: keyword })
  }
  enterSearch() {
    this.tell('enterSearch')
  }

  /** A step from one page of the search to the next. */
  ChangeRouter<N extends SearchPage>(fromState: SearchPage, toState: N, record: RecordOf<N>) {
    if (this.router.name === fromState)
      this.router.goTo(toState, { ...record, historyStack: [...this.historyStack, fromState] })
  }
  /** Back to the page of the search before this one, or out of it. */
  back() {
    const { historyStack } = this
    const state = historyStack[historyStack.length - 1]
    if (state) this.router.goTo(state, { historyStack: historyStack.slice(0, -1) })
    else leaveScreen()
  }
  private get historyStack() {
    return this.router.opened('multiple_query').historyStack ?? []
  }

  /** The users of the regional edition find only what is in their city. */
  private ofRegion(rows: SearchRow[]) {
    const source = this.caches.getMemoryCache().get<Code>(MEMORY_CACHE.CURRENT_USER_SOURCE)
    const city = DeploymentConfig.EDITION_54_CITY
    if (String(source) !== '4001' || !city) return rows
    return rows.filter(({ CITY_CODE }) => String(CITY_CODE) === city.CITY_CODE)
  }

  /** For the server's statistics. */
  private tell(op: string, params = {}) {
    this.http.connect({ url: SEARCH, params: { op, ...params }, showLoading: false })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MultipleQueryService: MultipleQueryService
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.multiplequery.service')
  .type('service')
  .name('MultipleQueryService')
  .params(['Current', 'HttpServiceBus', 'CacheServiceBus', 'VumoMessageService', 'VumoI18nService', 'Router'])
  .action((...services) => new MultipleQueryService(...services))
  .build()
