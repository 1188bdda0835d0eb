import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { Kept } from './Kept'
import type { Code } from './records'
import { explaining } from './requests'

/** By what something is known again when it is sent once more: what it is, for whom, where, with whom, for which day. */
export type Matter = readonly [what: string, ...about: (Code | undefined)[]]

/** Looks something up in the records: null when it has not arrived, undefined when nobody can say. */
type Look<S, F> = (sent: S) => Promise<F | null | undefined>

interface Entry {
  /** What `Look` needs to know it by. */
  sent: unknown
  time: number
  /** The server has it: what came of it is still to be seen. */
  hasArrived?: boolean
}

/** A server may still be at work when the line breaks. */
const [SECOND_LOOK, AT_WORK] = [4000, 60_000]

const keyOf = (matter: Matter) => matter.map((part) => String(part ?? '')).join('|')

/**
 * What was sent and not answered: a booking, an order, an application. Until the records have said whether it arrived the
 * same is not sent again, whichever screen asks. The device keeps it, by ids alone.
 */
export class UnansweredService {
  private readonly kept: Kept<Entry>
  private readonly underWay = new Map<string, Promise<unknown>>()

  constructor(caches: CacheServiceBus) {
    this.kept = new Kept(caches, CACHE_CONSTANTS.STORAGE_CACHE.UNANSWERED, 30)
  }

  /** Nobody knows yet whether it has arrived, or what came of it. */
  isOpen(matter: Matter) {
    return keyOf(matter) in this.kept.all
  }

  /**
   * Sends something once. `send` ends with the server's yes or no, or with null when none came: then `look` tells what
   * became of it, and the caller says so. As long as that is open for an earlier try nothing is sent.
   */
  async send<R, S, F>(
    matter: Matter,
    sent: S,
    { send, look }: { send: () => Promise<R | null>; look: Look<S, F> },
  ): Promise<{ reply: R; found?: undefined } | { reply: null; found: F | null | undefined }> {
    while (this.isOpen(matter)) {
      const found = await this.find(matter, look)
      if (found !== null) return { reply: null, found }
    }
    const key = keyOf(matter)
    const entry = { sent, time: Date.now() }
    this.kept.change((entries) => (entries[key] = entry))
    const answer = explaining(send)
    this.underWay.set(key, answer)
    const reply = await answer.finally(() => this.underWay.delete(key))
    if (reply === null) return { reply: null, found: await this.find(matter, look) }
    this.close(key, entry)
    return { reply }
  }

  /** What became of an earlier try; null also when there was none. */
  async find<S, F>(matter: Matter, look: Look<S, F>): Promise<F | null | undefined> {
    const key = keyOf(matter)
    const entry = this.kept.all[key]
    if (!entry) return null
    await this.underWay.get(key)?.catch(() => {})
    let found = await look(entry.sent as S)
    const mayComeYet = !entry.hasArrived && Date.now() - entry.time < AT_WORK
    if (found === null && mayComeYet && this.isOpen(matter)) {
      await new Promise((resolve) => setTimeout(resolve, SECOND_LOOK))
      found = await look(entry.sent as S)
    }
    if (found !== undefined) this.close(key, entry)
    return found
  }

  /** It has arrived, but nobody has seen yet what came of it: it stays open until then. */
  keepOpen(matter: Matter, sent: unknown) {
    const entry = { sent, time: Date.now(), hasArrived: true }
    this.kept.change((entries) => (entries[keyOf(matter)] = entry))
  }
  /** What came of it was seen, or does not matter any more. */
  forget<S>(isIt: (sent: S) => boolean) {
    const found = Object.entries(this.kept.all).filter(
      ([, { hasArrived, sent }]) => hasArrived && isIt(sent as S),
    )
    for (const [key, entry] of found) this.close(key, entry)
  }

  private close(key: string, { time }: Entry) {
    // The same may have been sent anew by now.
    if (this.kept.all[key]?.time === time) this.kept.change((entries) => delete entries[key])
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    UnansweredService: UnansweredService
  }
}

VumoModule()
  .group('vumo.helvaran.common.unanswered')
  .type('service')
  .name('UnansweredService')
  .params(['CacheServiceBus'])
  .action((caches) => new UnansweredService(caches))
  .build()
