import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'

export interface MedicineOrder {
  MASTER_ID: string
  /** By place in `statuses`. */
  ORDER_STATUS?: Code
  MERCHANT_CODE?: string
  MERCHANT_NAME?: string
  /** Where it is sent to, in the address book. */
  ADDRESS_ID?: string
  /** May come as JSON text. */
  DELIVERY_INFO?: string | Delivery | null
  TOTAL_FEE?: Amount
  CREATE_DATE?: string
  PATIENT_NAME?: string
  HOSPITAL_NAME?: string
  MEDICINES?: Medicine[]
  logisticsInfo?: Logistics
}
export interface Medicine {
  NAME?: string
  SPEC?: string
  COUNT?: Code
  PRICE?: Amount
}
export interface Delivery {
  NAME?: string
  PHONE_NUMBER?: string
  ADDRESS?: string
  DETIL_ADDRESS?: string
}
/** Where the parcel is; empty while there is none. */
export interface Logistics {
  COMPANY?: string
  TRACKING_NO?: string
  /** The newest first. */
  TRACES?: { TIME?: string; INFO?: string }[]
}
export interface Supplier {
  PHONE?: string
  RULES?: string
}

const statuses = [
  ['WAIT_PAY', '等待支付', 'warning'],
  ['COMPLETE_PAY', '支付完成', 'success'],
  ['DELIVER_GOODS', '已发货', 'success'],
  ['COMPLETE_ORDER', '订单配送完成', 'success'],
  ['CANCEL_ORDER', '订单已取消', 'plain'],
  ['CLOSE_ORDER', '订单关闭', 'plain'],
] as const satisfies [code: string, name: string, tone: Tone][]

const statusOf = (status?: Code) => statuses.find((_, place) => String(place) === String(status))
export const getStatusCode = (status?: Code) => statusOf(status)?.[0] ?? ''
export const getStatusName = (status?: Code) => statusOf(status)?.[1] ?? ''
export const toneOf = (status?: Code): Tone => statusOf(status)?.[2] ?? 'plain'
/** Until then there is no parcel to follow. */
export const isAwaitingParcel = (status?: Code) =>
  ['WAIT_PAY', 'COMPLETE_PAY'].includes(getStatusCode(status))
