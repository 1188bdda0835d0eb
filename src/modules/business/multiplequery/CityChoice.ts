/*
 * Base for screens on which a city is picked by province. `load` fetches the provinces and goes
 * straight on to `loadCitys`, which a screen can also call for another province; both steps report
 * through the one `status`. A subclass names the province to start with and decides what a picked
 * city does.
 */
import { Scope } from '@/screen_framework/scope'
import type { CityRow, MultipleQueryCityService, ProvinceRow } from './MultipleQueryCityService'

/** A screen with the provinces, one of which shows its cities; `CityColumns` is its look. */
export abstract class CityChoice extends Scope {
  provinces: ProvinceRow[] = []
  provinceIdx = 0
  citys: CityRow[] = []
  status: 'loading' | 'ready' | 'failed' = 'loading'

  constructor(protected readonly cities: MultipleQueryCityService) {
    super()
  }

  abstract selectCity(city: CityRow): void
  /** The province that shows its cities first. */
  protected abstract readonly provinceName?: string

  load() {
    this.status = 'loading'
    this.cities.getProvinceListData(
      false,
      (provinces) => {
        this.provinces = provinces
        // An unknown or absent name gives -1, which `Math.max` turns into the first province.
        const at = provinces.findIndex(({ PROVINCE_NAME }) => PROVINCE_NAME === this.provinceName)
        this.loadCitys(Math.max(0, at))
      },
      () => (this.status = 'failed'),
    )
  }

  loadCitys(index: number) {
    this.provinceIdx = index
    this.citys = []
    const province = this.provinces[index]
    // An empty list of provinces ends here as ready, not in endless loading.
    if (!province) return void (this.status = 'ready')
    this.status = 'loading'
    // Another province may be picked while this request runs; its late answer or failure must not
    // touch the cities now shown.
    const isAsked = () => this.provinceIdx === index
    this.cities.getCityListData(
      province.PROVINCE_ID,
      province.PROVINCE_CODE,
      false,
      (cities) => {
        if (isAsked()) Object.assign(this, { citys: cities, status: 'ready' })
      },
      () => {
        if (isAsked()) this.status = 'failed'
      },
    )
  }
}
