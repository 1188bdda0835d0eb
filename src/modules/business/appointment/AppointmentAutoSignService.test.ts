import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import type { HospitalService } from '@/modules/business/hospital/HospitalService'
import type { OnDone, OnFail, Position } from '@/screen_framework/plugins'
import type { VumoBDMapService } from '@/vumo_framework/device/VumoBDMapService'
import { VumoCacheService } from '@/vumo_framework/VumoCacheService'
import { AppointmentAutoSignService } from './AppointmentAutoSignService'

const caches = new VumoCacheService()
let sent: ConnectOptions['params'][]
let settings: Record<string, string | number>
let locate: (onPosition: OnDone<Position>, onFail: OnFail) => void

const service = new AppointmentAutoSignService(
  { connect: ({ params }: ConnectOptions) => sent.push(params) } as unknown as HttpServiceBus,
  caches,
  {
    getParamValueByName: (_id: string, _names: string, onReply: (reply: object) => void) =>
      onReply({ success: true, data: settings }),
  } as unknown as HospitalService,
  {
    getCurrentPosition: (...callbacks: Parameters<typeof locate>) => locate(...callbacks),
  } as VumoBDMapService,
)

beforeEach(() => {
  vi.stubGlobal('device', { platform: 'Android' })
  sent = []
  settings = { IS_SIGN: '1', IS_TOHOSPITAL: '1', SIGN_RANGE: '120,30-112' }
  locate = (onPosition) => onPosition({ latitude: 30.001, longitude: 120 })
  caches.getStorageCache().set('hospitalInfo', { id: '2001' })
  caches.getMemoryCache().set('currentCustomPatient', { USER_VS_ID: 'p1' })
})
afterEach(() => vi.unstubAllGlobals())

it('checks the patient in inside the range only', () => {
  service.autoSign()
  expect(sent).toEqual([{ op: 'appointSignActionC', HOSPITAL_ID: '2001' }])

  settings.SIGN_RANGE = '120,30-111'
  service.autoSign()
  expect(sent[1]).toMatchObject({ FAIL_TYPE: 3, DISTANCE: 111.3195, SIGN_RANGE: '111', USER_LAT: 30.001 })
})

it.each([
  ['a hospital without check-in', { IS_SIGN: '0' }],
  ['one without check-in on arrival', { IS_TOHOSPITAL: '0' }],
  ['a range without radius', { SIGN_RANGE: '120,30' }],
  ['a range with half a place', { SIGN_RANGE: '120-112' }],
])('asks %s for nothing', (_, change) => {
  Object.assign(settings, change)
  service.autoSign()
  expect(sent).toEqual([])
})

it('tells the server when the phone may not be located', () => {
  locate = (_, onFail) => onFail()
  service.autoSign()
  expect(sent).toEqual([
    expect.objectContaining({ FAIL_TYPE: 2, FAIL_DETAIL: '未打开定位系统', USER_VS_ID: 'p1' }),
  ])
})

it('never checks in a patient who was chosen while the phone was being located', () => {
  locate = (onPosition) => {
    caches.getMemoryCache().set('currentCustomPatient', { USER_VS_ID: 'p2' })
    onPosition({ latitude: 30.001, longitude: 120 })
  }
  service.autoSign()
  expect(sent).toEqual([])
})

it('has nothing to do without a hospital', () => {
  caches.getStorageCache().set('hospitalInfo', { id: '' })
  expect(service.autoSign()).toBe(false)
})
