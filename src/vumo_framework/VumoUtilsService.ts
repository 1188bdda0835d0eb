import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { md5 } from '@noble/hashes/legacy.js'
import { dateNow } from '@/common/server_clock'
import { plugins } from '@/screen_framework/plugins'
import { VumoModule } from './VumoModule'

export type Timer = ReturnType<typeof setTimeout>
interface TimerOptions {
  action: () => void
  time: number
}

const UNITS = /YYYY|MM|DD|HH|hh|mm|ss/g

/** The screens' dates come from dayjs, which the start does without for these few letters. */
function write(date: Date, pattern: string) {
  const hours = date.getHours()
  const units: Record<string, number> = {
    ...{ YYYY: date.getFullYear(), MM: date.getMonth() + 1, DD: date.getDate() },
    ...{ HH: hours, hh: hours % 12 || 12, mm: date.getMinutes(), ss: date.getSeconds() },
  }
  return pattern.replace(UNITS, (unit) => String(units[unit]).padStart(unit.length, '0'))
}

/** Reads the numbers in the pattern's order, whatever stands between them; the last ones may be missing. */
function read(text: string | null | undefined, pattern: string) {
  const units: string[] = pattern.replace(/hh/g, 'HH').match(UNITS) ?? []
  const numbers = units.reduceRight((rest, { length }) => `\\D*(\\d{1,${length}})(?:${rest})?`, '')
  const found = (new RegExp(numbers).exec(text ?? '') ?? []).slice(1).filter(Boolean).map(Number)
  const today = dateNow()
  const hasDate = units.some((unit) => 'YYYYMMDD'.includes(unit))
  const at = (unit: string, otherwise = 0) => found[units.indexOf(unit)] ?? otherwise
  const date = new Date(
    at('YYYY', today.getFullYear()),
    at('MM', hasDate ? 1 : today.getMonth() + 1) - 1,
    at('DD', hasDate ? 1 : today.getDate()),
    ...([at('HH'), at('mm'), at('ss')] as const),
  )
  const isReal = found.length && found.every((number, i) => Number(write(date, units[i])) === number)
  return isReal ? date : null
}

/** What cannot be read is shown as it came; nothing stays nothing. */
const DateUtils = {
  getDate: (pattern = 'YYYY/MM/DD') => write(dateNow(), pattern),
  getTime: (pattern = 'HH:mm') => write(dateNow(), pattern),
  getNow: (pattern = 'YYYY/MM/DD HH:mm') => write(dateNow(), pattern),
  formatFromString(text: string | null | undefined, from: string, to: string) {
    const date = read(text, from)
    return date ? write(date, to) : (text ?? '')
  },
  formatFromDate: (date: Date | null | undefined, pattern: string) =>
    date && !isNaN(date.getTime()) ? write(date, pattern) : '',
  parse: read,
}

/** What encrypts is heavy and seldom needed: `cipher.ts`. */
const SecurityUtils = {
  md5: (text: string) => bytesToHex(md5(utf8ToBytes(text))),
}

const wireText = (value: unknown) => {
  if (value instanceof Date) return value.toISOString()
  if (typeof value !== 'object') return String(value)
  return JSON.stringify(value, (name, member) => (name.startsWith('$$') ? undefined : member))
}

/** Pieces with exactly one "=", as they stand. */
export function parseUrlParams(text?: string | null): Record<string, string> {
  const pairs = (text ?? '').split('&').map((piece) => piece.split('='))
  return Object.fromEntries(pairs.filter((pair) => pair.length === 2))
}

export class VumoUtilsService {
  readonly DateUtils = DateUtils
  readonly SecurityUtils = SecurityUtils

  delay({ action, time }: TimerOptions): Timer {
    return setTimeout(action, time)
  }
  cancelDelay(timer?: Timer | null) {
    if (timer) clearTimeout(timer)
  }
  interval({ action, time }: TimerOptions): Timer {
    return setInterval(action, time)
  }
  cancelInterval(timer?: Timer | null) {
    if (timer) clearInterval(timer)
  }
  /** Runs `doFunc` once, as soon as `conditionFunc` holds: at once or at a later test. */
  conditionInterval(options: { conditionFunc: () => boolean; doFunc: () => void; time: number }) {
    if (options.conditionFunc()) return options.doFunc()
    const timer = setInterval(() => {
      if (!options.conditionFunc()) return
      clearInterval(timer)
      options.doFunc()
    }, options.time)
  }

  getInnerSize() {
    return { width: innerWidth, height: innerHeight }
  }
  /** Without the status bar, which the shell on iOS leaves inside the page. */
  getInnerSizeForDevice() {
    return { width: innerWidth, height: innerHeight - (plugins().device?.platform === 'iOS' ? 20 : 0) }
  }
  isPad() {
    return innerWidth >= 500
  }

  isJSONError(text?: string | null) {
    if (!text) return false
    try {
      JSON.parse(text)
      return false
    } catch {
      return true
    }
  }

  /** The address when it may be shown in a frame (web pages and the app's own), else the empty text. */
  getUrl(address?: string | null) {
    try {
      const { protocol, origin } = new URL(address ?? '', location.href)
      const isOwn = protocol === location.protocol && origin === location.origin
      return address && (/^https?:$/.test(protocol) || isOwn) ? address : ''
    } catch {
      return ''
    }
  }

  /** Query text as the server expects it: names sorted, nothing for null, lists as repeated names. */
  buildUrl(address: string, params?: Record<string, unknown> | null | false) {
    const pairs = Object.keys(params || {})
      .sort()
      .flatMap((name) => {
        const value = (params as Record<string, unknown>)[name]
        const values = Array.isArray(value) ? value : [value]
        return values
          .filter((one) => one !== null && one !== undefined)
          .map((one) => `${this._encodeUriQuery(name)}=${this._encodeUriQuery(wireText(one))}`)
      })
    return pairs.length ? address + (address.includes('?') ? '&' : '?') + pairs.join('&') : address
  }

  _encodeUriQuery(text: string, keepSpaces = false) {
    return encodeURIComponent(text)
      .replace(/%(?:40|3A|24|2C|3B)/g, decodeURIComponent)
      .replace(/'/g, '%27')
      .replace(/%20/g, keepSpaces ? '%20' : '+')
  }

  parseUrlParams(text?: string | null) {
    return parseUrlParams(text)
  }

  exitApp() {
    const { device, vumoApp, app } = plugins()
    if (device?.platform === 'iOS') vumoApp?.exitApp()
    else app?.exitApp()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoUtilsService: VumoUtilsService
  }
}

VumoModule()
  .group('vumo.framework.service.utils')
  .type('service')
  .name('VumoUtilsService')
  .action(() => new VumoUtilsService())
  .build()
