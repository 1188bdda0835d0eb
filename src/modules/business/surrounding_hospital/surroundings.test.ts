/*
 * Runs the app against a demo server with a faked position and checks the ways through the nearby
 * lists, the clinic screen and the map. Each test begins on the home tab with hospital 2201 stored
 * and the user placed in Beijing, so 2201 in an expectation means that the own hospital was kept
 * or came back. open and choose bring the app to a screen and let its work finish, after which the
 * tests read scopes, router and storage. setFault makes a single server operation refuse or fail.
 */
import { setFault } from '@demo/core/operations'
import { accountByPhone } from '@demo/world/accounts'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { HospitalRow } from '@/common/records'
import { currentPoint } from '@/common/web_map'
import type { HospitalController } from '@/modules/business/hospital/HospitalController'
import type { NearbyHospitalController } from '@/modules/business/nearby_hospital/NearbyHospitalController'
import type { OutNavigationController } from '@/modules/business/hospital_navigation/OutNavigationController'
import type { Scope } from '@/screen_framework/scope'
import type { DetailMapController } from './DetailMapController'
import type { HomeClinicController } from './HomeClinicController'
import type { SurroundingHospitalController } from './SurroundingHospitalController'

const HOME = 'home->MAIN_TAB'
const BEIJING = { latitude: 39.92, longitude: 116.44 }
const homeData = { rights: [] }

let app: ReturnType<typeof startTestApp>
/**
 * Replaced by each call of locate, so its count of calls starts at zero there.
 */
let asked: ReturnType<typeof vi.fn>
const stored = <T>(key: string) => app.get('CacheServiceBus').getStorageCache().get<T>(key)
const currentId = () => stored<{ id: string }>('hospitalInfo')?.id
const overlays = () => app.get('Overlays')

/**
 * Answers at once within the call: a point goes to the success callback, null to the error
 * callback, as if the position could not be had.
 */
function locate(point: typeof BEIJING | null) {
  asked = vi.fn<Geolocation['getCurrentPosition']>((onPosition, onError) =>
    point ? onPosition({ coords: point } as GeolocationPosition) : onError?.({} as GeolocationPositionError),
  )
  // navigator.geolocation is read through a getter, so the getter is what gets mocked, not a plain
  // property.
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({
    getCurrentPosition: asked,
  } as unknown as Geolocation)
}
/**
 * Entering a screen starts requests that go does not stand for; the pass lets them end before the
 * scope is read.
 */
async function open<S extends Scope>(state: string) {
  const screen = await app.go<S>(state)
  await app.pass()
  return screen
}
const openList = () => open<SurroundingHospitalController>('surrounding_hospital')
/**
 * Part of the name is enough. A name that matches no row makes selectNearHospital throw, so a
 * typing error cannot pass unnoticed.
 */
async function choose(name: string) {
  const list = await openList()
  list.selectNearHospital(list.nearbyhospitalinfo.find((row) => row.HOSPITAL_NAME.includes(name))!)
  await app.pass()
  // The screen's code arrives as a file of its own.
  await vi.dynamicImportSettled()
  // The screen can start work of its own once its code is there, hence another pass.
  await app.pass()
  // The cast suits clinics; after choosing a hospital the scope shown is another one, and those
  // tests leave the result unused.
  return app.router.shown?.scope as HomeClinicController
}

beforeEach(async () => {
  // The position is faked before the app starts, so nothing in it can meet the real one.
  locate(BEIJING)
  app = startTestApp({ stored: { hospitalInfo: { id: '2201', name: '杭州云麓医院', level: '1' }, homeData } })
  await app.go(HOME)
})
// Takes back the spies on geolocation and fetch, which would otherwise reach into the next test.
afterEach(() => void vi.restoreAllMocks())

describe('the list', () => {
  it('holds for five minutes, distances included, on both screens', async () => {
    const list = await openList()
    const names = () => list.nearbyhospitalinfo.map((row) => `${row.HOSPITAL_NAME} ${row.DISTANCE}`)
    const first = names()
    expect(first).toContain('北京澄湖医院 0.4')
    // Without a place: in the list, not on the map.
    expect(first).toContain('北京听蝉康复门诊部 0')
    expect(list.pointList.map(({ name }) => name)).not.toContain('北京听蝉康复门诊部')

    // Taken as a base, since entering the list has asked for the position already; what follows
    // counts from here.
    const times = asked.mock.calls.length
    await app.pass(240000)
    const nearby = await open<NearbyHospitalController>('nearby_hospital')
    expect(nearby.nearby.nearbyHospitalData?.NEARBY).toHaveLength(first.length)
    // The other screen lives on the same answer: equal rows and no further question for the
    // position.
    expect([names(), asked.mock.calls.length]).toEqual([first, times])
    // 240000 and 120000 make 360000, which is past the 300000 an answer holds, so the next entry
    // must locate once more.
    await app.pass(120000)
    await openList()
    expect(asked.mock.calls.length).toBe(times + 1)
  })

  it('can be narrowed to one kind and names the services as the home screens do', async () => {
    const list = await openList()
    list.kind = 'hospital'
    // The kind alone is set; the getter narrows the rows at the next read, without a new request.
    expect(list.nearbyhospitalinfo.map(({ HOSPITAL_ID }) => HOSPITAL_ID)).toEqual(['2101', '2102'])
    // Two of these are names the table gives, 门诊缴费 for 我的费用 and 体检报告 for 体检单; 预约挂号 has no entry
    // and comes through unchanged.
    expect(list.services(list.nearbyhospitalinfo[0])).toEqual(
      expect.arrayContaining(['门诊缴费', '体检报告', '预约挂号']),
    )
  })

  // One row for each way a name is formed: a municipality sent as a province, a plain city, a
  // district with its own name, and a renamed region.
  it.each([
    ['北京市', '', { provinceName: '北京', cityName: '' }],
    ['杭州市', '西湖区', { provinceName: '', cityName: '杭州市' }],
    ['咸阳市', '杨陵区', { provinceName: '', cityName: '杨凌示范区' }],
    ['吐鲁番地区', '', { provinceName: '', cityName: '吐鲁番市' }],
  ])('of %s %s is asked for as the server knows the place', async (city, district, expected) => {
    // Kept before the spy is set, because a call of fetch inside the mock would end in the mock
    // itself.
    const real = globalThis.fetch
    let query = new URLSearchParams()
    vi.spyOn(globalThis, 'fetch').mockImplementation((address, init) => {
      const url = new URL(String(address), 'http://localhost')
      // The lookup of the place is the one answer made up here; other requests go on to the demo
      // server, and the query for hospitals is noted on its way.
      if (url.pathname.endsWith('/map/place')) return Promise.resolve(Response.json({ city, district }))
      if (url.search.includes('querySurroundingHospital')) query = url.searchParams
      return real(address, init)
    })
    await openList()
    // An absent provinceName counts as empty, but cityName must be in the query even when it is
    // empty, as null would not equal ''.
    expect({ provinceName: query.get('provinceName') ?? '', cityName: query.get('cityName') }).toEqual(
      expected,
    )
  })

  it('without a position says so and leads home', async () => {
    locate(null)
    await openList()
    expect(overlays().popup?.spec.content).toBe('当前没有获取到您的定位信息，请进行其他操作!')
    // Checks the screen behind as well: were the list still there, going back would enter it and
    // fail again.
    expect([app.router.name, app.router.behind]).not.toContain('surrounding_hospital')
  })

  it.each([
    ['refuse', 'refused'],
    ['fail', 'failed'],
  ] as const)(
    'that a server does not give (%s) can be asked for again; a known one stays',
    async (how, state) => {
      // Three rounds: a fault with nothing known gives the failure state, a refresh without the
      // fault brings the rows, and a second fault leaves these on show.
      setFault('querySurroundingHospital', how)
      const list = await openList()
      expect(list.status.state).toBe(state)
      setFault('querySurroundingHospital', null)
      list.refresh()
      await app.pass()
      setFault('querySurroundingHospital', how)
      list.refresh()
      await app.pass()
      // Ready in spite of the fault, with the six rows of the round before.
      expect([list.status.state, list.nearbyhospitalinfo.length]).toEqual(['ready', 6])
    },
  )

  it('leads to the home tab of a hospital, and from there back', async () => {
    await choose('北京澄湖医院')
    expect([app.router.name, currentId(), stored('hospitalType')]).toEqual([HOME, '2101', { type: '1' }])
    const home = app.get('HospitalService').ctrlScope as HospitalController
    // Coming from the list gives the home tab a way back; it must be there now and be null at the
    // end, once the list was left by the usual back.
    home.goBack!()
    expect(app.router.name).toBe('surrounding_hospital')
    await app.pass()
    app.router.back()
    await app.pass()
    expect([app.router.name, home.goBack]).toEqual([HOME, null])
  })

  it('gives a hospital to the map, which leads there', async () => {
    const list = await openList()
    list.detailMap()
    const map = await open<DetailMapController>('detail_map')
    // Five points for a list of six: 北京听蝉康复门诊部 has no place and is left out.
    expect([map.pointList.length, map.myPoint]).toEqual([5, await currentPoint()])
    map.openWay(map.pointList.find(({ id }) => id === '2102')!)
    const way = await open<OutNavigationController>('navigation_out')
    expect(way.hospital).toMatchObject({
      id: '2102',
      name: map.pointList.find(({ id }) => id === '2102')!.name,
    })
  })
})

describe('a clinic', () => {
  it('is the current hospital until the home tab is entered, also after another clinic', async () => {
    await choose('小满口腔')
    // Back to the list, so the second clinic is chosen while the first is still the current
    // hospital.
    app.router.back()
    await choose('社区卫生')
    expect([app.router.name, currentId(), stored('hospitalType')]).toEqual([
      'homeClinic',
      '2191',
      { type: '0' },
    ])
    // The hospital put aside must still be 2201, not the first clinic; otherwise the home tab
    // would bring back a clinic.
    expect(stored('oldHospitalInfo')).toMatchObject({ id: '2201' })
    await open(HOME)
    expect([currentId(), stored('hospitalType')]).toEqual(['2201', { type: '1' }])

    // Who comes back to it visits it again.
    await choose('社区卫生')
    expect([app.router.name, currentId(), stored('hospitalType')]).toEqual([
      'homeClinic',
      '2191',
      { type: '0' },
    ])
  })

  // Each row turns the known clinic into another form that openIn must accept: the type as the
  // number 0, or the bare id in place of a row.
  it.each([
    ['whose kind comes as a number', (row: HospitalRow) => ({ ...row, HOSPITAL_TYPE: 0 })],
    ['that is known by its id only', ({ HOSPITAL_ID }: HospitalRow) => HOSPITAL_ID],
  ])('%s is visited, too', async (_, named) => {
    const clinic = await choose('社区卫生')
    // The home tab ends the first visit, so 2191 below can come from the call of openIn alone.
    await open(HOME)
    app.get('HospitalSwitchService').openIn(named(clinic.clinicInfo!), () => {})
    await app.pass(1000)
    expect(currentId()).toBe('2191')
    // The app is still on the home tab, as the callback above leads nowhere; the detour lets that
    // tab be entered anew, which ends the visit.
    await app.go('set_up')
    await open(HOME)
    expect(currentId()).toBe('2201')
  })

  it.each(['refuse', 'fail'] as const)('that does not open (%s) changes nothing', async (how) => {
    await openList()
    // The fault hits the opening and not the query for the list, so the clinic can still be
    // chosen.
    setFault('queryHosConfig', how)
    await choose('小满口腔')
    expect([app.router.name, currentId()]).toEqual(['surrounding_hospital', '2201'])
    // The type is checked apart from the id, since a '0' left behind would make the own hospital
    // pass for a clinic.
    expect(stored<{ type: string }>('hospitalType')?.type).not.toBe('0')
  })

  it('that is closed leaves the hospital before it', async () => {
    // Two moments are checked, right after the choice and after the home tab, so a late change of
    // hospital would show, too.
    await choose('松针中医')
    expect(currentId()).toBe('2201')
    await open(HOME)
    expect(currentId()).toBe('2201')
  })

  it('puts what it lacks last, and the featured department forward', async () => {
    const clinic = await choose('社区卫生')
    const codes = clinic.sudokuDataList.map(({ elementCode }) => elementCode)
    // The two ends of the row are compared, which leaves the order in between open.
    expect([codes[0], codes[1], codes[codes.length - 1]]).toEqual([
      'doctorConsult',
      'appointment',
      'networkClinic',
    ])
    expect(codes).not.toContain('hospitalIntroduce')
    expect(clinic.shownModules).toHaveLength(4)
    const names = clinic.clinicDept.map(({ DEPT_NAME }) => DEPT_NAME)
    expect(names.slice(-2)).toEqual(['中医科', '预防接种门诊'])
    // Neither order nor further kinds matter here, as long as these three occur.
    expect(clinic.clinicDept.map((row) => clinic.kindOf(row))).toEqual(
      expect.arrayContaining(['8', '13', '19']),
    )

    clinic.fowardPage(clinic.clinicDept[0])
    // The department travels twice, as a parameter of the screen and in storage, and both must
    // name the same one.
    expect(app.router.opened('appointment_doctor')).toEqual({ SELECT_DEPTGROUPDATA: clinic.clinicDept[0] })
    expect(stored('deptInfo')).toMatchObject({ DEPT_CODE: clinic.clinicDept[0].DEPT_CODE })
  })

  it('with a single department shows its doctors', async () => {
    const clinic = await choose('小满口腔')
    const { list } = clinic
    expect(list.found.map(({ status }) => status)).toEqual(['有号', '暂不可约', '无号'])
    const row = list.found[1]
    // Turned into a number first, since + 1 on a text would append a digit.
    const followers = Number(row.doctor.CARE_COUNT)
    clinic.showDoctorInfo(row)
    const { doctorInfo, onCare } = app.router.opened('doctor_info')
    expect(doctorInfo?.DEPT_NAME).toBe('口腔科')
    // Called by hand in place of the doctor's screen. The list is read anew afterwards, so it is
    // the row on show that must have gone up by one.
    onCare?.(1)
    expect(list.found[1].doctor.CARE_COUNT).toBe(followers + 1)
  })
})

it('who logs in for a reminder at a clinic is back there, and keeps the own hospital', async () => {
  const clinic = await choose('小满口腔')
  // Nobody is logged in yet, so asking for a reminder leads to the login first and has to be taken
  // up again afterwards.
  clinic.list.hidRemind(clinic.clinicDept[0])
  await app.pass()
  expect(app.router.name).toBe('login')
  const login = app.get('LoginService')
  login.doLogin({ user: '13800138000', pwd: 'demo123' }, () => login.afterLogin())
  // What follows the login comes in several steps, one request leading to the next, so time is
  // passed three times.
  for (let step = 0; step < 3; step++) await app.pass(1000)
  // Taken from the router again, as the scope from before the login need not be the one shown now.
  const { list } = app.router.shown!.scope as HomeClinicController
  expect([app.router.name, currentId(), list.isReminded]).toEqual(['homeClinic', '2192', true])
  // The account keeps 2101 while the clinic 2192 is current: the visit must not be written to the
  // user's record.
  expect(accountByPhone('13800138000')?.record.HOSPITAL_ID).toBe('2101')
})

it('the plain list leads to bookings of a near hospital and home to a recommended one', async () => {
  const list = await open<NearbyHospitalController>('nearby_hospital')
  const { NEARBY, RECOMMEND } = list.nearby.nearbyHospitalData!
  list.selectNearHospital(NEARBY.find(({ HOSPITAL_ID }) => HOSPITAL_ID === '2101')!)
  await app.pass()
  expect([app.router.name, currentId()]).toEqual(['appointment', '2101'])
  // The choice before led to the bookings, so the list is opened once more.
  const again = await open<NearbyHospitalController>('nearby_hospital')
  // A clinic that was chosen here is more than a visit.
  again.selectRemHospital({ ...RECOMMEND[0], HOSPITAL_TYPE: '0' })
  await app.pass()
  // Though the type is '0', the way leads to the home tab and not to homeClinic, and the clinic
  // stays the current hospital there.
  expect([app.router.name, currentId()]).toEqual([HOME, RECOMMEND[0].HOSPITAL_ID])
})
