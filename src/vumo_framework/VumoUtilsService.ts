import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { md5 } from '@noble/hashes/legacy.js'
import dayjs from 'dayjs'
import customParseFormat from 'dayjs/plugin/customParseFormat'
import { plugins } from '@/screen_framework/plugins'
import { VumoModule } from './VumoModule'

dayjs.extend(customParseFormat)

export type Timer = ReturnType<typeof setTimeout>
export interface TimerOptions {
  action: () => void
  time: number
}

/** Reads the numbers in the pattern's order, whatever stands between them; the last ones may be missing. */
function read(text: string | null | undefined, pattern: string) {
  const units = (pattern.match(/Y+|M+|D+|H+|h+|m+|s+/g) ?? []).map((unit) =>
    unit.startsWith('Y') ? unit : unit[0].replace('h', 'H'),
  )
  const numbers = units.reduceRight(
    (rest, { length }) => `\\D*(\\d{1,${Math.max(2, length)}})(?:${rest})?`,
    '',
  )
  const found =
    new RegExp(numbers)
      .exec(text ?? '')
      ?.slice(1)
      .filter(Boolean) ?? []
  return dayjs(found.map(Number).join(' '), units.slice(0, found.length).join(' '), true)
}

/** What cannot be read is shown as it came; nothing stays nothing. */
const DateUtils = {
  getDate: (pattern = 'YYYY/MM/DD') => dayjs().format(pattern),
  getTime: (pattern = 'HH:mm') => dayjs().format(pattern),
  getNow: (pattern = 'YYYY/MM/DD HH:mm') => dayjs().format(pattern),
  formatFromString(text: string | null | undefined, from: string, to: string) {
    const date = read(text, from)
    return date.isValid() ? date.format(to) : (text ?? '')
  },
  formatFromDate(date: Date | null | undefined, pattern: string) {
    return dayjs(date ?? null).isValid() ? dayjs(date).format(pattern) : ''
  },
  parse(text: string | null | undefined, pattern: string) {
    const date = read(text, pattern)
    return date.isValid() ? date.toDate() : null
  },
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
