/*
 * Lets the user pick the city in which the hospitals are searched, from the list of a province or
 * by locating the device. Both ways end in setCachProvniceCity, which stores the choice, refreshes
 * the page titles and hands the city to whoever opened the page. Cities whose province is known
 * only as the whole country take a detour through findProvince, which asks the server for their
 * real codes.
 */
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { type Choosing, goOnWith } from '@/common/choosing'
import type { CityRecord } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CityChoice } from './CityChoice'
import {
  WHOLE_COUNTRY,
  type CityNames,
  type CityRow,
  MultipleQueryCityService,
} from './MultipleQueryCityService'

const { STORAGE_CACHE } = CACHE_CONSTANTS
const STATE = 'multiple_city_list'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The city has become the chosen one when it is handed over. */
    multiple_city_list: Choosing<CityNames>
  }
}

/** Provinces with their cities, of which one becomes the chosen city. */
export class MultipleQueryCityController extends CityChoice {
  /** The located city. */
  currentPosition: CityRecord | null
  private readonly opened: Choosing<CityNames>

  constructor(
    private readonly caches: CacheServiceBus,
    router: Router,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    cities: MultipleQueryCityService,
  ) {
    super(cities)
    this.opened = router.opened(STATE)
    // The position of the last successful locating, or null; it is shown without locating again.
    this.currentPosition = this.storage.get<CityRecord>(STORAGE_CACHE.LOAD_CURRENT_CITY_INFO)
    this.load()
  }

  protected get provinceName() {
    return this.storage.get<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)?.PROVINCE_NAME
  }

  selectCity(city: CityRow) {
    const { PROVINCE_CODE, PROVINCE_NAME } = this.provinces[this.provinceIdx]
    const { CITY_CODE, CITY_NAME } = city
    // In the nationwide list the selected entry has the code 0000000, which would be stored as the
    // province of, say, 330100. Such a row is therefore looked up by name. A row with an empty
    // PROVINCE_NAME, as allHospitalsOf makes it, takes the codes of the selected entry.
    if (PROVINCE_NAME === this.cities.nationWide && city.PROVINCE_NAME) this.findProvince(city)
    else this.setCachProvniceCity({ CITY_CODE, CITY_NAME, PROVINCE_CODE, PROVINCE_NAME })
  }

  /** Chooses the located city; without one the device is located first. */
  goCurrentPosition(city: CityRecord | null = null) {
    // A city that the server did not know when it was located was stored under the whole country;
    // it may be known by now.
    if (city?.PROVINCE_NAME === this.cities.nationWide) return this.findProvince(city)
    if (city) return this.setCachProvniceCity(city)
    // The second call has a city, so it ends in one of the two branches above and does not locate
    // again.
    this.cities.selectDevice(
      this.whileShown((located) => {
        if (located) return this.goCurrentPosition(located)
        const content = this.i18n.get(
          'multiple_city_list.locateFailed',
          '无法获取您的位置，请从列表中选择城市',
        )
        this.message.broadcast({ content })
      }),
    )
  }

  /** A city of the whole country's list, or one that was unknown when it was located. */
  private findProvince({ CITY_NAME }: Pick<CityNames, 'CITY_NAME'>) {
    const wholeCountry = {
      CITY_CODE: WHOLE_COUNTRY,
      CITY_NAME: this.cities.allCity,
      PROVINCE_CODE: WHOLE_COUNTRY,
      PROVINCE_NAME: this.cities.nationWide,
    }
    // An empty answer falls back to the whole country. After a refusal the choice stays as it was.
    this.cities.getCityInfoByName(
      CITY_NAME,
      this.whileShown(([known = wholeCountry]) => this.setCachProvniceCity(known)),
    )
  }

  private setCachProvniceCity({ CITY_NAME, CITY_CODE, PROVINCE_NAME, PROVINCE_CODE }: CityNames) {
    // LOCAL_TYPE is left out on purpose of the record: localCityName takes a stored city with
    // LOCAL_TYPE 0 for a located one and would replace it by the next position.
    const record = { CITY_NAME, CITY_CODE, PROVINCE_NAME, PROVINCE_CODE }
    // Stored first, because localCityName reads the chosen city from the storage to set the
    // titles.
    this.storage.set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, record)
    this.cities.localCityName(true)
    goOnWith(record, this.opened)
  }

  private get storage() {
    return this.caches.getStorageCache()
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.multiplequerycity.controller')
  .type('controller')
  .name('MultipleQueryCityController')
  .params(['CacheServiceBus', 'Router', 'VumoMessageService', 'VumoI18nService', 'MultipleQueryCityService'])
  .action((...services) => new MultipleQueryCityController(...services))
  .build()
