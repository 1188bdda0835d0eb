import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { parsed } from './text'

const MINUTE = 60_000
const CHINA = 8 * 60 * MINUTE
const KEY = CACHE_CONSTANTS.STORAGE_CACHE.SERVER_TIME

/** By how much the server was ahead of the phone when it last answered: phones may be set to another day. */
function lead() {
  const kept = parsed<{ value?: unknown; timestamp: number }>(localStorage.getItem(KEY))
  const [year, month, day, hour, minute, second] = String(kept?.value ?? '')
    .split(/\D+/)
    .map(Number)
  const there = Date.UTC(year, month - 1, day, hour, minute, second) - CHINA
  return kept && there > 0 ? there - kept.timestamp : 0
}

/** The present moment by the server's clock, for what it compares or what is compared with its own. */
export const serverNow = () => Date.now() + lead()

/** Reads as the clocks in China do at that moment, whatever zone the phone is set to: all servers write their time. */
export const asInChina = (moment: Date | number) => {
  const date = new Date(moment)
  return new Date(date.getTime() + CHINA + date.getTimezoneOffset() * MINUTE)
}

/** `now()` of `dates.ts` for the start, which does without dayjs. */
export const dateNow = () => asInChina(serverNow())
