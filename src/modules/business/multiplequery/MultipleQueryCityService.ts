/*
 * Keeps two cities apart: the chosen one, in which hospitals are searched, and the located one,
 * where the device is. Locating runs from selectDevice through the iOS plugin or the web map to
 * whenFound, then to queryCityByName, which asks the server for the codes and stores the result.
 * Which of two callbacks is given decides whether the located city also becomes the chosen one.
 * The lists of provinces and cities are kept unfiltered in memory and are filtered for the current
 * user whenever they are read.
 */
import { Current } from '@/common/Current'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { isCode } from '@/common/flags'
import type { CityRecord, Code, CurrentUserRecord, HospitalRow } from '@/common/records'
import { currentPlace, type Place } from '@/common/web_map'
import { plugins } from '@/screen_framework/plugins'
import { Live } from '@/screen_framework/scope'
import type { AppScope } from '@/vumo_framework/AppScope'
import { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CITY_DATA_4_CITY_PICKER } from '@/vumo_framework/widgets/cascade_list_picker/CITY_DATA_4_CITY_PICKER'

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

export type CityNames = Pick<CityRecord, 'CITY_NAME' | 'CITY_CODE' | 'PROVINCE_NAME' | 'PROVINCE_CODE'>
/** null: the device could not be located, or the server did not answer. */
export type OnCity = (city: CityRecord | null) => void

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const AREA = '/area/action/AreaHospitalActionImplC.jspx'
export const WHOLE_COUNTRY = '0000000'
/** The list of cities holds their districts instead. */
export const MUNICIPALITIES = ['北京市', '天津市', '上海市', '重庆市']

/** The chosen and the located city, and the lists to choose from. */
export class MultipleQueryCityService extends Live {
  constructor(
    private readonly current: Current,
    private readonly http: HttpServiceBus,
    private readonly caches: CacheServiceBus,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly appScope: AppScope,
    private readonly map: VumoBDMapService,
  ) {
    super()
  }

  getProvinceListData(refresh: boolean, onRows?: (rows: ProvinceRow[]) => void, onFail?: () => void) {
    // Filtered after reading, not before storing: a change of user or of the user's hospitals
    // shows at once, without a new request. Mode 1 compares provinces only.
    this.rowsOf<ProvinceRow>('queryProvince', {}, MEMORY_CACHE.PROVINCE_LIST, refresh, onFail, (rows) =>
      onRows?.(this.filterUserCity(this.current.user, this.current.user.USER_TYPE, rows, 1)),
    )
  }

  getCityListData(
    provinceId: Code,
    provinceCode: string,
    refresh: boolean,
    onRows?: (rows: CityRow[]) => void,
    onFail?: () => void,
  ) {
    // The request asks for the whole country whatever province is wanted, so one list in memory
    // serves all provinces.
    const wholeCountry = { PROVINCE_ID: '0', PROVINCE_CODE: WHOLE_COUNTRY }
    this.rowsOf<CityRow>('queryCity', wholeCountry, MEMORY_CACHE.CITY_LIST, refresh, onFail, (rows) => {
      const { user } = this.current
      const cities = this.filterUserCity(user, user.USER_TYPE, rows, 0, provinceId, provinceCode)
      // The nationwide list gets no entry for all hospitals in front.
      if (isWholeCountry(provinceId, provinceCode)) return onRows?.(cities)
      const ofProvince = cities.filter(({ PROVINCE_CODE }) => PROVINCE_CODE === provinceCode)
      onRows?.([this.allHospitalsOf(provinceCode), ...ofProvince])
    })
  }

  /** What an ordinary user may see: the open places, and those of the user's own hospitals. */
  filterUserCity<T extends ProvinceRow & { CITY_CODE?: string }>(
    user: CurrentUserRecord | null,
    userType: Code | undefined,
    rows: T[],
    mode: 0 | 1,
    provinceId: Code = '0',
    provinceCode = WHOLE_COUNTRY,
  ): T[] {
    // Super users get all rows, whatever their STATUS.
    if (String(userType) === '1') return rows
    // The user's hospitals count only for somebody who is signed in with a USER_ID.
    const own = user?.USER_ID ? this.memory.get<HospitalRow[]>(MEMORY_CACHE.USER_TEMP_HOSPITAL) : null
    // With a hospital in 510000/510100, mode 1 accepts the province 510000. Mode 0 accepts the
    // city 510100 only when the list of 510000 is asked for; in the nationwide list a city with
    // STATUS 2 stays hidden even from its own users.
    const isOwn = (row: T) =>
      !!own?.some(
        ({ PROVINCE_CODE, CITY_CODE }) =>
          PROVINCE_CODE === row.PROVINCE_CODE &&
          (mode === 1 ||
            (!isWholeCountry(provinceId, provinceCode) &&
              PROVINCE_CODE === provinceCode &&
              CITY_CODE === row.CITY_CODE)),
      )
    // Rows with another STATUS, or with none, are dropped.
    return rows.filter((row) => String(row.STATUS) === '1' || (String(row.STATUS) === '2' && isOwn(row)))
  }

  /** A refusal shows its message, unless nobody is to be kept from something else by it. */
  getCityInfoByName(
    name: string,
    onRows: (rows: CityNames[]) => void,
    onFail?: () => void,
    isSilent = false,
  ) {
    this.http.connect<{ rows?: CityNames[] } | undefined, { rows?: CityNames[] }>({
      url: AREA,
      params: { op: 'queryCityByName', cityName: name },
      showLoading: false,
      onSuccess: ({ success, message, rows, data }) => {
        // The rows may stand beside `success` or inside `data`. An unknown name is a success with
        // an empty list, so callers must expect no first row.
        if (success) return onRows(rows ?? data?.rows ?? [])
        if (!isSilent) this.message.refused({ message })
        onFail?.()
      },
      // A failed connection shows no message from here, only a refusal does.
      onError: () => onFail?.(),
    })
  }

  /** The city and district of a place with their codes; null when they can't be found out. Nothing is stored. */
  cityOf(place: Place, onCity: OnCity) {
    this.getCityInfoByName(
      nameOf(place),
      ([row]) => (row ? void recordOf(row, place.district).then(onCity) : onCity(null)),
      () => onCity(null),
      true,
    )
  }

  /** Whether the place has an emergency call. */
  queryShowHelp(cityCode: string, countyCode: string, onData: (data: { ShowHelp?: unknown }) => void) {
    this.http.connect<{ ShowHelp?: unknown } | undefined>({
      url: '/hospitalInform/action/HospitalinforActionC.jspx',
      params: { op: 'queryShowHelpActionC', CITY_CODE: cityCode, COUNTY_CODE: countyCode },
      showLoading: false,
      // An answer without data is passed on as an empty object; when the connection fails, onData
      // is not called from here.
      onSuccess: ({ data }) => onData(data ?? {}),
    })
  }

  /** Refreshes the city name of the page titles and locates the device; without a chosen city that becomes it. */
  localCityName(noLoading?: boolean, onDone?: OnCity) {
    const chosen = this.chosen
    // `currentCityName` is where the device is, while `localCityName`, set through
    // changePageCityName, is the chosen city in the titles.
    const done: OnCity = (city) => {
      if (city) this.appScope.currentCityName = city.CITY_NAME
      onDone?.(city)
    }
    // LOCAL_TYPE 0 marks a city that was located, not picked by hand. It may be outdated, so the
    // new position replaces it, just as when nothing was chosen.
    if (!chosen || isCode(chosen.LOCAL_TYPE, 0)) {
      // A neutral word stands in the titles until the place is found.
      this.changePageCityName(this.i18n.get('multiple_city_list.city', '城市'))
      return this.selectDevice(done, undefined, noLoading)
    }
    // The entry for all hospitals of a province is stored under that label as its city name; the
    // title then shows the province, such as 浙江省.
    const isProvince = chosen.CITY_NAME === this.allCity
    this.changePageCityName(isProvince ? chosen.PROVINCE_NAME : chosen.CITY_NAME)
    // The last known position fills in until the new one arrives.
    const located = this.storage.get<CityRecord>(STORAGE_CACHE.LOAD_CURRENT_CITY_INFO)
    if (located) this.appScope.currentCityName = located.CITY_NAME
    // Passed in the second place, so that the city picked by hand stays chosen.
    this.selectDevice(undefined, done, noLoading)
  }

  /** Locates the device. With `onLocated` the chosen city stays; else the located one becomes it. */
  selectDevice(onStored?: OnCity, onLocated?: OnCity, noLoading?: boolean) {
    if (!noLoading) this.message.loading({ mask: false })
    const answer = onLocated ?? onStored
    // Hides the loading sign before answering, so that a message shown by the callback is not
    // affected. It is passed on even without a callback, since the sign must go in that case too.
    const done: OnCity = (city) => {
      if (!noLoading) this.message.hideLoading()
      answer?.(city)
    }
    const isIOS = plugins().device?.platform === 'iOS'
    // The place in the pair carries the meaning: first replaces the chosen city, second leaves it.
    // When both callbacks are given, only onLocated is called.
    const targets: [OnCity?, OnCity?] = onLocated ? [undefined, done] : [done]
    if (isIOS) this.localCityByIOS(...targets)
    else this.localCityByBMap(...targets)
  }

  localCityByIOS(onStored?: OnCity, onLocated?: OnCity) {
    const found = this.whenFound(onStored, onLocated)
    // An answer without a city counts as not located.
    this.map.getCityCodeInIOS(
      ({ city, district = '' }) => found(city ? { city, district } : null),
      () => found(null),
    )
  }

  localCityByBMap(onStored?: OnCity, onLocated?: OnCity) {
    // whenFound itself runs at once and notes the chosen city's timestamp before the locating
    // ends; only the function it returns waits for the place.
    void currentPlace().then(this.whenFound(onStored, onLocated))
  }

  /** Looks a located name up and stores the city. A city chosen since the locating began stays chosen. */
  queryCityByName(
    name: string,
    district: string,
    onStored?: OnCity,
    onLocated?: OnCity,
    since = this.chosenSince,
  ) {
    const answer = onLocated ?? onStored
    // Checked twice, before the request for the title and after it for the storage. If the user
    // picks a city in between, its new timestamp differs from `since`, and the late answer only
    // updates the located city.
    const becomesChosen = () => !onLocated && this.chosenSince === since
    // The title changes before the server answers, under the name as it was located.
    if (becomesChosen()) this.changePageCityName(name)
    this.getCityInfoByName(
      name,
      ([row]) => {
        // A place that the server does not know keeps its name but gets the codes of the whole
        // country. findProvince in the controller recognises it by that province name and asks
        // again.
        const city = row ?? {
          CITY_NAME: name,
          CITY_CODE: WHOLE_COUNTRY,
          PROVINCE_NAME: this.nationWide,
          PROVINCE_CODE: WHOLE_COUNTRY,
        }
        void recordOf(city, district).then((record) => {
          // Both records are stored before the answer goes out, so the callback can already read
          // them.
          this.storage.set(STORAGE_CACHE.LOAD_CURRENT_CITY_INFO, record)
          if (becomesChosen()) this.storage.set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, record)
          answer?.(record)
        })
      },
      () => answer?.(null),
    )
  }

  changePageCityName(name?: string) {
    // Longer than seven characters: the first five and three dots. An empty name leaves the old
    // title.
    if (name) this.appScope.localCityName = name.length > 7 ? `${name.slice(0, 5)}...` : name
  }

  get allCity() {
    return this.i18n.get('multiple_city_list.allCity', '所有医院')
  }
  get nationWide() {
    return this.i18n.get('multiple_city_list.nationWide', '全国')
  }

  private get memory() {
    return this.caches.getMemoryCache()
  }
  private get storage() {
    return this.caches.getStorageCache()
  }
  private get chosen() {
    return this.storage.get<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)
  }
  private get chosenSince() {
    // The time at which the chosen city was stored, used as its version. With nothing stored it is
    // undefined, and two undefined values also count as unchanged.
    return this.storage.getObj(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)?.timestamp
  }

  private whenFound(onStored?: OnCity, onLocated?: OnCity) {
    // Read when the locating starts; read later, it would hide a choice made in the meantime.
    const since = this.chosenSince
    return (place: Place | null) => {
      if (!place) return (onLocated ?? onStored)?.(null)
      this.queryCityByName(nameOf(place), place.district, onStored, onLocated, since)
    }
  }

  /**
   * City and province share one code here. That equality is how the search page knows to show the
   * province's name.
   */
  private allHospitalsOf(provinceCode: string): CityRow {
    return {
      HOSPITAL_ACCOUNT: 0,
      CITY_ID: 0,
      PROVINCE_ID: 0,
      CITY_CODE: provinceCode,
      CITY_NAME: this.allCity,
      SORT_CODE: 0,
      PROVINCE_CODE: provinceCode,
      PROVINCE_NAME: '',
    }
  }

  /** The rows of the whole country, from memory or as the bare list that the server answers. */
  private rowsOf<T>(
    op: string,
    params: object,
    key: string,
    refresh: boolean,
    onFail: (() => void) | undefined,
    onRows: (rows: T[]) => void,
  ) {
    // A stored empty list also counts as known and is not asked for again.
    const known = this.memory.get<T[]>(key)
    if (known && !refresh) return onRows(known)
    const launch = this.current.launch
    this.http.connect({
      url: AREA,
      params: {
        op,
        ...params,
        USER_TYPE: '1',
        GROUP_HOSPITAL_FLAG: this.memory.get(MEMORY_CACHE.GROUP_HOSPITAL_FLAG),
        isOnlyQueryHealthCardHos: Number(launch.isOnlyQueryHealthCardHos) === 1 ? 1 : 0,
      },
      showLoading: !refresh,
      // A good answer is the bare array; an object in its place is a refusal.
      onSuccess: (reply: ServerResult | T[]) => {
        if (!Array.isArray(reply)) return onFail?.()
        this.memory.set(key, reply)
        // A refresh only renews the memory. The caller's onRows is not called then, so it has to
        // read the list again.
        if (!refresh) onRows(reply)
      },
      onError: () => onFail?.(),
    })
  }
}

/**
 * Either sign is enough: the id 0, as number or text, or the code 0000000.
 */
const isWholeCountry = (provinceId: Code, provinceCode: string) =>
  String(provinceId) === '0' || provinceCode === WHOLE_COUNTRY

/** Under which name the servers list the city of a place. */
function nameOf({ city, district }: Place) {
  // 朝阳区 in 北京市 is looked up as 朝阳区, because the municipality itself is not listed as a city.
  if (MUNICIPALITIES.includes(city)) return district
  // This one district is listed as a city under another name; other districts of 咸阳市 go by the
  // city.
  return city === '咸阳市' && district === '杨陵区' ? '杨凌示范区' : city
}

/** Of the four great cities the servers list the districts, each as a city of its own. */
export const isWithin = (
  place: Place,
  { cityName, provinceName }: { cityName: string; provinceName: string },
) =>
  nameOf(place) === cityName ||
  (MUNICIPALITIES.includes(place.city) && place.city.slice(0, 2) === provinceName.slice(0, 2))

async function recordOf(city: CityNames, district: string): Promise<CityRecord> {
  const { CITY_NAME, CITY_CODE, PROVINCE_NAME, PROVINCE_CODE } = city
  // Empty texts when the district is not found, so the record has the same fields either way.
  const place = await districtOf(CITY_CODE, district)
  return { CITY_NAME, CITY_CODE, PROVINCE_NAME, PROVINCE_CODE, ...place, LOCAL_TYPE: 0 }
}

/** The district's entry in the table of regions, which comes when it is needed. */
async function districtOf(cityCode: string, district: string) {
  // Without a district the table is not loaded. A failed load counts as not found: callers of
  // recordOf attach no catch, so a rejection would leave them without an answer.
  const regions = district ? await CITY_DATA_4_CITY_PICKER().catch(() => null) : null
  // The district must match the table's text exactly, under the code of its city.
  const known = regions?.areas[cityCode]?.find(({ text }) => text === district)
  return { PLACE_CODE: String(known?.value ?? ''), PLACE_NAME: known ? district : '' }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MultipleQueryCityService: MultipleQueryCityService
  }
}

// The names in params must keep the order of the constructor, to which they are spread.
VumoModule()
  .group('vumo.helvaran.multiplequery.multiplequerycity.service')
  .type('service')
  .name('MultipleQueryCityService')
  .params([
    'Current',
    'HttpServiceBus',
    'CacheServiceBus',
    'VumoMessageService',
    'VumoI18nService',
    'AppScope',
    'VumoBDMapService',
  ])
  .action((...services) => new MultipleQueryCityService(...services))
  .build()
