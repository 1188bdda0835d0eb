import { tellOwners } from '../core/belonging'
import { Refusal, store } from '../core/operations'

/** Something to pay, whoever asks for it: a booking, a bill, a top-up. */
export interface Order {
  TRADE_NO: string
  HOSPITAL_ID: string
  /** Only this account gets to see and pay it. */
  USER_ID: string
  /** The patient whom it is for, if it is for one. */
  USER_VS_ID?: string
  /** Yuan. */
  amount: number
  /** What for: "挂号费", and the details of it. */
  title: string
  detail: string
  status: 'open' | 'paid' | 'cancelled'
  /** The moment from which it can no longer be paid, in milliseconds. */
  deadline?: number
  paidAt?: number
  /** The hospital's side of a payment, if it does more than look at `status`. */
  onPaid?: () => void
}

const orders = store(() => new Map<string, Order>())
tellOwners('order', (number) => [orders.value.get(number) ?? []].flat())
let last = 0

const newNumber = () => `T${Date.now()}${String(++last % 1000).padStart(3, '0')}`

export function openOrder(order: Omit<Order, 'TRADE_NO' | 'status'>): Order {
  const opened: Order = { ...order, TRADE_NO: newNumber(), status: 'open' }
  orders.value.set(opened.TRADE_NO, opened)
  return opened
}

/** Gives a new number to whoever wants to pay again; the others give the same one. */
const RENUMBERS = '2101'
/** The number by which an order can be paid from now on; the earlier ones stand for it too. */
export function numberToPay(order: Order) {
  if (order.HOSPITAL_ID === RENUMBERS) orders.value.set((order.TRADE_NO = newNumber()), order)
  return order.TRADE_NO
}

/** How it stands now: an order whose time is over is cancelled. */
export function statusOf(order: Order) {
  if (order.status === 'open' && Date.now() >= (order.deadline ?? Infinity)) order.status = 'cancelled'
  return order.status
}

export const secondsLeft = ({ deadline = Infinity }: Order) =>
  Math.max(0, Math.floor((deadline - Date.now()) / 1000))

export function orderOf(tradeNo = ''): Order {
  const found = orders.value.get(tradeNo)
  if (!found) throw new Refusal('没有找到该订单')
  statusOf(found)
  return found
}

export function payOrder(order: Order) {
  if (statusOf(order) === 'paid') return
  if (order.status === 'cancelled') throw new Refusal('订单已关闭，无法支付')
  order.status = 'paid'
  order.paidAt = Date.now()
  order.onPaid?.()
}

export function cancelOrder(order: Order) {
  if (statusOf(order) === 'paid') throw new Refusal('订单已支付，不能取消')
  order.status = 'cancelled'
}

/** The time to pay is over, for whatever has one; tells for how many. */
export function endOrders() {
  const waiting = [...orders.value.values()].filter((order) => order.deadline && statusOf(order) === 'open')
  for (const order of waiting) order.deadline = Date.now()
  return waiting.length
}
