import dayjs from 'dayjs'
import { store } from '../core/operations'
import { accountByPhone } from './accounts'

/** Money on its way back to a patient, whatever it was paid for. */
export interface Refund {
  RETURN_ID: string
  REFUND_TRADE_NO: string
  /** Of the payment. */
  OUT_TRADE_NO: string
  /** "01" registration, "02" outpatient bills, "03" appointment, "04" deposit, "06" top-up of a card. */
  MODEL_CODE: string
  HOSPITAL_ID: string
  USER_ID: string
  /** Yuan. */
  amount: number
  title: string
  /** The bill or the booking that it belongs to. */
  key: string
  /** Whose visit card it was on. */
  USER_VS_ID?: string
  items?: object[]
  createdAt: number
  /** Why the bank did not take it. */
  error?: string
}

function first(): Refund[] {
  const { record } = accountByPhone('13800138000')!
  const refund = (id: number, days: number, more: Partial<Refund>): Refund => ({
    RETURN_ID: `R${id}`,
    REFUND_TRADE_NO: `RT${id}`,
    OUT_TRADE_NO: `T${id}`,
    MODEL_CODE: '02',
    HOSPITAL_ID: '2101',
    USER_ID: record.USER_ID,
    amount: 46.9,
    title: '中药',
    key: '',
    createdAt: dayjs().subtract(days, 'day').valueOf(),
    ...more,
  })
  return [
    refund(1, 68, { key: '2101F0019' }),
    refund(2, 74, {
      key: '2101F0020',
      amount: 15.5,
      title: '治疗',
      error: '原支付银行卡已注销，请填写新的收款账户',
    }),
    refund(3, 4, { MODEL_CODE: '01', amount: 50, title: '挂号费', key: '880002' }),
  ]
}
export const refunds = store(first)
let last = 100

export function openRefund(refund: Omit<Refund, 'RETURN_ID' | 'REFUND_TRADE_NO' | 'createdAt'>) {
  const id = ++last
  refunds.value.push({ ...refund, RETURN_ID: `R${id}`, REFUND_TRADE_NO: `RT${id}`, createdAt: Date.now() })
}

const STEP = 20_000
/** 1 asked for, 2 agreed, 3 on its way, 4 there. */
export const stepOf = ({ createdAt, error }: Refund) =>
  Math.min(error ? 3 : 4, 1 + Math.floor((Date.now() - createdAt) / STEP))
export const isOver = (refund: Refund) => stepOf(refund) === 4
