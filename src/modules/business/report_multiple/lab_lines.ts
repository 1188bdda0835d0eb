import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'

/** One line of a lab report. */
export interface LabLine {
  REPORT_ITEM_NAME?: string
  RESULT?: Code | null
  UNITS?: string
  /** The reference range as the laboratory writes it: "3.5-9.5", "<5.2", "阴性". */
  NORMAL_RANGE?: string | null
  /** "H" above the range, "L" below it, "A" not normal in another way. */
  ABNORMAL_INDICATOR?: Code | null
  /** Somebody has judged it and found it normal. */
  isNormal?: boolean
  /** Whether its range can be read from the start; absent: when the result lies outside. */
  isOpen?: boolean
}

/** Laboratories leave fields empty, and send results as numbers. */
const textIn = (value?: Code | null) => String(value ?? '').trim()

const checkHighOrLow = (indicator?: Code | null) => ({ H: 1, L: -1 })[textIn(indicator)] ?? 0

/** By sign and word: not everybody sees the colour. */
export function directionText(indicator?: Code | null) {
  const text = textsOf('lab_detail')
  const direction = checkHighOrLow(indicator)
  if (!direction) return textIn(indicator) === 'A' ? `！${text('abnormal', '异常')}` : ''
  return direction > 0 ? `↑ ${text('high', '偏高')}` : `↓ ${text('low', '偏低')}`
}

const NUMBER = String.raw`[-+]?\d+(?:\.\d+)?`
/** "×10^9/L", "个/HP", "s". Any other word may say for whom the range holds, or that another one follows. */
const POWER = String.raw`(?:[\s×x*]*10(?:[\^*]\d+|[⁰¹²³⁴-⁹]+))?`
const PER = String.raw`[a-zµμ%个次]*/[a-zµμ分][a-zµμ/.*^²³\d分]*`
const PLAIN = '[%‰℃秒]|s|sec|fl|[mnpuµμk]?g|mm|mmhg|kpa|m?i?u|coi|inr|ratio|index'
const UNIT = String.raw`${POWER}\s*(?:${PER}|${PLAIN})?`
const SPAN = new RegExp(`^(${NUMBER})\\s*(?:-|[~～—–－−至]{1,2})\\s*(${NUMBER})${UNIT}$`, 'i')
const LIMIT = new RegExp(`^([<＜≤>＞≥])(=?)\\s*(${NUMBER})${UNIT}$`, 'i')
const VALUE = new RegExp(`^${NUMBER}$`)

/** Numbers between two limits; `isOpen`: the limit itself is left out. */
interface Limits {
  low?: number
  high?: number
  isOpen?: boolean
}

/** The limits of a range that has any in numbers. */
export function limitsOf(range?: Code | null): Limits | null {
  // Brackets may stand around it, or around its unit.
  const text = textIn(range)
    .replace(/[()[\]（）]/g, ' ')
    .trim()
  const [, from, to] = SPAN.exec(text) ?? []
  if (from) {
    const low = Number(from)
    // "125--350" has a long dash, "-6--2" ends below nothing.
    const high = low < 0 ? Number(to) : Math.abs(Number(to))
    return low < high ? { low, high } : null
  }
  const [, sign = '', equals, limit] = LIMIT.exec(text) ?? []
  if (!limit) return null
  const isOpen = !equals && /[<＜>＞]/.test(sign)
  return { [/[<＜≤]/.test(sign) ? 'high' : 'low']: Number(limit), ...(isOpen && { isOpen }) }
}

/** Where the ends of a range stand on its line, and how near the edge a value far off does, in percent. */
const [START, END, EDGE] = [30, 70, 3]

interface RangePlaces {
  value: number
  /** Of the range; it may go on to the edge. */
  from: number
  to: number
  limits: { low?: number; high?: number }
}

/** Where a value stands on a line on which its range is marked; null for words and for values that are no plain number. */
export function placesOf(result?: Code | null, range?: Code | null): RangePlaces | null {
  const limits = limitsOf(range)
  if (!limits || !VALUE.test(textIn(result))) return null
  const value = Number(result)
  const { low, high } = limits
  const clamp = (place: number) => Math.min(100 - EDGE, Math.max(EDGE, place))
  const inside = low !== undefined && high !== undefined
  // With one limit the line shows from nothing to about one and a half times as much.
  const base = inside ? low : 0
  const width = (inside ? high - low : Math.abs(high ?? low!)) || 1
  const [first, last] = inside ? [START, END] : [0, high === undefined ? START : END]
  return {
    value: clamp(first + ((value - base) / width) * (last - first)),
    from: low === undefined ? 0 : START,
    to: high === undefined ? 100 : END,
    limits,
  }
}

/** How a result stands to its range: above it, below it or inside; absent where that can't be told. */
export function standingOf(result?: Code | null, range?: Code | null): 'H' | 'L' | 'inside' | undefined {
  const text = textIn(result)
  // "见报告" or "/" on both sides says nothing.
  if (text && text === textIn(range) && !/^(?:[详参]?见|\/)/.test(text)) return 'inside'
  const limits = limitsOf(range)
  const value = VALUE.test(text) ? Number(text) : null
  // "<0.5" is anything below that, down to nothing.
  const found = value === null ? limitsOf(text) : { low: value, high: value }
  if (!limits || !found) return undefined
  const { low = -Infinity, high = Infinity, isOpen } = limits
  const lowest = found.low ?? (found.high! > 0 ? 0 : -Infinity)
  const highest = found.high ?? Infinity
  // Two limits that meet have nothing in common when one of them is left out.
  const isApart = isOpen || found.isOpen
  if (lowest > high || (lowest === high && isApart)) return 'H'
  if (highest < low || (highest === low && isApart)) return 'L'
  const isWithin = !isOpen || found.isOpen
  const isAbove = low === -Infinity || lowest > low || (lowest === low && isWithin)
  const isBelow = high === Infinity || highest < high || (highest === high && isWithin)
  return isAbove && isBelow ? 'inside' : undefined
}

/** On which side of its range a result lies, by the numbers. */
export function sideOf(result?: Code | null, range?: Code | null) {
  const standing = standingOf(result, range)
  return standing === 'inside' ? undefined : standing
}

/** Laboratories write the same in several ways, and twice for what is critical. */
const MARKS = { H: /^(?:H+|↑+|偏?高)$/, L: /^(?:L+|↓+|偏?低)$/, A: /^(?:A+|异常|阳性)$/, N: /^(?:N|正常)$/ }

const isPositive = (result?: Code | null) =>
  /^[\d.\s]*[(（]?(?:[弱强]?阳性|\d?\+|±|pos)/i.test(textIn(result))
const isNegative = (range?: Code | null) =>
  /^[(（]?(?:阴性|neg(?:ative)?|[-－])\s*(?:[(（][-－])?[)）]?$/i.test(textIn(range))

/** What the laboratory says of a line: "N" for normal; absent where it says nothing that can be read. */
function markOf({ ABNORMAL_INDICATOR, RESULT, NORMAL_RANGE }: LabLine) {
  const written = textIn(ABNORMAL_INDICATOR).normalize('NFKC').toUpperCase()
  const mark = (['H', 'L', 'A', 'N'] as const).find((code) => MARKS[code].test(written))
  if (mark) return mark
  const [arrow] = /[↑↓]/.exec(textIn(RESULT)) ?? []
  if (arrow) return arrow === '↑' ? 'H' : 'L'
  return isPositive(RESULT) && isNegative(NORMAL_RANGE) ? 'A' : undefined
}

/**
 * The laboratory says what is normal. Where it has marked no number at all, or in a way that nobody knows, the numbers
 * tell what lies outside its range.
 */
export function withSides(lines: LabLine[]): LabLine[] {
  const marks = lines.map(markOf)
  const isMarked = marks.some((mark, at) => mark && textIn(lines[at].ABNORMAL_INDICATOR))
  return lines.map((line, at) => {
    const { ABNORMAL_INDICATOR, RESULT, NORMAL_RANGE } = line
    const mark = marks[at]
    if (mark) return { ...line, ABNORMAL_INDICATOR: mark === 'N' ? '' : mark }
    if (isMarked && !textIn(ABNORMAL_INDICATOR)) return line
    return { ...line, ABNORMAL_INDICATOR: sideOf(RESULT, NORMAL_RANGE) ?? ABNORMAL_INDICATOR }
  })
}

/** Every line is known to be inside its range: a mark that nobody knows may say anything. */
export const isAllInside = (lines: readonly LabLine[]) =>
  !!lines.length &&
  lines.every(
    ({ ABNORMAL_INDICATOR, RESULT, NORMAL_RANGE }) =>
      !textIn(ABNORMAL_INDICATOR) && standingOf(RESULT, NORMAL_RANGE) === 'inside',
  )

/** Names of what lies above and below its range, and of what is not normal in another way. */
export function deviations(lines: readonly LabLine[]) {
  const names = (indicator: string) =>
    lines
      .filter((line) => textIn(line.ABNORMAL_INDICATOR) === indicator)
      .map((line) => line.REPORT_ITEM_NAME ?? '')
  return { high: names('H'), low: names('L'), other: names('A') }
}
