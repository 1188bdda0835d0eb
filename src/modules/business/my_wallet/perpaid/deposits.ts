import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'
import { textsOf } from '@/common/text'

/** How a hospital takes deposits. */
export interface DepositPermission {
  /** "0": not at all. */
  PERMISSION?: Code
  /** 1: the top-up comes without an input screen before it. */
  SHOW_INPUT_VIEW?: Code
  /** 1: an inpatient number is required. */
  QUERY_TYPE?: Code
  INP_NO?: string
  PERMISSION_TIP?: string
  BOTTOM_TIP?: string
  HOSPITAL_TIP?: string
  /** 1: earlier stays can be seen. */
  INHOSPITALHISTORY_PERMISSION?: unknown
}

/** Money that was paid in for a stay. */
export interface Deposit {
  PRED_ID?: string
  /** In which it was paid in: "2026年12月". */
  month?: string
  INP_NO?: string
  HIS_STATUS?: Code
  /** To collect a receipt with. */
  EXTRACT_CODE?: string
  AMOUNT?: Amount
  PAY_TIME?: string
  OUT_TRADE_NO?: string
}

const states: [text: string, tone: Tone][] = [
  ['缴费处理中', 'warning'],
  ['预缴成功', 'success'],
  ['预缴失败', 'danger'],
  ['已退费', 'plain'],
  ['退费处理中', 'warning'],
]
export function convertStatus({ HIS_STATUS }: Deposit) {
  const [text, tone] = states[Number(HIS_STATUS ?? NaN)] ?? []
  if (!text) return { text: '', tone: undefined }
  return {
    tone,
    text: Number(HIS_STATUS) === 4 ? text : textsOf('perpaid_record')(`hisStatus${HIS_STATUS}`, text),
  }
}
