import { readJson } from '@/common/json'
import { shallowRef, triggerRef, type ShallowRef } from 'vue'
import { VumoModule } from './VumoModule'
import { VumoLogger } from './VumoLogger'

interface CacheEntry<T = unknown> {
  value: T
  /** When it was last set, in milliseconds. */
  timestamp: number
}

/** The memory cache itself: every accessor works on it. A removed key keeps a null entry. */
export const memoryStore: { entries: Record<string, CacheEntry | null> } = { entries: {} }

/** Whoever shows what stands under a key follows when it is written. */
const marks = new Map<string, ShallowRef<null>>()
function reading(key: string) {
  const mark = marks.get(key) ?? shallowRef(null)
  marks.set(key, mark)
  return mark.value
}
function wrote(key: string) {
  const mark = marks.get(key)
  if (mark) triggerRef(mark)
}
const wroteAll = () => marks.forEach((mark) => triggerRef(mark))
// Another tab has written.
addEventListener('storage', ({ key }) => (key === null ? wroteAll() : wrote(key)))

class MemoryCache {
  set(key: string, value: unknown) {
    memoryStore.entries[key] = { value, timestamp: Date.now() }
    wrote(key)
  }
  get<T>(key: string): T | null {
    reading(key)
    return (memoryStore.entries[key]?.value as T) ?? null
  }
  getObj<T>(key: string) {
    return memoryStore.entries[key] as CacheEntry<T> | null | undefined
  }
  apply(key: string, field: string, value: unknown) {
    const record = this.get<Record<string, unknown>>(key)
    if (record) record[field] = value
    wrote(key)
  }
  remove(key: string) {
    memoryStore.entries[key] = null
    wrote(key)
  }
  getAll() {
    return memoryStore.entries
  }
  clear() {
    memoryStore.entries = {}
    wroteAll()
  }
}

/** What is read is what the device holds by now: other tabs write there too, so nobody keeps a copy to write back. */
class StorageCache {
  set(key: string, value: unknown) {
    localStorage.setItem(key, JSON.stringify({ value, timestamp: Date.now() }))
    wrote(key)
    if (VumoLogger.isOn) this.printInfo()
  }
  get<T>(key: string): T | null {
    return this.getObj<T>(key)?.value ?? null
  }
  /** A text that somebody else wrote under the key counts as absent. */
  getObj<T>(key: string): CacheEntry<T> | null {
    reading(key)
    try {
      const entry = readJson(localStorage.getItem(key) ?? 'null') as CacheEntry<T> | null
      return entry && typeof entry === 'object' && 'timestamp' in entry ? entry : null
    } catch {
      return null
    }
  }
  apply(key: string, field: string, value: unknown) {
    const record = this.get<Record<string, unknown>>(key)
    if (record) this.set(key, { ...record, [field]: value })
  }
  remove(key: string) {
    localStorage.removeItem(key)
    wrote(key)
  }
  clear() {
    localStorage.clear()
    wroteAll()
  }
  /** The space used, in KB. */
  freeSpace(): string | number {
    const values = Object.keys(localStorage).map((key) => localStorage.getItem(key) ?? '')
    return values.length && (3 + (2 * values.join('').length) / 1024).toFixed(2)
  }
  printInfo() {
    const used = this.freeSpace()
    const share = 100 * Number((Number(used) / 5120).toFixed(2))
    VumoLogger.info(`VumoCacheService.getStorageCache：已使用空间 ${used} KB, 总计 5M，使用比例 ${share} %`)
  }
}

/** Shared data: in memory until the page reloads, or on the device until it is cleared. */
export class VumoCacheService {
  getMemoryCache() {
    return new MemoryCache()
  }
  getStorageCache() {
    return new StorageCache()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoCacheService: VumoCacheService
  }
}

VumoModule()
  .group('vumo.framework.service.utils.cache.base')
  .type('service')
  .name('VumoCacheService')
  .action(() => new VumoCacheService())
  .build()
