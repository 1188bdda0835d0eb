/*
 * Drives the chooser through a whole test app, from the first start without a city to the return
 * to whoever opened it. Each case builds its app, with or without a stored city, moves by the
 * router and lets time pass with `app.pass` so that answers arrive. Checks read the router, the
 * stored records and the controller of the shown screen. The position, server faults and the host
 * bridge are replaced where a case needs them.
 */
import { setFault } from '@demo/core/operations'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { CityRecord, HospitalInfo, HospitalRow } from '@/common/records'
import { SHELL_EVENTS } from '@/screen_framework/plugins'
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

/**
 * Stands for the back button of the device, which reaches the app as an event on the document.
 */
const pressBack = () => document.dispatchEvent(new Event(SHELL_EVENTS.back))

let app: ReturnType<typeof startTestApp>
/**
 * Looks up `app` at the call, so it reads the storage of whichever app the running case has
 * started last.
 */
const stored = <T>(key: string) => app.get('CacheServiceBus').getStorageCache().get<T>(key)
const names = (screen: HospitalSelectorController) => screen.hospitals.map((row) => row.HOSPITAL_NAME)
/** The region table arrives as a file of its own. */
const arrival = () => vi.dynamicImportSettled().then(() => app.pass())

/** Answers the question for the position: with a place, a refusal or never. */
function locate(point: typeof HANGZHOU | 'denied' | 'ignored') {
  // Calls back at once, or not at all for 'ignored'. Code 1 is the standard's code for a refused
  // permission.
  const getCurrentPosition: Geolocation['getCurrentPosition'] = (onPosition, onError) => {
    if (point === 'denied') onError?.({ code: 1 } as GeolocationPositionError)
    else if (point !== 'ignored') onPosition({ coords: point } as GeolocationPosition)
  }
  // `geolocation` is a getter of the browser, so the getter is replaced. The fake has this one
  // method only.
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
}

beforeEach(() => void (app = startTestApp()))
// Takes the faked position back, so that it does not reach the next case.
afterEach(() => void vi.restoreAllMocks())

describe('the first start', () => {
  it('finds the hospitals of the place, and leads home after the choice', async () => {
    locate(HANGZHOU)
    await app.go('home->MAIN_TAB')
    const screen = await app.go<HospitalSelectorController>('hospital_selector')
    await arrival()
    // A single row, though the place has several hospitals: the branches of a group are folded
    // into one.
    expect([screen.cityeName, names(screen)]).toEqual(['杭州市', ['杭州云麓医院']])
    expect(stored(STORAGE_CACHE.LOAD_CURRENT_CITY_INFO)).toMatchObject({
      PLACE_NAME: '西湖区',
      LOCAL_TYPE: 0,
    })

    screen.selectHospital(screen.hospitals[0])
    // The first tap only opens the group's three branches. The second, on a branch, is the real
    // choice, because no row counts as a group while branches are shown.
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
    // Time enough for the question that is never answered to be given up; a refusal needs no such
    // wait.
    await app.pass(15000)
    expect(app.router.name).toBe('multiple_city_list')
    const list = await app.go<MultipleQueryCityController>('multiple_city_list')
    await app.pass()

    list.loadCitys(list.provinces.findIndex((row) => row.PROVINCE_NAME === '浙江省'))
    // The entry for all hospitals of the province comes first, so index 2 is 宁波市.
    expect(list.citys.map((row) => row.CITY_NAME)).toEqual(['所有医院', '杭州市', '宁波市', '温州市'])
    list.selectCity(list.citys[2])
    await app.pass()
    // The app itself has moved here after the city was chosen, so the controller is taken from the
    // shown screen.
    const screen = app.router.shown?.scope as HospitalSelectorController
    expect([app.router.name, names(screen)]).toEqual(['hospital_selector', ['宁波听潮中医院']])
  })

  it('goes home when the city list is left without a choice', async () => {
    locate('denied')
    await app.go('home->MAIN_TAB')
    await app.go('hospital_selector')
    await app.pass()
    expect(app.router.name).toBe('multiple_city_list')
    pressBack()
    await app.pass()
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  it('keeps the city that was chosen while the device was being located', async () => {
    const cities = app.get('MultipleQueryCityService')
    locate(HANGZHOU)
    cities.localCityName(true)
    await app.pass(10)
    // Stored after locating has begun and before the region table has arrived. The place that is
    // found must not overwrite it.
    app.get('CacheServiceBus').getStorageCache().set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, hangzhou)
    await arrival()
    expect(stored<CityRecord>(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO)).toEqual(hangzhou)
  })
})

it('says when the hospitals cannot be loaded, and loads them then', async () => {
  app = startTestApp({ stored: { lastProvinceCityInfo: hangzhou } })
  // Set before the chooser opens, so that its first question already fails.
  setFault('queryHospitalName', 'fail')
  await app.pass()
  const screen = await app.go<HospitalSelectorController>('hospital_selector')
  await app.pass(500)
  expect(screen.status).toBe('failed')
  setFault('queryHospitalName', null)
  // The same screen asks again: a failure must leave it able to load without being reopened.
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
  // No time passes between the choice and the way back, so the answer is still under way when the
  // screen is left.
  app.router.back()
  await app.pass()
  expect(stored<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)?.id).toBe('')
})

/** The only hospital of a city, by way of the city list. */
async function chooseIn(city: string) {
  const chooser = app.router.shown?.scope as HospitalSelectorController
  chooser.backToProvince()
  await app.pass()
  const list = app.router.shown?.scope as MultipleQueryCityController
  // Fails at once if the shown province lacks the city, as `selectCity` then gets undefined.
  list.selectCity(list.citys.find((row) => row.CITY_NAME === city)!)
  await app.pass()
  const screen = app.router.shown?.scope as HospitalSelectorController
  // Works for a city whose first row is no group. In 杭州市 this tap would only open the branches and
  // choose nothing.
  screen.selectHospital(screen.hospitals[0])
  await app.pass()
}

describe('who opens the chooser', () => {
  // Runs after the outer `beforeEach` and replaces its app: with a stored city the chooser lists
  // hospitals at once and needs no position.
  beforeEach(() => void (app = startTestApp({ stored: { lastProvinceCityInfo: hangzhou } })))

  it('gets the hospital, and the user back, however long they have looked around', async () => {
    await app.go('home->MAIN_TAB')
    await app.go('health_consultation_detail', { code: '7' })
    await app.go('hospital_selector', {
      onChosen: (hospital: HospitalRow) =>
        app.router.returnTo('health_consultation_detail', { code: hospital.HOSPITAL_NAME }),
    })
    await chooseIn('宁波市')
    // Neither the chooser nor the city list is left on the way back: behind the consultation
    // stands the home tab.
    expect([app.router.name, app.router.behind]).toEqual(['health_consultation_detail', 'home->MAIN_TAB'])
    expect(app.router.opened('health_consultation_detail').code).toBe('宁波听潮中医院')
  })

  it('says where back leads, also from the city list of the first start', async () => {
    locate('denied')
    // Replaces the app with the stored city, since only a start without one leads on to the city
    // list.
    app = startTestApp()
    await app.go('home->MAIN_TAB')
    await app.go('hospital_selector', { onBack: () => app.router.go('center->MAIN_TAB') })
    await app.pass()
    expect(app.router.name).toBe('multiple_city_list')
    pressBack()
    expect(app.router.name).toBe('center->MAIN_TAB')
  })

  it('may be a host app: it gets the hospital before its web view closes', async () => {
    const callHandler = vi.fn()
    // The bridge has to exist before the app starts and looks for a host.
    vi.stubGlobal('hostBridge', { callHandler })
    app = startTestApp({
      path: '?wx_forward=hospital_selector#/',
      stored: { lastProvinceCityInfo: hangzhou },
    })
    await app.pass()
    await chooseIn('宁波市')
    // Before the checks, so that a failed one does not leave the bridge to later cases.
    vi.unstubAllGlobals()
    // Takes the second argument of the first call and the first of the second call, which also
    // proves the order: storing, then closing. The hospital travels as JSON text.
    const [[, sent], [last]] = callHandler.mock.calls
    expect([sent.name, JSON.parse(sent.value).name, last]).toEqual([
      'hospitalInfo',
      '宁波听潮中医院',
      'close',
    ])
  })
})

// The two cities differ in whether their hospital takes bookings: 温州市 leads to the appointment
// without a toast, 宁波市 to the home tab with the message.
it.each([
  ['温州市', 'appointment', undefined],
  ['宁波市', 'home->MAIN_TAB', '该医院预约挂号功能暂未开通'],
])('books at the hospital that is chosen for it, if that takes bookings: %s', async (city, state, toast) => {
  app = startTestApp({ stored: { lastProvinceCityInfo: hangzhou } })
  await app.go('home->MAIN_TAB')
  app.get('HomeService').goToAppointment()
  await app.pass()
  await chooseIn(city)
  expect([app.router.name, app.get('Overlays').toast?.content]).toEqual([state, toast])
})

it('leads the gate of a hospital on to what was wanted, also by way of the city list', async () => {
  app = startTestApp({ stored: { lastProvinceCityInfo: hangzhou } })
  await app.go('home->MAIN_TAB')
  // The gate answers the wish for 'schedule' with the chooser. After the choice the wanted screen
  // opens, with the home tab right behind it.
  await app.go('schedule')
  expect(app.router.name).toBe('hospital_selector')
  await chooseIn('宁波市')
  expect([app.router.name, app.router.behind]).toEqual(['schedule', 'home->MAIN_TAB'])
})
