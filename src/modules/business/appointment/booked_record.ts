import dayjs from 'dayjs'
import { dayText, now, timeSpan } from '@/common/dates'
import { isCode, isSameId } from '@/common/flags'
import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import type { OrderKind } from '../payment/order_kinds'
import { patientOf } from '../payment/pay_order'
import type { SlotChoice } from './booking'

/** Which booked record a screen shows. */
export interface RecordRef {
  HOSPITAL_ID?: Code
  REG_ID?: string
  /** "1": nothing was left to pay, so the server still has to settle it. */
  handleNoPayFlag?: Code
}

/** The codes of a booked record that every screen reads. */
export interface RecordCodes {
  /** "0" appointment, "1" registration for today, "2" a third kind. */
  TYPE?: Code
  /** How it stands: of a registration, and of the other kinds. */
  REGIST_TYPE?: Code
  APPOINT_TYPE?: Code
  /** 1: what counts is whether the patient has checked in. */
  IS_SHOW_SIGNTYPE?: Code
  SIGN_TYPE?: Code
  /** 0: the patient has not been there. */
  VISIT_STATUS?: Code
  /** 0: the hospital lets only those rate a visit who have been there. */
  IS_NEED_VISIT?: Code
  /** Set on visits that doctors arranged among themselves. */
  CONSULTATION_FLAG?: string
  /** The time to come stands behind the last "/". */
  CLINIC_DURATION?: string
}

/** One booking as the server keeps it. */
export interface AppointRegistRecord extends RecordRef, RecordCodes {
  C_REG_ID?: string
  HOSPITAL_NAME?: string
  DEPT_CODE?: string
  DEPT_NAME?: string
  IS_ONLINE?: Code
  DOCTOR_CODE?: string
  DOCTOR_NAME?: string
  REG_CREATE_TIME?: string
  /** The day of the visit. */
  REG_DATE?: string
  USER_ID?: string
  USER_VS_ID?: string
  PATIENT_ID?: string
  PATIENT_NAME?: string
  ID_NO?: string
  PHONE_NUMBER?: string
  CARD_NO?: string
  CARD_TYPE?: Code
  AMOUNT?: Code
  MARK_DESC?: string
  HID?: Code
  /** Empty, absent or "0": unpaid. */
  PAY_STATUS?: Code
  /** "20003": the patient chooses the card afterwards. */
  APPOINT_SOURCE?: Code
  FLAG?: Code
}

const isConcluded = ({ TYPE, APPOINT_TYPE, REGIST_TYPE }: RecordCodes) =>
  isCode(TYPE, 1) ? isCode(REGIST_TYPE, 4) : isCode(APPOINT_TYPE, isCode(TYPE, 2) ? 13 : 3)

/** Status codes of each kind, by what they come to. */
const flags: Partial<Record<string, Partial<Record<string, '0' | '1' | '2' | '3'>>>> = {
  0: { 0: '0', 1: '1', 2: '2', 4: '2', 7: '3', 3: '1' },
  1: { 0: '0', 1: '1', 2: '2', 5: '2', 8: '3', 4: '1' },
  2: { 0: '0', 5: '1', 6: '2', 14: '2', 13: '1' },
}

/** "0" under way, "1" booked or over, "2" failed, "3" to be paid, "-1" none of these. */
export function statusFlag({ TYPE, APPOINT_TYPE, REGIST_TYPE }: RecordCodes) {
  const code = isCode(TYPE, 1) ? REGIST_TYPE : APPOINT_TYPE
  return flags[String(TYPE)]?.[String(code)] ?? '-1'
}

/** What stands above the server's message to the patient. */
export function messageHeading(record: RecordCodes) {
  const flag = statusFlag(record)
  if (flag === '2') return '失败原因'
  if (flag !== '1' || isConcluded(record)) return undefined
  return record.CONSULTATION_FLAG ? '温馨提示' : '取号信息'
}

const [ORANGE, GREEN, RED] = ['#ff9900', '#5baa8a', '#ff777a']
const RECORD_STATUS_COLOURS: Partial<Record<string, { green: number[]; red: number[] }>> = {
  0: { green: [1, 3, 5, 7, 8], red: [2, 4, 6] },
  1: { green: [1, 4, 6, 9], red: [2, 5] },
  2: { green: [5, 13], red: [0, 14] },
}

export function statusColour(record: RecordCodes): string | undefined {
  const { TYPE, APPOINT_TYPE, REGIST_TYPE, IS_SHOW_SIGNTYPE, SIGN_TYPE } = record
  if (isCode(IS_SHOW_SIGNTYPE, 1)) return [ORANGE, GREEN, RED][Number(SIGN_TYPE)]
  const colours = RECORD_STATUS_COLOURS[String(TYPE)]
  if (!colours) return undefined
  const code = parseInt(String(isCode(TYPE, 1) ? REGIST_TYPE : APPOINT_TYPE), 10)
  if (colours.green.includes(code)) return GREEN
  return colours.red.includes(code) ? RED : ORANGE
}

/** What waits for its payment; other kinds of bookings are not paid in the app. */
export function unpaidKind({ TYPE, APPOINT_TYPE, REGIST_TYPE }: RecordCodes) {
  if (isCode(TYPE, 0) && isCode(APPOINT_TYPE, 7)) return 'appointment'
  return isCode(TYPE, 1) && isCode(REGIST_TYPE, 8) ? 'registration' : null
}

const TONES: Partial<Record<string, Tone>> = { [ORANGE]: 'warning', [GREEN]: 'success', [RED]: 'danger' }
/** The colour of a status where the screens have colours of their own. What is to be paid is no success yet. */
export const statusTone = (record: RecordCodes): Tone =>
  unpaidKind(record) ? 'warning' : (TONES[statusColour(record) ?? ''] ?? 'plain')

/** What it has come to; codes without a flag have at least a colour. */
function comesTo({ TYPE, APPOINT_TYPE, REGIST_TYPE }: RecordCodes): Tone {
  const codes = { TYPE, APPOINT_TYPE, REGIST_TYPE }
  const flag = statusFlag(codes)
  if (flag === '-1') return statusTone(codes)
  return flag === '2' ? 'danger' : 'success'
}
/** The hospital expects the patient, or still asks whether it can. */
export const stands = (record: RecordCodes) => comesTo(record) === 'success'
/** Refused, or given up. */
export const isFailed = (record: RecordCodes) => comesTo(record) === 'danger'
/** The money has come, and stays. */
export const isPaidFor = (record: AppointRegistRecord) =>
  !isCode(record.PAY_STATUS ?? '', '', 0, 4, 5) && !unpaidKind(record) && stands(record)
/** Nobody paid in time: it is neither made nor to be paid any more. */
export function isExpired(record: AppointRegistRecord) {
  const { TYPE, APPOINT_TYPE, REGIST_TYPE, PAY_STATUS } = record
  const isKnown = !isCode(isCode(TYPE, 1) ? REGIST_TYPE : APPOINT_TYPE, '')
  return isKnown && isCode(PAY_STATUS, '', 0) && !stands(record)
}

/** "08:00-08:30": some hospitals write the day of the month before it. "上午" where they give no times. */
export function visitTime({ CLINIC_DURATION }: RecordCodes) {
  const text = (CLINIC_DURATION ?? '').trim()
  const [half] = /(上午|下午|晚上|全天)(?=\/$)/.exec(text) ?? []
  return half ?? timeSpan(text.replace(/^.*\//s, '').replace(/^\d\d? +(?=\d\d?:)/, ''))
}

/** "陈思远 12月24日 周四 09:00-09:30 消化内科 王医生" */
export const describeVisit = (record: AppointRegistRecord) =>
  [
    record.PATIENT_NAME,
    record.REG_DATE && dayText(record.REG_DATE),
    visitTime(record),
    record.DEPT_NAME,
    record.DOCTOR_NAME,
  ]
    .filter(Boolean)
    .join(' ')

/** What an order for it says of it. */
export const bookingOrder = <K extends OrderKind>(record: AppointRegistRecord, kind: K) => ({
  kind,
  patient: patientOf(record),
  hospitalID: record.HOSPITAL_ID ?? injector.get('Current').hospital.id,
  about: describeVisit(record),
  record,
  REG_ID: record.REG_ID,
  C_REG_ID: record.C_REG_ID,
  CARD_NO: record.CARD_NO,
  CARD_TYPE: record.CARD_TYPE,
  HID: record.HID,
  CLINIC_DURATION: record.CLINIC_DURATION,
})

/** Still ahead of the patient, so that it must not be deleted. `day` is that of the visit. */
export function isUnexpired(record: RecordCodes, day?: string) {
  const { APPOINT_TYPE, REGIST_TYPE, VISIT_STATUS } = record
  const isBooked = isCode(APPOINT_TYPE, 1, 5) || isCode(REGIST_TYPE, 1)
  const [date, present] = [dayjs(day), now()]
  // The hospital may still say yes to it.
  if (day && statusFlag(record) === '0') return date.isAfter(present, 'day')
  if (!isBooked || !isCode(VISIT_STATUS ?? '', 0, '') || !day) return false
  if (!date.isSame(present, 'day')) return date.isAfter(present)
  const [, hour, minute] = /(\d\d?):(\d\d)/.exec(visitTime(record)) ?? []
  return !!hour && date.hour(Number(hour)).minute(Number(minute)).isAfter(present)
}

/** Some hospitals want a visit to be over before it is rated; a server that doesn't send the rule has none. */
export const isRatedTooEarly = ({ VISIT_STATUS, IS_NEED_VISIT }: RecordCodes) =>
  !isCode(VISIT_STATUS, '', 2) && isCode(IS_NEED_VISIT ?? 1, 0, '')

/** The patient has been there, or did not come. */
export function isVisitOver(record: RecordCodes, day?: string) {
  if (!day || statusFlag(record) !== '1') return false
  if (isConcluded(record) || isCode(record.VISIT_STATUS, 2)) return true
  // Where no end is given the patient may be seen all day.
  const [, hour, minute] = /-\D*(\d\d?):(\d\d)/.exec(visitTime(record)) ?? []
  const date = dayjs(day)
  const end = hour ? date.hour(Number(hour)).minute(Number(minute)) : date.endOf('day')
  return now().isAfter(end)
}

/** "今天", "明天", "3天后". */
export function dayAhead(day?: string) {
  const text = textsOf('appointment')
  const days = dayjs(day).startOf('day').diff(now().startOf('day'), 'day')
  if (days === 0) return text('today', '今天')
  return days === 1 ? text('tomorrow', '明天') : text('inDays', '{{days}}天后', { days })
}

/** By what a booking that was sent is known again among the records. */
export interface SentBooking {
  USER_ID?: string
  USER_VS_ID?: string
  HOSPITAL_ID: string
  DEPT_CODE?: string
  DOCTOR_CODE?: string
  REG_DATE?: string
  /** When it left, by the server's clock. */
  SENT_TIME: string
  /** Once the server has said it. */
  REG_ID?: string
}

/** Whether that is what became of it. */
export function isRecordOf(record: AppointRegistRecord, sent: SentBooking) {
  if (sent.REG_ID)
    return isSameId(record.REG_ID, sent.REG_ID) && isSameId(record.HOSPITAL_ID, sent.HOSPITAL_ID)
  const made = String(record.REG_CREATE_TIME ?? '')
  // Some hospitals keep no seconds, some only the day: better an older booking shown than a second one made.
  const isDay = !/:/.test(made) || / 0?0:00(:00)?$/.test(made)
  const unit = isDay ? 'day' : /:\d\d:\d\d/.test(made) ? 'second' : 'minute'
  const isOlder = dayjs(made).isBefore(dayjs(sent.SENT_TIME), unit)
  return (
    isSameId(record.HOSPITAL_ID, sent.HOSPITAL_ID) &&
    isSameId(record.DEPT_CODE, sent.DEPT_CODE) &&
    isSameId(record.DOCTOR_CODE, sent.DOCTOR_CODE) &&
    dayjs(record.REG_DATE).isSame(dayjs(sent.REG_DATE), 'day') &&
    !isOlder &&
    // One that was given up earlier that day says nothing of this one.
    !(isDay && isFailed(record))
  )
}

declare module '@/screen_framework/states' {
  interface Opened {
    appointment_result: {
      RECORD: RecordRef
      ROUTE_STATE?: string
      /** What was just booked: the way to another try, and to the doctor. */
      booking?: SlotChoice
    }
    appointment_regist_detil: { RECORD: RecordRef; ROUTE_STATE?: string }
  }
}
