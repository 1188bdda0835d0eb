import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { FIXED_HOSPITAL_ROLE } from '@/app/tabs'
import type { CityRecord, HospitalInfo, HospitalRow, UrlInfoParams } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import { branchesOf, foldBranches, isBranch } from './hospital_groups'
import { HospitalCallersService } from './HospitalCallersService'
import { HospitalSelectorService } from './HospitalSelectorService'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const STATE = 'hospital_selector'

/** The hospitals of a city, of which one becomes the current one. */
export class HospitalSelectorController extends Scope {
  /** The branches of a group stand in one row. */
  hospitals: HospitalRow[] = []
  /** The branches of the chosen group, while they are shown. */
  showHospital: HospitalRow[] = []
  isAreaHospital = false
  cityeName = ''
  status: 'locating' | 'loading' | 'ready' | 'failed' = 'loading'
  private currentId?: string
  private rows: HospitalRow[] = []
  /** Answers to earlier questions are dropped. */
  private request = 0

  constructor(
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    private readonly appScope: AppScope,
    private readonly utils: VumoUtilsService,
    private readonly cities: MultipleQueryCityService,
    private readonly selector: HospitalSelectorService,
    private readonly callers: HospitalCallersService,
    listeners: VumoListenerRegister,
  ) {
    super()
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.load() })
    listeners.regist({
      focus: STATE,
      when: 'BEFORE_LEAVE',
      action: ({ to }) => {
        this.selector.giveUp()
        this.callers.forget(to)
      },
    })
    listeners.regist({
      focus: STATE,
      when: 'HARDWARE_BACK',
      action: ({ stopAction }) => {
        stopAction()
        this.back()
      },
    })
  }

  /** A launch may fix the hospital: it alone is listed then. */
  get canSelectHospital() {
    return String(this.appScope.ROLE_CODE) !== FIXED_HOSPITAL_ROLE
  }
  get canSelectCity() {
    return this.canSelectHospital && !this.callers.hasFixedCity
  }

  /** Shows the chosen city; without one the device is located, and without a place the city list opens. */
  load() {
    const request = ++this.request
    this.isAreaHospital = false
    const storage = this.caches.getStorageCache()
    this.currentId = storage.get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)?.id
    const chosenCity = () => storage.get<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)
    const city = chosenCity()
    if (city?.CITY_NAME) return this.loadHospitals(city)

    this.hospitals = []
    this.status = 'locating'
    this.cities.localCityName(true, () => {
      if (request !== this.request || this.router.name !== STATE) return
      const located = chosenCity()
      if (located?.CITY_NAME) this.loadHospitals(located)
      else this.chooseCity()
    })
  }

  loadHospitals(city: CityRecord) {
    const request = ++this.request
    const { PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME } = city
    this.hospitals = []
    this.status = 'loading'
    if (!this.callers.hasFixedCity) {
      const record = { PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME }
      this.caches.getStorageCache().set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, record)
    }
    // Equal codes stand for all hospitals of a province or of the country.
    this.cityeName = CITY_CODE === PROVINCE_CODE ? PROVINCE_NAME : CITY_NAME
    this.cities.changePageCityName(this.cityeName)
    this.selector.getHospitalListData(
      PROVINCE_CODE,
      CITY_CODE,
      false,
      (rows) => {
        if (request !== this.request) return
        this.rows = rows
        this.hospitals = this.canSelectHospital ? foldBranches(rows) : rows.filter(this.isOfLaunch, this)
        this.status = 'ready'
      },
      () => {
        if (request === this.request) this.status = 'failed'
      },
    )
  }

  /** A group opens its branches; every other row is chosen. */
  selectHospital(row: HospitalRow) {
    if (this.isGroup(row)) {
      this.showHospital = branchesOf(row, this.rows)
      this.isAreaHospital = true
      return
    }
    this.selector.selectRow(row, '正在加载医院信息...', () => {
      // Who has left while the patient was being looked up is not led anywhere.
      if (this.router.name === STATE) this.callers.goOn(row)
      const offer = () => this.selector.changeLaguage(true, this.appScope)
      this.utils.delay({ action: offer, time: 500 })
    })
  }

  isCurrent(row: HospitalRow) {
    const rows = this.isGroup(row) ? branchesOf(row, this.rows) : [row]
    return rows.some(({ HOSPITAL_ID }) => String(HOSPITAL_ID) === String(this.currentId))
  }
  isGroup(row: HospitalRow) {
    return !this.isAreaHospital && this.canSelectHospital && isBranch(row)
  }

  backToProvince() {
    if (this.canSelectCity) this.openCityList()
  }

  back() {
    if (this.isAreaHospital) this.isAreaHospital = false
    else this.callers.goBack()
  }

  /** No city is known: back from the list would only lead here again. */
  chooseCity() {
    this.cities.cityNotSelect = true
    this.openCityList()
  }

  private openCityList() {
    this.cities.goState = STATE
    this.router.go('multiple_city_list')
  }

  private isOfLaunch({ HOSPITAL_ID }: HospitalRow) {
    const launch = this.caches.getMemoryCache().get<UrlInfoParams>(MEMORY_CACHE.URL_INFO_HOSPITAL)
    return String(HOSPITAL_ID) === launch?.hospitalID
  }
}

VumoModule()
  .group('vumo.helvaran.hospital.hospital_selector.controller')
  .type('controller')
  .name('HospitalSelectorController')
  .params([
    'CacheServiceBus',
    'Router',
    'AppScope',
    'VumoUtilsService',
    'MultipleQueryCityService',
    'HospitalSelectorService',
    'HospitalCallersService',
    'VumoListenerRegister',
  ])
  .action((...services) => new HospitalSelectorController(...services))
  .build()
