/*
 * Runs the search box, its history and the grouped results for the chosen city. Entering the
 * search page reads the city and searches at once if a word is in the box; from other pages
 * onSearch first goes there and lets the entry do the searching. A running number ties each answer
 * to its request, so late answers are dropped. `searchStatus` decides between the empty page, the
 * waiting sign and the way the server wants the results shown.
 */
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { CityRecord, Code, HospitalRow } from '@/common/records'
import { SearchHistory } from '@/common/SearchHistory'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { FoundItemsService } from './FoundItemsService'
import {
  diseaseOf,
  type FoundDept,
  type HospitalResult,
  INFO_TYPES,
  MultipleQueryService,
  type SearchResult,
  type SearchRow,
} from './MultipleQueryService'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const STATE = 'multiple_query'
/** The pages whose phone key leads back as their arrow does. */
const FAMILY = [
  STATE,
  'multiple_query.multiple_hospitalInfo',
  'multiple_query.multiple_deptInfo',
  'multiple_query.multiple_doctorInfo',
  'multiple_query.disease_list_query',
  'multiple_query.disease_info_query',
]

/** Nothing was searched yet; a first search is under way. */
const IDLE = 1
/**
 * Shares one field with the RESULT_TYPE of the server's answer, which replaces it when the results
 * come.
 */
const WAITING = 4

/** The search across the hospitals of the chosen city, around all of its pages. */
export class MultipleQueryController extends Scope {
  /** Otherwise the way in which the server wants the result shown. */
  searchStatus: Code = IDLE
  /** What the results shown were searched for. */
  keyWordsValue = ''
  searchResults: SearchResult | null = null
  /** How far the results are scrolled. */
  scrollTop = 0
  /**
   * Read again at each entry of the search page; null when no city was chosen.
   */
  city: CityRecord | null = null
  /** Kept with the entry of the history. */
  readonly keyWords: { keyWordsValue: string }
  private readonly history = new SearchHistory(STORAGE_CACHE.SEARCH_HISTORIES, 30)
  /**
   * The number of the latest search; an answer that carries an older one is ignored.
   */
  private request = 0

  constructor(
    private readonly current: Current,
    private readonly router: Router,
    private readonly caches: CacheServiceBus,
    private readonly i18n: VumoI18nService,
    private readonly search: MultipleQueryService,
    private readonly found: FoundItemsService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const opened = router.opened(STATE)
    // Writes into the opened record itself and keeps that same object, so typing in the box
    // changes what the page's entry holds. The empty text lets later code call trim without a
    // check.
    this.keyWords = Object.assign(opened, { keyWordsValue: opened.keyWordsValue ?? '' })
    search.enterSearch()
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.enter() })
    for (const focus of FAMILY)
      listeners.regist({
        focus,
        when: 'HARDWARE_BACK',
        action: ({ stopAction }) => {
          stopAction()
          this.goToHome()
        },
      })
  }

  get searchHistorys() {
    return this.history.words
  }
  get placeHoderText() {
    const source = this.caches.getMemoryCache().get<Code>(MEMORY_CACHE.CURRENT_USER_SOURCE)
    return String(source) === '0'
      ? this.i18n.get('multiple_query.queryAllInfo', '搜索疾病/医院/科室/医生')
      : this.i18n.get('multiple_query.queryInfo', '搜索医院/科室/医生')
  }
  get isIdle() {
    return this.searchStatus === IDLE
  }
  get isWaiting() {
    return this.searchStatus === WAITING
  }

  /** The results by kind, each with the way to all of them. */
  get groups() {
    // Nothing to group before the first result or after the box was cleared.
    if (!this.searchResults) return []
    // The kinds appear in the order of this array, diseases first, and those without rows are left
    // out at the end.
    const { hospitalData, deptData, doctorData, diseaseData, currentHosData } = this.searchResults
    const text = (key: string, chinese: string) => this.i18n.get(`multiple_query.${key}`, chinese)
    return [
      {
        title: text('diseases', '疾病'),
        rows: diseaseData,
        showAll: () => this.goToDiseaseList(diseaseData),
      },
      {
        title: text('currentHospital', '当前医院'),
        rows: [...currentHosData.deptData, ...currentHosData.doctorData],
        // Departments and doctors are joined for the preview only; the page of all gets them as
        // separate lists.
        showAll: () => this.goMultipleCurrentHospital(currentHosData),
      },
      {
        title: text('hospitals', '医院'),
        rows: hospitalData,
        showAll: () => this.goMultipleHospital(hospitalData),
      },
      { title: text('departments', '科室'), rows: deptData, showAll: () => this.goMultipleDept(deptData) },
      { title: text('doctors', '医生'), rows: doctorData, showAll: () => this.goMultipleDoctor(doctorData) },
    ].filter(({ rows }) => rows.length)
  }
  get where() {
    const { CITY_CODE, PROVINCE_CODE, PROVINCE_NAME, CITY_NAME } = this.city ?? {}
    // Equal codes mean a whole province or the whole country: 330000 twice shows 浙江省, not the
    // label for all hospitals. Without a city both codes are undefined and equal, and the text is
    // empty.
    return (CITY_CODE === PROVINCE_CODE ? PROVINCE_NAME : CITY_NAME) ?? ''
  }

  onSearch() {
    // The trimmed word is searched and remembered; a box with only blanks does nothing.
    const keyword = this.keyWords.keyWordsValue.trim()
    if (!keyword) return
    this.history.add(keyword)
    // The search screen searches whenever it is entered with a word.
    if (this.router.name === STATE) this.run(keyword)
    else this.router.go(STATE, { historyStack: [] })
  }
  onKeyup() {
    // Only an emptied box resets the page; while a word is being typed the old results stay.
    if (this.keyWords.keyWordsValue.trim()) return
    this.searchStatus = IDLE
    // What was asked for is not wanted any more.
    this.request++
  }
  clearKeyWords() {
    this.keyWords.keyWordsValue = ''
    this.searchResults = null
    // The box is empty by now, so this also drops the answer still under way.
    this.onKeyup()
  }
  onHistoryClick(keyword: string) {
    this.keyWords.keyWordsValue = keyword
    this.onSearch()
  }
  onClearHistory() {
    this.history.clear()
  }

  onSearchResultClick(row: SearchRow) {
    // INFO_TYPE may come as number or text, hence the conversion. Diseases open a page inside the
    // search and join its way back; the other kinds are left to FoundItemsService.
    if (String(row.INFO_TYPE) === INFO_TYPES.disease)
      this.search.ChangeRouter(STATE, 'multiple_query.disease_info_query', diseaseOf(row))
    else if (String(row.INFO_TYPE) === INFO_TYPES.hospital) this.found.openHospital(row, true)
    else this.found.open(row, row as HospitalRow)
  }
  goFeatureDept({ HOSPITAL_ID }: SearchRow, department: FoundDept) {
    this.found.openDept(department, HOSPITAL_ID)
  }
  /**
   * Like the other steps below, it starts from the search page: ChangeRouter ignores it when
   * another page is on show, and otherwise adds the search page to the way back.
   */
  goMultipleHospital(hospitalData: SearchRow[]) {
    this.search.ChangeRouter(STATE, 'multiple_query.multiple_hospitalInfo', { hospitalData })
  }
  goMultipleDept(deptData: SearchRow[]) {
    this.search.ChangeRouter(STATE, 'multiple_query.multiple_deptInfo', { deptData })
  }
  goMultipleDoctor(doctorData: SearchRow[]) {
    this.search.ChangeRouter(STATE, 'multiple_query.multiple_doctorInfo', { doctorData })
  }
  goMultipleCurrentHospital(currentHosData: HospitalResult) {
    this.search.ChangeRouter(STATE, 'multiple_query.multiple_current_info', { currentHosData })
  }
  goToDiseaseList(diseaseData: SearchRow[]) {
    this.search.ChangeRouter(STATE, 'multiple_query.disease_list_query', { diseaseData })
  }
  /**
   * One page back within the search, and out of it only when no earlier page is left.
   */
  goToHome() {
    this.search.back()
  }

  private enter() {
    // Back from a booking page one of the other pages may be on show.
    if (this.router.name !== STATE) return
    // Must come before the search, which sends this city; it may have changed while another page
    // was shown.
    this.city = this.caches.getStorageCache().get<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)
    this.onSearch()
  }

  private run(keyword: string) {
    // If search 1 is slow and search 2 has begun, the answer to 1 finds 2 here and is dropped,
    // even when it comes last.
    const request = ++this.request
    const user = this.current.user
    // Only the type 1 is sent; for other users the parameter stays undefined.
    const userType = Number(user.USER_TYPE) === 1 ? user.USER_TYPE : undefined
    const { CITY_CODE = '', CITY_NAME = '' } = this.city ?? {}
    // Only a search from the empty page shows the waiting sign. Otherwise the old results stay
    // until new ones replace them.
    if (this.isIdle) this.searchStatus = WAITING
    this.search.saveSearchKeyWord(keyword)
    this.search.queryMultipleInfo(
      userType,
      CITY_CODE,
      CITY_NAME,
      keyword,
      (result) => {
        if (request !== this.request) return
        // The same word again, as on the way back from a doctor, keeps the place in the list; a
        // new word starts at the top.
        if (keyword !== this.keyWordsValue) this.scrollTop = 0
        this.keyWordsValue = keyword
        this.searchStatus = result.RESULT_TYPE
        this.searchResults = result
      },
      () => {
        // After a failure the waiting sign gives way to the empty page, while results from before
        // remain on show.
        if (request === this.request && this.isWaiting) this.searchStatus = IDLE
      },
    )
  }
}

// The names in params follow the constructor's order; moving one there means moving it here.
VumoModule()
  .group('vumo.helvaran.multiplequery.controller')
  .type('controller')
  .name('MultipleQueryController')
  .params([
    'Current',
    'Router',
    'CacheServiceBus',
    'VumoI18nService',
    'MultipleQueryService',
    'FoundItemsService',
    'VumoListenerRegister',
  ])
  .action((...services) => new MultipleQueryController(...services))
  .build()
