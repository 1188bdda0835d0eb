import { isCode, isOn } from '@/common/flags'
import { exact, money } from '@/common/money'
import type { Code } from '@/common/records'
import { listIn } from '@/common/text'
import type { FeeLine } from './booking'
import type { RecommendedDoctor } from './chat_after_visit'
import { nextStep } from './LaterPayment'
import type { ShownRecord } from './RecordScreen'

/** All that the server says of a booked record. */
export interface RecordDetail extends ShownRecord {
  REG_FEE?: Code
  DIAG_FEE?: Code
  PHARMACY_FEE?: Code
  /** What the hospital calls the fee. */
  REG_FEE_REPLACE?: string
  /** "0": a fee of nothing is not shown. */
  IS_SHOW_FEE?: Code
  EXTEND_FIELD?: { HOSPITAL_AREA?: string; EXPENSE_DETAIL?: FeeLine[] | string | null } | null
  /** "1": with the number of the birth certificate. */
  BIRTH_NUMBER_SWITCH?: Code
  BIRTH_CERTIFICATE_NO?: string
  REFUND_MESSAGE?: string
  /** What to do after a failure. */
  APPOINT_FAIL_MSG?: string
  /** 1: `BUTTON_NAME` are the seconds left to pay, else it says until when. */
  IS_COUNT_DOWN?: Code
  BUTTON_NAME?: Code
  // Cancelling
  IS_SHOW_CANCEL?: Code
  CANCEL_ACTION?: Code
  CANCEL_WARN_MSG?: string
  /** 1: there may be a warning to ask for. */
  IS_SHOW_RISK_MSG?: Code
  /** 1: the hospital is asked first. */
  IS_CANCLE_APPOINT_DELAY?: Code
  // Booking again
  IS_SHOW_AGAIN_APPOINT?: unknown
  /** "1" or "2": a booking by telephone that is paid here. */
  SHOW_TEL_APPOINT_PAY?: Code
  // Checking in
  IS_SHOW_SIGN?: Code
  IS_SIGN?: Code
  CAN_SIGN?: unknown
  /** "longitude,latitude-metres" */
  SIGN_RANGE?: string | null
  /** "0": who is there is checked in without a question. */
  SIGN_TYPE_HOSPITAL?: Code
  /** 1: nobody cancels who has checked in. */
  AFTER_SIGN_CANCEL?: Code
  // Refunds
  TRADE_ORDER_NO?: string
  SURCHARGES_ORDER_STATUS?: Code
  SURCHARGES_ORDER_NO?: string
  COMMENT_DETAIL?: { commentDetail?: { COMMENT_BUTTON_NAME?: string; SHOW_COMMENT?: unknown } } | null
  /** The doctor can be asked online. */
  isConsultOpen?: unknown
  consultNewData?: RecommendedDoctor | null
  /** The visit is over: that doctor can be written to. */
  visited?: unknown
  RISK_URL?: string
  RISK_URL_WEIXIN?: string
}

const CARD = '建档费'

/** What the visit costs: under which name, how much, and of what it consists. */
export function feesOfRecord(record: RecordDetail) {
  const { AMOUNT, IS_SHOW_FEE, REG_FEE_REPLACE, REG_FEE, PHARMACY_FEE, DIAG_FEE } = record
  const lines = listIn<FeeLine>(record.EXTEND_FIELD?.EXPENSE_DETAIL) ?? []
  const [only] = lines
  const isOne = lines.length === 1 && only.feedesc !== CARD
  const isHidden = isCode(IS_SHOW_FEE, 0) && !!exact(AMOUNT)?.eq(0)
  return {
    name: isOne ? only.feedesc : lines.length > 1 ? '支付费用' : REG_FEE_REPLACE || '挂号费用',
    amount: isHidden ? '' : money(AMOUNT),
    lines: isOne ? [] : lines,
    /** Where the hospital gives no list. */
    parts: lines.length
      ? ''
      : Object.entries({ 挂号费: REG_FEE, 药事费: PHARMACY_FEE, 诊疗费: DIAG_FEE })
          .filter(([, fee]) => exact(fee))
          .map(([name, fee]) => `${name}：${money(fee)}`)
          .join('<br>'),
  }
}

export const isSignedIn = ({ SIGN_TYPE }: RecordDetail) => isCode(SIGN_TYPE, 3, 4, 5)
const isPending = ({ TYPE, APPOINT_TYPE, REGIST_TYPE }: RecordDetail) =>
  isCode(TYPE, 1) ? isCode(REGIST_TYPE, 0) : isCode(TYPE, 0) && isCode(APPOINT_TYPE, 0)

/** A booking by telephone may wait for its payment, with a card that the patient chooses now. */
export const isPaidByCardChoice = (record: RecordDetail) =>
  isCode(record.APPOINT_SOURCE, 20003) && isPending(record) && isCode(record.PAY_STATUS ?? '', '', 0)

export type CancelKind =
  'appointment' | 'registration' | 'converted' | 'order' | 'registrationOrder' | 'offline'
const kinds: Partial<Record<string, CancelKind>> = {
  0: 'appointment',
  1: 'registration',
  2: 'converted',
  10: 'order',
  11: 'registrationOrder',
  12: 'order',
  20: 'offline',
  21: 'offline',
  22: 'offline',
}

/** How the record can be cancelled now, if at all. */
export function cancelKind(record: RecordDetail): CancelKind | null {
  const { IS_SHOW_CANCEL, AFTER_SIGN_CANCEL, IS_SIGN, CANCEL_ACTION } = record
  const isTooLate = isCode(AFTER_SIGN_CANCEL, 1) && isCode(IS_SIGN, 1) && isSignedIn(record)
  if (!isCode(IS_SHOW_CANCEL, 1) || isTooLate) return null
  return kinds[String(CANCEL_ACTION)] ?? null
}

/** Visits that doctors arranged are changed by them. */
export const isArranged = ({ CONSULTATION_FLAG, TYPE, APPOINT_TYPE }: RecordDetail) =>
  !!CONSULTATION_FLAG && isCode(TYPE, 0) && isCode(APPOINT_TYPE, 1, 2)

/** What the button does now. A booking by telephone is paid while it is still under way. */
export function stepOf(record: RecordDetail): ReturnType<typeof nextStep> {
  if (isArranged(record)) return null
  if (!isCode(record.SHOW_TEL_APPOINT_PAY, 1, 2) || !isPending(record)) return nextStep(record)
  return isCode(record.TYPE, 1) ? 'registration' : 'appointment'
}

/** Whoever has a booking there may be told of a doctor who answers online. */
export const recommendedDoctor = ({
  isConsultOpen,
  consultNewData,
  APPOINT_TYPE,
  REGIST_TYPE,
}: RecordDetail) =>
  isOn(isConsultOpen) && (isCode(APPOINT_TYPE, 1, 5) || isCode(REGIST_TYPE, 1)) ? consultNewData : null

/** Where the hospital is and how near one must be to check in; null when that is not said. */
export function signRange({ CAN_SIGN, SIGN_RANGE }: RecordDetail) {
  const [place, radius] = (SIGN_RANGE ?? '').split('-')
  const [longitude, latitude] = place.split(',')
  return isOn(CAN_SIGN) && latitude && Number(radius) > 0
    ? { longitude, latitude, radius: Number(radius) }
    : null
}
