/*
 * Checks `HomeService` against the demo server: system settings, advert order, the insurance
 * addresses and the notice count. Each test gets a fresh app, and `app.pass()` lets pending
 * replies arrive before anything is asserted.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { beforeEach, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'

let app: ReturnType<typeof startTestApp>
beforeEach(() => void (app = startTestApp()))

it('keeps the addresses that it knows when the system settings are refused', async () => {
  const home = app.get('HomeService')
  home.getNetParams()
  await app.pass()
  const { secureKey } = home
  expect(secureKey).not.toBe('')

  app = startTestApp()
  setFault('querySysParams', 'refuse')
  const again = app.get('HomeService')
  // The second app has a new service whose key is empty, so the known key is put in by hand before
  // the refusal.
  again.secureKey = secureKey
  const onValues = vi.fn()
  again.getNetParams(onValues)
  await app.pass()
  // Leaves out the twelfth value, the health address, which comes from the configuration.
  expect(onValues.mock.calls[0].slice(0, 11)).toEqual([
    ...['0', '0', '', '', '', ''],
    ...['1', '0', 'false', '', ''],
  ])
  expect(again.secureKey).toBe(secureKey)
})

it('puts the app banners first, the last one at the top', () => {
  const banner = 'https://a.demo/?uid=88888889&way=app_banner'
  const addresses = ['https://a.demo/1', banner, undefined, banner]
  const adverts = addresses.map((ADV_LOCAL, at) => ({ ADV_ID: String(at), ADV_URL: 'a.png', ADV_LOCAL }))
  const home = app.get('HomeService')
  // The banners are 1 and 3. Reversed they give 3, 1, and the others follow in their old order: 0,
  // 2.
  expect(home.setHomeAdv(adverts).map(({ id }) => id)).toEqual(['3', '1', '0', '2'])
  expect(home.setHomeAdv([])).toMatchObject([{ url: 'resource/images/ads/default_banner.jpg' }])
})

it('names the user to the insurance partner without letting values change the address', () => {
  const user = { USER_ID: '1', NAME: '陈&x=1', PHONE_NUMBER: '138' }
  const address = app.get('HomeService').getRiskUrl('https://a.demo/?a=1', user)
  // The name comes back whole, with no parameter `x` beside it, and the missing identity number
  // arrives as an empty text.
  expect(Object.fromEntries(new URL(address!).searchParams)).toEqual({
    ...{ a: '1', loginUid: '1', loginName: '陈&x=1' },
    ...{ loginIDType: '01', loginIDNo: '', loginPhone: '138' },
  })
})

it('does not open what a refused reply brings instead of a page', async () => {
  setFault('getInsurancePageUrl', 'refuse')
  app.get('HomeService').openInsurancePage()
  await app.pass()
  expect(app.router.name).toBe('home->MAIN_TAB')
})

it('counts the notices of an account only while it is logged in', async () => {
  const memory = app.get('CacheServiceBus').getMemoryCache()
  const { CURRENT_USER_RECORD, CURRENT_CUSTOM_PATIENT } = CACHE_CONSTANTS.MEMORY_CACHE
  const { record, patients } = accounts.value[0]
  const { USER_ID } = record
  memory.set(CURRENT_CUSTOM_PATIENT, { ...patients[0] })
  const count = async (change?: () => void) => {
    app.get('AppScope').unreadMessageCount = 0
    memory.set(CURRENT_USER_RECORD, { USER_ID })
    app.get('HomeService').loadMessageNum()
    // Runs after the request was sent but before its reply is handled, as when a user logs out in
    // between.
    change?.()
    await app.pass()
    return app.get('AppScope').unreadMessageCount
  }
  expect(await count()).toBeGreaterThan(0)
  expect(await count(() => memory.remove(CURRENT_USER_RECORD))).toBe(0)

  const complain = vi.spyOn(console, 'error').mockImplementation(() => {})
  // A success without data must leave the count at 0 and raise no error.
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('{"success":true}'))
  expect(await count()).toBe(0)
  expect(complain).not.toHaveBeenCalled()
  vi.restoreAllMocks()
})
