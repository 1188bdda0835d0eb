import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { isCode } from '@/common/flags'
import { exact, money, type Amount } from '@/common/money'
import type { Code } from '@/common/records'
import { escapeMarkup, rowsIn, textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live, type Scope } from '@/screen_framework/scope'
import '@/common/Current'
import { askToGiveUp, askToLeave } from '../payment/after_payment'
import type { Payment } from '../payment/Payment'
import '../payment/PaymentService'
import type { RecordRef } from './booked_record'
import type { SlotChoice } from './booking'
import type { Discount, PayOrder } from '../payment/pay_order'

/** What the server answers when it has made the order of a booking. */
export interface OrderReply {
  OUT_TRADE_NO?: string
  /** What is left for the patient to pay. */
  USER_PAY_AMOUNT?: Amount
  /** The discounts, as a list or its JSON text. */
  PREFERENTIAL_FEE?: Discount[] | string | null
  /** 1: they are taken off already. */
  isSupportMerge?: Code
  isShow?: Code
  IS_OPEN_BALANCE?: string
  REMAIN_SECONDS?: Code
}

interface Ways {
  /** The booking's card is an electronic health card. */
  isHealthCard?: boolean
  /** What was just booked, for the screen of its result. */
  booking?: SlotChoice
  /** Instead of opening the booking's result, when nothing was left to pay. */
  onSettled?: (record: RecordRef) => void
  /** The patient did not want it for nothing, and the order is gone. */
  onDeclined?: () => void
}

interface Open {
  ask: () => void
  payment: Payment
  isSamePatient: () => boolean
  /** The server did not let it go: the patient may. */
  isKept?: boolean
}

/** The fee, what is taken off, and that nothing is left. */
const castContent = (discounts: Discount[], amount: Amount) =>
  [
    `挂号费：${money(amount)}`,
    ...discounts.map(
      ({ preferentialName = '', preferentialFee }) =>
        `${escapeMarkup(preferentialName)}：${money(preferentialFee)}`,
    ),
    '实际支付：¥0.00',
  ].join('<br>')

/**
 * What becomes of a booking's order on a screen: it is paid, or settled when nothing is left to pay. Orders of anything
 * else go to `payOrder` at once.
 */
export class OrderSettlement extends Live {
  /** The order that was made for nothing: it waits for the patient's word. */
  private open: Open | null = null

  constructor(
    private readonly screen: Scope,
    /** Where the booking's record returns to. */
    private readonly ROUTE_STATE: string,
  ) {
    super()
  }

  /** The last order still waits for an answer. */
  get isAsking() {
    return !!this.open && !this.open.payment.end
  }
  /** It is the current patient's. */
  get isTheirs() {
    return this.isAsking && this.open!.isSamePatient()
  }

  /** `order` says what is paid for, by whom and where to go afterwards, `reply` what the server made of it. */
  pay(order: PayOrder, reply: OrderReply, ways: Ways = {}) {
    const { OUT_TRADE_NO, USER_PAY_AMOUNT, isShow, IS_OPEN_BALANCE, REMAIN_SECONDS } = reply
    const isMerged = isCode(reply.isSupportMerge, 1)
    const discounts = isMerged ? [] : rowsIn<Discount>(reply.PREFERENTIAL_FEE)
    const payData: PayOrder = {
      ...order,
      AMOUNT: isMerged ? USER_PAY_AMOUNT : order.AMOUNT,
      TRADE_NO: OUT_TRADE_NO,
      USER_PAY_AMOUNT,
      isShow,
      IS_OPEN_BALANCE,
      REMAIN_SECONDS,
      PREFERENTIAL_LIST: discounts.length ? discounts : undefined,
    }
    const isFree = exact(USER_PAY_AMOUNT)?.lte(0)
    if (discounts.length && isFree) this.ask(payData, discounts, ways)
    // A fee above nothing needs a clear word that the patient pays none of it.
    else if (exact(payData.AMOUNT)?.eq(0) && isFree !== false) this.settle(payData, ways)
    else
      injector
        .get('Router')
        .go('payOrder', { payData, isHealthCard: ways.isHealthCard, booking: ways.booking })
  }

  /**
   * Before another order is made: true while the last one still waits for an answer, which is asked for again. Somebody
   * else's is given up instead.
   */
  async isOpen() {
    const { open } = this
    if (!open || !this.isAsking) return false
    if (open.isSamePatient()) open.ask()
    else if (open.isKept) this.letGo()
    else await this.drop(open)
    return this.isAsking
  }

  /** For who wants to leave the order that waits: it goes, or the patient stays. */
  giveUp(onLeft: () => void) {
    const { open } = this
    if (!open) return
    const { order } = open.payment
    const leave = () => {
      this.open = null
      onLeft()
    }
    if (open.isKept) askToLeave(order, 'unpaid', leave)
    else askToGiveUp(order, () => void this.drop(open, onLeft))
  }

  private ask(payData: PayOrder, discounts: Discount[], ways: Ways) {
    const payment = injector.get('PaymentService').start(payData, {
      screen: this.screen,
      onPaid: () => this.settle(payData, ways),
      onDropped: () => (this.open = null),
    })
    const text = textsOf('appointment')
    const ask = () =>
      injector.get('VumoMessageService').confirm({
        about: payData.about,
        content: castContent(discounts, payData.AMOUNT),
        okText: text('bookForNothing', '确认，无需支付'),
        cancelText: text('cancelOrder', '取消订单'),
        onSelect: (isOk) => {
          if (isOk) this.settle(payData, ways)
          if (isOk === false) void this.drop(open, ways.onDeclined)
        },
      })
    const open: Open = { ask, payment, isSamePatient: injector.get('Current').mark('patient') }
    this.open = open
    ask()
  }

  private async drop(open: Open, onDropped?: () => void) {
    await open.payment.drop()
    open.isKept = open.payment.end !== 'dropped'
    if (!open.isKept) onDropped?.()
  }
  private letGo() {
    this.open = null
    const content = textsOf('appointment')('orderKept', '之前的订单没有取消，超过支付时效后会自动取消')
    injector.get('VumoMessageService').broadcast({ content })
  }

  private settle(payData: PayOrder, { onSettled, booking }: Ways) {
    this.open = null
    const { hospitalID, C_REG_ID } = payData
    const RECORD: RecordRef = { HOSPITAL_ID: hospitalID, REG_ID: C_REG_ID, handleNoPayFlag: '1' }
    const memory = injector.get('CacheServiceBus').getMemoryCache()
    memory.set(CACHE_CONSTANTS.MEMORY_CACHE.RISK_USER_OPERTER, true)
    if (onSettled) onSettled(RECORD)
    else injector.get('Router').go('appointment_result', { RECORD, ROUTE_STATE: this.ROUTE_STATE, booking })
  }
}
