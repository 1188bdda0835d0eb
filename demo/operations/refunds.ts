/*
 * Shows users their refunds and how far each has come, reading the shared refunds list. entryOf
 * builds the short row, and progressOf extends it with steps and times for the detail views.
 * Progress is asked of isOver and stepOf on each request, not copied here. Each lookup compares
 * USER_ID with the caller's, which keeps other users' refunds out.
 */
import { operation, Refusal } from '../core/operations'
import { isOver, type Refund, refunds, stepOf } from '../world/refunds'
import { serverTime } from '../world/time'

const RETURN = 'payment/action/ReturnActionC.jspx'
const RECHARGE = 'patientRecharge/action/PatientRechargeActionC.jspx'

/**
 * KEY is the payment's trade number for MODEL_CODE '02' and the refund's key otherwise. An error
 * outranks a finished refund in STATUS_DESC.
 */
const entryOf = (refund: Refund) => {
  const { MODEL_CODE, RETURN_ID, REFUND_TRADE_NO, OUT_TRADE_NO, HOSPITAL_ID, title, key } = refund
  return {
    ...{ MODEL_CODE, RETURN_ID, REFUND_TRADE_NO, OUT_TRADE_NO, HOSPITAL_ID },
    RETURN_BALANCE: refund.amount.toFixed(2),
    PAYMENT_TYPE: '1',
    TYPE: '1',
    TITLE: title,
    KEY: MODEL_CODE === '02' ? OUT_TRADE_NO : key,
    CREATE_TIME: serverTime(refund.createdAt),
    // 10: there is nothing to see behind it any more.
    STATUS: key ? 1 : 10,
    STATUS_DESC: refund.error ? 'red|退款失败' : isOver(refund) ? 'green|已退款' : 'orange|退款中',
    /** 1: the money needs another account. */
    CAN_APPLY: refund.error ? 1 : 0,
  }
}

operation(
  RETURN,
  'getRegReturnRecsActionC',
  ({ params: { hospitalID, QUERY_TYPE }, userId }) => {
    const own = refunds.value.filter(
      (refund) => refund.USER_ID === userId && refund.HOSPITAL_ID === hospitalID,
    )
    // Only QUERY_TYPE '1' asks for finished refunds; any other value, or none, gives the rest. The
    // filtered copy is reversed, not the shared list.
    const INFO = own.filter((refund) => isOver(refund) === (QUERY_TYPE === '1')).reverse()
    return { INFO: INFO.map(entryOf) }
  },
  { login: true },
)

operation(RETURN, 'saveReturnMoney', ({ params, userId }) => {
  const { TRADE_NO } = JSON.parse(params.postdata ?? '{}')
  const refund = refunds.value.find((one) => one.USER_ID === userId && one.OUT_TRADE_NO === TRADE_NO)
  // Covers two cases at once: no such refund, and one without an error.
  if (!refund?.error) throw new Refusal('该退款不需要更换收款账户')
  // Changes the stored refund in place. Resetting createdAt matters because the step times are
  // counted from it.
  Object.assign(refund, { error: undefined, createdAt: Date.now() })
})

/**
 * Steps add up: at step 3 the second and third are DONE and the fourth is still empty.
 */
const doneAt = (refund: Refund, step: number) => (stepOf(refund) >= step ? 'DONE' : '')
/** How far a refund has come. */
const progressOf = (refund: Refund) => ({
  ...entryOf(refund),
  SECOND_STATUS: doneAt(refund, 2),
  THIRD_STATUS: doneAt(refund, 3),
  FOURTH_STATUS: doneAt(refund, 4),
  ERROR_MESSAGE: refund.error ?? '',
  RETURN_DETAIL: refund.items ? JSON.stringify(refund.items) : '',
  ...{ ACCOUNT_FLAG: 4, TRADE_STATUS: 0, PAY_STATUS: 4, RETURN_STATUS: isOver(refund) ? 1 : 0 },
  LEADERSHIP_AUDIT: 1,
  TRADE_TIME: stepOf(refund) >= 2 ? serverTime(refund.createdAt + 20_000) : '',
  TRANS_TIME: stepOf(refund) >= 3 ? serverTime(refund.createdAt + 40_000) : '',
})

operation(RETURN, 'getRefundDetail', ({ params, userId }) => {
  const { OUT_TRADE_NO, REFUND_TRADE_NO, RETURN_ID, REC_MASTER_ID } = params
  // The most exact number sent wins: RETURN_ID, then REFUND_TRADE_NO, then either of the other
  // two. The test for a filled key is needed there, as a refund without a key would otherwise
  // match a parameter that was not sent.
  const found = refunds.value.filter(
    (one) =>
      one.USER_ID === userId &&
      (RETURN_ID
        ? one.RETURN_ID === RETURN_ID
        : REFUND_TRADE_NO
          ? one.REFUND_TRADE_NO === REFUND_TRADE_NO
          : [one.OUT_TRADE_NO, one.key].some((key) => key && [OUT_TRADE_NO, REC_MASTER_ID].includes(key))),
  )
  if (!found.length) throw new Refusal('没有找到退款记录')
  const rows = found.map(progressOf)
  return {
    total: rows.length,
    rows,
    REFUND_DATA: JSON.stringify({ total: rows.length, rows }),
    TIPS: '退款原路退回，银行处理需1至3个工作日。',
  }
})

/** Of a visit card: the payments that one application goes back to. */
operation(RECHARGE, 'queryPatientCardRefundDetailActionC', ({ params: { REFUND_SERIAL_NO }, userId }) => {
  // This serial is the key that one card refund application gives to all its parts, so there is
  // one row per top-up.
  const rows = refunds.value.filter((one) => one.USER_ID === userId && one.key === REFUND_SERIAL_NO)
  if (!rows.length) throw new Refusal('没有找到退款记录')
  return { total: rows.length, rows: rows.map(progressOf) }
})
