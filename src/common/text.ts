import { injector } from '@/screen_framework/injector'
import { isCode } from './flags'
import { isWoman } from './identity'
import type { Code } from './records'
import { readJson } from './json'

/** The texts of a screen: with `const text = textsOf('price')`, `text('unit', '单位')` has the key "price.unit". */
export function textsOf(screen: string) {
  const i18n = injector.get('VumoI18nService')
  return (key: string, chinese: string, values?: Record<string, unknown>) =>
    i18n.get(`${screen}.${key}`, chinese, values)
}

/** Of a person; nothing where it is not known. */
export function sexText(sex?: Code | null) {
  const text = textsOf('commonText')
  if (isWoman(sex)) return text('woman', '女')
  return isCode(sex, 1, '男') ? text('man', '男') : ''
}

export const shorten = (text: string | null | undefined, length: number) =>
  text && text.length > length ? `${text.slice(0, length)}...` : (text ?? '')

/** A list that came as it is, or inside a text between its first "[" and the next "]"; null when there is none. */
export function listIn<T>(value: T[] | string | null | undefined): T[] | null {
  const list = typeof value === 'string' ? parsed<T[]>(/\[[^\]]*\]/.exec(value)?.[0]) : value
  return Array.isArray(list) ? list.filter((row) => row !== null) : null
}

/** A record that may have come as JSON text; null when that is broken. */
export function parsed<T>(text: unknown): T | null {
  if (typeof text !== 'string') return (text as T) ?? null
  try {
    return readJson(text) as T
  } catch {
    return null
  }
}

/** The rows of a list that may have come as JSON text, none where it is no list. */
export function rowsIn<T>(value: T[] | string | null | undefined): T[] {
  const rows = parsed<T[]>(value)
  return Array.isArray(rows) ? rows : []
}

/** A value inside a text that is shown as markup. */
export const escapeMarkup = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;')

/** Words that do something when they are tapped: `RichText` calls the operation. */
export const tappable = (words: string, call: string) => `<a onclick="${call}">${escapeMarkup(words)}</a>`

/** Line breaks of a server's text as a text has them. */
export const withLines = (text: string) => text.replace(/<br *\/?>/gi, '\n')

/** What a text with markup says. */
export const textIn = (html?: string | null) =>
  new DOMParser().parseFromString(html ?? '', 'text/html').body.textContent?.trim() ?? ''
