import { dayText } from '@/common/dates'
import { isCode, isOn } from '@/common/flags'
import { type Amount, exact } from '@/common/money'
import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'
import { textsOf } from '@/common/text'
import type { DoctorRecord } from '../booking'

/** 0: the patient is told when numbers are given out; 1: the server books one by itself. */
export type WatchKind = 0 | 1

/** A doctor whose numbers somebody waits for, or is about to. */
export interface RushRecord extends DoctorRecord {
  ADD_CLINIC_TYPE?: Code
  /** The same, as servers call it. */
  TYPE?: Code
  /** 0 waiting, 1 there is a number to book, 2 booked, 3 none was to be had, 4 over. */
  STATUS?: Code
  /** "1" and unpaid: it waits for its prepayment. */
  IS_NEED_PAY_RECORD?: Code
  RUSH_PAY_STATUS?: Code
  /** Seconds. */
  PAY_REMAIN_TIME?: Code
  CLINIC_LABEL?: string
  MARK_DESC?: string
  /** The days that are watched, or that of the visit. */
  REG_DATE?: string
}

/** What the server knows of one watch. */
export interface RushDetail extends RushRecord {
  /** The booking that it came to. */
  REG_ID?: string
  /** "1": it can be set up once more. */
  RUSH_CLINIC?: Code
  APPOINT_PAY_WAY?: Code
  REGIST_PAY_WAY?: Code
  /** The prepayment and what of it goes back. */
  ADVANCE_AMOUNT?: Amount
  REFUND_AMOUNT?: Amount
  HAS_BALANCE?: unknown
  RUSH_TRADE_ORDER_NO?: string
  PAYMENT_STATUS_SHOW?: string
  /** Seconds left to pay. */
  PAY_TIME?: Code
  CARD_NO?: string
  CARD_TYPE?: Code
  PATIENT_NAME?: string
  PHONE_NUMBER?: string
  /** Parts of the day and times, joined by "/". */
  CLINIC_DURATON_APPOINT?: string
  /** How many hours it took. */
  RUSH_SUM_HOUR?: Code
}

/** The kind of a watch; without a word it is an automatic grab. */
export const kindOf = ({ ADD_CLINIC_TYPE, TYPE }: RushRecord): WatchKind =>
  isCode(ADD_CLINIC_TYPE ?? TYPE, 0) ? 0 : 1

export const isUnpaid = ({ IS_NEED_PAY_RECORD, RUSH_PAY_STATUS }: RushRecord) =>
  isCode(IS_NEED_PAY_RECORD, 1) && isCode(RUSH_PAY_STATUS, 0, 3)

const isSome = (amount: Amount) => !!exact(amount)?.gt(0)
/** Ways to pay are codes, and 0 is one of them. */
const isKnown = (way?: Code) => !isCode(way, '')

export const showsFee = ({ APPOINT_PAY_WAY, REGIST_PAY_WAY, ADVANCE_AMOUNT }: RushDetail) =>
  isKnown(APPOINT_PAY_WAY) && isKnown(REGIST_PAY_WAY) && isSome(ADVANCE_AMOUNT)
/** Something of the prepayment goes back. Once a number is booked that is so whatever the balance says. */
export const showsRefund = (record: RushDetail, isBooked = false) =>
  showsFee(record) && isSome(record.REFUND_AMOUNT) && (isBooked || isOn(record.HAS_BALANCE))

const texts = () => textsOf('rush_clinic_record_list_new')

/** How it stands, in one noun. */
export function standingOf(record: RushRecord): { text: string; tone: Tone } {
  const text = texts()
  if (isUnpaid(record)) return { text: text('unpaid', '待支付'), tone: 'warning' }
  switch (String(record.STATUS)) {
    case '1':
      return { text: text('released', '有号可约'), tone: 'success' }
    case '2':
      return { text: text('grabbed', '抢号成功'), tone: 'success' }
    case '3':
      return { text: text('failed', '未抢到'), tone: 'danger' }
    case '4':
      return { text: text('over', '已结束'), tone: 'plain' }
    default:
      return {
        text: kindOf(record) ? text('grabbing', '抢号中') : text('reminding', '提醒中'),
        tone: 'plain',
      }
  }
}

/** "12月26日 周六、1月8日 周五"; without days every one is watched. */
export const daysText = ({ REG_DATE }: RushRecord) =>
  (REG_DATE ?? '')
    .split(/[,、，]/)
    .map((day) => dayText(day.trim() || null))
    .filter(Boolean)
    .join('、') || texts()('anyDay', '不限日期')

/** "陈思远 12月26日 周六 消化内科 王医生" */
export const describeGrab = ({ PATIENT_NAME, DEPT_NAME, DOCTOR_NAME, ...record }: RushDetail) =>
  [PATIENT_NAME, daysText(record), DEPT_NAME, DOCTOR_NAME].filter(Boolean).join(' ')

declare module '@/screen_framework/states' {
  interface Opened {
    add_clinic_management_new: { DOCTOR_INFO: RushRecord }
    rush_clinic_detail: { DOCTOR_INFO?: RushRecord }
    rush_clinic_success: { DOCTOR_INFO?: RushRecord }
    waiting_for_payment_detail: { DOCTOR_INFO?: RushRecord }
    /** The tab to open on: 0 reminders, 1 automatic grabs. */
    rush_clinic_record_list_new: { rush_type?: Code }
  }
}
