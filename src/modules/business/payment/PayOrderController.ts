import { Countdown } from '@/common/Countdown'
import type { FieldName } from '@/common/field_names'
import { isCode } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { exact, type Amount } from '@/common/money'
import { leaveScreen, onBack } from '@/common/navigation'
import { RecordDeeds } from '@/modules/business/appointment/RecordDeeds'
import type { SlotChoice } from '@/modules/business/appointment/booking'
import type { RushRecord } from '@/modules/business/appointment/grabbing/rush_record'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { askToGiveUp, askToLeave, leaveDropped, leaveFor, leaveUnpaid, showPaid } from './after_payment'
import type {} from '../patient_card_recharge/recharge'
import type { Payment } from './Payment'
import { kindOf } from './order_kinds'
import { PaymentService } from './PaymentService'
import type { Outcome } from './PaymentChannels'
import {
  type CardBalance,
  type PayOffer,
  type PayParams,
  PayOrderService,
  type TradeStatus,
} from './PayOrderService'
import {
  amountToPay,
  describeOrder,
  FREE_REGISTRATION,
  HEALTH_CARD,
  PREPAID_CARD,
  hasInsurance,
  isNothing,
  SMALL_CHANGE,
  type PayOrder,
  type PayTypeEntry,
} from './pay_order'

/** What a bill costs beside its items. */
export interface ExtraCharge {
  total?: Amount
}

declare module '@/screen_framework/states' {
  interface Opened {
    payOrder: {
      payData: PayOrder
      /** The booking's card is an electronic health card. */
      isHealthCard?: boolean
      addInfo?: ExtraCharge
      /** What was just booked, for the screen of its result. */
      booking?: SlotChoice
      /** The automatic grab whose prepayment it is. */
      DOCTOR_INFO?: RushRecord
      /** The order that waits while its card is topped up. */
      lastPayData?: PayOrder
    }
  }
}

/** Nothing to pay: whoever reloads the page sees that. */
const NO_ORDER: PayOrder = { kind: 'bill', patient: {}, hospitalID: '', about: '' }

const wholeYuan = (amount: Amount) => exact(amount)?.round(0, 0)

/** The booking stands, and waits for its payment. */
const waits = (order: PayOrder) => kindOf(order).business === 0 && isCode(order.APPOINT_SUCCESS_PAY, 1)

/** Fixes the moment until which a booking waits: the same screen may be built again later. */
function withDeadline(order: PayOrder): PayOrder {
  const seconds = parseInt(String(order.REMAIN_SECONDS), 10)
  if (!waits(order) || isNaN(seconds)) return order
  const given = Number(new Date(order.PAY_DEADLINE ?? Infinity)) || Infinity
  return { ...order, PAY_DEADLINE: Math.min(Date.now() + seconds * 1000, given) }
}

/** The one screen on which orders are paid. */
export class PayOrderController extends Scope {
  readonly opened: Partial<Opened['payOrder']>
  readonly payment: Payment
  readonly offer: LoadedRecord<PayOffer>
  /** What the order's hospital asks for, once it has answered. */
  params: PayParams | null = null
  cardBalanceInfo: CardBalance | null = null
  /** Of the pay type that was chosen; empty while there is none. */
  code = ''
  showsAll = false
  msgCode = { msgCode: '', mdMsgCode: '', password: '' }
  cardPwd = ''
  readonly codeWait = new Countdown()
  readonly insuranceWait = new Countdown()
  readonly timeLeft = new Countdown()
  /** The first pay type has started by itself; its page, if it has one, stands in place of the choice. */
  isSkipping = false
  openUrl = ''
  private leaveFrame = () => {}
  readonly deeds = new RecordDeeds(this, 'payOrder')
  private isToppingUp = false
  private isLeaving = false
  /** Whoever taps once more does not wait until the server knows. */
  private hurry = () => {}
  /** What became of an earlier top-up is being found out. */
  isAsking = false
  /** The patient has agreed to leave: nothing asks once more. */
  private isLeft = false
  private next?: () => void
  /** The server did not let the order go: the patient may. */
  private isKept = false
  /** The patient has given the order up; it goes once the server has answered. */
  isGivingUp = false

  constructor(
    private readonly router: Router,
    private readonly service: PayOrderService,
    starter: PaymentService,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.opened = router.opened('payOrder')
    const { payData, isHealthCard = false } = this.opened
    if (payData) this.opened.payData = withDeadline(payData)
    this.payment = starter.start(this.opened.payData ?? NO_ORDER, {
      screen: this,
      onPaid: () => this.showResult(),
      onDropped: this.whileShown(() => this.leave(leaveDropped, this.next)),
    })
    // Written by the page that takes the place of the choice.
    Object.assign(globalThis, { payOrderResult: '' })
    this.offer = new LoadedRecord('opened', (onReply, onError) => {
      if (!payData) return
      service.bindPayType(
        this.order,
        isHealthCard,
        (reply) => {
          onReply(reply)
          if (reply.success && reply.data) this.take(reply.data)
          if (!isCode(reply.resultCode, '00000300') || !this.$isShown) return
          message.refused(reply)
          router.back()
        },
        onError,
      )
    })

    const forget = this.payment.follow()
    this.$onDestroy(() => {
      for (const clock of [this.timeLeft, this.codeWait, this.insuranceWait]) clock.stop()
      // Whoever has left still wants to hear that the money has come.
      if (!this.payment.wasBegun) forget()
    })
    listeners.regist({ when: 'ENTER', direction: 'both', action: () => this.enter() })
    listeners.regist({
      when: 'BEFORE_LEAVE',
      action: ({ to, record, stopAction }) => {
        this.timeLeft.stop()
        // Its booking is made: the form must not make a second one.
        if (to !== 'appoint_confirm' || this.payment.end || !this.opened.payData || this.isLeft) return
        stopAction()
        // A number that was found for the patient opens once they agree to leave.
        void this.back(record.found ? () => router.goTo(to, record) : undefined)
      },
    })
    onBack(() => void this.back())
  }

  get order() {
    return this.payment.order
  }
  get payTypes() {
    const { payTypes = [] } = this.offer.data ?? {}
    return this.showsAll ? payTypes : payTypes.slice(0, 2)
  }
  get isInsured() {
    return hasInsurance(this.order)
  }
  /** The insurance pays all: there is no way to pay to choose. */
  get isCovered() {
    return this.isInsured && isNothing(this.amount)
  }
  /** What the patient is going to pay. */
  get amount() {
    return this.isInsured ? this.order.PATIENT_PAY_AMOUNT : amountToPay(this.order)
  }
  get isShowSmallPay() {
    const change = wholeYuan(this.offer.data?.changePay)
    return !isCode(this.order.isShow, 1) && !!change?.gte(wholeYuan(this.order.AMOUNT) ?? Infinity)
  }
  get NoClick() {
    return !this.isCovered && isCode(this.code, PREPAID_CARD) && isCode(this.cardBalanceInfo?.IS_ABLE_PAY, 2)
  }
  get isShowRecharge() {
    return isCode(this.code, PREPAID_CARD) && isCode(this.cardBalanceInfo?.SHOW_REST, 1)
  }
  get showPwd() {
    return isCode(this.code, PREPAID_CARD) && isCode(this.params?.APPOINT_NEED_PASSWORD, 1)
  }
  /** This way to pay takes a code sent by SMS. */
  get needsCode() {
    const { prefee, VerifyMsgForFree } = this.params ?? {}
    return (
      (isCode(prefee, 1) && isCode(this.code, PREPAID_CARD)) ||
      (isCode(VerifyMsgForFree, 1) && isCode(this.code, FREE_REGISTRATION))
    )
  }
  get explanation() {
    const { explainedBy } = kindOf(this.order)
    return explainedBy === 'payTypes' ? this.offer.data?.explanation : this.params?.registExplain
  }

  private enter() {
    const { order, payment } = this
    if (!this.opened.payData || payment.end) return
    const { PAY_DEADLINE } = order
    if (waits(order) && PAY_DEADLINE)
      this.timeLeft.start((Number(PAY_DEADLINE) - Date.now()) / 1000, () => void this.expire())
    if (payment.wasBegun && !payment.isBusy) void payment.check()
    if (this.isToppingUp) this.offer.load()
    this.isToppingUp = false
  }

  private take(offer: PayOffer) {
    const { payTypes, skipsChoice } = offer
    const [first] = payTypes
    this.payment.payTypes = payTypes
    const isFixed = isCode(this.order.isShow, 1)
    this.showsAll ||= isFixed || payTypes.length <= 2
    const mayChoose = first && !this.isShowSmallPay && !isCode(first.ITEM_VALUE, PREPAID_CARD)
    // Who has topped up the card wants to pay with it.
    const before = payTypes.find(({ ITEM_VALUE }) => isCode(ITEM_VALUE, this.code))
    this.code = (before ?? (isFixed || mayChoose ? first : null))?.ITEM_VALUE ?? ''
    void this.loadParams()
    if (payTypes.some(({ ITEM_VALUE }) => isCode(ITEM_VALUE, PREPAID_CARD))) void this.loadBalance()
    // Nobody is charged unasked, and what needs a code or a password cannot start by itself.
    if (
      skipsChoice &&
      first &&
      !this.payment.hasAlike &&
      !this.isInsured &&
      !isCode(first.ITEM_VALUE, PREPAID_CARD, FREE_REGISTRATION, HEALTH_CARD)
    )
      void this.skip(first)
  }

  private async loadParams() {
    this.params = await this.service.loadParams(this.order)
    this.payment.params = this.params ?? {}
    return this.params
  }

  private async loadBalance() {
    const { IS_OPEN_BALANCE, PREFERENTIAL_LIST, USER_PAY_AMOUNT, AMOUNT } = this.order
    const isReduced = IS_OPEN_BALANCE === 'success' || !!PREFERENTIAL_LIST?.length
    this.cardBalanceInfo = await this.service.getCardBalance(this.order, isReduced ? USER_PAY_AMOUNT : AMOUNT)
  }

  /** Starts the first pay type; whatever comes of it but a payment, the choice is there afterwards. */
  private async skip({ ITEM_VALUE }: PayTypeEntry) {
    let wasLeft = false
    const frame = (address: string, delay: number) =>
      new Promise<Outcome>((resolve) => {
        this.openUrl = address
        this.leaveFrame = async () => {
          this.leaveFrame = () => {}
          wasLeft = true
          const isPaid = (globalThis as { payOrderResult?: unknown }).payOrderResult === 'paySuccess'
          if (!isPaid) {
            this.message.loading({ duration: delay })
            await new Promise((pass) => setTimeout(pass, delay))
          }
          this.openUrl = ''
          resolve(isPaid ? 'paid' : 'asked')
        }
      })
    this.isSkipping = true
    await this.payment.paySubmit(ITEM_VALUE, { frame })
    this.isSkipping = false
    // Who has paid is elsewhere by now; who is too late reads that first.
    if (wasLeft && !this.payment.end) await this.back()
  }

  /** A second tap on the small change leaves it alone. */
  choose(code: string) {
    if (this.payment.isBusy || this.payment.isUnclear) return
    this.code = code === SMALL_CHANGE && this.code === code ? '' : code
  }

  async getCode() {
    const { codeWait, service, order, code } = this
    if (codeWait.isLocked) return
    codeWait.lock()
    const reply = await service.getValiteCode(order, code, this.params ?? {})
    codeWait.release()
    if (reply && !this.$destroyed) codeWait.startForCode(reply)
  }

  async getInsuranceCode() {
    const { insuranceWait, service, order } = this
    if (insuranceWait.isLocked) return
    insuranceWait.lock()
    const isSent = await service.getMdValiteCode(order)
    insuranceWait.release()
    if (isSent && !this.$destroyed) insuranceWait.startForCode()
  }

  showExtraCharge() {
    this.message.dialog({
      title: this.i18n.get('patient_card_recharge.messageTitle', '加收费用'),
      template: 'modules/business/payment/views/extra_charge_popup',
      scope: this,
      buttons: [],
      tapBgToClose: true,
    })
  }

  /** Tops up the card that is to pay; the order waits. */
  recharge() {
    const { HOSPITAL_NAME, PATIENT_ID, PATIENT_NAME, REST_AMOUNT, ID_NO, CARD_NO } =
      this.cardBalanceInfo ?? {}
    const row = { PATIENT_ID, PATIENT_NAME, TOTAL_AMOUNT: REST_AMOUNT, ID_NO, CARD_NO }
    const { hospitalID } = this.order
    const isGone = this.router.go('card_recharge_confirm', {
      rechargeInfo: { HOSPITAL_NAME, hospitalID, rows: [row], STRAIGHT: '1' },
      lastPayData: this.order,
    })
    this.isToppingUp = isGone
  }

  submit() {
    const { prompt = '' } = this.offer.data ?? {}
    if (this.NoClick || this.payment.isBusy) return
    if (!prompt || this.isInsured) return void this.pay()
    this.message.confirm({
      content: prompt,
      okText: this.i18n.get('commonText.going', '继续支付'),
      onSelect: (isOk) => isOk && void this.pay(),
    })
  }

  private async pay(): Promise<unknown> {
    const { code, payment, msgCode } = this
    if (this.isInsured) {
      const { mdMsgCode, password } = msgCode
      if (!mdMsgCode) return this.warn('checkMsgCode', '验证码不能为空！', 'mdMsgCode')
      if (!password) return this.warn('checkPassword', '医保交易密码不能为空！', 'mdPassword')
      if (this.isCovered) return payment.payInsured('', mdMsgCode, password)
      if (code === '') return this.warn('checkRadio', '请选择支付方式！')
      if (isCode(code, PREPAID_CARD))
        return this.warn('checkPayType', '医保支付中暂不支持预交金支付，请选择其他支付方式！')
      return payment.payInsured(code, mdMsgCode, password)
    }
    if (code === '') return this.warn('checkRadio', '请选择支付方式！')
    // What these take only the order's hospital can say.
    if (isCode(code, PREPAID_CARD, FREE_REGISTRATION) && !this.params && !(await this.loadParams())) return
    if (this.needsCode && !msgCode.msgCode) return this.warn('checkMsgCode', '验证码不能为空！', 'code')
    const submit = () => payment.paySubmit(code, { msgCode: msgCode.msgCode, cardPwd: this.cardPwd })
    return payment.hasAlike ? this.askAgain(submit) : submit()
  }

  /** Who does not know what became of a top-up may be about to make it twice. */
  private async askAgain(submit: () => unknown) {
    if (this.isAsking) return
    this.isAsking = true
    const status = await this.payment.checkAlike()
    this.isAsking = false
    if (!this.$isShown) return
    if (status === 'unpaid') return submit()
    this.message.confirm({
      about: describeOrder(this.order),
      content:
        status === 'paid'
          ? this.i18n.get('payOrder.topUpCame', '之前的一笔充值已经到账，确定要再充值一笔吗？')
          : this.i18n.get('payOrder.topUpUnclear', '之前的一笔充值还在确认中，继续支付可能会重复充值。'),
      okText: this.i18n.get('payOrder.payAgain', '仍要支付'),
      onSelect: (isOk) => isOk && submit(),
    })
  }

  /** The same doctor, or else the department. */
  bookAgain() {
    const { expired } = this.payment
    if (expired?.DOCTOR_CODE) this.deeds.againAppoint(expired)
    else if (expired) this.deeds.reappoint(expired)
  }

  /** For who wants to know what became of the payment. */
  async look() {
    const { payment } = this
    const status = await payment.check()
    if (payment.end || !this.$isShown) return
    if (status === 'open') this.warn('notYet', '还没有支付结果，请稍后再查询')
    else this.warn('unpaid', '订单尚未支付，您可以继续支付')
  }

  showResult() {
    showPaid(this.order, this.opened)
  }

  /** The time to pay is over. */
  private async expire() {
    const { payment, order } = this
    await payment.rest
    const status = await payment.checkLast()
    if (payment.end || !this.$isShown) return
    this.warn('timeOver', '已超过支付时限')
    if (status !== 'unpaid' || kindOf(order).stays || !(await payment.drop())) leaveUnpaid(order)
  }

  /** `next`: where the patient wants to go instead. */
  async back(next?: () => void) {
    const { payment } = this
    if (!this.opened.payData) return leaveScreen()
    if (payment.end) return leaveUnpaid(this.order)
    if (this.openUrl) return this.leaveFrame()
    if (this.isGivingUp) return this.leave(leaveUnpaid, next)
    if (payment.isOpening) {
      // The button says that something goes on; a spinner would lie over the question.
      this.message.hideLoading()
      return this.askToLeave('unpaid', next)
    }
    if (this.isLeaving) return this.hurry()
    this.isLeaving = true
    const isTapped = new Promise<TradeStatus>((resolve) => (this.hurry = () => resolve('open')))
    const status = await Promise.race([payment.check(), isTapped])
    this.isLeaving = false
    if (!payment.end && this.$isShown) this.askToLeave(status, next)
  }

  private askToLeave(status: TradeStatus, next?: () => void) {
    const { order, payment } = this
    const { stays } = kindOf(order)
    const leave = () => this.leave(leaveUnpaid, next)
    if (status === 'open' || this.isKept || stays === 'warned')
      payment.goesOn = askToLeave(order, status, leave)
    else if (stays || order.ROUTER === 'appointment_regist_detil' || waits(order)) {
      payment.goesOn = Promise.resolve(false)
      leave()
    } else payment.goesOn = askToGiveUp(order, () => void this.abandon(next))
  }

  private leave(leave: (order: PayOrder) => void, next?: () => void) {
    this.isLeft = true
    if (next) leaveFor(this.order, next)
    else leave(this.order)
    this.isLeft = false
  }

  private async abandon(next?: () => void) {
    this.next = next
    this.isGivingUp = true
    this.isKept = !(await this.payment.drop())
    this.isGivingUp = false
    this.next = undefined
  }

  private warn(key: string, text: string, field?: FieldName) {
    this.message.broadcast({ content: this.i18n.get(`payOrder.${key}`, text), field })
  }
}

VumoModule()
  .group('vumo.helvaran.payOrder.controller')
  .type('controller')
  .name('PayOrderController')
  .params([
    'Router',
    'PayOrderService',
    'PaymentService',
    'VumoMessageService',
    'VumoI18nService',
    'VumoListenerRegister',
  ])
  .action((...services) => new PayOrderController(...services))
  .build()
