import { inChina, timeText } from '@/common/dates'
import { isSameId } from '@/common/flags'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'

/** One queue as the server counts it; each number may come as a text. */
export interface QueueRow {
  DEPT_CODE?: string
  DEPT_NAME?: string
  /** The doctor or the clinic. */
  DOCTOR_NAME?: string
  DOCTOR_PIC?: string | null
  /** Empty until calling begins. */
  CURRENT_CALL_NUMBER?: Code | null
  /** "YYYY-MM-DD HH:mm:ss" */
  CURRENT_CALL_TIME?: string | null
  /** The patient's own. */
  PATIENT_NUMBER?: Code | null
  /** People before the patient; below 0 once the patient's number has been passed. */
  REMAINING_NUMBER?: Code | null
  QUEUE_COUNT?: Code | null
  /** The last number that was given out. */
  QUEUE_LAST_NUMBER?: Code | null
  /** Minutes for each patient. */
  WAIT_TIME?: Code | null
  /** Above 0: the server counts who waits (`QUEUE_COUNT`). */
  TYPE?: Code | null
}

/** How the patient stands in a queue; "unknown" also in the queues of a department. */
export type Standing = 'waiting' | 'next' | 'called' | 'passed' | 'unknown'

/** A queue as the screens show it. */
export interface ShownQueue {
  department: string
  name: string
  photo: string | null
  /** "剩余3人" */
  count: string
  /** The number that is called now, or "--". */
  current: string
  calledAt: string
  own: string
  /** Minutes until it is the patient's turn. */
  wait: number
  standing: Standing
  /** Numbers are called, and the patient's is still to come. */
  isMoving: boolean
  /** People before the patient, where it is known. */
  ahead: number | null
  /** Who was called before, where the hospital tells. */
  called?: { number: string; time: string }[]
}

/** The screens of a hospital's queues: those of the patient, of one department and the list of departments. */
export interface QueueFamily {
  own: 'queue_clinic' | 'new_queue_clinic'
  department: 'queue_dept_info' | 'new_queue_dept_info'
  all: 'queue' | 'new_queue'
}
export const QUEUES: QueueFamily = { own: 'queue_clinic', department: 'queue_dept_info', all: 'queue' }
export const NEW_QUEUES: QueueFamily = {
  own: 'new_queue_clinic',
  department: 'new_queue_dept_info',
  all: 'new_queue',
}
type QueueState = QueueFamily['own' | 'department']

/** Rows as they came, or under `rows`. */
export type RowsReply<T> = T[] | { rows?: T[] | null } | null | undefined
export const rowsIn = <T>(data: RowsReply<T>): T[] => (Array.isArray(data) ? data : data?.rows) ?? []

const isMissing = (value: unknown) => value === null || value === undefined || String(value).trim() === ''
export const numberOf = (value: unknown) => (isMissing(value) ? NaN : Number(value))
const minus = (value: unknown, other: unknown) =>
  (isMissing(value) ? 0 : Number(value)) - (isMissing(other) ? 0 : Number(other))

const isOwn = (state: QueueState) => state === 'queue_clinic' || state === 'new_queue_clinic'
const isPassed = (row: QueueRow, state: QueueState) =>
  numberOf(row.REMAINING_NUMBER) < 0 && (isOwn(state) || !isMissing(row.PATIENT_NUMBER))
const isCounted = ({ TYPE }: QueueRow) => Number(TYPE) > 0

function standingOf(row: QueueRow, state: QueueState): Standing {
  const { PATIENT_NUMBER, CURRENT_CALL_NUMBER, REMAINING_NUMBER } = row
  if (!isOwn(state)) return 'unknown'
  const ahead = numberOf(REMAINING_NUMBER)
  if (ahead < 0) return 'passed'
  if (!isMissing(PATIENT_NUMBER) && isSameId(PATIENT_NUMBER, CURRENT_CALL_NUMBER)) return 'called'
  if (ahead === 0) return 'next'
  return ahead > 0 ? 'waiting' : 'unknown'
}

/** Minutes; a number that was passed counts like one that is to come. */
export function waitOf(row: QueueRow) {
  const ahead = isCounted(row)
    ? numberOf(row.QUEUE_COUNT)
    : minus(row.PATIENT_NUMBER, row.CURRENT_CALL_NUMBER)
  return numberOf(row.WAIT_TIME) * Math.abs(ahead) || 0
}

function countOf(row: QueueRow, state: QueueState) {
  const isFirst = state === 'queue_clinic' || state === 'queue_dept_info'
  const text = textsOf(isFirst ? 'queue_clinic' : state)
  const people = text('ren', '人')
  if (state === 'queue_dept_info') {
    const all = isCounted(row)
      ? numberOf(row.QUEUE_COUNT)
      : minus(row.QUEUE_LAST_NUMBER, row.CURRENT_CALL_NUMBER)
    return all >= 0 ? text('total', '共') + all + people : '......'
  }
  const ahead = numberOf(row.REMAINING_NUMBER)
  if (Number.isNaN(ahead) || (!isOwn(state) && isMissing(row.PATIENT_NUMBER))) return '......'
  if (ahead < 0) return text(isFirst ? 'nyjzw' : 'nhyg', '已过号')
  return text(isFirst ? 'qmyp' : 'sy', '剩余') + ahead + people
}

/** A queue as the screen of that name shows it. */
export function showQueue(row: QueueRow, state: QueueState): ShownQueue {
  const calledAt = inChina(row.CURRENT_CALL_TIME)
  const ahead = numberOf(row.REMAINING_NUMBER)
  return {
    department: row.DEPT_NAME ?? '',
    name: row.DOCTOR_NAME ?? '',
    photo: row.DOCTOR_PIC === 'null' ? null : row.DOCTOR_PIC || null,
    count: countOf(row, state),
    current: isMissing(row.CURRENT_CALL_NUMBER) ? '--' : String(row.CURRENT_CALL_NUMBER),
    calledAt: row.CURRENT_CALL_TIME && calledAt.isValid() ? timeText(row.CURRENT_CALL_TIME) : '',
    own: isOwn(state) ? String(row.PATIENT_NUMBER ?? '') : '',
    wait: isOwn(state) ? waitOf(row) : 0,
    standing: standingOf(row, state),
    isMoving: !isMissing(row.CURRENT_CALL_NUMBER) && (state === 'queue_dept_info' || !isPassed(row, state)),
    ahead: Number.isNaN(ahead) ? null : Math.max(0, ahead),
  }
}

/** The queues that move, before those that have not begun or have passed the patient. */
export const splitQueues = (rows: ShownQueue[]) => [
  rows.filter(({ isMoving }) => isMoving),
  rows.filter(({ isMoving }) => !isMoving),
]
