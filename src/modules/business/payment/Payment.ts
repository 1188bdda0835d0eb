import { isYes } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { callCustomerService } from '@/common/help'
import { whenShownAgain } from '@/common/shown_again'
import { handleError } from '@/screen_framework/exception'
import { Live, type Scope } from '@/screen_framework/scope'
import type { Attempt, Outcome } from './PaymentChannels'
import { type BegunTrade, type End, isShare } from './PaymentLedger'
import type { PaymentService } from './PaymentService'
import { type AppointRegistRecord, isExpired, isPaidFor } from '../appointment/booked_record'
import { tellDropped, tellPaid } from './after_payment'
import { kindOf } from './order_kinds'
import type { PayParams, TradeStatus } from './PayOrderService'
import {
  amountToPay,
  describeOrder,
  FREE_REGISTRATION,
  isNothing,
  ownersOf,
  type PayOrder,
  PREPAID_CARD,
  type PayTypeEntry,
} from './pay_order'

/** Milliseconds that a payment app has to report after the patient has come back from it. */
const GRACE = 2000

export interface Ends {
  /** Where it is paid: whoever is elsewhere by then reads in a message that the money has come. */
  screen: Pick<Scope, '$isShown'>
  /** The money has come, whenever and however: runs once. */
  onPaid: () => void
  /** The order is gone: given up, or refused for good. */
  onDropped?: () => void
}

/** What belongs to one try: what the patient typed, and where a page may be shown instead of a screen of its own. */
type Extras = Partial<Pick<Attempt, 'msgCode' | 'cardPwd' | 'frame'>>

/**
 * One order being paid. Whatever taps, line and other apps do, it is paid once: one thing happens at a time, and after a
 * payment was begun the server has to say that no money came before the next one may begin or the order may go.
 */
export class Payment extends Live {
  payTypes: PayTypeEntry[] = []
  /** What the order's hospital asks for. */
  params: PayParams = {}
  isBusy = false
  /** Another app has the patient; `check` ends the waiting for it. */
  isOutside = false
  /** A payment was begun, and nobody can say yet what became of it. */
  isUnclear = false
  /** The booking, once its time to pay has run out. */
  expired: AppointRegistRecord | null = null
  /** The patient's word on whether they go on, once they were asked: no till opens before it. */
  goesOn = Promise.resolve(true)
  /** Money may move by what was tapped last. */
  private hasBegun = false
  private isPaid = false
  /** The way that said so itself. */
  private paidWith: Code | null = null
  private isOverdue = false
  private comeBack = () => {}
  /** Nobody else has logged in since. */
  private readonly isTheirs: () => boolean
  private work: Promise<void> = Promise.resolve()

  constructor(
    private readonly needs: PaymentService,
    readonly order: PayOrder,
    private readonly ends: Ends,
  ) {
    super()
    this.isTheirs = needs.current.mark('user')
  }

  /** It may have been paid or given up on another screen. */
  get end(): End | null {
    return this.isPaid ? 'paid' : this.needs.ledger.endOf(this.order)
  }

  paySubmit(payType: Code, extras?: Extras) {
    const amount = amountToPay(this.order)
    const isFree = isNothing(amount)
    return this.begin(isFree ? null : payType, async () => {
      const { channels, inHouse, service } = this.needs
      const attempt = this.attempt(payType, this.order.TRADE_NO, amount, extras)
      if (isFree) return this.conclude(attempt, await inHouse.registNoAmountPay(attempt))
      if (!isCode(payType, PREPAID_CARD, FREE_REGISTRATION)) service.announce(this.order)
      await this.conclude(attempt, await channels.paymentSubmit(attempt))
    })
  }

  /** Has the medical insurance settle a bill; what it leaves to the patient is paid with the pay type. */
  payInsured(payType: Code, code: string, password: string) {
    const { order } = this
    const share = order.PATIENT_PAY_AMOUNT
    const isFree = isNothing(share)
    return this.begin(isFree ? null : payType, async () => {
      const { channels, i18n, service } = this.needs
      if (isFree) {
        const attempt = this.attempt(payType, order.TRADE_NO, '0')
        attempt.begin()
        const reply = await service.mdNoPatientPay(order, code, password)
        if (reply && !isYes(reply)) return
        if (reply) this.tell(i18n.get('payOrder.mdPatientPayTip', '您的医保结算请求已发送，请耐心等候！'))
        return this.conclude(attempt, reply ? 'paid' : 'asked')
      }
      const reply = await service.subPayorder(order, code, password)
      if (!isYes(reply) || !(await this.isWanted())) return
      if (!reply.OUT_TRADE_NO) return this.needs.message.refused(reply)
      const attempt = this.attempt(payType, reply.OUT_TRADE_NO, String(share))
      attempt.details.length = 7
      await this.conclude(attempt, await channels.paymentSubmit(attempt))
    })
  }

  /** Ends with what is under way, however long another app takes. */
  get rest() {
    return this.work
  }

  /** Finds out what became of the payments that were begun; waits for one that is on its way. */
  async check(): Promise<TradeStatus> {
    this.comeBack()
    if (this.isBusy) await this.work
    else await this.alone(async () => void (await this.checkResult()), true)
    return this.end === 'paid' ? 'paid' : this.isUnclear ? 'open' : 'unpaid'
  }

  /** The time to pay is over: from now on it counts as well what another phone has paid. */
  checkLast() {
    this.isOverdue = true
    return this.check()
  }

  /** What was tapped can be taken back yet: no till is open, and nothing was sent that settles it. */
  get isOpening() {
    return this.isBusy && !this.hasBegun
  }

  /** Gives the order up unless it is paid after all, once nothing else is under way; false when it still stands. */
  async drop() {
    let isGone = false
    await this.work
    await this.alone(async () => {
      if ((await this.checkResult()) === 'unpaid') isGone = await this.dropOrder()
    }, true)
    return isGone || !!this.end
  }

  /** Asks by itself when the patient or the line comes back, until the returned function is called. */
  follow() {
    const ask = () => void (this.wasBegun && !this.isBusy && this.isTheirs() && this.check())
    const stop = whenShownAgain(() => {
      if (this.isOutside) setTimeout(() => this.comeBack(), GRACE)
      else ask()
    })
    addEventListener('online', ask)
    return () => {
      stop()
      removeEventListener('online', ask)
    }
  }

  /** Why a pay type cannot be used where the patient is. */
  whyNot(payType: Code) {
    return this.needs.channels.whyNot(payType)
  }

  /** An earlier top-up may be the same one. */
  get hasAlike() {
    return this.needs.ledger.alike(this.order).length > 0
  }
  checkAlike() {
    return this.needs.turns.askAlike(this.order)
  }

  get wasBegun() {
    return this.begun.length > 0
  }
  private get begun() {
    return this.needs.ledger.begunFor(this.order)
  }

  /**
   * From the tap on nothing else happens to the order, nor to its booking, until the work is done. `waits`: for what is
   * being done to it already.
   */
  private alone(work: () => Promise<void>, waits = false) {
    if (this.isBusy || this.end) return
    this.isBusy = true
    this.hasBegun = this.wasBegun
    const comeBack = () => this.comeBack()
    this.work = this.needs.turns
      .take('pay', this.order, async () => void (this.end || (await work())), { comeBack, waits })
      .then(() => {})
      .catch((error) => {
        handleError(error)
        this.needs.message.refused(null)
      })
      .finally(() => (this.isBusy = this.isOutside = false))
    return this.work
  }

  /** Pays only by a way that there is here, and only when no earlier payment has come or may still come. */
  private begin(payType: Code | null, pay: () => Promise<void>) {
    if (!this.isBusy) this.goesOn = Promise.resolve(true)
    return this.alone(async () => {
      const reason = payType !== null && this.whyNot(payType)
      if (reason) return this.tell(reason)
      // Nobody could ever find out what became of it.
      if (!this.order.TRADE_NO) return this.needs.message.refused(null)
      await this.needs.turns.payInOneTab(this.order, async () => {
        if ((await this.checkResult()) !== 'unpaid') return
        this.hasBegun = false
        if (await this.isWanted()) await pay()
      })
    })
  }
  private async isWanted() {
    return (await this.goesOn) && this.ends.screen.$isShown
  }

  private attempt(payType: Code, tradeNo = '', amount: string, extras: Extras = {}): Attempt {
    const { order, payTypes, params, needs } = this
    const { user, serviceType, userSource } = needs.current
    const { hospitalID } = order
    const trade = { tradeNo, payType }
    const begin = () => {
      this.hasBegun = true
      needs.ledger.begin(order, trade)
    }
    /** Whoever is shown it tells once how it ended. */
    const show = (open: (onLeft: (outcome: Outcome) => void) => boolean) => {
      begin()
      return this.hear(trade, new Promise((resolve) => open(resolve) || resolve('failed')))
    }
    const { frame } = extras
    return {
      order,
      payTypes,
      params,
      payType,
      tradeNo,
      amount,
      details: [
        tradeNo,
        order.MARK_DESC,
        order.MARK_DETAIL,
        amount,
        payType,
        hospitalID,
        user.USER_ID,
        serviceType,
        userSource,
      ],
      msgCode: extras.msgCode ?? '',
      cardPwd: extras.cardPwd,
      begin,
      isWanted: () => this.isWanted(),
      outside: async (report) => {
        begin()
        this.isOutside = true
        const outcome = await this.hear(
          trade,
          report.then((isPaid) => (isPaid ? 'paid' : 'asked')),
        )
        this.isOutside = false
        return outcome
      },
      showPage: (url, delayTime) =>
        show((onLeft) => needs.router.go('webPay', { url, payType, delayTime, onLeft })),
      showPartnerBank: (CARD_INFO) =>
        show((onLeft) =>
          needs.router.go('payConfirm', {
            AMOUNT: amount,
            owners: ownersOf(order),
            TRADE_NO: tradeNo,
            CARD_INFO,
            onLeft,
          }),
        ),
      frame:
        frame &&
        ((...page) => {
          begin()
          return this.hear(trade, frame(...page))
        }),
    }
  }

  /** Waits for whoever has the patient to say how it went, or for the patient to come back. */
  private async hear(trade: BegunTrade, answer: Promise<Outcome>): Promise<Outcome> {
    // One that breaks says nothing of the money.
    const report = answer.catch((error): Outcome => {
      handleError(error)
      return 'asked'
    })
    const isBack = new Promise<null>((resolve) => (this.comeBack = () => resolve(null)))
    const outcome = await Promise.race([report, isBack])
    // Its word still counts when it comes late.
    if (!outcome) void report.then((late) => (late === 'paid' ? this.hearLate(trade) : undefined))
    return outcome ?? 'asked'
  }

  /** The order may be over by now: then the money has come for nothing. */
  private async hearLate(trade: BegunTrade) {
    const { order, needs, paidWith } = this
    const isAwaited = this.begun.some(({ tradeNo }) => tradeNo === trade.tradeNo)
    if (!this.end && isAwaited) return this.succeed(trade.tradeNo)
    // Two ways may have taken the money for one number.
    const isOther = paidWith !== null && !isCode(trade.payType, paidWith)
    if (needs.ledger.wasPaidBy(trade.tradeNo) && !isOther) return
    const status = await needs.service.tradeStatus(order, trade)
    if (status === 'unpaid') return
    const text = (key: string, chinese: string) => needs.i18n.get(`payOrder.${key}`, chinese)
    const known =
      this.end === 'dropped'
        ? text('paidAfterEnd', '订单取消后收到了付款。请联系医院或客服办理退款。')
        : text('paidTwice', '这笔订单已用其他方式支付，刚才又收到一笔付款。请联系医院或客服办理退款。')
    const unclear = text(
      'paidPerhaps',
      '这笔订单已结束，支付应用却报告付款成功，暂时无法核实。如已扣款，请联系医院或客服办理退款。',
    )
    needs.message.confirm({
      title: status === 'open' ? text('checkMoney', '请核对付款') : text('paidForNothing', '款项需要退回'),
      about: describeOrder(order),
      content: status === 'open' ? unclear : known,
      okText: text('callService', '联系客服'),
      cancelText: text('know', '知道了'),
      onSelect: (isOk) => isOk && callCustomerService(),
    })
  }

  private async conclude({ tradeNo, payType, frame, reason }: Attempt, outcome: Outcome) {
    const { i18n } = this.needs
    if (outcome === 'paid') {
      this.paidWith = payType
      await this.succeed(tradeNo)
    }
    if (outcome === 'paid' || (await this.checkResult()) !== 'unpaid' || (await this.isOver())) return
    // Who leaves the page that came by itself is asked what to do next.
    if (outcome === 'asked' && !frame) this.tell(i18n.get('payOrder.unpaid', '订单尚未支付，您可以继续支付'))
    if (outcome === 'refused' && (await this.dropOrder()) && this.isTheirs()) tellDropped(this.order, reason)
  }

  /** Its time may have run out, or another phone has paid: only the booking's record says so. */
  private async isOver() {
    const { order, needs } = this
    const booking = await needs.service.bookingOf(order)
    // An appointment may have been paid before it became a registration.
    const wasPaid = isPaidFor(order.record ?? {})
    if (booking && isPaidFor(booking) && !wasPaid) await this.succeed(order.TRADE_NO ?? '')
    else if (booking && isExpired(booking)) {
      this.expired = booking
      needs.ledger.end(order, 'dropped')
    } else return false
    return true
  }

  /** A payment that has come ends the matter. */
  private async checkResult(): Promise<TradeStatus> {
    const { TRADE_NO } = this.order
    const elsewhere = this.isOverdue && TRADE_NO ? [{ tradeNo: TRADE_NO, payType: '' }] : []
    const { status, trade } = await this.needs.turns.ask(this.order, elsewhere)
    this.isUnclear = status === 'open'
    if (trade) await this.succeed(trade.tradeNo)
    return status
  }

  private async succeed(tradeNo: string) {
    if (this.end) return
    this.isPaid = true
    this.isUnclear = false
    const { order, needs } = this
    const TRADE_NO = this.begun.find((trade) => trade.tradeNo === tradeNo)?.orderNo ?? order.TRADE_NO
    needs.ledger.end(order, 'paid', tradeNo)
    const paid = { ...order, TRADE_NO }
    if (isShare(paid, tradeNo) && (await needs.service.updateStatus(paid, tradeNo)))
      needs.ledger.noteReport(tradeNo)
    if (order.DETAILS && TRADE_NO !== order.TRADE_NO)
      this.tell(needs.i18n.get('payOrder.paidEarlier', '之前的付款已经到账，请查看还有哪些费用要支付'))
    if (this.ends.screen.$isShown) return this.ends.onPaid()
    if (this.isTheirs()) tellPaid(order)
  }

  private async dropOrder() {
    const { order, needs } = this
    const { service, ledger } = needs
    const { business, isHospitals } = kindOf(order)
    if (isHospitals) return false
    const isBooked = business === 0
    const reply = await (isBooked ? service.cancelPayOrder(order) : service.cleanOrderNo(order))
    if (!reply || (isBooked && !isYes(reply))) return false
    // What the server keeps can still be paid.
    if (isYes(reply)) ledger.end(order, 'dropped')
    this.ends.onDropped?.()
    return true
  }

  private tell(content: string) {
    this.needs.message.broadcast({ content })
  }
}
