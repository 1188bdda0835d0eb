import { setFault } from '@demo/core/operations'
import dayjs from 'dayjs'
import { describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'

const utils = () => startTestApp().get('IMUtilService')

describe('times', () => {
  it.each([
    ['2026-07-01 09:05', '2026-07-01 08:00', '08:00', '08:00'],
    ['2026-07-15 09:05', '2026-07-14 23:59', '昨天 23:59', '昨天'],
    ['2026-07-01 09:05', '2026-06-30 08:00', '6月30日 08:00', '6月30日'],
    ['2026-07-15 09:05', '2025-07-15 09:05', '7月15日 09:05', '25/7/15'],
    ['2026-07-15 09:05', 'undefined', '09:05', '09:05'],
  ])('on %s the time %s reads "%s", of a session "%s"', (now, time, inChat, inSession) => {
    const service = utils()
    vi.setSystemTime(dayjs(now).valueOf())
    const value = time === 'undefined' ? time : dayjs(time).valueOf()
    expect(service.formatCurDate(value)).toBe(inChat)
    expect(service.formatSessionDate(value)).toBe(inSession)
  })

  it.each([
    [0, true],
    [360_000, false],
    [360_001, true],
  ])('a message %i ms after the one before has a time of its own: %s', (apart, isShown) =>
    expect(utils().getShowTimeFlag(1000, 1000 + apart)).toBe(isShown),
  )
})

it('knows web addresses as people write them', () => {
  const { urlValid } = utils()
  const addresses = ['abc.cn', 'https://www.a.com:8080/b/c?d=1', 'a b.cn', 'http://hospital.org/']
  const others = ['ab.cn', 'abc.xyz', 'abc.cn/路', '看 abc.cn', 'javascript:abc.cn', '']
  expect(addresses.filter((text) => !urlValid(text))).toEqual([])
  expect(others.filter((text) => urlValid(text))).toEqual([])
})

it('refuses pictures above 7000 KB, and says so', () => {
  const app = startTestApp()
  const service = app.get('IMUtilService')
  expect(service.validSelectFile({ size: 7_169_023 })).toBe(true)
  expect(service.validSelectFile({ size: 7_169_024 })).toBe(false)
  expect(app.get('Overlays').toast?.content).toBe('图片过大（超过7M）,不允许发送！')
})

it('makes ids of a given length, or in the usual pattern', () => {
  const service = utils()
  expect(service.uuid(9, 2)).toMatch(/^[01]{9}$/)
  expect(service.uuid()).toMatch(/^[\dA-F]{8}-[\dA-F]{4}-4[\dA-F]{3}-[89AB][\dA-F]{3}-[\dA-F]{12}$/)
})

describe('accounts of the doctors’ app', () => {
  async function ask(stored?: object, fault: 'refuse' | null = null) {
    const app = startTestApp({ stored: stored ? { yxLoginInfo: stored } : {} })
    setFault('userManage/user/accountinfo/get/rl', fault)
    const done = vi.fn()
    app.get('IMUtilService').getCrossApplicationId('hvdr7', done)
    await app.pass(1000)
    expect(done).toHaveBeenCalledOnce()
    return [done.mock.calls[0][0], app.get('CacheServiceBus').getStorageCache().get('yxLoginInfo')]
  }
  it('asks for the app once, and keeps the login as it is', async () => {
    expect(await ask({ yxUser: 'hvpa1' })).toEqual([
      'doctor#hvdr7',
      { yxUser: 'hvpa1', doctorAppId: 'doctor' },
    ])
    expect(await ask()).toEqual(['doctor#hvdr7', null])
  })
  it('falls back on the account alone', async () => {
    expect(await ask({ yxUser: 'hvpa1' }, 'refuse')).toEqual(['hvdr7', { yxUser: 'hvpa1' }])
  })
})
