/*
 * Drives a started test app through its router and services and checks what the home tab then
 * shows: the current hospital, the notices over the tab, the target of a scanned code and the
 * resting place of a floating button. Cases seed the storage through `stored`, open the tab with
 * `start`, then alternate `app.go` or a service call with `app.pass`, which lets time go by before
 * the state is read. Server trouble is set per operation with `setFault`, so a case can load
 * normally first and fail later. Caches are written directly where a case needs a login or a
 * clinic visit as its starting point.
 */
import { accounts } from '@demo/world/accounts'
import { hospitalOf } from '@demo/world/hospitals'
import { setFault } from '@demo/core/operations'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { HospitalInfo } from '@/common/records'
import type { GuideWindowNotice } from '../home/NoticeCenterService'
import { FloatingButton } from './FloatingButton'
import type { HospitalController } from './HospitalController'

const HOME = 'home->MAIN_TAB'
/**
 * The ids must exist in the demo world: `stored` reads the row of a hospital without checking that
 * there is one.
 */
const [BEIJING, HANGZHOU, NINGBO] = ['2101', '2201', '2301']

/**
 * Turns a demo row into the record the app keeps in its storage. `more` is spread last, so a case
 * can override a field, as with `level: ''` for a record that has gone stale.
 */
function stored(id: string, more: Partial<HospitalInfo> = {}): HospitalInfo {
  const row = hospitalOf(id)!.row
  return {
    id,
    name: row.HOSPITAL_NAME,
    address: row.MAILING_ADDRESS!,
    provinceCode: row.PROVINCE_CODE,
    provinceName: row.PROVINCE_NAME,
    cityCode: row.CITY_CODE,
    cityName: row.CITY_NAME,
    level: row.HOSPITAL_LEVEL,
    mainPageFlag: '1',
    ...more,
  }
}

async function start(options: Parameters<typeof startTestApp>[0] = {}) {
  const app = startTestApp(options)
  const asked: string[] = []
  // The wrapper is put on after the app has started and before the tab opens: it passes each call
  // on to the fetch in place by then, and the requests of the first opening are already counted.
  const send = globalThis.fetch
  globalThis.fetch = (input, init) => {
    // A request without `op` is kept as an empty text, which no count matches.
    asked.push(new URL(String(input)).searchParams.get('op') ?? '')
    return send(input, init)
  }
  const home = await app.go<HospitalController>(HOME)
  await app.pass()
  const storage = app.get('CacheServiceBus').getStorageCache()
  // A function, not a number, so that each call counts the requests made up to that moment.
  const syncs = () => asked.filter((op) => op === 'queryHosConfig').length
  return { app, home, storage, syncs }
}
afterEach(() => void vi.restoreAllMocks())

describe('the home tab', () => {
  it('shows the stored hospital, brings it up to date once and follows every switch', async () => {
    // An old record without a level, of a hospital that has moved.
    const hospitalInfo = stored(BEIJING, { level: '', advs: [{ url: 'old.jpg' }] })
    // The stored record has no level and one picture. The level and the three slides expected
    // below can therefore come only from the update, not from the storage.
    const { app, home, syncs } = await start({ stored: { hospitalInfo } })
    expect(home.hospital).toMatchObject({ name: '北京澄湖医院', level: '三级甲等' })
    expect(home.slideboxData).toHaveLength(3)
    expect(syncs()).toBe(1)

    await app.go('hospital_selector')
    app.get('HospitalSelectorService').selectHospitalById(NINGBO)
    await app.pass()
    // The tab's controller outlives the visit to the selector, so the new hospital has to reach an
    // existing object; nothing set up only in a constructor would show it.
    const again = await app.go<HospitalController>(HOME)
    expect(again).toBe(home)
    expect(home.hospital?.name).toBe('宁波听潮中医院')
    expect(home.sudokuData.map(({ name }) => name)).toContain('报告查询')
    // One request for the first opening and one for the switch: coming back to the tab must not
    // add a third.
    expect(syncs()).toBe(2)

    // A login switches while the tab is shown.
    app.get('HospitalSelectorService').selectHospitalById(HANGZHOU)
    // No navigation happens here, so the tab must follow the change by itself.
    await app.pass()
    expect(home.hospital?.id).toBe(HANGZHOU)
  })

  it('ends the pull to refresh, whatever came of it', async () => {
    const { app, home } = await start({ stored: { hospitalInfo: stored(BEIJING) } })
    // Set only after `start`, so the first load has succeeded and there is a hospital to keep.
    setFault('queryHosConfig', 'fail')
    // Raised by hand because `refresh` is called directly here, without the gesture. The failed
    // request must still lower it and leave the hospital as it was.
    home.isRefreshing = true
    home.refresh()
    await app.pass()
    expect(home.isRefreshing).toBe(false)
    expect(home.hospital?.id).toBe(BEIJING)
  })

  // With a record of the earlier hospital the tab returns to it. With null there is nothing to
  // return to, so the stored hospital stays.
  it.each([
    [stored(BEIJING), BEIJING],
    [null, HANGZHOU],
  ])('comes back from a clinic to the hospital before it: %o', async (oldHospitalInfo, expected) => {
    const hospitalType = { type: '0' }
    const oldHomeData = { rights: hospitalOf(BEIJING)!.rights.slice(0, 3) }
    const { home, storage } = await start({
      stored: { hospitalInfo: stored(HANGZHOU), hospitalType, oldHospitalInfo, oldHomeData },
    })
    expect(home.hospital?.id).toBe(expected)
    // True of both rows: `leaveClinic` sets the type to 1 before it looks for the earlier
    // hospital, so a missing record does not leave the visit open.
    expect(storage.get('hospitalType')).toEqual({ type: '1' })
  })

  it.each([HOME, 'health->MAIN_TAB'])(
    '%s brings back the hospital and its card after a clinic',
    async (tab) => {
      const { app, storage } = await start({ stored: { hospitalInfo: stored(BEIJING) } })
      const memory = app.get('CacheServiceBus').getMemoryCache()
      memory.set('currentUserRecord', accounts.value[0].record)
      // Has to be saved before the switch below overwrites `hospitalInfo`.
      storage.set('oldHospitalInfo', storage.get('hospitalInfo'))
      await app.go('hospital_selector')
      app.get('HospitalSelectorService').selectHospitalById(HANGZHOU)
      await app.pass()
      expect(memory.get('currentCardInfo')).toMatchObject({ CARD_NO: '3300815226' })
      // Only this makes the switch count as a visit to a clinic; without type 0 `leaveClinic`
      // returns at once and the second hospital would stay.
      storage.set('hospitalType', { type: '0' })
      await app.go(tab)
      await app.pass()
      expect(app.get('Current').hospital.id).toBe(BEIJING)
      // The card belongs to a hospital, so bringing back the hospital alone is not enough: the
      // number must differ from the one seen at the clinic.
      expect(memory.get('currentCardInfo')).toMatchObject({ CARD_NO: '0010026718' })
    },
  )

  it.each([
    ['queryHosConfig', 'fail'],
    ['queryHosConfig', 'refuse'],
    ['queryHosConfig', 'hang'],
    ['queryCustomPatient', 'fail'],
    ['queryCustomPatient', 'refuse'],
  ] as const)('a look at a clinic takes nobody’s card away, though %s ends by: %s', async (op, fault) => {
    const { app, storage } = await start({ stored: { hospitalInfo: stored(BEIJING) } })
    const memory = app.get('CacheServiceBus').getMemoryCache()
    memory.set('currentUserRecord', accounts.value[0].record)
    memory.set('isLogin', true)
    // Chosen while logged in and before any fault is set, so that the card is there to be lost.
    app.get('HospitalSelectorService').selectHospitalById(BEIJING)
    await app.pass()
    // Leaves the tab, so that going to it below is a real return and not a stay.
    await app.go('set_up')
    storage.set('oldHospitalInfo', storage.get('hospitalInfo'))
    storage.set('hospitalType', { type: '0' })
    setFault(op, fault)
    await app.go(HOME)
    // Time is in milliseconds. With `hang` no answer comes, so the case goes on after half a
    // second instead of waiting for one.
    await app.pass(500)
    // Lifted before the card is asked for: what counts is the state left behind, not a fault that
    // still lasts.
    setFault(op, null)
    const show = vi.fn()
    app.get('QrCodeService').withCard(show)
    await app.pass()
    // The callback ran once and no popup asks the user for anything.
    expect([show.mock.calls.length, app.get('Overlays').popup]).toEqual([1, null])
  })

  it('tries again to show the hospital that the address names', async () => {
    const { app, home } = await start({ stored: { hospitalInfo: stored(BEIJING) } })
    const launch = { hospitalID: NINGBO, businessType: '0' }
    // Put in place only after the tab has opened on the stored hospital, so it is the return to
    // the tab that must read it.
    app.get('CacheServiceBus').getMemoryCache().set('urlInfoParams', launch)
    await app.go('hospital_selector')
    await app.go(HOME)
    await app.pass()
    expect(home.hospital?.id).toBe(NINGBO)
  })
})

describe('notices', () => {
  const notice = (fields: Partial<GuideWindowNotice>): GuideWindowNotice => ({
    ...{ MESSAGE_ID: '7', MESSAGE_TYPE: '1', MESSAGE_DESCRIPTION: '', CREATE_DATE: '2026-01-02 03:04:05' },
    ...fields,
  })

  it('count down by the clock', async () => {
    const { app, home } = await start()
    const { notices } = home.news!
    const rows = [
      notice({ COUNTDOWN_FLAG: '1', COUNT_DOWN: 3725 }),
      notice({ COUNTDOWN_FLAG: '1', COUNT_DOWN: 3 }),
      notice({ COUNTDOWN_FLAG: '0', COUNT_DOWN: 60 }),
    ]
    // Reads the rows anew on each call, so the same function serves before and after the wait.
    const times = () => notices.rows.map((row) => notices.timeLeft(row))
    app.get('NoticeCenterService').loadNoticeSucess?.({ rows }, true)
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The third row has a number too, but its
    // flag is 0, so it has no time left to show.
    expect(times()).toEqual(['1:02:05', '0:03', undefined])
    expect([notices.isShown, home.noticeNum]).toEqual([true, 3])
    await app.pass(6000)
    // Six seconds later 3719 remain, which is 1:01:59. The row that had 3 stops at zero and does
    // not turn negative.
    expect(times()).toEqual(['1:01:59', '00:00', undefined])

    // Nobody reads them over the shoulder of one who has logged off.
    app.get('CacheServiceBus').getMemoryCache().set('currentUserRecord', accounts.value[0].record)
    app.get('LoginService').loginOff()
    expect([notices.isShown, notices.rows]).toEqual([false, []])
  })

  it('that come too late do not lie over the tab later', async () => {
    const { app, home } = await start({ stored: { hospitalInfo: stored(BEIJING) } })
    const { notices } = home.news!
    // The second round stays on the tab and keeps its notices, which shows that leaving is what
    // hides them in the first.
    for (const isLeft of [true, false]) {
      notices.show()
      if (isLeft) app.router.go('price')
      await app.pass(1000)
      await app.go(HOME)
      expect(notices.isShown).toBe(!isLeft)
    }
  })

  // The link comes as JSON text or as an object. Type 4 is decided by its URL, so unreadable
  // parameters do not matter there, while type 1 needs them. A null state means that the notice
  // leads nowhere.
  it.each([
    ['1', '{"HOSPITAL_ID":"2101","REG_ID":"5"}', '', 'appointment_regist_detil'],
    ['3', { HOSPITAL_ID: '2101', CLINIC_NO: '5' }, '', 'clinic_payment_revise'],
    ['4', 'no JSON', 'VUMH.view.report.LabInfo', 'report_multiple'],
    ['4', '{}', 'VUMH.view.other', null],
    ['7', '{"ORDER_NO":"5"}', '', 'paid_record'],
    ['1', 'no JSON', '', null],
    ['1', undefined, '', null],
    ['9', '{}', '', null],
  ])('of type %s with the link %s %s lead to %s', async (MESSAGE_TYPE, URL_PARAMETER, URL, state) => {
    const { app, home } = await start({ stored: { hospitalInfo: stored(BEIJING) } })
    // Replaced so that no target screen opens; the case needs only the name of the state asked
    // for.
    const go = vi.spyOn(app.router, 'goTo').mockReturnValue(true)
    const row = notice({ MESSAGE_TYPE, URL_PARAMETER, URL })
    // `linkOf` decides whether a link is offered, `noticeLookMore` follows it, and the two must
    // agree for each row.
    expect(!!home.news!.notices.linkOf(row)).toBe(!!state)
    home.news!.notices.noticeLookMore(row)
    await app.pass()
    expect(go.mock.calls.map(([name]) => name)).toEqual(state ? [state] : [])
  })
})

describe('a scanned code', () => {
  const REFUSED = '安全起见，不支持第三方链接!'
  // An address needs both a code and the known flag, and JSON needs the known type. The text
  // `null` is valid JSON without any fields, so reading a type from it must not throw.
  it.each([
    ['https://shop.invalid/?code=12&flag=drugstore', 'my_prescription'],
    ['https://shop.invalid/?code=&flag=drugstore', REFUSED],
    ['https://shop.invalid/?code=12&flag=other', REFUSED],
    ['https://shop.invalid/', REFUSED],
    ['{"type":"JOIN_GROUP","tid":"66"}', 'group_details'],
    ['{"type":"OTHER"}', REFUSED],
    ['null', REFUSED],
  ])('%s → %s', async (text, expected) => {
    vi.stubGlobal('device', { platform: 'Android' })
    // Hands the text over at once, as if the code had been read the moment the scanner opened.
    vi.stubGlobal('scanning', { scann: (onText: (text: string) => void) => onText(text) })
    const { app, home } = await start({ stored: { hospitalInfo: stored(BEIJING) } })
    const [{ record, patients }] = accounts.value
    const memory = app.get('CacheServiceBus').getMemoryCache()
    memory.set('currentUserRecord', record)
    memory.set('isLogin', true)
    memory.set('currentCustomPatient', patients[0])
    home.goScan()
    await app.pass()
    // A refusal shows up as a toast and a success as the name of the new screen, so one expected
    // text covers both.
    expect(app.get('Overlays').toast?.content ?? app.router.name).toBe(expected)
    // `restoreAllMocks` does not undo stubbed globals, so the case takes them back itself.
    vi.unstubAllGlobals()
  })
})

it('a button over the tab comes to rest at an edge, in reach, and stays there', async () => {
  await start()
  const make = () => new FloatingButton('bellPosition', { width: 40, height: 44 }, 'left')
  const button = make()
  button.restAt(430)
  const at = (clientX: number, clientY: number) => ({ clientX, clientY }) as PointerEvent
  expect([button.left, button.top, button.side]).toEqual([0, 430, 'left'])
  button.press(at(20, 440))
  // A move of 3 by 1 pixels is still a tap: the button stays at its edge and is not marked as
  // dragged.
  button.drag(at(23, 441))
  button.leave()
  expect([button.left, button.isDragged]).toEqual([0, false])
  button.press(at(20, 440))
  button.drag(at(innerWidth / 2 + 60, 5))
  button.leave()
  // Let go right of the middle, the button goes to the right edge: 768 - 40 = 728 on a wide
  // window, where the app is 768 wide, else the window's width less 40. A pointer at height 5
  // would put it too high, so it stops at 44.
  const place = [innerWidth > 768 ? 728 : innerWidth - 40, 44]
  expect([button.left, button.top]).toEqual(place)
  // A second button with the same key takes the saved place, and the 430 it is offered no longer
  // counts.
  const next = make()
  next.restAt(430)
  expect([next.left, next.top]).toEqual(place)
})
