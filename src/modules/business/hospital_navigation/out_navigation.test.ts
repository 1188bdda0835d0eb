/*
 * Drives the navigation to a hospital through a test app, first with globals that imitate an iOS
 * or Android shell, then on the app's own route page, where no `device` is set. `start` stores
 * hospital 2101 as the current one and goes to the home state, so a state other than `HOME`
 * afterwards means that the service has moved the app. Globals and the position are put in place
 * before `start`, and `app.pass` lets pending answers arrive before the checks.
 */
import { setFault } from '@demo/core/operations'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { OutNavigationController } from './OutNavigationController'

/**
 * In the same city as hospital 2101, which the Android case below places at 39.9275, 116.4571;
 * `HANGZHOU` is far enough away to bring up the question about another city.
 */
const BEIJING = { latitude: 39.92, longitude: 116.44 }
const HANGZHOU = { latitude: 30.26, longitude: 120.13 }
const HOME = 'home->MAIN_TAB'

const start = async () => {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101', name: '北京澄湖医院' } } })
  await app.go(HOME)
  return { app, service: app.get('OutNavigationService'), overlays: app.get('Overlays') }
}
function locate(point: typeof BEIJING | null) {
  // Answers within the call itself. Without a point the error callback gets an empty object, so
  // the code under test cannot lean on an error code or message.
  const getCurrentPosition: Geolocation['getCurrentPosition'] = (onPosition, onError) =>
    point ? onPosition({ coords: point } as GeolocationPosition) : onError?.({} as GeolocationPositionError)
  vi.spyOn(navigator, 'geolocation', 'get').mockReturnValue({ getCurrentPosition } as Geolocation)
}
afterEach(() => {
  // Two kinds of replacement need two calls: the first gives back the `geolocation` getter, the
  // second takes away `device`, `map` and `bdlocation`.
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

describe('in the shell', () => {
  it('of iOS the shell shows the hospital, or says that it cannot', async () => {
    const showMap = vi.fn()
    vi.stubGlobal('device', { platform: 'iOS' })
    vi.stubGlobal('map', { showMap, getCityCode: vi.fn() })
    const { app, service, overlays } = await start()
    service.openNavigationOut('2201')
    await app.pass()
    // The second argument is the failure callback and the third the point, longitude first; the
    // Android shell below gets latitude first.
    const [, onFail, point] = showMap.mock.calls[0]
    expect([point, app.router.name]).toEqual([[120.1622, 30.2508], HOME])
    // The failure is reported by hand, after the check that the app has stayed at home.
    onFail()
    expect(overlays.popup?.spec.content).toBe('院外导航失败！')
  })

  // The second column is what `startNavigation` replies, with null for its failure callback. Only
  // 'done' keeps the app at home; 'JSMap' and a failure both lead to the app's own route page.
  it.each([
    ['a map app', 'done', HOME],
    ['no map app', 'JSMap', 'navigation_out'],
    ['a failing one', null, 'navigation_out'],
  ])('of Android with %s', async (_, answer, state) => {
    const bdlocation = {
      getCurrentPosition: vi.fn((onPosition) => onPosition({ ...BEIJING, city: '北京市' })),
      startNavigation: vi.fn((onReply, onFail) => (answer ? onReply(answer) : onFail())),
    }
    vi.stubGlobal('device', { platform: 'Android' })
    vi.stubGlobal('bdlocation', bdlocation)
    const { app, service } = await start()
    service.openNavigationOut()
    await app.pass()
    // Start and destination in one flat list: the first two numbers are the position that
    // `bdlocation` gave, the last two the place of the current hospital, since no id is passed.
    const points = [39.92, 116.44, 39.9275, 116.4571]
    expect(bdlocation.startNavigation).toHaveBeenCalledWith(expect.anything(), expect.anything(), points)
    expect(app.router.name).toBe(state)
  })

  it('a hospital without a place is said to have none', async () => {
    vi.stubGlobal('device', { platform: 'iOS' })
    // There is no `showMap` here, so the toast has to come without the map being opened.
    vi.stubGlobal('map', { getCityCode: vi.fn() })
    const { app, service, overlays } = await start()
    service.openNavigationOut('2194')
    await app.pass()
    expect(overlays.toast?.content).toBe('暂无该医院的位置信息')
  })
})

describe('the route page', () => {
  const open = async (hospitalId?: string) => {
    const { app, service, overlays } = await start()
    service.openNavigationOut(hospitalId)
    await app.pass()
    // The service call does not hand out the page's controller, so it is fetched by going to the
    // state; the second `pass` leaves time for position and route.
    const screen = await app.go<OutNavigationController>('navigation_out')
    await app.pass()
    return { app, overlays, screen }
  }

  it('leads to the current hospital', async () => {
    locate(BEIJING)
    const { screen } = await open()
    // Way 0 is preselected within a city and goes by bus (公交); `findByFoot` moves the selection to
    // 1.
    expect([screen.hospital?.name, screen.selected]).toEqual(['北京澄湖医院', 0])
    expect(screen.route?.steps[1]).toContain('公交')
    await screen.findByFoot()
    expect([screen.selected, screen.route?.steps[0]]).toEqual([1, expect.stringContaining('沿云杉路')])
  })

  it.each([true, false])('asks before it leads to another city: %s', async (isOk) => {
    locate(HANGZHOU)
    const { app, overlays, screen } = await open()
    expect(overlays.popup?.spec.content).toContain('不在同一个城市')
    // True confirms and keeps the page, with way 2 selected and the buttons hidden; false leads
    // back home, where there is no route to check.
    overlays.closePopup(isOk)
    await app.pass()
    expect(app.router.name).toBe(isOk ? 'navigation_out' : HOME)
    if (isOk) expect([screen.selected, screen.isShowBtns, !!screen.route]).toEqual([2, false, true])
  })

  it('a way that is not found leaves the others to choose from', async () => {
    locate(BEIJING)
    const { app, overlays, screen } = await open()
    // Set after the page has opened, so the first search is not hit and just the two below are
    // refused.
    setFault('map/route', 'refuse')
    for (const [way, isShow] of [
      [0, false],
      [2, true],
    ] as const) {
      // Both rounds expect the same text, so a toast left from the first would let the second pass
      // without one of its own.
      overlays.toast = null
      void screen.find(way)
      await app.pass()
      expect([overlays.toast, screen.isShow, screen.isShowBtns]).toEqual([
        expect.objectContaining({ content: '导航失败，请选择其他方式' }),
        isShow,
        true,
      ])
    }
  })

  it('without a position says so; hospitals near it cannot be looked for', async () => {
    locate(null)
    // The id given here wins over the stored hospital 2101, and the hospital is known even though
    // the position is not.
    const { overlays, screen } = await open('2201')
    expect([screen.hospital?.name, screen.status.text]).toEqual([
      '杭州云麓医院（湖滨院区）',
      '没有找到您的位置，请打开定位后重试',
    ])
    await screen.onNearByTap()
    expect([overlays.toast?.content, screen.isShow, screen.places]).toEqual([
      '导航失败，请选择其他方式',
      false,
      null,
    ])
  })

  it('shows the hospitals around the user and leads back to the route', async () => {
    locate(BEIJING)
    const { app, screen } = await open()
    await screen.onNearByTap()
    expect(screen.points.map(({ name }) => name)).toContain('柳荫街道医院')
    screen.onShowRouteTap()
    await app.pass()
    // The points of the surrounding hospitals have given way to a single one, and route and
    // buttons are back.
    expect([screen.points.length, !!screen.route, screen.isShowBtns]).toEqual([1, true, true])
  })
})
