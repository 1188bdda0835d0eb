import '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import { exact, type Amount } from '@/common/money'
import type { CardInfo, Code } from '@/common/records'
import { injector } from '@/screen_framework/injector'
import type { OnlineState } from '../appointment/network_clinic/online_visit'
import { kindOf, type OrderKind } from './order_kinds'

/** A part of the price that somebody else bears. */
export interface Discount {
  preferentialName?: string
  preferentialFee?: Amount
}

/** Whose it is, whoever is current by the time it is paid. What is not known stays empty. */
export interface OrderPatient {
  USER_VS_ID?: string
  OFTEN_NAME?: string
  ID_NO?: string
  /** At the order's hospital. */
  PATIENT_ID?: string
}

/** What is to be paid, for whom and where: the record that `payOrder` is opened with. Amounts in yuan. */
export interface PayOrder {
  kind: OrderKind
  patient: OrderPatient
  hospitalID: Code
  /** For whom and what exactly, as the patient reads it below the amount. */
  about: string
  /** What it pays for as the server knows it, which wants that back with some payments. */
  record?: object
  TRADE_NO?: string
  /** What is due. */
  AMOUNT?: Amount
  /** What the patient pays after balance and discounts. */
  USER_PAY_AMOUNT?: Amount
  /** "success": balance and discounts apply. */
  IS_OPEN_BALANCE?: string
  PREFERENTIAL_LIST?: Discount[] | null
  /** "挂号费", and the details of it. */
  MARK_DESC?: string
  MARK_DETAIL?: string
  /** Of a booking or a grab: the screen that it is paid from. */
  ROUTER?: string
  /** The record of the online visit from which its fee is paid: it shows what became of it. */
  visitState?: OnlineState
  /** Of a surcharge: what was booked, as the server counts it. */
  flag?: Code
  CARD_NO?: string
  CARD_TYPE?: Code
  C_REG_ID?: string
  REG_ID?: string
  /** The booked slot and its time. */
  HID?: Code
  CLINIC_DURATION?: string
  /** 1: the booking stands and waits for its payment. */
  APPOINT_SUCCESS_PAY?: Code
  REMAIN_SECONDS?: Code
  /** The moment from which it can no longer be paid. */
  PAY_DEADLINE?: Date | number
  /** "1": the free-registration benefit pays. */
  isShow?: Code
  /** The card whose top-ups are shown after it was topped up. */
  rechargedCard?: CardInfo
  /** The stay that a deposit is for. */
  INPATIENT_NO?: string
  /** 1: an online clinic's registration, which has pay types of its own. */
  FEE_TYPE?: Code
  /** Of a medicine order. */
  MASTER_ID?: string
  /** It is not new: the history may lead back to it when it is over. */
  wasShown?: true
  // Of an outpatient bill.
  PRESC_ATTR?: string
  ITEM_CLASS?: string
  SERIAL_NO?: string
  DETAILS?: { REC_MASTER_ID?: string }[]
  /** Both absent without a discount. */
  ORIGINAL_AMOUNT?: Amount
  DISCOUNT_AMOUNT?: Amount
  TOTAL?: Amount
  /** The patient's own share once the insurance has settled; empty without insurance, 0 when it pays all. */
  PATIENT_PAY_AMOUNT?: Amount
}

/**
 * The current patient, for an order that is made for them; or whom a record names. One that does not say whose it is was
 * asked for the current patient.
 */
export function patientOf({
  USER_VS_ID,
  PATIENT_NAME,
  ID_NO,
  PATIENT_ID,
}: { PATIENT_NAME?: string } & OrderPatient = {}): OrderPatient {
  const { patient, card } = injector.get('Current')
  const isTheirs = USER_VS_ID
    ? isSameId(USER_VS_ID, patient.USER_VS_ID)
    : !PATIENT_NAME || PATIENT_NAME === patient.OFTEN_NAME
  if (!isTheirs) return { USER_VS_ID, OFTEN_NAME: PATIENT_NAME, ID_NO, PATIENT_ID }
  const { OFTEN_NAME } = patient
  return {
    USER_VS_ID: patient.USER_VS_ID,
    OFTEN_NAME,
    ID_NO: patient.ID_NO,
    PATIENT_ID: PATIENT_ID ?? card.PATIENT_ID,
  }
}

/** Who and where, for every request about an order: by then others may be current. */
export const ownersOf = ({ hospitalID, patient }: Pick<PayOrder, 'hospitalID' | 'patient'>) => ({
  hospitalID,
  USER_VS_ID: patient.USER_VS_ID,
})

/** What was booked, as servers count it; nothing for all that is no booking. */
export const flagOf = ({ kind, flag }: PayOrder) => kindOf({ kind }).flag ?? flag

/** The order as servers know it; the record of a booking goes back as it came. */
export function forServer({ kind, patient, about: _about, wasShown: _wasShown, record, ...order }: PayOrder) {
  const { flag = order.flag, marks } = kindOf({ kind })
  const own = record as { IS_RUSH_RECORD?: unknown } | undefined
  return { ...own, ...order, ...marks, flag, PATIENT_ID: patient.PATIENT_ID }
}

/** An order without a number is none: nobody would find again what was paid for it. */
export function tradeNoOf(number?: string) {
  if (!number) throw new Error('No order was made')
  return number
}

/** A way to pay that the server offers. */
export interface PayTypeEntry {
  /** The pay type's code. */
  ITEM_VALUE: string
  ITEM_NAME: string
  /** Which platform's health card it is. */
  HEALTH_CARD_PLATFORM_ID?: string
  IMAGE: PayIcon
}

const icons = {
  alipay: [0, 24, 28, 36, 38, 39, 40, 49, 52],
  unionPay: [1, 8, 21, 30, 31],
  wechat: [2, 15, 26, 32, 34, 7, 48, 19, 27, 33, 35, 45],
  card: [3],
  terminal: [4, 12],
  bank: [5, 10, 11, 50, 51, 53, 54],
  free: [6],
  partnerBank: [16],
  credit: [22],
  healthCard: [25],
} satisfies Record<string, number[]>
export type PayIcon = keyof typeof icons

// Pay types that the hospital platform settles itself.
/** The hospital's prepaid visit card. */
export const PREPAID_CARD = '3'
/** The benefit that pays for a registration. */
export const FREE_REGISTRATION = '6'
/** The patient's small change, which no server lists. */
export const SMALL_CHANGE = '20'
export const HEALTH_CARD = '25'

/** What stands before a pay type's name; "0": the app never offers it. */
export const payImage = (code?: Code): PayIcon | '0' =>
  (Object.keys(icons) as PayIcon[]).find((name) => isCode(code, ...icons[name])) ?? '0'

export const getPlatformId = (payTypes: PayTypeEntry[], code: Code) =>
  payTypes.filter((type) => isCode(type.ITEM_VALUE, code) && type.HEALTH_CARD_PLATFORM_ID).pop()
    ?.HEALTH_CARD_PLATFORM_ID

/** Top-ups name the platform of the card that pays. */
export function convertPayType(order: PayOrder, payTypes: PayTypeEntry[], code: Code) {
  const platform = kindOf(order).business === 3 && getPlatformId(payTypes, code)
  return platform ? `${code}-${platform}` : String(code)
}

/** What the patient is charged, with all places that the server gave. */
export const amountToPay = ({ AMOUNT, USER_PAY_AMOUNT, IS_OPEN_BALANCE }: PayOrder) =>
  String((IS_OPEN_BALANCE === 'success' ? USER_PAY_AMOUNT : null) ?? AMOUNT ?? '')

/** What is paid for, and for whom. */
export const describeOrder = ({ about, MARK_DESC }: PayOrder) =>
  [MARK_DESC, about].filter(Boolean).join(' · ')

/** There is a share to pay beside the insurance, or 0 when it pays all. */
export const hasInsurance = ({ PATIENT_PAY_AMOUNT }: PayOrder) =>
  !['', 'null'].includes(String(PATIENT_PAY_AMOUNT ?? ''))

export const isNothing = (amount: Amount) => amount === '' || !!exact(amount)?.eq(0)
