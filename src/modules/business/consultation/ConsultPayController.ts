import { Current } from '@/common/Current'
import { LoadedList } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Payment } from '../payment/Payment'
import type { TradeStatus } from '../payment/PayOrderService'
import { PaymentService } from '../payment/PaymentService'
import { patientOf } from '../payment/pay_order'
import { ConsultOrderDetailService } from './ConsultOrderDetailService'
import { ConsultPayService, type ConsultPayType } from './ConsultPayService'
import { type ConsultOrder, isBeingPaid, kindName, type OrderKey } from './consult_order'
import { OrderScreen } from './OrderScreen'
import { WaitChattingService } from './WaitChattingService'

declare module '@/screen_framework/states' {
  interface Opened {
    consult_pay: OrderKey & {
      /** Of an order that was just written: by which it is paid. */
      hvOrderNo?: string
    }
  }
}

const MOST_POLLS = 30
const BETWEEN_POLLS = 1000

/** A consultation is paid; then the order says itself when the money has come. */
export class ConsultPayController extends OrderScreen {
  payment: Payment | null = null
  payTypes: LoadedList<ConsultPayType> | null = null
  payTypeValue: Code = ''
  /** Until when it has to be paid, and what happens else. */
  tip = ''
  /** The money is on its way. */
  payIsHandlering = false
  readonly sending = new Sending()
  private countTimeout = 0
  private isPolling = false
  private nextPoll: ReturnType<typeof setTimeout> | undefined
  /** The time to pay is over, whatever the state still says. */
  private isOverdue = false
  private isLeaving = false
  private readonly tradeNo?: string

  constructor(
    router: Router,
    private readonly current: Current,
    details: ConsultOrderDetailService,
    message: VumoMessageService,
    listeners: VumoListenerRegister,
    private readonly service: ConsultPayService,
    private readonly orders: WaitChattingService,
    private readonly payments: PaymentService,
  ) {
    super('consult_pay', router, current, details, message, listeners)
    this.tradeNo = router.opened('consult_pay').hvOrderNo
    const stop = () => {
      clearTimeout(this.nextPoll)
      this.isPolling = false
    }
    listeners.regist({ when: 'LEAVE', action: stop })
    this.$onDestroy(stop)
  }

  protected whyElsewhere(order: ConsultOrder) {
    const text = textsOf('consult_pay')
    return this.screenOf(order) === 'consult_order_detail'
      ? text('finished', '订单已完成')
      : text('changed', '订单状态已变更')
  }
  protected show(order: ConsultOrder) {
    if (this.isOverdue || this.payment?.end === 'dropped') return this.goToOrders()
    if (!this.payment) this.begin(order)
    if (isBeingPaid(order)) this.awaitMoney()
    else if (this.payment?.end === 'paid') this.awaitMoney(true)
  }

  private begin(order: ConsultOrder) {
    const { hospitalId, payDueDate } = order
    const name = kindName(order.consultType)
    const TRADE_NO = this.tradeNo || order.orderNo
    const payment = this.payments.start(
      {
        kind: 'consultation',
        patient: patientOf({ USER_VS_ID: order.scUserVsId, PATIENT_NAME: order.patientName }),
        about: [order.patientName, order.doctorName].filter(Boolean).join(' '),
        TRADE_NO,
        AMOUNT: String(order.payAmount ?? ''),
        MARK_DESC: name,
        MARK_DETAIL: name,
        hospitalID: hospitalId ?? this.current.hospital.id,
      },
      { screen: this, onPaid: () => this.awaitMoney(true), onDropped: () => this.record.load() },
    )
    this.payment = payment
    this.$onDestroy(payment.follow())
    this.payTypes = new LoadedList('opened', (onReply, onError) =>
      this.service.getPayTypeList(
        order,
        TRADE_NO,
        (reply) => {
          if (onReply(reply)) this.payTypeValue = reply.data?.[0]?.ITEM_VALUE ?? ''
        },
        onError,
      ),
    )
    if (!payDueDate) return
    this.service.choosePaymentReminder(hospitalId, (reminder) => {
      const text = textsOf('consult_pay')
      const rest = reminder || text('reminder', '超时订单自动关闭，医生未接诊自动退款。')
      this.tip = text('tip', '请您于{{payDueDate}}前完成支付，', { payDueDate }) + rest
    })
  }

  async pay() {
    const { payment, payTypeValue, sending } = this
    if (!payment || payment.isBusy || sending.isBusy) return
    const text = textsOf('consult_pay')
    if (payTypeValue === '') return this.message.broadcast({ content: text('noType', '请选择支付方式！') })
    const release = sending.hold()
    const isAvailable = await this.service.checkOrderIsPayAvaliable(this.id!)
    release()
    if (isAvailable === null || !this.$isShown) return
    if (isAvailable) {
      await payment.paySubmit(payTypeValue)
      if (payment.isUnclear) this.awaitMoney(true)
    }
    // What has been paid meanwhile, here or on another phone, can't be paid either.
    else if (await this.isUnpaid(payment.checkLast())) this.sayOverdue()
  }
  private sayOverdue() {
    this.message.message({
      content: textsOf('consult_pay')('overdue', '支付已逾期，您的订单失效，请重新发起咨询。'),
      onOk: () => {
        this.isOverdue = true
        this.record.load()
      },
    })
  }

  /** Asks every second what the order says. `isNew`: the server does not know yet that it is being paid. */
  private awaitMoney(isNew?: boolean) {
    if (this.isPolling || !this.$isShown) return
    this.isPolling = this.payIsHandlering = true
    this.countTimeout = 0
    if (isNew) this.service.changePayStateToHandlering(this.id!)
    this.poll()
  }
  private poll() {
    const goOn = this.whileShown((order?: ConsultOrder | null) => {
      if (order && this.isLedOn(order)) return
      if (++this.countTimeout >= MOST_POLLS) return this.goToOrders()
      this.nextPoll = setTimeout(() => this.poll(), BETWEEN_POLLS)
    })
    this.details.getOrderDetail(this.id, ({ success, data }) => goOn(success ? data : null), goOn)
  }

  cancel() {
    const text = textsOf('consult_pay')
    this.message.confirm({
      content: text('cancelConfirm', '取消后需要重新填写病情资料，确认取消订单？'),
      okText: text('cancel', '取消订单'),
      cancelText: text('goOn', '继续支付'),
      isLoss: true,
      onSelect: (isOk) => isOk && void this.cancelUnpaid(),
    })
  }
  private async cancelUnpaid() {
    if (await this.isUnpaid(this.payment?.check()))
      this.sending.start(() => this.orders.cancelOrder(this.id!, () => this.record.load()))
  }
  /** Else the money has come after all, or may still come: the screen leads on to the paid order. */
  private async isUnpaid(asked?: Promise<TradeStatus>) {
    const isUnpaid = (await asked) === 'unpaid'
    if (!isUnpaid) this.awaitMoney(true)
    return isUnpaid && this.$isShown
  }

  protected async back() {
    const { payment } = this
    // Nobody has to wait for a server that does not answer.
    if (!this.order || this.payIsHandlering || this.isLeaving) return this.goToOrders()
    if (payment?.wasBegun && !payment.isOpening) {
      this.isLeaving = true
      // A till that is about to open stays closed.
      payment.goesOn = Promise.resolve(false)
      const status = await payment.check()
      this.isLeaving = false
      if (!this.$isShown) return
      if (status === 'paid') return this.awaitMoney(true)
      if (status === 'open') return this.goToOrders()
    }
    const text = textsOf('consult_pay')
    this.message.confirm({
      content: text('leaveConfirm', '您的订单已经成功创建，超时将自动取消，请及时支付。'),
      okText: text('goOn', '继续支付'),
      cancelText: text('leave', '确认退出'),
      onSelect: (isOk) => isOk || this.goToOrders(),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.consult_pay.controller')
  .type('controller')
  .name('ConsultPayController')
  .params([
    'Router',
    'Current',
    'ConsultOrderDetailService',
    'VumoMessageService',
    'VumoListenerRegister',
    'ConsultPayService',
    'WaitChattingService',
    'PaymentService',
  ])
  .action((...services) => new ConsultPayController(...services))
  .build()
