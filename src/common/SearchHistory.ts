import { injector } from '@/screen_framework/injector'
import '@/app/CacheServiceBus'

/** What the user searched for, newest first, kept on the device under `key`. */
export class SearchHistory {
  constructor(
    private readonly key: string,
    private readonly limit: number,
  ) {}

  get words() {
    const stored = this.store.get<string[]>(this.key)
    return Array.isArray(stored) ? stored.slice(0, this.limit) : []
  }

  /** A word that is known already stays where it is. */
  add(word: string) {
    const text = word.trim()
    if (!text || this.words.includes(text)) return
    this.store.set(this.key, [text, ...this.words].slice(0, this.limit))
  }
  clear() {
    this.store.set(this.key, [])
  }

  private get store() {
    return injector.get('CacheServiceBus').getStorageCache()
  }
}
