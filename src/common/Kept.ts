import type { CacheServiceBus } from '@/app/CacheServiceBus'

type Entries<E> = Record<string, E>

/** Entries that the device keeps for some days, also when the app is ended. */
export class Kept<E extends { time: number }> {
  constructor(
    private readonly caches: CacheServiceBus,
    private readonly key: string,
    private readonly days: number,
  ) {}

  /** As they are by now: other tabs change them as well. */
  get all(): Entries<E> {
    const since = Date.now() - this.days * 24 * 3600_000
    const entries = Object.entries(this.caches.getStorageCache().get<Entries<E>>(this.key) ?? {})
    return Object.fromEntries(entries.filter(([, { time }]) => time > since))
  }
  change(change: (entries: Entries<E>) => void) {
    const entries = this.all
    change(entries)
    this.caches.getStorageCache().set(this.key, entries)
  }
}
