import { isCode } from '../../../common/flags'

/** States of an order. */
export const ORDER = {
  UNPAID: 0,
  WAITING: 1,
  /** The doctor talks with the patient, or is going to call. */
  TAKEN: 2,
  REJECTED: 3,
  ENDED: 4,
  FINISHED: 5,
  CLOSED: 6,
  CANCELLED: 7,
  /** No doctor has taken it in time. */
  EXPIRED: 8,
  TIME_UP: 9,
  NOT_CALLED: 10,
} as const
const { UNPAID, WAITING, TAKEN, REJECTED, ENDED, FINISHED, CLOSED, CANCELLED, EXPIRED, TIME_UP, NOT_CALLED } =
  ORDER
type OrderScreen = 'consult_pay' | 'wait_chatting' | 'consult_order_detail'
const screens: Record<OrderScreen, number[]> = {
  consult_pay: [UNPAID],
  wait_chatting: [WAITING, TAKEN, REJECTED, CANCELLED, EXPIRED, NOT_CALLED],
  consult_order_detail: [ENDED, FINISHED, CLOSED, TIME_UP],
}
/** The screen that shows an order in this state; none for states that nobody knows. */
export const getNextRouterByOrderState = (orderState: unknown) =>
  (Object.keys(screens) as OrderScreen[]).find((name) => isCode(orderState, ...screens[name]))
