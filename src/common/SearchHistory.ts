import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import '@/app/CacheServiceBus'

/** What the user searched for, newest first, kept on the device under `key`. */
export class SearchHistory extends Live {
  words: string[] = []

  constructor(
    private readonly key: string,
    private readonly limit: number,
  ) {
    super()
    const stored = this.store.get<string[]>(key)
    if (Array.isArray(stored)) this.words = stored.slice(0, limit)
  }

  /** A word that is known already stays where it is. */
  add(word: string) {
    const text = word.trim()
    if (!text || this.words.includes(text)) return
    this.keep([text, ...this.words].slice(0, this.limit))
  }
  clear() {
    this.keep([])
  }

  private keep(words: string[]) {
    this.words = words
    this.store.set(this.key, words)
  }
  private get store() {
    return injector.get('CacheServiceBus').getStorageCache()
  }
}
