/*
 * Shows the hospitals of one city and makes the picked one current. Entering the state runs
 * `load`, which takes the city from the storage cache or, when none is there, waits for
 * `localCityName` and reads the cache again. A picked row goes through `choose` to the selector
 * service, and its `onDone` leads to `goOn`, which decides where the user continues. The caller's
 * wishes sit in `opened` and are handed on when the city list opens instead.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { chooseCityAndHospital, type Choosing, goOnWith } from '@/common/choosing'
import { Current } from '@/common/Current'
import type { CityRecord, HospitalRow } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import type { AppScope } from '@/vumo_framework/AppScope'
import { bridge, hasHost } from '@/vumo_framework/bridge'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoUtilsService } from '@/vumo_framework/VumoUtilsService'
import { MultipleQueryCityService } from '../multiplequery/MultipleQueryCityService'
import { HospitalChoice } from './HospitalChoice'
import { HospitalSelectorService } from './HospitalSelectorService'

const { STORAGE_CACHE } = CACHE_CONSTANTS
const STATE = 'hospital_selector'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The hospital has become the current one when it is handed over. */
    hospital_selector: Choosing<HospitalRow>
  }
}

/** The hospitals of a city, of which one becomes the current one. */
export class HospitalSelectorController extends HospitalChoice {
  private readonly opened: Choosing<HospitalRow>

  constructor(
    private readonly caches: CacheServiceBus,
    private readonly router: Router,
    appScope: AppScope,
    current: Current,
    private readonly utils: VumoUtilsService,
    private readonly cities: MultipleQueryCityService,
    selector: HospitalSelectorService,
    listeners: VumoListenerRegister,
  ) {
    super(current, appScope, selector)
    this.opened = router.opened(STATE)
    listeners.regist({ focus: STATE, when: 'BEFORE_ENTER', direction: 'both', action: () => this.load() })
  }

  override get canSelectCity() {
    return this.canSelectHospital && !this.hasFixedCity
  }
  /** Some partners set the city themselves. */
  private get hasFixedCity() {
    // Source '4001' fixes the city but is no partner in `isForPartner`, so `goOn` does not send it
    // to the home tab.
    return this.isForPartner || this.current.userSource === '4001'
  }
  private get isForPartner() {
    return this.current.userSource === '12' || this.current.serviceType === '020073'
  }

  /** Shows the chosen city; without one the device is located, and without a place the city list opens. */
  load() {
    // Numbers this load: if the page is entered again while the device is being located, 1 becomes
    // 2 and the answer to load 1 is dropped.
    const request = ++this.request
    const storage = this.caches.getStorageCache()
    // A function and not a value, because the cache must be read a second time after the device
    // was located.
    const chosenCity = () => storage.get<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)
    const city = chosenCity()
    if (city?.CITY_NAME) return this.loadHospitals(city)

    this.hospitals = []
    this.status = 'locating'
    this.cities.localCityName(
      true,
      this.whileShown(() => {
        if (request !== this.request) return
        const located = chosenCity()
        if (located?.CITY_NAME) this.loadHospitals(located)
        else this.chooseCity()
      }),
    )
  }

  private loadHospitals({ PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME }: CityRecord) {
    const record = { PROVINCE_CODE, PROVINCE_NAME, CITY_CODE, CITY_NAME }
    // With a fixed city the stored one is left as it is, though the rows are still loaded for
    // `record`.
    if (!this.hasFixedCity) this.caches.getStorageCache().set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, record)
    this.loadRows(record)
    this.cities.changePageCityName(this.cityeName)
  }

  protected choose(row: HospitalRow) {
    // The service calls this after a successful switch only, so a refused or closed hospital
    // leaves the user on this page. The language offer reads the province of the current hospital
    // and therefore has to follow the switch.
    const onDone = () => {
      this.goOn(row)
      const offer = () => this.selector.changeLaguage(true, this.appScope)
      this.utils.delay({ action: offer, time: 500 })
    }
    this.selector.selectHospital(row, { onDone })
  }

  private goOn(row: HospitalRow) {
    const { behind } = this.router
    const isAsked = !!this.opened.onChosen
    // Taken only if no caller waits for the choice and a page lies behind; `goOnWith` is then
    // skipped.
    if (!isAsked && behind && this.isForPartner) return void this.router.go('home->MAIN_TAB')
    // A host app that opened the pages for this choice gets it before they close.
    if (!isAsked && !behind && hasHost())
      bridge.setStorage({ name: 'hospitalInfo', value: this.current.hospital, expire: 30 })
    goOnWith(row, this.opened)
  }

  backToProvince() {
    if (this.canSelectCity) this.router.go('multiple_city_list')
  }

  /** No city is known: back from the list would only lead here again. */
  chooseCity() {
    this.router.makeBehindCurrent()
    // The copy carries `onChosen` along, so a caller still gets its hospital after the detour
    // through the city list.
    chooseCityAndHospital(this.router, { ...this.opened })
  }
}

// The services are spread into the constructor by position, so the names must keep the order of
// its parameters.
VumoModule()
  .group('vumo.helvaran.hospital.hospital_selector.controller')
  .type('controller')
  .name('HospitalSelectorController')
  .params([
    'CacheServiceBus',
    'Router',
    'AppScope',
    'Current',
    'VumoUtilsService',
    'MultipleQueryCityService',
    'HospitalSelectorService',
    'VumoListenerRegister',
  ])
  .action((...services) => new HospitalSelectorController(...services))
  .build()
