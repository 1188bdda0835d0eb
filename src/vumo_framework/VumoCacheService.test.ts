/*
 * Checks the text format of the device cache and the sharing of the memory cache. The clock is
 * faked so that timestamps can be compared exactly. localStorage is emptied before each test, but
 * the memory store belongs to the module and is not.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { VumoCacheService } from './VumoCacheService'

const caches = new VumoCacheService()
const storage = caches.getStorageCache()

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: 1_700_000_000_000 })
})
afterEach(() => void vi.useRealTimers())

it('keeps values on the device as every version reads them', () => {
  storage.set('a', '0')
  storage.set('b', undefined)
  expect(localStorage.getItem('a')).toBe('{"value":"0","timestamp":1700000000000}')
  // '0' is falsy yet comes back, as only null and undefined become null. JSON drops the undefined
  // value of 'b', leaving an entry with just a timestamp.
  expect([storage.get('a'), storage.get('b'), storage.get('none')]).toEqual(['0', null, null])
  storage.set('a', { name: '张', id: 1 })
  vi.setSystemTime(1_700_000_000_005)
  storage.apply('a', 'id', 2)
  storage.apply('none', 'id', 2)
  expect(storage.getObj('a')).toEqual({ value: { name: '张', id: 2 }, timestamp: 1_700_000_000_005 })
  expect(localStorage.getItem('none')).toBeNull()
})

// Text that does not parse and values without a timestamp both count as absent, and apply() must
// not overwrite them.
it.each(['raw text', 'true', 'null', '[]', '{"value":1}'])('takes the foreign text %s for none', (text) => {
  localStorage.setItem('a', text)
  expect([storage.get('a'), storage.getObj('a')]).toEqual([null, null])
  storage.apply('a', 'id', 1)
  expect(localStorage.getItem('a')).toBe(text)
})

it('shares memory by reference, and a removed or cleared value is gone for everyone', () => {
  const record = { id: 1 }
  caches.getMemoryCache().set('a', record)
  caches.getMemoryCache().apply('a', 'id', 2)
  expect(record.id).toBe(2)
  const all = caches.getMemoryCache().getAll()
  caches.getMemoryCache().remove('a')
  caches.getMemoryCache().apply('a', 'id', 3)
  expect([caches.getMemoryCache().get('a'), caches.getMemoryCache().getObj('a')]).toEqual([null, null])
  caches.getMemoryCache().set('b', 1)
  caches.getMemoryCache().clear()
  // clear() puts a new object in place, so the one fetched earlier still holds 'b'.
  expect([all.b?.value, caches.getMemoryCache().get('b')]).toEqual([1, null])
})
