import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { CityRecord, HospitalRow } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import { HospitalCallersService } from './HospitalCallersService'
import { HospitalChoice } from './HospitalChoice'
import { HospitalSelectorService } from './HospitalSelectorService'

const { STORAGE_CACHE } = CACHE_CONSTANTS
const STATE = 'hospital_selector'

/** The hospitals of a city, of which one becomes the current one. */
export class HospitalSelectorController extends HospitalChoice {
  constructor(
    caches: CacheServiceBus,
    private readonly router: Router,
    appScope: AppScope,
    private readonly utils: VumoUtilsService,
    private readonly cities: MultipleQueryCityService,
    selector: HospitalSelectorService,
    private readonly callers: HospitalCallersService,
    listeners: VumoListenerRegister,
  ) {
    super(caches, appScope, selector)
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

  override get canSelectCity() {
    return this.canSelectHospital && !this.callers.hasFixedCity
  }

  /** Shows the chosen city; without one the device is located, and without a place the city list opens. */
  load() {
    const request = ++this.request
    const storage = this.caches.getStorageCache()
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

  private loadHospitals({ PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME }: CityRecord) {
    const record = { PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME }
    if (!this.callers.hasFixedCity)
      this.caches.getStorageCache().set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, record)
    this.loadRows(record)
    this.cities.changePageCityName(this.cityeName)
  }

  protected choose(row: HospitalRow) {
    this.selector.selectRow(row, '正在加载医院信息...', () => {
      // Who has left while the patient was being looked up is not led anywhere.
      if (this.router.name === STATE) this.callers.goOn(row)
      const offer = () => this.selector.changeLaguage(true, this.appScope)
      this.utils.delay({ action: offer, time: 500 })
    })
  }

  backToProvince() {
    if (this.canSelectCity) this.openCityList()
  }

  protected leave() {
    this.callers.goBack()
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
