/*
 * Runs the city service inside a test app with a simulated server and checks what its callers rely
 * on: which city a position leads to, that a refusal is still answered, which places a user gets
 * to see, and how titles are shortened. The tests reach the service through the app's injector and
 * prepare users and hospitals in the memory cache that the service reads.
 */
import { setFault } from '@demo/core/operations'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { CityRecord } from '@/common/records'

let app: ReturnType<typeof startTestApp>
// A new app for each test, so that stored cities and cached lists do not carry over.
beforeEach(() => void (app = startTestApp()))
afterEach(() => void vi.restoreAllMocks())

const cities = () => app.get('MultipleQueryCityService')

it.each([
  ['a city', { latitude: 30.25, longitude: 120.1 }, ['杭州市', '浙江省', '330100', '西湖区']],
  [
    'a municipality, by its district',
    { latitude: 39.9, longitude: 116.4 },
    ['朝阳区', '北京市', '110105', ''],
  ],
  [
    'a place that the server does not know',
    { latitude: 34.2, longitude: 108.1 },
    ['杨凌示范区', '全国', '0000000', ''],
  ],
])('locates %s', async (_, coords, expected) => {
  // Answers at once with the given coordinates, in place of the browser's own locating.
  const getCurrentPosition = (onPosition: PositionCallback) => onPosition({ coords } as GeolocationPosition)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
  const city = await new Promise<CityRecord | null>((resolve) => {
    // The callback stands in the second place, for onLocated, so the position must not become the
    // chosen city; the last expectation checks that.
    cities().selectDevice(undefined, resolve, true)
    void app.pass()
  })
  expect([city?.CITY_NAME, city?.PROVINCE_NAME, city?.CITY_CODE, city?.PLACE_NAME]).toEqual(expected)
  const { LAST_PROVINCE_CITY_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
  expect(app.get('CacheServiceBus').getStorageCache().get(LAST_PROVINCE_CITY_INFO)).toBeNull()
})

it('answers also when the server refuses to name the city', async () => {
  setFault('queryCityByName', 'refuse')
  const onCity = vi.fn()
  cities().queryCityByName('杭州市', '', undefined, onCity)
  await app.pass()
  expect(onCity).toHaveBeenCalledExactlyOnceWith(null)
})

it('lists places that are not open yet to super users and to whom a hospital there belongs', async () => {
  const memory = app.get('CacheServiceBus').getMemoryCache()
  const { CURRENT_USER_RECORD, USER_TEMP_HOSPITAL } = CACHE_CONSTANTS.MEMORY_CACHE
  await app.pass()
  // The callbacks run before the calls return, because rowsOf answers directly from memory when
  // the list is known.
  const shown = () => {
    const names: string[] = []
    cities().getProvinceListData(false, (rows) => names.push(...rows.map((row) => row.PROVINCE_NAME)))
    cities().getCityListData('510000', '510000', false, (rows) => names.push(`${rows.length}`))
    // Keeps the province under test and the row count, which is the only entry with a digit.
    return names.filter((name) => name === '四川省' || /\d/.test(name))
  }
  // One row is the entry for all hospitals of the province, which is added even when no city is
  // left.
  expect(shown()).toEqual(['1'])
  // An ordinary user, who sees the province and its city only through the hospital set below.
  memory.set(CURRENT_USER_RECORD, { USER_ID: '1', USER_TYPE: '0' })
  memory.set(USER_TEMP_HOSPITAL, [{ PROVINCE_CODE: '510000', CITY_CODE: '510100' }])
  expect(shown()).toEqual(['四川省', '2'])
  memory.set(USER_TEMP_HOSPITAL, null)
  // A super user without a hospital there gets the same rows.
  memory.set(CURRENT_USER_RECORD, { USER_ID: '2', USER_TYPE: '1' })
  expect(shown()).toEqual(['四川省', '2'])
})

it('shortens long names for the titles', () => {
  const appScope = app.get('AppScope')
  // Seven characters still fit; the nine of the next name are cut to five and dots.
  cities().changePageCityName('巴音郭楞自治州')
  expect(appScope.localCityName).toBe('巴音郭楞自治州')
  cities().changePageCityName('巴音郭楞蒙古自治州')
  expect(appScope.localCityName).toBe('巴音郭楞蒙...')
})
