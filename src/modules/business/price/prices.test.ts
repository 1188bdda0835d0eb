/*
 * Tests the price screens through a started app with a demo server behind it. A helper opens the
 * list for a stored hospital, and each test then calls the controller as the page would and lets
 * the app settle before it looks at the result. Covered are paging, searching, going back, the
 * detail screen and a refused search.
 */
import { setFault } from '@demo/core/operations'
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import { arrowOf } from '@/common/navigation'
import { SHELL_EVENTS } from '@/screen_framework/plugins'
import type { PriceController } from './PriceController'
import type { PriceMedicalDetailController } from './PriceMedicalDetailController'

/**
 * The hospital is stored before the app starts, because the controller asks for its settings as
 * soon as it is built.
 */
async function open(id = '2201') {
  const app = startTestApp({ stored: { hospitalInfo: { id } } })
  await app.pass()
  const screen = await app.go<PriceController>('price')
  const search = async (word: string) => {
    screen.choose(word)
    await app.pass()
    return screen.searchResults?.rows ?? []
  }
  return { app, screen, search }
}

it('begins with what is often asked for, in pages, where the hospital wants it', async () => {
  const { app, screen } = await open()
  // The first page is full, so the list is not finished; the remaining 4 rows bring it to 24 and
  // end it.
  expect([screen.frntAll?.rows.length, screen.frntAll?.isFinished]).toEqual([20, false])
  screen.frntAll?.more()
  await app.pass()
  expect([screen.frntAll?.rows.length, screen.frntAll?.isFinished]).toEqual([24, true])

  expect((await open('2301')).screen.frntAll).toBeNull()
})

it('searches each kind on its own and keeps its words apart', async () => {
  const { app, screen, search } = await open()
  screen.brokenMagic()
  expect(await search('amxl')).toHaveLength(3)
  // An answer for an earlier word is dropped.
  screen.choose('布')
  // Follows without a pass in between, so the request for the shorter word is still open when this
  // one starts.
  screen.choose('布洛芬片')
  await app.pass()
  expect(screen.searchResults?.rows.map(({ ITEM_NAME }) => ITEM_NAME)).toEqual(['布洛芬片'])
  expect(screen.searchHistorys).toEqual(['布洛芬片', '布', 'amxl'])

  // Reaches the controller's fallback through the shell's back event: no item is open, so it
  // returns to the start and empties the field.
  document.dispatchEvent(new Event(SHELL_EVENTS.back))
  expect([screen.front, screen.keyWordsValue]).toEqual([true, ''])
  screen.selectStatus(1)
  expect(screen.searchHistorys).toEqual([])
  expect(await search('尿常规')).toHaveLength(1)
})

it('shows one price over the list, several on a screen of their own; interest is reported once', async () => {
  const { app, screen, search } = await open()
  screen.brokenMagic()
  const save = vi.spyOn(app.get('PriceService'), 'saveHotpot')
  // Relies on the order of the demo data: the first hit has two prices, the second fewer.
  const [several, one] = await search('阿莫西林')
  screen.onSearchResultClick(one)
  arrowOf(app.router.shown)?.()
  expect([screen.data, screen.front]).toEqual([null, false])
  // The same object is clicked again, so its flag still holds and the count of reports stays at 1.
  screen.onSearchResultClick(one)
  expect([screen.data?.ITEM_NAME, save.mock.calls.length]).toEqual([one.ITEM_NAME, 1])
  screen.fallback()

  screen.onSearchResultClick(several)
  const detail = await app.go<PriceMedicalDetailController>('price_medical_detail')
  expect([detail.detail, detail.item?.NAME_LIST?.length]).toEqual(['药品详情', 2])
})

it('says when a search was refused', async () => {
  const { screen, search } = await open()
  setFault('queryPriceBoardInfo', 'refuse')
  await search('片')
  expect(screen.searchResults?.problem).toMatchObject({ state: 'refused', text: '服务器拒绝了请求' })
})
