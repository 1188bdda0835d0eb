/*
 * Keeps the medicine orders of the demo, from prescription through payment to delivery. Requests
 * find an order only among those of the caller's own account, and row turns it into what the app
 * may see. Paying opens a payment order elsewhere, whose onPaid callback moves the status on. The
 * list is kept with the newest first, and paging relies on that order.
 */
import type { MedicineOrder } from '../../src/modules/business/medicine_order/medicine_orders'
import { type Call, operation, Refusal, store } from '../core/operations'
import { accountByPhone, ownAccount } from '../world/accounts'
import type { Booking } from '../world/bookings'
import { hospitalOf } from '../world/hospitals'
import { numberToPay, openOrder, type Order, statusOf } from '../world/orders'
import { serverTime } from '../world/time'
import { ownAddress } from './addresses'

const ORDERS = 'netorder/action/NetOrderActionC.jspx'
const HOSPITAL_ID = '2101'
const DAY = 86_400_000
const [WAIT_PAY, COMPLETE_PAY, DELIVER_GOODS, COMPLETE_ORDER] = [0, 1, 2, 3]

const medicines = [
  { NAME: '硝苯地平控释片', SPEC: '30mg×7片', COUNT: 4, PRICE: 28.6 },
  { NAME: '阿托伐他汀钙片', SPEC: '20mg×7片', COUNT: 2, PRICE: 35.2 },
]
/**
 * Both medicines come to 4 × 28.6 + 2 × 35.2 = '184.80', the first alone to '114.40'.
 */
const totalOf = (sold: typeof medicines) =>
  sold.reduce((sum, { COUNT, PRICE }) => sum + COUNT * PRICE, 0).toFixed(2)
/**
 * The three added fields are for the server only; row takes them out before an order is sent.
 */
interface Kept extends MedicineOrder {
  USER_ID: string
  sentAt: number
  payment?: Order
}
/** One of each status, the newest to be paid; two pages of them. */
const orders = store((): Kept[] => {
  const { record, patients } = accountByPhone('13800138000')!
  // Even positions get both medicines, odd ones only the first. Each order is five days older than
  // the one before it, and from the seventh on all are complete.
  return Array.from({ length: 12 }, (_, index) => {
    const MEDICINES = index % 2 ? medicines.slice(0, 1) : medicines
    return {
      USER_ID: record.USER_ID,
      MASTER_ID: `YP${2026_1200 + index}`,
      ORDER_STATUS: index < 6 ? index : COMPLETE_ORDER,
      MERCHANT_CODE: 'M1',
      MERCHANT_NAME: '安澜大药房',
      ADDRESS_ID: 'A1',
      TOTAL_FEE: totalOf(MEDICINES),
      CREATE_DATE: serverTime(Date.now() - index * 5 * DAY),
      PATIENT_NAME: patients[0].OFTEN_NAME,
      HOSPITAL_NAME: '北京澄湖医院',
      MEDICINES,
      sentAt: Date.now() - index * 5 * DAY,
    }
  })
})
/**
 * Prescribed orders are numbered from YP20262001, clear of the generated ones, which end at
 * YP20261211.
 */
let last = 0
/** A doctor has prescribed from afar: the first order to be paid. */
export function prescribe({ USER_ID, PATIENT_NAME, HOSPITAL_ID }: Booking, ADDRESS_ID: string) {
  const MEDICINES = medicines.slice(0, 1)
  // Put at the front, because the list is paged as it stands and never sorted.
  orders.value.unshift({
    ...{ USER_ID, PATIENT_NAME, MEDICINES },
    MASTER_ID: `YP${2026_2000 + ++last}`,
    ORDER_STATUS: WAIT_PAY,
    MERCHANT_CODE: 'M1',
    MERCHANT_NAME: '安澜大药房',
    ADDRESS_ID,
    TOTAL_FEE: totalOf(MEDICINES),
    CREATE_DATE: serverTime(),
    HOSPITAL_NAME: hospitalOf(HOSPITAL_ID)!.row.HOSPITAL_NAME,
    sentAt: Date.now(),
  })
}
const ownOf = (call: Call) => {
  const { USER_ID } = ownAccount(call).record
  return orders.value.filter((order) => order.USER_ID === USER_ID)
}
const asked = (call: Call) => {
  // Another user's number is answered like one that does not exist.
  const found = ownOf(call).find(({ MASTER_ID }) => MASTER_ID === call.params.MASTER_ID)
  if (!found) throw new Refusal('没有找到该订单')
  return found
}

function row(call: Call, { USER_ID: _, sentAt: _sent, payment: _payment, ...order }: Kept) {
  // The address is looked up for every answer, as the order holds only its id. It travels as JSON
  // text inside the row.
  const { NAME, PHONE_NUMBER, ADDRESS, DETIL_ADDRESS } = ownAddress(call, order.ADDRESS_ID)
  return { ...order, DELIVERY_INFO: JSON.stringify({ NAME, PHONE_NUMBER, ADDRESS, DETIL_ADDRESS }) }
}

operation(ORDERS, 'getNetOrderInfo', (call) => {
  const size = Number(call.params.ROWS)
  // Pages count from 1: page 2 with 10 rows starts at 10, which leaves the last two of twelve
  // orders.
  const first = (Number(call.params.PAGE) - 1) * size
  const rows = ownOf(call).slice(first, first + size)
  return { rows: rows.map((order) => row(call, order)) }
})
operation(ORDERS, 'getOrderInfo', (call) => row(call, asked(call)))
operation(ORDERS, 'getDeliveryInfo', (call) => {
  const { ORDER_STATUS, sentAt } = asked(call)
  // Before the goods are sent there is nothing to trace, so the other states are refused.
  if (ORDER_STATUS !== DELIVER_GOODS && ORDER_STATUS !== COMPLETE_ORDER)
    throw new Refusal('该订单暂无物流信息')
  const traces = ['包裹已从北京仓发出', '到达朝阳区配送站', '配送员正在派送', '已签收']
  // An order on its way shows the first two steps, a complete one all four. They lie five hours
  // apart, counted from sentAt, and are sent with the latest first.
  const count = ORDER_STATUS === COMPLETE_ORDER ? traces.length : 2
  return {
    COMPANY: '安澜快运',
    TRACKING_NO: 'AL2026122300871',
    TRACES: traces
      .slice(0, count)
      .map((INFO, index) => ({ INFO, TIME: serverTime(sentAt + (index + 1) * 5 * 3_600_000) }))
      .reverse(),
  }
})
operation(ORDERS, 'createHvOrder', (call) => {
  const order = asked(call)
  if (order.ORDER_STATUS !== WAIT_PAY) throw new Refusal('该订单不需要支付')
  // A cancelled payment is forgotten so that a new one can be opened. One in any other state is
  // used again, so asking twice does not open two payments for one order.
  if (order.payment && statusOf(order.payment) === 'cancelled') order.payment = undefined
  order.payment ??= openOrder({
    HOSPITAL_ID,
    USER_ID: order.USER_ID,
    amount: Number(order.TOTAL_FEE),
    title: '药品订单',
    detail: `${order.MERCHANT_NAME} ${order.MASTER_ID}`,
    // This changes the kept order itself, so the next request sees it as paid and createHvOrder
    // then refuses it.
    onPaid: () => (order.ORDER_STATUS = COMPLETE_PAY),
  })
  const { title: DESC, detail: DETAIL_DESC } = order.payment
  return { OUT_TRADE_NO: numberToPay(order.payment), DESC, DETAIL_DESC, TOTAL_FEE: order.TOTAL_FEE }
})
operation('netorder/action/NetOrderRuleAction.jspx', 'getOrderRuleInfo', () => ({
  PHONE: '400-800-1234',
  RULES: '支付后24小时内发货。\n处方药一经售出，非质量问题不退换。',
}))
