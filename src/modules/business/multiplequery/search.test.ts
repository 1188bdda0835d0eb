/*
 * Drives the search screen inside a started test app, from typing a word to the page that a found
 * row opens. `open` stores hospital 2201 as the current one, caches a chosen city, enters the
 * screen and hands back helpers bound to that one app. The tests call the controller's methods
 * directly, let pending work finish with `app.pass()`, and then read the controller, the router
 * and the overlays. Failures are set by operation name, while the tests about late replies and
 * request parameters work on the global `fetch`.
 */
import { setFault } from '@demo/core/operations'
import { hospitalOf } from '@demo/world/hospitals'
import { describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { HospitalInfo } from '@/common/records'
import { SHELL_EVENTS } from '@/screen_framework/plugins'
import type { DiseaseInfoQueryController } from './DiseaseInfoQueryController'
import type { MultipleQueryController } from './MultipleQueryController'
import { INFO_TYPES, type SearchRow } from './MultipleQueryService'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const [HANGZHOU, CHILDREN, WITHOUT_BOOKING] = ['2201', '2203', '2301']
const CITY = { CITY_CODE: '330100', CITY_NAME: '杭州市', PROVINCE_CODE: '330000', PROVINCE_NAME: '浙江省' }

async function open({ city = CITY, histories = [] as string[] } = {}) {
  const app = startTestApp({
    stored: { hospitalInfo: { id: HANGZHOU }, searchHistories: histories },
  })
  await app.pass()
  // The city is cached before the screen is entered, so the first search already finds it there.
  app.get('CacheServiceBus').getStorageCache().set(STORAGE_CACHE.LAST_PROVINCE_CITY_INFO, city)
  const screen = await app.go<MultipleQueryController>('multiple_query')
  // Reads the cache anew at each call, because opening a found row may replace the stored
  // hospital.
  const current = () =>
    app.get('CacheServiceBus').getStorageCache().get<HospitalInfo>(STORAGE_CACHE.HOSPITAL_INFO)
  // Resolves after one `pass`, not when the reply is in: a reply that is held back is still
  // outstanding when this returns, which the test of late replies relies on.
  async function search(word: string) {
    screen.keyWords.keyWordsValue = word
    screen.onSearch()
    await app.pass()
  }
  /** The page inside the search screen. */
  const page = <S>() => app.router.shown!.slots['multiple_query_list_view@multiple_query'].scope as S
  return { app, screen, search, current, page }
}
const names = (rows: SearchRow[] = []) => rows.map(({ showText }) => showText)

describe('the search', () => {
  it('lists what it finds by kind, the current hospital apart', async () => {
    const { screen, search } = await open()
    // The spaces around the word matter: the history checked at the end must hold it trimmed.
    await search(' 眼科 ')
    const { hospitalData, deptData, doctorData, diseaseData } = screen.searchResults!
    expect(names(screen.searchResults?.currentHosData.deptData)).toEqual(['眼科'])
    expect(screen.searchResults?.currentHosData.doctorData).toHaveLength(4)
    // In the order hospitals, departments, doctors, diseases. The one department and four doctors
    // of the current hospital are in `currentHosData` and not counted here.
    expect([hospitalData, deptData, doctorData, diseaseData].map(({ length }) => length)).toEqual([
      0, 2, 8, 0,
    ])
    expect(doctorData.every(({ HOSPITAL_ID }) => HOSPITAL_ID !== HANGZHOU)).toBe(true)
    expect(screen.searchHistorys).toEqual(['眼科'])
  })

  it('marks the keyword in diseases and the found parts elsewhere', async () => {
    const { app } = await open()
    // Calls the formatter without a server, once with the kind as a number and once as a string,
    // since both forms must be sorted into the right list.
    const { diseaseData, hospitalData } = app.get('MultipleQueryService').formatResult('湿疹', [
      { INFO_TYPE: 4, DISEASE_NAME: '湿疹', PARTI_CIPLES_KEYS: ['疹', 'g', '$'] },
      { INFO_TYPE: '1', HOSPITAL_NAME: '(湿疹)医院', PARTI_CIPLES_KEYS: null },
    ])
    // For the disease the keyword comes first, then the part "疹"; "g" and "$" yield no mark, as
    // neither occurs in the name. The hospital has null parts, so it gets an empty list although
    // its name contains the keyword.
    expect([diseaseData[0].marks, hospitalData[0].marks]).toEqual([['湿疹', '疹'], []])
  })

  it.each([
    ['refuse', '服务器拒绝了请求'],
    ['fail', undefined],
  ] as const)('that fails (%s) leaves the history in reach', async (how, message) => {
    const { app, screen, search } = await open({ histories: ['骨科'] })
    setFault('queryMultipleInfo', how)
    await search('眼科')
    await app.pass(500)
    // The failed word still enters the history, ahead of the older one, and the screen is idle
    // again. A refusal shows the server's text in a popup; a failed request leaves no popup, hence
    // `undefined` in the table.
    expect([screen.isIdle, screen.searchHistorys]).toEqual([true, ['眼科', '骨科']])
    expect(app.get('Overlays').popup?.spec.content).toBe(message)
  })

  it('shows the latest word, also when an earlier reply comes after it', async () => {
    const { app, screen, search } = await open()
    const send = globalThis.fetch
    let release = () => {}
    // A promise runs its executor at once, so `release` already holds the real resolver when the
    // next statement runs.
    const gate = new Promise<void>((resolve) => (release = resolve))
    globalThis.fetch = async (input, init) => {
      const reply = await send(input, init)
      // The reply has been fetched by now and is merely held back. The word is compared in its
      // encoded form because that is how it stands in the address.
      if (String(input).includes(encodeURIComponent('骨科'))) await gate
      return reply
    }
    await search('骨科')
    await search('眼科')
    // Lets the first reply through after the second search has been answered; it must not replace
    // the newer result.
    release()
    await app.pass()
    expect([screen.keyWordsValue, names(screen.searchResults?.currentHosData.deptData)]).toEqual([
      '眼科',
      ['眼科'],
    ])
  })

  it('shows users of the regional edition their city alone', async () => {
    // The province's code in place of a city's widens the search to the whole province, so Ningbo
    // turns up beside Hangzhou.
    const { app, screen, search } = await open({ city: { ...CITY, CITY_CODE: CITY.PROVINCE_CODE } })
    await search('骨科')
    const cities = () => new Set(screen.searchResults?.deptData.map(({ CITY_NAME }) => CITY_NAME))
    expect([...cities()]).toEqual(['杭州市', '宁波市'])
    // The cached city stays as it was. The user source alone narrows the same search from two
    // cities to one.
    app.get('CacheServiceBus').getMemoryCache().set(MEMORY_CACHE.CURRENT_USER_SOURCE, '4001')
    await search('骨科')
    expect([...cities()]).toEqual(['杭州市'])
  })
})

describe('what was found', () => {
  it('opens in its own hospital', async () => {
    const { app, screen, search, current } = await open()
    await search('眼科')
    // Takes a doctor outside the current hospital, so that opening the page has to switch
    // hospitals: the stored id goes from 2201 to 2203.
    const doctor = screen.searchResults!.doctorData.find(({ HOSPITAL_ID }) => HOSPITAL_ID === CHILDREN)!
    screen.onSearchResultClick(doctor)
    await app.pass()
    expect([app.router.name, current()?.id]).toEqual(['doctor_info', CHILDREN])
    const { doctorInfo, SELECT_DEPTGROUPDATA } = app.router.opened('doctor_info')
    expect(doctorInfo).toMatchObject({
      DOCTOR_CODE: doctor.DOCTOR_CODE,
      HOSPITAL_ID: CHILDREN,
      IS_ONLINE: '0',
    })
    expect(SELECT_DEPTGROUPDATA?.DEPT_CODE).toBe(doctor.DEPT_CODE)
  })

  it.each([
    ['the search', 'multiple_query', 0],
    ['the list of hospitals', 'appointment', 1],
  ])('is a hospital without bookings: from %s it leads to %s', async (_, state, isInList) => {
    const { app, screen, search, page } = await open({ city: { ...CITY, CITY_CODE: CITY.PROVINCE_CODE } })
    await search('听潮')
    // The same row is used both ways: clicked among the results it leaves the router on
    // `multiple_query`, chosen in the list of hospitals it leads on to `appointment`.
    const [hospital] = screen.searchResults!.hospitalData
    expect(hospital.HOSPITAL_ID).toBe(WITHOUT_BOOKING)
    if (isInList) {
      screen.goMultipleHospital(screen.searchResults!.hospitalData)
      await app.pass()
      page<{ selectMultipleHospital(row: SearchRow): void }>().selectMultipleHospital(hospital)
    } else screen.onSearchResultClick(hospital)
    await app.pass()
    expect(app.router.name).toBe(state)
  })
})

it('opens a doctor of the current hospital though it takes no bookings', async () => {
  const { app, screen, search } = await open({ city: { ...CITY, CITY_CODE: CITY.PROVINCE_CODE } })
  // The hospital is selected before the search, so its departments come back under
  // `currentHosData`, from where a click does open the doctors.
  app.get('HospitalSelectorService').selectHospital(hospitalOf(WITHOUT_BOOKING)!.row)
  await app.pass()
  await search('骨科')
  const [dept] = screen.searchResults!.currentHosData.deptData
  screen.onSearchResultClick(dept)
  await app.pass()
  expect([app.router.name, dept.HOSPITAL_ID]).toEqual(['appointment_doctor', WITHOUT_BOOKING])
})

describe('a disease', () => {
  // A row made by hand. Its kind is what sends the click to the disease page, so a test can open
  // it without searching first.
  const disease = { INFO_TYPE: INFO_TYPES.disease, DISEASE_ID: 'D003', DISEASE_NAME: '糖尿病视网膜病变' }

  it('names its departments, those nearest to the chosen city first', async () => {
    const { app, screen, search, page } = await open({ city: { ...CITY, CITY_CODE: '330200' } })
    await search('糖尿病')
    // Spying starts after the search, so the recorded calls begin with those the click causes.
    const send = vi.spyOn(globalThis, 'fetch')
    screen.onSearchResultClick(disease)
    await app.pass()
    const { diseaseInfo, departName, result } = page<DiseaseInfoQueryController>()
    expect([diseaseInfo, departName]).toEqual([
      '血糖长期偏高会损伤眼底的小血管。糖尿病患者应每年检查一次眼底。',
      '眼科 / 内分泌科',
    ])
    // The whole address is parsed as if it were a query. What precedes the first "&" ends up in
    // one odd key, but the parameters after it read normally.
    const asked = send.mock.calls
      .map(([url]) => new URLSearchParams(String(url)))
      .find((one) => one.get('juniorCode'))
    expect([asked?.get('juniorCode'), asked?.get('juniorName')]).toEqual(['K1|K2', '眼科|内分泌科|'])
    // A set keeps the order of first appearance, so this compares the order of the cities and
    // ignores how many departments each has.
    expect([...new Set(result.deptData.map(({ CITY_NAME }) => CITY_NAME))]).toEqual(
      ['2301', '2201', '2401', '2101', '2501'].map((id) => hospitalOf(id)!.row.CITY_NAME),
    )
    await app.pass()
  })

  it('says that its departments did not come, and asks again', async () => {
    const { app, screen, page } = await open()
    setFault('deptInfo', 'refuse')
    screen.onSearchResultClick(disease)
    await app.pass()
    expect(page<DiseaseInfoQueryController>().hasFailed).toBe(true)
    expect(app.get('Overlays').toast?.content).toBe('服务器拒绝了请求')
    // With the fault lifted, `load` on the same page must clear `hasFailed` as well as bring the
    // departments.
    setFault('deptInfo', null)
    page<DiseaseInfoQueryController>().load()
    await app.pass()
    expect(page<DiseaseInfoQueryController>()).toMatchObject({ hasFailed: false, departLoaded: true })
  })
})

it('goes back page by page, also after a booking page, and leaves at the end', async () => {
  const { app, screen, search, page } = await open()
  await search('糖尿病')
  const seen: string[] = []
  const arrive = async (state: string) => {
    await app.pass()
    // Checks the inner page too: the state's name alone would not show that its slot has been
    // filled.
    expect([app.router.name, !!page()]).toEqual([state, true])
  }
  screen.goToDiseaseList(screen.searchResults!.diseaseData)
  await arrive('multiple_query.disease_list_query')
  page<{ goTodiseaseInfo(row: SearchRow): void }>().goTodiseaseInfo({
    DISEASE_ID: 'D001',
    DISEASE_NAME: '糖尿病',
  })
  await arrive('multiple_query.disease_info_query')
  await app.pass()
  page<DiseaseInfoQueryController>().goToDeptList()
  await arrive('multiple_query.multiple_deptInfo')
  // Leaves the search for a page outside it and returns at once, so the presses below start from
  // the list of departments again.
  app.router.go('appointment_doctor', { SELECT_DEPTGROUPDATA: {} })
  app.router.back()
  // Three presses climb the inner pages one by one, and the fourth leaves the search for the main
  // tab.
  for (let press = 0; press < 4; press++) {
    document.dispatchEvent(new Event(SHELL_EVENTS.back))
    await app.pass()
    seen.push(app.router.name)
  }
  expect(seen).toEqual([
    'multiple_query.disease_info_query',
    'multiple_query.disease_list_query',
    'multiple_query',
    'home->MAIN_TAB',
  ])
  expect(screen.searchResults?.diseaseData).toHaveLength(4)
})
