import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'

/** One line of a lab report. */
export interface LabLine {
  REPORT_ITEM_NAME?: string
  RESULT?: Code | null
  UNITS?: string
  /** The reference range as the laboratory writes it: "3.5-9.5", "<5.2", "阴性". */
  NORMAL_RANGE?: string | null
  /** What the laboratory says of it: "H" above the range, "L" below it; some write more than that. */
  ABNORMAL_INDICATOR?: Code | null
  /** Somebody has judged it and found it normal. */
  isNormal?: boolean
  /** Whether its range can be read from the start; absent: when the laboratory has marked it. */
  isOpen?: boolean
}

/** Laboratories leave fields empty, and send results as numbers. */
const textIn = (value?: Code | null) => String(value ?? '').trim()

type Mark = 'high' | 'low' | 'other'
/** Only the laboratory judges: a mark that the app does not know is shown as it was written. */
export function markOf({ ABNORMAL_INDICATOR }: LabLine): Mark | null {
  const mark = textIn(ABNORMAL_INDICATOR).normalize('NFKC').toUpperCase()
  if (!mark || /^(?:N|正常)$/.test(mark)) return null
  if (/^(?:H+|↑+|偏?高)$/.test(mark)) return 'high'
  return /^(?:L+|↓+|偏?低)$/.test(mark) ? 'low' : 'other'
}

/** By sign and word: not everybody sees the colour. */
export function directionText(line: LabLine) {
  const text = textsOf('lab_detail')
  const mark = markOf(line)
  if (mark === 'high') return `↑ ${text('high', '偏高')}`
  if (mark === 'low') return `↓ ${text('low', '偏低')}`
  const written = textIn(line.ABNORMAL_INDICATOR)
  return mark ? `！${/^A+$/i.test(written) ? text('abnormal', '异常') : written}` : ''
}

const RANGE = /^(-?\d+(?:\.\d+)?)\s*[-~～—]+\s*(\d+(?:\.\d+)?)$/

/** Where a value stands on a line on which its range is marked, in percent; null for all but plain numbers. */
export function placesOf(result?: Code | null, range?: Code | null) {
  const [, low, high] = (RANGE.exec(textIn(range)) ?? []).map(Number)
  const value = textIn(result) ? Number(result) : NaN
  if (!(low < high) || Number.isNaN(value)) return null
  const place = 30 + ((value - low) / (high - low)) * 40
  return { value: Math.min(97, Math.max(3, place)), from: 30, to: 70, limits: { low, high } }
}
