import type { CityRecord, Code, CurrentUserRecord } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface ProvinceRow {
  PROVINCE_ID: Code
  /** "0000000": the whole country. */
  PROVINCE_CODE: string
  PROVINCE_NAME: string
  /** "1" for everybody, "2" for users with a hospital of their own there. */
  STATUS?: Code
}

export interface CityRow extends ProvinceRow {
  CITY_ID: Code
  CITY_CODE: string
  CITY_NAME: string
  HOSPITAL_ACCOUNT?: Code
  SORT_CODE?: Code
}

type CityNames = Pick<CityRecord, 'CITY_NAME' | 'CITY_CODE' | 'PROVINCE_NAME' | 'PROVINCE_CODE'>

/** The chosen and the located city, and the lists to choose from. */
export class MultipleQueryCityService extends Live {
  /** Where the city list leads after a choice; the home tab without one. */
  goState?: string
  /** The city list was opened because no city is known: back leaves the screen behind it as well. */
  cityNotSelect = false

  getProvinceListData(_refresh: boolean, _onRows?: (rows: ProvinceRow[]) => void) {}
  getCityListData(
    _provinceId: Code,
    _provinceCode: string,
    _refresh: boolean,
    _onRows?: (rows: CityRow[]) => void,
  ) {}
  filterUserCity<T extends ProvinceRow>(
    _user: CurrentUserRecord | null,
    _userType: Code,
    rows: T[],
    _mode: 0 | 1,
    _provinceId: Code,
    _provinceCode: string,
  ): T[] {
    return rows
  }
  getCityInfoByName(_name: string, _onRows: (rows: CityNames[]) => void, _onFail?: () => void) {}
  queryShowHelp(_cityCode: string, _countyCode: string, _onData: (data: { ShowHelp?: Code }) => void) {}
  /** Refreshes the city name of the page titles and locates the device; null when that failed. */
  localCityName(_noLoading?: boolean, _onDone?: (city: CityRecord | null) => void) {}
  /** Locates the device: `onStored` makes its city the chosen one, `onLocated` leaves that alone. */
  selectDevice(
    _onStored?: ((city: CityRecord | null) => void) | null,
    _onLocated?: ((city: CityRecord | null) => void) | null,
    _noLoading?: boolean,
  ) {}
  queryCityByName(
    _name: string,
    _district: string,
    _onStored?: ((city: CityRecord | null) => void) | null,
    _onLocated?: ((city: CityRecord | null) => void) | null,
  ) {}
  changePageCityName(_name?: string) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MultipleQueryCityService: MultipleQueryCityService
  }
}

VumoModule()
  .group('vumo.helvaran.multiplequery.multiplequerycity.service')
  .type('service')
  .name('MultipleQueryCityService')
  .action(() => new MultipleQueryCityService())
  .build()
