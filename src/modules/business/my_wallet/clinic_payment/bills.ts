import type { BillGroup } from '@/common/BillChoice'
import { exact, type Amount } from '@/common/money'
import type { CardInfo, Code } from '@/common/records'
import { parsed } from '@/common/text'
import type { AppointRegistRecord } from '../../appointment/booked_record'

export interface BillItem {
  REC_DETAIL_ID?: string
  ITEM_NAME?: string
  ITEM_SPEC?: string
  AMOUNT?: Code
  UNITS?: string
  ITEM_PRICE?: Amount
  ITEM_COSTS?: Amount
  /** Where it is handed out, or done. */
  DRUG_WINDOWS?: Code | null
  PERFORMED_BY?: Code | null
  /** 1: the patient has said that they got it. */
  IS_CONFIRM?: Code
}

/** What a visit costs: a prescription, an examination. */
export interface ClinicBill {
  REC_MASTER_ID?: string
  SERIAL_NO?: string
  /** "2026/12/24 09:30:00": only the day counts. */
  VISIT_DATE?: string
  ITEM_CLASS?: string
  PRESC_ATTR?: string
  ITEM_NAME?: string
  ITEM_COSTS?: Amount
  PATIENT_ID?: string
  CARD_NO?: string
  ACCOUNT_SUM?: Amount
  /** What the insurance leaves to the patient; "0": nothing. */
  PATIENT_PAY_AMOUNT?: Amount
  /** "false": the items do not add up to the bill, as it was rounded. */
  EQUAL_FLAG?: string
  CHOOSE_MODEL?: Code
  PAYDETAIL?: BillItem[]
  /** "科室：内科，类别：西药" */
  SHOW_NAME?: string
  // How the insurance stands to it: "1" it pays a part; "1" it knows the price; the state of its settlement.
  MS_STATUS?: Code
  ETL_READ?: Code
  STATUS?: Code
  ERROR_MSG?: string
}

export const dayOf = ({ VISIT_DATE }: ClinicBill) => VISIT_DATE?.slice(0, 10)

/** The bills of one hospital. */
export interface ClinicBillGroup<Bill = ClinicBill> extends BillGroup<Bill> {
  HOSPITAL_ID?: string
  /** "1", or why they cannot be paid here. */
  IS_PAY?: Code
  TOTAL?: Amount
  /** Given: these are paid bills of a month. */
  MONTH_OF_YEAR?: string
}

/** A booking that waits for its payment. */
export interface UnpaidBooking extends AppointRegistRecord {
  /** What is shown of the price. */
  ACTUAL_AMOUNT?: Amount
  REMAIN_SECORDS?: Code
}

/** Finds a paid bill. */
export interface PaidBill {
  /** The current one, unless said otherwise. */
  HOSPITAL_ID?: string
  /** "0" a bill of a list, "1" a bill by its order number, "2" the bills of one visit. */
  PLACE?: string
  ORDER_NO?: string
  REC_MASTER_ID?: string
  PAY_TIME?: string
  EXTRA_KEY?: string
  /** Counts for one query. */
  isLargeChannel?: boolean
}

/** A paid bill, or a paid booking, which has a department. */
export interface PaidRow extends ClinicBill {
  HOSPITAL_ID?: string
  HOSPITAL_NAME?: string
  DEPT_NAME?: string
  REG_ID?: string
  EXTRA_KEY?: string
  /** "1": added to another bill; `EXTRA_KEY` belongs to its address. */
  IS_ADD?: Code
  /** "0" under way, "1" paid, "2" failed, "3" refunded, "4" being refunded, "5" refund failed. */
  ACCOUNT_FLAG?: Code
  PAY_DATE?: string
  /** 0: paid in the app. */
  PAY_CHANNEL?: Code
  PAYMENT_INFO?: BillItem[]
}

/** All that the hospital says of a paid bill. */
export interface PaidInfo extends PaidRow {
  PATIENT_NAME?: string
  /** How it stood first. */
  ORIG_ACCOUNT_FLAG?: Code
  SHOW_ERROR_MSG?: Code
  PAYTYPE_FLAG?: Code
  /** What to do next, with taps that show codes. */
  PAYMENT_FEE_SUCCESS_MSG?: string
  RECEIPT_NO?: string
  /** 1: the receipt has a bar code. */
  IS_OPEN_ONEDIMENCODE?: Code
  ORDER_NO?: string
  /** What was refunded. */
  RETURN_BALANCE?: Amount
  READ_FLAG_ID?: string
}

/** What a patient has to pay. */
export interface ToPay {
  REG: UnpaidBooking[]
  PAY: ClinicBillGroup[]
  /** In place of bills to pay, where a hospital shows only those. */
  PAID?: PaidRow[]
  CLINIC_TOTAL_FEE_INFO?: string
  /** How bills are found: 1 or 2 by visit card, 8 by the number of the visit; those that are paid also 4, by phone. */
  QUERY_PAY_TYPE?: Code
  QUERY_PAYMENT_PAYRESTYPE?: Code
  /** The patient's cards there. */
  cards?: CardInfo[]
  /** The number of the card by which the bills were asked for. */
  askedCard?: string
  /** "0" with `PAY_SUBMIT_FLAG` "0": nothing can be paid in the app. */
  PAYMENT_FLAG?: Code
  PAYMENT_PAYHIS_FLAG?: Code
  PAY_SUBMIT_FLAG?: Code
}

/** `ToPay` as the server sends it: lists inside it are texts. */
export interface ToPayReply extends Omit<ToPay, 'REG' | 'PAY' | 'PAID' | 'cards' | 'askedCard'> {
  REG?: UnpaidBooking[] | null
  PAY?: ClinicBillGroup<never>[] | null
  CARD_LIST?: string | null
}

export { parsed }

/** Some servers put the list into quotes without escaping what is in it. */
export const rowsIn = <T>(info: unknown): T[] =>
  parsed<T[]>(typeof info === 'string' ? info.trim().replace(/^"(.*)"$/s, '$1') : info) ?? []

export function readToPay({ REG, PAY, CARD_LIST, ...rest }: ToPayReply): ToPay {
  const isHistory = !!PAY?.[0]?.MONTH_OF_YEAR
  const groups = (PAY ?? []).map((group) => ({
    ...group,
    PAYMENT_INFO: rowsIn<ClinicBill>(group.PAYMENT_INFO),
  }))
  return {
    ...rest,
    REG: REG ?? [],
    PAY: isHistory ? [] : groups,
    PAID: isHistory ? groups.flatMap(({ PAYMENT_INFO }) => PAYMENT_INFO) : undefined,
    cards: parsed<{ rows?: CardInfo[] }>(CARD_LIST)?.rows,
  }
}

/** What a bill says of itself, as names and values. */
export const namesOf = ({ SHOW_NAME }: ClinicBill) =>
  (SHOW_NAME ?? '').split('，').flatMap((piece) => {
    const [, name, value] = /^([^：]+)：([^：]*)/.exec(piece) ?? /^([^:]+):([^:]*)/.exec(piece) ?? []
    return name ? [{ NAME: `${name}：`, VAL: value }] : []
  })

/** Two decimals, or all that there are: 12.00, 12.345. */
export function costText(cost: Amount) {
  const value = exact(cost)
  if (!value) return ''
  return value.round(2).eq(value) ? value.toFixed(2) : value.toFixed()
}

/** How much of what: "5mg×28片 ¥18.60 × 2盒". */
export const amountText = ({ ITEM_SPEC, ITEM_PRICE, AMOUNT, UNITS }: BillItem) =>
  [ITEM_SPEC, AMOUNT && `¥${costText(ITEM_PRICE)} × ${AMOUNT}${UNITS ?? ''}`].filter(Boolean).join(' ')
