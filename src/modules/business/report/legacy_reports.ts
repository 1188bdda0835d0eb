import { now } from '@/common/dates'
import type { Code } from '@/common/records'
import { rowsIn } from '@/common/text'
import type { LabLine } from '../report_multiple/lab_lines'

export interface ExamRecord {
  /** "YYYY-MM-DD", perhaps with a time. */
  EXAM_DATE_TIME?: string
  /** 1: the hospital holds pictures. */
  PICTURE_STATUS?: Code
  EXAM_CLASS?: string
  EXAM_SUB_CLASS?: string
  EXAM_SOURCE?: Code
  PATIENT_ID?: string
  IMPRESSION?: string
}

export interface LabRecord {
  REQUESTED_DATE_TIME?: string
  ITEM_NAME?: string
  TEST_NO?: string
  /** A picture of the whole report. */
  PHOTO_URL?: string
  /** JSON text of its lines. */
  LABDETAIL?: string
}

export const linesOf = ({ LABDETAIL }: LabRecord) => rowsIn<LabLine>(LABDETAIL)

/** "0" all, "1" this week, "2" this month. */
export type Span = '0' | '1' | '2'

/** Whether a date lies in the span; what has no date is never left out. */
export function isWithin(span: Span, date?: string | null) {
  if (span === '0' || !date) return true
  const today = now()
  // Weeks begin on Monday.
  const monday = today.subtract((today.day() + 6) % 7, 'day')
  const [first, last] =
    span === '1' ? [monday, monday.add(6, 'day')] : [today.startOf('month'), today.endOf('month')]
  const day = date.slice(0, 10)
  return day >= first.format('YYYY-MM-DD') && day <= last.format('YYYY-MM-DD')
}
