/*
 * Follows openBookingIn through hospitals that take bookings, take none, are closed or are
 * unknown, and through a lost connection. Each test begins in a new app with 2101 as the current
 * hospital. The outcome is read from the current hospital, the toast and two spies, one for
 * opening and one for staying.
 */
import { setFault } from '@demo/core/operations'
import { hospitalOf } from '@demo/world/hospitals'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { HospitalInfo } from '@/common/records'
import type { HospitalSwitchService } from './HospitalSwitchService'

const [BEIJING, CLOSED, HANGZHOU, WITHOUT_BOOKING] = ['2101', '2102', '2201', '2301']

let app: ReturnType<typeof startTestApp>
let hospitals: HospitalSwitchService
const open = vi.fn()
const stay = vi.fn()
const current = () =>
  app.get('CacheServiceBus').getStorageCache().get<HospitalInfo>(CACHE_CONSTANTS.STORAGE_CACHE.HOSPITAL_INFO)
const toast = () => app.get('Overlays').toast?.content

beforeEach(async () => {
  // The spies outlive a test, unlike the app, so their counts would otherwise add up.
  open.mockClear()
  stay.mockClear()
  app = startTestApp()
  hospitals = app.get('HospitalSwitchService')
  hospitals.openIn(hospitalOf(BEIJING)!.row, () => {})
  await app.pass()
})

describe('a page of bookings', () => {
  // The columns are the id asked for, the hospital current afterwards, the openings per tap and
  // the toast. A hospital without bookings still becomes the current one; a closed or unknown one
  // leaves 2101 in place.
  it.each([
    ['of the current hospital', BEIJING, BEIJING, 1, undefined],
    ['of no hospital', undefined, BEIJING, 1, undefined],
    ['of another one', HANGZHOU, HANGZHOU, 1, undefined],
    [
      'of one without bookings',
      WITHOUT_BOOKING,
      WITHOUT_BOOKING,
      0,
      '本院暂未开通手机挂号，请到门诊一楼窗口挂号',
    ],
    ['of a closed one', CLOSED, BEIJING, 0, hospitalOf(CLOSED)!.closed],
    ['of one that nobody knows', '9', BEIJING, 0, '暂时无法办理，请稍后再试'],
  ])('%s', async (_, id, shown, opened, message) => {
    // What was refused once is refused when it is tapped again.
    for (let tap = 1; tap <= 2; tap++) {
      hospitals.openBookingIn(id, open, stay)
      await app.pass()
      // After the second tap an opening case has 2 calls and a refused one still 0.
      expect([current()?.id, open.mock.calls.length, toast()]).toEqual([shown, opened * tap, message])
      expect(stay).toHaveBeenCalledTimes(opened ? 0 : tap)
    }
  })

  it('opens nothing on a screen that was entered meanwhile, nor changes its hospital', async () => {
    // A row needs no lookup by id and goes straight to the selection, which is still unanswered
    // when the next line leaves.
    hospitals.openBookingIn(hospitalOf(HANGZHOU)!.row, open, stay)
    app.router.go('set_up')
    await app.pass()
    expect([current()?.id, open.mock.calls.length, stay.mock.calls.length]).toEqual([BEIJING, 0, 0])
  })

  it('says so when the network fails', async () => {
    setFault('queryRegistJumpInfo', 'fail')
    // An id is passed because only that takes the lookup that fails here.
    hospitals.openBookingIn(HANGZHOU, open, stay)
    await app.pass(500)
    const calls = [open.mock.calls.length, stay.mock.calls.length]
    expect([toast(), ...calls]).toEqual(['加载失败，似乎网络出问题了！', 0, 1])
  })
})
