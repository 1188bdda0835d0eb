import { BillChoice } from '@/common/BillChoice'
import { Countdowns } from '@/common/Countdown'
import type { Current } from '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import { LoadedRecord } from '@/common/LoadedRecord'
import { openedQuestion, type Owner } from '@/common/owner'
import { textsOf } from '@/common/text'
import { Sending } from '@/common/Sending'
import { injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import type { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { type AppointRegistRecord, describeVisit } from '../../appointment/booked_record'
import type { AuthenticationService } from '../../center/AuthenticationService'
import '../../payment/BookingTurns'
import type { PayOrder } from '../../payment/pay_order'
import { type ClinicBill, type ClinicBillGroup, dayOf, type ToPay, type UnpaidBooking } from './bills'
import type { BillQuery } from './ClinicPaymentReviseService'
import { InsuranceTexts, isInsured, settlingOf } from './insurance'
import type { Settlement, ToPayService } from './ToPayService'

interface ToPayServices {
  router: Router
  current: Current
  message: VumoMessageService
  listeners: VumoListenerRegister
  authentication: AuthenticationService
}

/** What the service of a page asks for besides. */
type Loads = ToPayService & {
  tips: string
  loadData(query: BillQuery, onReply: (toPay: ToPay | null, text?: string) => void, onError: () => void): void
}

/** What an outpatient owes: bookings that wait for their payment, and the bills of visits. One kind is paid at a time. */
export abstract class ToPayScreen extends Scope {
  readonly toPay: LoadedRecord<ToPay>
  /** What the server says in place of the list. */
  emptyText = ''
  isTipShown = true
  isPulled = false
  booking: UnpaidBooking | null = null
  /** When the bookings are, by their ids, as far as that is known. */
  private visits: Partial<Record<string, AppointRegistRecord>> = {}
  /** The hospital's bills from which some are chosen. */
  group: ClinicBillGroup | null = null
  readonly choice: BillChoice<ClinicBill>
  /** Whose details can be read. */
  detailed: ClinicBill | UnpaidBooking | null = null
  readonly times = new Countdowns()
  readonly sending = new Sending()
  readonly insurance: InsuranceTexts
  protected readonly text: ReturnType<typeof textsOf>
  /** What the list shows was ordered, and may be paid by now. */
  private isOrdered = false

  constructor(
    readonly query: BillQuery,
    protected readonly service: Loads,
    protected readonly services: ToPayServices,
    texts: 'clinicPayment' | 'clinic_payment_revise',
    /** Bills of different days are not paid together. */
    private readonly isOfOneDay: boolean,
    owner: Owner,
  ) {
    super()
    const { listeners, message } = services
    this.text = textsOf(texts)
    this.insurance = new InsuranceTexts(texts)
    this.choice = new BillChoice({
      amountOf: (bill) => this.priceOf(bill),
      dayOf: isOfOneDay ? dayOf : undefined,
      ask: (goOn) =>
        message.confirm({
          title: this.i18nTitle,
          content: this.text(
            'chooseConfirm',
            '当前医院不支持跨天缴费，如果继续将取消之前的选择，请确认是否继续？',
          ),
          okText: textsOf('commonText')('goOn', '继续'),
          onSelect: (isOk) => isOk && goOn(),
        }),
    })
    service.tips = ''
    this.toPay = new LoadedRecord(
      owner,
      (onReply, onError) =>
        service.loadData(
          this.asked,
          (toPay, text = '') => {
            if (!onReply({ success: !!toPay, message: text, data: toPay })) return
            this.emptyText = text
            if (toPay) this.show(toPay)
            else this.toPay.data = null
          },
          onError,
        ),
      {
        question: openedQuestion(query, ['queryObj', 'CLINIC_NO', 'PHONE_NUMBER'], owner),
        onClear: () => {
          this.times.stop()
          this.visits = {}
          this.booking = this.detailed = null
          this.openGroup()
        },
      },
    )
    listeners.regist({
      when: 'ENTER',
      direction: 'back',
      action: () => {
        if (this.isOrdered) this.toPay.loadOther()
        else this.toPay.load()
        this.isOrdered = false
      },
    })
    this.$onDestroy(() => this.times.stop())
  }

  protected get i18nTitle() {
    return textsOf('commonText')('msgTitle', '消息')
  }
  /** What a bill adds to the sum. */
  priceOf(bill: ClinicBill) {
    return bill.ACCOUNT_SUM
  }

  /** With what the page adds to the question that it was opened with. */
  protected get asked() {
    return this.query
  }

  protected show({ REG, PAY }: ToPay) {
    this.booking = this.detailed = null
    this.openGroup(REG.length && !this.isOfOneDay ? null : PAY[0])
    // Only a time that runs out on the screen loads anew: a server may keep sending one that is over.
    this.times.start(
      REG.map(({ REMAIN_SECORDS }) => Number(REMAIN_SECORDS)),
      () => this.toPay.load(),
    )
    for (const booking of REG) {
      const { REG_ID = '', REG_DATE } = booking
      if (!REG_DATE && !this.visits[REG_ID])
        this.service.findVisit(booking, (visit) => (this.visits[REG_ID] = visit))
    }
  }
  /** With its day, by which two bookings are told apart. */
  visitOf(booking: UnpaidBooking): UnpaidBooking {
    const { REG_DATE, CLINIC_DURATION } = this.visits[booking.REG_ID ?? ''] ?? {}
    return REG_DATE ? { ...booking, REG_DATE, CLINIC_DURATION } : booking
  }
  protected openGroup(group?: ClinicBillGroup | null) {
    this.group = group ?? null
    this.choice.show(group ?? {})
  }

  /** Bills of another hospital than the one above say so. */
  isNamed({ HOSPITAL_ID }: ClinicBillGroup) {
    const isOther = !!HOSPITAL_ID && !isSameId(HOSPITAL_ID, this.asked.HOSPITALID_TREE)
    return isOther || (this.toPay.data?.PAY.length ?? 0) > 1
  }
  get isNothing() {
    const { REG = [], PAY = [], PAID = [] } = this.toPay.data ?? {}
    return !REG.length && !PAY.length && !PAID.length
  }
  /** The hospital does not take payments here. */
  get isClosed() {
    return this.isNothing && this.emptyText.includes('未开通')
  }
  get sum() {
    return this.booking ? this.booking.ACTUAL_AMOUNT : this.choice.total.toString()
  }
  /** Why the sum is not what the bills add up to. */
  get roundTip() {
    const isOther =
      this.choice.isRounded || this.choice.chosen.some(({ EQUAL_FLAG }) => EQUAL_FLAG === 'false')
    return !this.booking && isOther ? this.toPay.data?.CLINIC_TOTAL_FEE_INFO : undefined
  }

  private get button() {
    return this.insurance.buttonOf(this.booking ? [] : this.choice.chosen, this.group?.CHOOSE_MODEL)
  }
  /** What the button does with what is chosen. */
  get buttonText() {
    return this.button.text
  }
  /** Nothing more is due for a bill whose settlement goes on. */
  get isDue() {
    return this.button.tone !== 'green'
  }
  /** Else a tap on the button says what is missing. */
  get isReady() {
    return this.hasChosen && (!!this.booking || this.button.tone !== 'grey')
  }
  get hasChosen() {
    return !!this.booking || this.choice.chosen.length > 0
  }

  doRefresh() {
    this.isPulled = false
    this.toPay.load()
  }

  chooseRegister(booking: UnpaidBooking) {
    this.openGroup()
    this.booking = booking
  }
  choose(bill: ClinicBill, group: ClinicBillGroup) {
    this.booking = null
    if (this.group !== group) {
      this.openGroup(group)
      // What comes chosen with the group may include the bill that was tapped; else nobody has chosen it.
      if (this.choice.isChosen(bill)) return
      this.choice.chosen = []
    }
    this.choice.tap(bill)
  }
  showDetail(row: ClinicBill | UnpaidBooking) {
    this.detailed = this.detailed === row ? null : row
  }

  paySubmitBtn() {
    const { booking, group, choice, sending } = this
    if (booking) return this.payBooking(booking)
    if (group && !isCode(group.IS_PAY, 1)) return this.say(String(group.IS_PAY ?? ''))
    if (!group || !choice.chosen.length) return this.say(this.text('chooseTip', '请选择支付项进行支付！'))
    const { chosen } = choice
    const settling = settlingOf(chosen, group.CHOOSE_MODEL)
    if (settling) sending.start(() => this.loadPreSettlement(group, settling))
    else if (chosen.some(isInsured)) this.chooseWay(group, chosen)
    else this.payBills(group, chosen)
  }

  private payBooking(booking: UnpaidBooking) {
    const open = (order: PayOrder) =>
      this.openOrder({ payData: { ...order, about: describeVisit(this.visitOf(booking)) } })
    const send = () =>
      isCode(booking.APPOINT_TYPE, 7)
        ? this.service.goToPay(open, booking)
        : this.service.goToPayRegist(open, booking)
    void this.turns.start('pay', booking, send, () => this.toPay.load())
  }
  private get turns() {
    return injector.get('BookingTurns')
  }
  /** For the button, which spins. */
  get isBusy() {
    return this.sending.isBusy || (!!this.booking && !!this.turns.deedOn(this.booking))
  }
  private openOrder(order: Opened['payOrder']) {
    this.isOrdered = true
    this.services.router.go('payOrder', order)
  }
  protected payBills(group: ClinicBillGroup, chosen: ClinicBill[]) {
    this.sending.start(() => this.order(group, chosen, false))
  }
  /** `chosen` is what the patient has said yes to: the list may have changed since. */
  protected order(
    group: ClinicBillGroup,
    chosen: ClinicBill[],
    isByInsurance: boolean,
    { ADD_KEY, ...more }: { ADD_KEY?: string } & Partial<Opened['payOrder']> = {},
  ) {
    this.service.PaymentGetOrder(
      (payData) => this.openOrder({ payData, ...more }),
      group,
      chosen,
      isByInsurance,
      { ADD_KEY },
    )
  }

  /** The insurance pays its part, or the patient everything. */
  private chooseWay(group: ClinicBillGroup, chosen: ClinicBill[]) {
    const { message } = this.services
    const may = this.insurance.mayPayInsured(chosen, group.CHOOSE_MODEL)
    const pay = (isByInsurance: boolean) => () => {
      message.closePopup()
      this.sending.start(() => this.order(group, chosen, isByInsurance))
    }
    const tooEarly = () => this.say(this.text('mdPayTip', '您有订单未划价完成，不能使用医保支付！'))
    message.dialog({
      title: this.i18nTitle,
      template: 'modules/business/my_wallet/clinic_payment/views/delay_views/ms_pay_choise',
      scope: this,
      direction: '|',
      tapBgToClose: true,
      buttons: [
        {
          text: this.text('mdPay', '医保支付'),
          isMain: may,
          click: may ? pay(true) : tooEarly,
        },
        { text: this.text('selfPay', '自费全额支付'), isMain: !may, click: pay(false) },
      ],
    })
  }

  private loadPreSettlement({ HOSPITAL_ID, CHOOSE_MODEL }: ClinicBillGroup, bill: ClinicBill) {
    // Whole days are settled as one.
    const asked = isCode(CHOOSE_MODEL, 2) ? { VISIT_DATE: bill.VISIT_DATE, SERIAL_NO: '' } : bill
    const show = this.whileShown((settlement: Settlement) => {
      const outcome = this.insurance.promptOf({ MS_STATUS: 1, ETL_READ: 1, ...settlement })?.text ?? ''
      if (isCode(settlement.STATUS, 2000, 3000)) {
        injector.get('PaymentLedger').forget(settlement.TRADE_NO)
        this.service.backToPre(
          (isOk: boolean, refusal = '') => {
            this.say([outcome, refusal].filter(Boolean).join('<br>'))
            if (isOk) this.toPay.load()
          },
          HOSPITAL_ID,
          settlement.TRADE_NO,
        )
      } else this.say(outcome)
      if (isCode(settlement.STATUS, 1001, 3001)) this.toPay.load()
    })
    this.service.loadPreSettlement(show, HOSPITAL_ID, asked)
  }

  /** The booking itself stands. */
  deleteBooking(booking: UnpaidBooking) {
    this.hide(booking.REG_ID, {
      about: describeVisit(this.visitOf(booking)),
      content: this.text('deleteBooking', '确认从待缴费列表中移除？挂号记录仍会保留。'),
    })
  }
  /** Takes a bill off the list; where whole days are paid, all of its day. */
  deleteRecord(bill: ClinicBill, group: ClinicBillGroup) {
    const isWholeDay = isCode(group.CHOOSE_MODEL, 2)
    const bills = isWholeDay
      ? (group.PAYMENT_INFO ?? []).filter((other) => dayOf(other) === dayOf(bill))
      : [bill]
    this.hide(bills.flatMap(({ REC_MASTER_ID }) => REC_MASTER_ID || []).join(','), {
      about: [bill.ITEM_CLASS, dayOf(bill)].filter(Boolean).join(' '),
      content: isWholeDay
        ? this.text('deleteConfirmAll', '当前医院不支持单笔缴费，请确认删除全天待缴费记录？')
        : this.text('deleteConfirm', '确认删除已选择待缴费记录？'),
    })
  }
  private hide(keys = '', question: { about: string; content: string }) {
    if (!keys) return
    this.services.message.confirm({
      ...question,
      title: this.i18nTitle,
      okText: textsOf('commonText')('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk && this.sending.start(() => this.service.deleteClinicPayment(() => this.toPay.load(), keys)),
    })
  }

  goToAuthentication() {
    const { authentication, current } = this.services
    authentication.openFor(this, current.patient, { onDone: () => this.toPay.load() })
  }

  protected say(content: string) {
    this.services.message.broadcast({ content })
  }
}
