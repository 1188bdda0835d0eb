import { setFault } from '@demo/core/operations'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { CityRecord, HospitalInfo } from '@/common/records'
import type { MultipleQueryCityController } from '../multiplequery/MultipleQueryCityController'
import type { HospitalSelectorController } from './HospitalSelectorController'

const { STORAGE_CACHE } = CACHE_CONSTANTS
const HANGZHOU = { latitude: 30.25, longitude: 120.1 }
const hangzhou = {
  CITY_NAME: '杭州市',
  CITY_CODE: '330100',
  PROVINCE_NAME: '浙江省',
  PROVINCE_CODE: '330000',
}

let app: ReturnType<typeof startTestApp>
const stored = <T>(key: string) => app.get('CacheServiceBus').getStorageCache().get<T>(key)
const names = (screen: HospitalSelectorController) => screen.hospitals.map((row) => row.HOSPITAL_NAME)
/** The region table arrives as a file of its own. */
const arrival = () => vi.dynamicImportSettled().then(() => app.pass())

/** Answers the question for the position: with a place, a refusal or never. */
function locate(point: typeof HANGZHOU | 'denied' | 'ignored') {
  const getCurrentPosition: Geolocation['getCurrentPosition'] = (onPosition, onError) => {
    if (point === 'denied') onError?.({ code: 1 } as GeolocationPositionError)
    else if (point !== 'ignored') onPosition({ coords: point } as GeolocationPosition)
  }
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
}

beforeEach(() => void (app = startTestApp()))
afterEach(() => void vi.restoreAllMocks())

describe('the first start', () => {
  it('finds the hospitals of the place, and leads home after the choice', async () => {
    locate(HANGZHOU)
    await app.go('home->MAIN_TAB')
    const screen = await app.go<HospitalSelectorController>('hospital_selector')
    await arrival()
    expect([screen.cityeName, names(screen)]).toEqual(['杭州市', ['杭州云麓医院']])
    expect(stored(STORAGE_CACHE.LOAD_CURRENT_CITY_INFO)).toMatchObject({
      PLACE_NAME: '西湖区',
      LOCAL_TYPE: 0,
    })

    screen.selectHospital(screen.hospitals[0])
    expect(screen.showHospital).toHaveLength(3)
    screen.selectHospital(screen.showHospital[2])
    await app.pass()
    expect(stored<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)?.name).toBe('杭州云麓儿童医院')
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  it.each(['denied', 'ignored'] as const)('opens the city list when the position is %s', async (how) => {
    locate(how)
    await app.go('home->MAIN_TAB')
    await app.go('hospital_selector')
    await app.pass(15000)
    expect(app.router.name).toBe('multiple_city_list')
    const list = await app.go<MultipleQueryCityController>('multiple_city_list')
    await app.pass()
    expect(app.router.behind).toBe('hospital_selector')

    list.loadCitys(list.provinces.findIndex((row) => row.PROVINCE_NAME === '浙江省'))
    expect(list.citys.map((row) => row.CITY_NAME)).toEqual(['所有医院', '杭州市', '宁波市', '温州市'])
    list.selectCity(list.citys[2])
    await app.pass()
    const screen = app.router.shown?.scope as HospitalSelectorController
    expect([app.router.name, names(screen)]).toEqual(['hospital_selector', ['宁波听潮中医院']])
  })

  it('goes home when the city list is left without a choice', async () => {
    locate('denied')
    await app.go('home->MAIN_TAB')
    await app.go('hospital_selector')
    const list = await app.go<MultipleQueryCityController>('multiple_city_list')
    list.back()
    await app.pass()
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  it('keeps the city that was chosen while the device was being located', async () => {
    const cities = app.get('MultipleQueryCityService')
    locate(HANGZHOU)
    cities.localCityName(true)
    await app.pass(10)
    app.get('CacheServiceBus').getStorageCache().set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, hangzhou)
    await arrival()
    expect(stored<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)).toEqual(hangzhou)
  })
})

it('says when the hospitals cannot be loaded, and loads them then', async () => {
  app = startTestApp({ stored: { lastProvinceCityInfo: hangzhou } })
  setFault('queryHospitalName', 'fail')
  await app.pass()
  const screen = await app.go<HospitalSelectorController>('hospital_selector')
  await app.pass(500)
  expect(screen.status).toBe('failed')
  setFault('queryHospitalName', null)
  screen.load()
  await app.pass()
  expect([screen.status, names(screen)]).toEqual(['ready', ['杭州云麓医院']])
})

it('changes no hospital under the screens that follow when it is left before the answer', async () => {
  app = startTestApp({ stored: { lastProvinceCityInfo: hangzhou } })
  await app.go('home->MAIN_TAB')
  const screen = await app.go<HospitalSelectorController>('hospital_selector')
  screen.selectHospital(screen.hospitals[0])
  screen.selectHospital(screen.showHospital[0])
  app.router.back()
  await app.pass()
  expect(stored<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)?.id).toBe('')
})

it('serves the first caller that fits', async () => {
  const [selector, home, reports] = [
    app.get('HospitalSelectorService'),
    app.get('HomeService'),
    app.get('ReportMultipleService'),
  ]
  const callers: [owner: object, flag: string][] = [
    [selector, 'isFromFiler'],
    [home, 'isFromAppoint'],
    [selector, 'isFromPerpaid'],
    [selector, 'isFromPerpaidPayInfo'],
    [selector, 'isFromClinicPayment'],
    [selector, 'isFromClinicPaymentRevise'],
    [selector, 'isFromClinicPaid'],
    [reports, 'reportSelHos'],
    [selector, 'isFromPatientRecharge'],
    [selector, 'isFindGroupByHospital'],
    [selector, 'toHospital'],
  ]
  const served: string[] = []
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void served.push([name, ...values.filter((value) => typeof value === 'string')].join(' '))
  vi.spyOn(app.router, 'goTo').mockImplementation((state) => (note('go')(state), true))
  vi.spyOn(app.router, 'back').mockImplementation(() => (note('back')(), true))
  vi.spyOn(app.router, 'behind', 'get').mockReturnValue('home->MAIN_TAB')
  vi.spyOn(app.get('HospitalFilterDef'), 'doFinashIfNeed').mockImplementation(note('filter'))
  vi.spyOn(app.get('PerpaidService'), 'changePatientOrHospital').mockImplementation(note('deposit'))
  vi.spyOn(app.get('PerpaidPayInfoService'), 'changePatientOrHospital').mockImplementation(note('top-up'))
  vi.spyOn(app.get('PatientCardRechargeService'), 'getModule').mockImplementation(note('card'))

  for (const [owner, flag] of callers) Object.assign(owner, { [flag]: true })
  const row = { HOSPITAL_ID: '1', HOSPITAL_NAME: 'A' } as never
  for (const [owner, flag] of [...callers, [{}, ''] as const]) {
    app.get('HospitalCallersService').goOn(row)
    Object.assign(owner, { [flag]: false })
  }
  expect(served).toEqual([
    'filter',
    'go home->MAIN_TAB',
    'deposit',
    'top-up',
    ...['back', 'back', 'back', 'back'],
    'card',
    'go appointment',
    'go home->MAIN_TAB',
    'back',
  ])
  const asked = [
    app.get('ClinicPaymentService').hospitalSelId,
    app.get('ClinicPaymentReviseService').hospitalSelId,
    app.get('ClinicPaidService').hospitalId,
  ]
  expect(asked).toEqual(['1', '1', '1'])
})

it('leads the gate of a hospital on to what was wanted, also by way of the city list', async () => {
  app = startTestApp({ stored: { lastProvinceCityInfo: hangzhou } })
  await app.go('home->MAIN_TAB')
  await app.go('schedule')
  expect(app.router.name).toBe('hospital_selector')
  const list = await app.go<MultipleQueryCityController>('multiple_city_list')
  app.get('MultipleQueryCityService').goState = 'hospital_selector'
  list.selectCity(list.citys.find((row) => row.CITY_NAME === '宁波市')!)
  await app.pass()
  const screen = app.router.shown?.scope as HospitalSelectorController
  screen.selectHospital(screen.hospitals[0])
  await app.pass()
  expect([app.router.name, app.router.behind]).toEqual(['schedule', 'home->MAIN_TAB'])
})
