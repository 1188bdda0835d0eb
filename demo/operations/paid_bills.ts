/*
 * Shows what a patient has paid and takes a bill on to its refund. paidRows merges bills and paid
 * registrations into one history, while rowOf and detailOf build the bill rows, the second on top
 * of the first. A refund starts with queryApplyInfo, which lists the items, and goes on to
 * applyRefundRecsActionC, which moves ACCOUNT_FLAG from '1' to '4' and opens the refund.
 */
import { type Call, operation, Refusal, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { billRulesAt } from '../world/bill_rules'
import { accountFlagOf, type Bill, billOf, bills, billsOf, totalOf } from '../world/bills'
import { bookings } from '../world/bookings'
import { hospitalOf } from '../world/hospitals'
import { cardsAt, patientOf } from '../world/patients'
import { openRefund, refunds } from '../world/refunds'
import { serverTime } from '../world/time'

const PAYMENT = 'payment/action/PaymentActionC.jspx'

/**
 * Refunds for bills are opened with REC_MASTER_ID as their key, and this lookup depends on it.
 */
const refundOf = ({ REC_MASTER_ID }: Bill) => refunds.value.find(({ key }) => key === REC_MASTER_ID)
/** The order by which it was paid. */
const orderNoOf = (one: Bill) => one.order?.TRADE_NO ?? refundOf(one)?.OUT_TRADE_NO ?? ''

function rowOf(one: Bill) {
  const { REC_MASTER_ID, HOSPITAL_ID, ITEM_CLASS, CARD_NO, PATIENT_ID, VISIT_DATE } = one
  return {
    ...{ REC_MASTER_ID, HOSPITAL_ID, ITEM_CLASS, CARD_NO, PATIENT_ID, VISIT_DATE },
    ACCOUNT_FLAG: accountFlagOf(one),
    HOSPITAL_NAME: hospitalOf(HOSPITAL_ID)!.row.HOSPITAL_NAME,
    ACCOUNT_SUM: totalOf(one),
    PAY_DATE: serverTime(one.paidAt ?? one.insurance?.since),
    PAY_CHANNEL: one.isFromWindow ? 1 : 0,
  }
}

/** What the patient has paid, the newest first. */
export function paidRows(call: Call) {
  const { USER_VS_ID, HOSPITALID_TREE, INPUT_PATIENT_ID } = call.params
  const person = patientOf(ownAccount(call).patients, USER_VS_ID)
  // An absent or empty HOSPITALID_TREE lets every hospital through.
  const isHere = ({ HOSPITAL_ID }: { HOSPITAL_ID: string }) =>
    !HOSPITALID_TREE || HOSPITAL_ID === HOSPITALID_TREE
  // Bills with an empty account flag are left out. INPUT_PATIENT_ID may be either the patient id
  // or the card number.
  const paid = billsOf(person)
    .filter((one) => accountFlagOf(one) && isHere(one))
    .filter((one) => !INPUT_PATIENT_ID || [one.PATIENT_ID, one.CARD_NO].includes(INPUT_PATIENT_ID))
  // Paid registrations are not bills, so they are reshaped to the fields of the bill rows, with
  // their fees as PAYMENT_INFO.
  const registrations = bookings.value
    .filter((one) => one.USER_VS_ID === USER_VS_ID && one.order?.status === 'paid' && isHere(one))
    .map(({ HOSPITAL_ID, DEPT_NAME, REG_ID, amount, order, fees }) => ({
      ...{ HOSPITAL_ID, DEPT_NAME, REG_ID },
      HOSPITAL_NAME: hospitalOf(HOSPITAL_ID)!.row.HOSPITAL_NAME,
      ACCOUNT_FLAG: '1',
      ACCOUNT_SUM: amount,
      PAY_DATE: serverTime(order?.paidAt),
      PAY_CHANNEL: 0,
      PAYMENT_INFO: JSON.stringify(fees.map(({ feedesc, fee }) => ({ ITEM_NAME: feedesc, ITEM_COSTS: fee }))),
    }))
  const rows = paid.map((one) => ({ ...rowOf(one), PAYMENT_INFO: JSON.stringify(one.items) }))
  // The dates are compared in the form serverTime gives them, and the greater one goes first.
  return [...rows, ...registrations].sort((a, b) => (a.PAY_DATE < b.PAY_DATE ? 1 : -1))
}

operation(PAYMENT, 'getPayHis', (call) => {
  const { USER_VS_ID, hospitalID } = call.params
  // A hospital that refuses does so before any rows are gathered.
  if (billRulesAt(hospitalID).refusal) throw new Refusal(billRulesAt(hospitalID).refusal!)
  // message and CARD_LIST hold JSON text, not objects, unlike data beside them.
  return reply({
    data: { rows: paidRows(call) },
    message: JSON.stringify({ CONFIG_TIPS: '就诊卡号印在就诊卡正面。', RETURN_MSG: '' }),
    CARD_LIST: JSON.stringify({
      rows: cardsAt(patientOf(ownAccount(call).patients, USER_VS_ID), hospitalID),
    }),
  })
})

const detailOf = (one: Bill) => ({
  ...rowOf(one),
  PAYDETAIL: one.items,
  ORIG_ACCOUNT_FLAG: '',
  ERROR_MSG: one.ACCOUNT_FLAG === '5' ? refundOf(one)?.error : '',
  SHOW_ERROR_MSG: '0',
  PAYTYPE_FLAG: '1',
  PAYMENT_FEE_SUCCESS_MSG:
    one.ACCOUNT_FLAG === '1'
      ? '请凭<a tap="getOneDimenCode(0)">收据条形码</a>到下列窗口取药或检查。<show>'
      : '',
  RECEIPT_NO: `SJ${one.SERIAL_NO}`,
  IS_OPEN_ONEDIMENCODE: 1,
  ORDER_NO: orderNoOf(one),
  RETURN_BALANCE: refundOf(one)?.amount ?? 0,
  READ_FLAG_ID: '',
  IS_ADD: '0',
  EXTRA_KEY: '',
})

function detail(call: Call) {
  const { PLACE, ORDER_NO, REC_MASTER_ID = '' } = call.params
  const { patients } = ownAccount(call)
  const isOwn = ({ USER_VS_ID }: Bill) => patients.some((person) => person.USER_VS_ID === USER_VS_ID)
  const own = bills.value.filter((one) => one.ACCOUNT_FLAG && isOwn(one))
  // PLACE 1 searches by order number, 2 by serial number or bill id, and anything else goes to
  // billOf. The test for an empty ORDER_NO matters because orderNoOf gives '' for a bill without
  // an order or refund, which an empty number would match.
  const found =
    PLACE === '1'
      ? own.filter((one) => ORDER_NO && orderNoOf(one) === ORDER_NO)
      : PLACE === '2'
        ? own.filter((one) => [one.SERIAL_NO, one.REC_MASTER_ID].includes(REC_MASTER_ID))
        : [billOf(patients, REC_MASTER_ID)]
  if (!found.length) throw new Refusal('没有找到该缴费记录')
  const nameOf = ({ USER_VS_ID }: Bill) => patientOf(patients, USER_VS_ID).OFTEN_NAME
  return { total: found.length, rows: found.map((one) => ({ ...detailOf(one), PATIENT_NAME: nameOf(one) })) }
}
operation(PAYMENT, 'queryPayDetail', detail)
operation(PAYMENT, 'queryLargeChannelPayDetail', detail)

operation(PAYMENT, 'querySysParamsPermitConfirm', ({ params }) =>
  reply({
    confirmResult: params.hospitalId === '2201' ? '1' : '0',
    tipText: '领取药品或完成检查后，请在这里确认。',
  }),
)
operation(PAYMENT, 'updatePaidRecordConfirm', ({ params }) => {
  const ids: string[] = JSON.parse(params.para ?? '[]')
  const here = bills.value.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === params.hospitalID)
  // Items are searched in the bills of the given hospital. Ids that match nothing are passed over
  // as long as at least one does match.
  const chosen = here.flatMap(({ items }) => items).filter((item) => ids.includes(item.REC_DETAIL_ID))
  if (!chosen.length) throw new Refusal('没有找到该项目')
  // The items are changed in place, and queryApplyInfo reports this value as CHECK_FLAG.
  for (const item of chosen) item.IS_CONFIRM = 1
})
operation(PAYMENT, 'hiddenPayHisByPrimaryKey', (call) => {
  // The bill is marked and stays in the store.
  billOf(ownAccount(call).patients, call.params.PAY_ID).isHidden = true
})

operation(PAYMENT, 'queryApplyInfo', (call) => {
  const one = billOf(ownAccount(call).patients, call.params.REC_MASTER_ID)
  // Flag '1' is the one state from which a refund can start, and applyRefundRecsActionC tests it
  // again.
  if (one.ACCOUNT_FLAG !== '1') throw new Refusal('该账单不能申请退费')
  if (one.isFromWindow) throw new Refusal('在窗口支付的费用，请到原窗口退费')
  // Each item becomes a row of its own. Without an order the trade number is made from the serial
  // number, so serial 88 gives T88.
  const rows = one.items.map((item) => ({
    // What has been used cannot be given back.
    CHECK_FLAG: item.IS_CONFIRM,
    APPLY_MONEY: item.ITEM_COSTS,
    RETURN_STATUS: '',
    ERROR_MESSAGE: '',
    PAYMENT_REFUND_TIPS: '退款将在1至3个工作日内原路退回，是否提交？',
    REC_MASTER_ID: one.REC_MASTER_ID,
    OUT_TRADE_NO: one.order?.TRADE_NO ?? `T${one.SERIAL_NO}`,
    PAYMENT_TYPE: '1',
    ITEM_CLASS: item.ITEM_NAME,
    DETAILS: JSON.stringify([item]),
  }))
  return { total: rows.length, rows }
})

operation('payment/action/ReturnActionC.jspx', 'applyRefundRecsActionC', (call) => {
  const { REC_MASTER_ID, OUT_TRADE_NO = '', REFUND_DETAIL = '[]' } = call.params
  const one = billOf(ownAccount(call).patients, REC_MASTER_ID)
  if (one.ACCOUNT_FLAG !== '1') throw new Refusal('该账单已申请退费，请勿重复提交')
  // Parsing comes before any change, so malformed JSON throws and leaves the bill at flag '1'.
  const rows: { APPLY_MONEY: number; DETAILS?: object[] }[] = JSON.parse(REFUND_DETAIL)
  // From here on, a second request for the same bill meets the refusal above.
  one.ACCOUNT_FLAG = '4'
  // Number turns amounts sent as text into numbers, since + would otherwise join them. toFixed(2)
  // removes floating-point residue, so 0.1 + 0.2 gives 0.3 and not 0.30000000000000004.
  openRefund({
    OUT_TRADE_NO,
    MODEL_CODE: '02',
    HOSPITAL_ID: one.HOSPITAL_ID,
    USER_ID: call.userId!,
    amount: Number(rows.reduce((sum, { APPLY_MONEY }) => sum + Number(APPLY_MONEY), 0).toFixed(2)),
    title: one.ITEM_CLASS,
    key: one.REC_MASTER_ID,
    items: rows.flatMap(({ DETAILS }) => DETAILS ?? []),
  })
})
