/*
 * Checks the campaign pages through a started app rather than with single mocks: goods lookup,
 * opening a doctor of another hospital, refused phone numbers, goods by tag, the shop window and
 * the way back. Most cases start at hospital 2101, open a screen by its state name and then look
 * at the screen, the router or the overlays.
 */
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { PrecisionMarketingController } from '../precisionMarketing/PrecisionMarketingController'
import type { AdvertisementsController } from './AdvertisementsController'
import type { CrowdFundingController } from './CrowdFundingController'
import { goods, goodsOf } from './goods_catalogue'

it('shows all goods in their order, and none of an unknown category', () => {
  const all = goodsOf('allGoodsInfo')
  // 3 skin, 10 household, 8 bone, 8 mouth and 7 Chinese medicine items make 36, so index 35 is the
  // seventh of the last group.
  expect(all).toHaveLength(36)
  expect([all[0], all[35]]).toEqual([goods.skinGoodsInfo[0], goods.chinaGoodsInfo[6]])
  // Plain objects inherit a property of this name, so a lookup that accepts inherited keys would
  // fail here.
  expect(goodsOf('constructor')).toEqual([])
})

it('a doctor of another hospital opens there', async () => {
  const app = await startAtHospital('2101')
  const screen = await app.go<AdvertisementsController>('advertisements')
  screen.openDoctor(screen.cards.find(({ hospitalId }) => hospitalId === 2201)!)
  // The change of hospital and the navigation need several turns; four passes of 500 give them
  // room.
  for (let step = 0; step < 4; step++) await app.pass(500)
  expect(app.router.name).toBe('doctor_info')
  expect(app.get('Current').hospital.id).toBe('2201')
})

// One number has a space, one has twelve digits and one starts with 2.
it.each(['139 00000001', '139000000011', '23900000001'])('nobody can be called at %s', async (number) => {
  const app = await startAtHospital('2101')
  const screen = await app.go<CrowdFundingController>('crowdFunding')
  // Disease and hospital stay empty, which also shows that the phone is checked before them.
  Object.assign(screen.form, { PATIENT_NAME: '王', PHONE_NUMBER: number })
  screen.submit()
  expect(app.get('Overlays').toast).toMatchObject({ content: '请输入正确的手机号！', field: 'phone' })
})

it('the goods follow the chosen tag', async () => {
  const app = await startAtHospital('2101')
  const screen = await app.go<PrecisionMarketingController>('precisionMarketing', { PM_BUSINESS_ID: '31' })
  await app.pass()
  expect(screen.goods.map(({ name }) => name)).toContain('创可贴')
  screen.tag = 2
  expect(screen.goods).toEqual([])
})

it('the shop behind a picture opens in a window of its own, as it may refuse a frame', async () => {
  const app = await startAtHospital('2101')
  const screen = await app.go<PrecisionMarketingController>('precisionMarketing', { PM_BUSINESS_ID: '31' })
  // The stub keeps a real window from opening and records the address.
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  screen.openPicture({ PIC_GOTO_URL: 'https://shop.example/' })
  expect([open.mock.calls[0]?.[0], app.router.name]).toEqual(['https://shop.example/', 'precisionMarketing'])
})

it.each([
  ['31', false],
  ['99', true],
])('a link to the campaign %s shows a way back: %s', async (BUSINESS_ID, hasBack) => {
  const app = await startAtHospital('2101')
  // Puts the campaign where the parameters of a link are kept, instead of passing it to go().
  app.get('CacheServiceBus').getMemoryCache().set('urlInfoParams', { BUSINESS_ID })
  const screen = await app.go<PrecisionMarketingController>('precisionMarketing')
  await app.pass()
  expect(screen.hasBack).toBe(hasBack)
})
