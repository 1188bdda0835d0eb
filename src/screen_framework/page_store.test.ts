/*
 * Lets two PageStores share one device store, as two tabs would, and checks when a page follows
 * the device and when it keeps its own value.
 */
import { expect, it, vi } from 'vitest'
import { keepForPage, PageStore } from './page_store'

it('a page sees what other tabs write, but for where it is itself and what the device refused', () => {
  const device = localStorage
  device.setItem('payments', 'none')
  device.setItem('hospital', 'A')
  keepForPage(['hospital'])
  const [one, other] = [new PageStore(device), new PageStore(device)]
  // Browsers send this event only to other documents than the writing one, so it is sent by hand;
  // a null key means that all was cleared.
  const told = (key: string | null) =>
    dispatchEvent(Object.assign(new Event('storage'), { key, storageArea: device }))

  other.setItem('payments', 'begun')
  other.setItem('hospital', 'B')
  expect([one.getItem('payments'), one.getItem('hospital')]).toEqual(['begun', 'A'])
  expect(new PageStore(device).getItem('hospital')).toBe('B')
  other.removeItem('payments')
  expect([one.getItem('payments'), device.getItem('payments')]).toEqual([null, null])

  vi.spyOn(device, 'setItem').mockImplementationOnce(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  // Refused by the device, "words" is no longer read from there until an event names it.
  one.setItem('words', 'mine')
  expect([one.getItem('words'), other.getItem('words')]).toEqual(['mine', null])
  other.setItem('words', 'newer')
  told('words')
  expect(one.getItem('words')).toBe('newer')
  other.clear()
  told(null)
  // "hospital" survives even the clearing, as `keepForPage` exempts it from following.
  expect([...Object.keys(one), one.getItem('hospital')]).toEqual(['hospital', 'A'])
})
