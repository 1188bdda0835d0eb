import { textsOf } from '@/common/text'

/** One line of a lab report. */
export interface LabLine {
  REPORT_ITEM_NAME?: string
  RESULT?: string
  UNITS?: string
  /** The reference range as the laboratory writes it: "3.5-9.5", "<5.2", "阴性". */
  NORMAL_RANGE?: string
  /** "H" above the range, "L" below it, "A" not normal in another way. */
  ABNORMAL_INDICATOR?: string
  /** Whether its range can be read from the start; absent: when the result lies outside. */
  isOpen?: boolean
}

export const checkHighOrLow = (indicator?: string) => ({ H: 1, L: -1 })[indicator?.trim() ?? ''] ?? 0

/** By sign and word: not everybody sees the colour. */
export function directionText(indicator?: string) {
  const text = textsOf('lab_detail')
  const direction = checkHighOrLow(indicator)
  if (!direction) return indicator === 'A' ? `！${text('abnormal', '异常')}` : ''
  return direction > 0 ? `↑ ${text('high', '偏高')}` : `↓ ${text('low', '偏低')}`
}

const NUMBER = String.raw`[-+]?\d+(?:\.\d+)?`
const SPAN = new RegExp(`^(${NUMBER})\\s*(?:-{1,2}|[~～—–－至])\\s*(${NUMBER})$`)
const LIMIT = new RegExp(`^([<＜≤>＞≥]=?)\\s*(${NUMBER})$`)

/** The limits of a range that has any in numbers. */
export function limitsOf(range = ''): { low?: number; high?: number } | null {
  // A unit may stand behind it, brackets around it.
  const text = range.trim().replace(/^[([（]+|[)\]）]+$/g, '')
  const [, low, high] = SPAN.exec(text) ?? []
  if (low) return Number(low) < Number(high) ? { low: Number(low), high: Number(high) } : null
  const [, sign = '', limit] = LIMIT.exec(text) ?? []
  if (!limit) return null
  return /[<＜≤]/.test(sign) ? { high: Number(limit) } : { low: Number(limit) }
}

/** Where the ends of a range stand on its line, and how near the edge a value far off does, in percent. */
const [START, END, EDGE] = [30, 70, 3]

export interface RangePlaces {
  value: number
  /** Of the range; it may go on to the edge. */
  from: number
  to: number
  limits: { low?: number; high?: number }
}

/** Where a value stands on a line on which its range is marked; null for words and for values that are no plain number. */
export function placesOf(result = '', range = ''): RangePlaces | null {
  const limits = limitsOf(range)
  if (!limits || !/^\s*[-+]?\d+(\.\d+)?\s*$/.test(result)) return null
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

/** On which side of its range a result lies, by the numbers. */
export function sideOf(result = '', range = ''): 'H' | 'L' | undefined {
  const { low, high } = (placesOf(result, range) && limitsOf(range)) || {}
  if (high !== undefined && Number(result) > high) return 'H'
  return low !== undefined && Number(result) < low ? 'L' : undefined
}

/** The laboratory says what is normal. Where it has marked nothing at all, the numbers tell what lies outside its range. */
export function withSides(lines: LabLine[]): LabLine[] {
  if (lines.some(({ ABNORMAL_INDICATOR }) => ABNORMAL_INDICATOR?.trim())) return lines
  return lines.map((line) => ({ ...line, ABNORMAL_INDICATOR: sideOf(line.RESULT, line.NORMAL_RANGE) }))
}

/** Names of what lies above and below its range. */
export function deviations(lines: readonly LabLine[]) {
  const names = (direction: number) =>
    lines
      .filter((line) => checkHighOrLow(line.ABNORMAL_INDICATOR) === direction)
      .map((line) => line.REPORT_ITEM_NAME ?? '')
  return { high: names(1), low: names(-1) }
}
