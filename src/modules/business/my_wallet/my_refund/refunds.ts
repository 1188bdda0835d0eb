import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import type { BillItem } from '../clinic_payment/bills'

/** A part of a paid bill that may be paid back. */
export interface RefundApplyRow {
  /** 0: the patient may choose it. */
  CHECK_FLAG?: Code
  APPLY_MONEY?: Amount
  /** "2": a refund failed before, for `ERROR_MESSAGE`. */
  RETURN_STATUS?: Code
  ERROR_MESSAGE?: string
  /** What is asked before the refund. */
  PAYMENT_REFUND_TIPS?: string
  REC_MASTER_ID?: string
  OUT_TRADE_NO?: string
  PAYMENT_TYPE?: Code
  ITEM_CLASS?: string
  DETAILS?: BillItem[]
}
export interface RefundInformation {
  total?: Code
  rows: RefundApplyRow[]
}

/** A refund of the account. */
export interface RefundEntry {
  /** What was paid for; see `refundKind`. */
  MODEL_CODE?: string
  RETURN_ID?: string
  REFUND_TRADE_NO?: string
  /** Number of the payment that is refunded. */
  OUT_TRADE_NO?: string
  HOSPITAL_ID?: string
  RETURN_BALANCE?: Amount
  PAYMENT_TYPE?: Code
  TYPE?: Code
  CREATE_TIME?: string
  /** 10: there is nothing to open behind it. */
  STATUS?: Code
  STATUS_DESC?: string
  /** The booking or the order that was refunded. */
  KEY?: string
  /** 1: the money needs another account. */
  CAN_APPLY?: Code
}

const kinds: Record<string, string> = {
  '01': '挂号费用',
  '02': '门诊费用',
  '03': '预约预缴',
  '04': '住院预缴',
  '05': '预约转挂号',
  '06': '就诊卡充值',
  '07': '网络医院',
  '08': '新农合',
}
export function refundKind(code = '') {
  if (code === '11') return '健康卡充值'
  return textsOf('refund_detail_new')(`modelCode${kinds[code] ? code : '0x'}`, kinds[code] ?? code)
}

/** Finds the refunds of a payment. */
export interface RefundLocator {
  /** Where it was paid; the current hospital without it. */
  HOSPITAL_ID?: Code
  /** Which of the other fields count: of a refund, of a paid bill, of an application; of a visit card without it. */
  flag?: 'myRefund' | 'clinicPaid' | 'clinicRefund'
  RETURN_ID?: string
  REFUND_TRADE_NO?: string
  OUT_TRADE_NO?: string
  REC_MASTER_ID?: string
  EXTRA_KEY?: string
  PAYTYPE_FLAG?: Code
  READ_FLAG_ID?: string
  REFUND_SERIAL_NO?: string
  /** All that is paid back. */
  refundSum?: Amount
}

/** How far one refund has come. */
export interface RefundDetailRow {
  /** "DONE" for each step that it has reached. */
  SECOND_STATUS?: string
  THIRD_STATUS?: string
  FOURTH_STATUS?: string
  RETURN_BALANCE?: Amount
  ERROR_MESSAGE?: string
  HOSPITAL_ID?: Code
  /** What is paid back, as JSON text. */
  RETURN_DETAIL?: string | null
}
export const stepOf = ({ SECOND_STATUS, THIRD_STATUS, FOURTH_STATUS }: RefundDetailRow) =>
  FOURTH_STATUS === 'DONE' ? 4 : THIRD_STATUS === 'DONE' ? 3 : SECOND_STATUS === 'DONE' ? 2 : 1

declare module '@/screen_framework/states' {
  interface Opened {
    clinic_refund_apply: { refundInformation: RefundInformation; HOSPITAL_ID?: Code }
    refund_apply: { applyInfo: RefundEntry }
    /** Those of the current hospital unless another one is named. */
    my_refund: { messageHospital?: Code }
    refund_history: { messageHospital?: Code }
    refund_detail: { params: RefundLocator }
    /** One refund by the number of its payment. */
    refund_detail_new: {
      HOSPITAL_ID?: Code
      OUT_TRADE_NO?: string
      REFUND_TRADE_NO?: string
      /** "rush": the prepayment of a slot to be grabbed. */
      RUSH_TYPE?: 'rush'
    }
  }
}
