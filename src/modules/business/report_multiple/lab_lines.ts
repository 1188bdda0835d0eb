import '@/vumo_framework/VumoI18nService'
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
}

/** What has been said of a result, by sign and word: not everybody sees the colour. */
export interface Mark {
  tone: 'high' | 'low' | 'abnormal' | 'normal' | 'other'
  text: string
}
/** A line as it is shown. */
export interface ResultLine extends Omit<LabLine, 'ABNORMAL_INDICATOR'> {
  mark?: Mark
  /** Whether its range can be read from the start. */
  isOpen: boolean
}

/** Laboratories leave fields empty, and send results as numbers. */
const textIn = (value?: Code | null) => String(value ?? '').trim()

export function markAs(tone: Exclude<Mark['tone'], 'other'>): Mark {
  const text = textsOf('lab_detail')
  const texts = {
    high: () => `↑ ${text('high', '偏高')}`,
    low: () => `↓ ${text('low', '偏低')}`,
    abnormal: () => `！${text('abnormal', '异常')}`,
    normal: () => `✓ ${text('normal', '正常')}`,
  }
  return { tone, text: texts[tone]() }
}

/** Only the laboratory judges, never the numbers: a mark that the app does not know stands as it was written. */
function markOf(written: string): Mark | undefined {
  const code = written.normalize('NFKC').toUpperCase()
  if (/^(?:N|正常)?$/.test(code)) return undefined
  if (/^(?:H+|↑+|偏?高)$/.test(code)) return markAs('high')
  if (/^(?:L+|↓+|偏?低)$/.test(code)) return markAs('low')
  return /^(?:A+|异常)$/.test(code) ? markAs('abnormal') : { tone: 'other', text: written }
}

export function resultLineOf({ ABNORMAL_INDICATOR, ...line }: LabLine): ResultLine {
  const [arrow = ''] = /[↑↓]+$/.exec(textIn(line.RESULT)) ?? []
  const mark = markOf(textIn(ABNORMAL_INDICATOR)) ?? markOf(arrow)
  return { ...line, mark, isOpen: !!mark && mark.tone !== 'other' }
}

const NUMBER = String.raw`-?\d+(?:\.\d+)?`
const VALUE = new RegExp(`^${NUMBER}$`)
const RANGE = new RegExp(`^(${NUMBER})\\s*[-~～–—]\\s*(${NUMBER})$`)

/** Where a plain number stands on a line whose middle, from 30 to 70 percent, is a plain range; null for all others. */
export function placeOf(result?: Code | null, range?: string | null) {
  const [, low, high] = (RANGE.exec(textIn(range)) ?? []).map(Number)
  if (!(low < high) || !VALUE.test(textIn(result))) return null
  const place = 30 + ((Number(result) - low) / (high - low)) * 40
  return { value: Math.min(97, Math.max(3, place)), low, high }
}
