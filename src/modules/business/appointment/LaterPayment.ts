import { isCode } from '@/common/flags'
import { exact, money } from '@/common/money'
import type { Code } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live, Scope } from '@/screen_framework/scope'
import type { LaterCard, LaterOrder } from './AppointmentRegistDetilService'
import { type AppointRegistRecord, bookingOrder, type RecordRef } from './booked_record'
import type { SlotChoice } from './booking'
import type { OnlineState } from './network_clinic/online_visit'
import { OrderSettlement } from './OrderSettlement'
import '../payment/BookingTurns'
import type { OrderKind } from '../payment/order_kinds'
import './AppointmentRegistDetilService'
import '@/modules/business/hospital/HospitalService'
import '@/modules/business/login/RsaUtilService'
import '@/common/Current'

export interface PayableRecord extends AppointRegistRecord {
  IS_SHOW_BUTTON?: Code
  /** "0" pay an appointment, "1" pay a registration, "2" turn an appointment into a registration. */
  BUTTON_ACTION?: Code
  /** "0": not now. */
  CAN_APPOINT2REGIST_FLAG?: Code
  /** What the patient agrees to by paying for a visit that doctors arranged. */
  CONSULTATION_FEE_TIPS?: string
}

interface Ways {
  /** The screen that asks; the payment leads back to it. */
  ROUTER: 'appointment_result' | 'appointment_regist_detil' | 'appointment_regist_list' | 'consulationnote'
  /** The online visit that led there, whose record shows what became of it. */
  visitState?: OnlineState
  /** What was just booked. */
  booking?: () => SlotChoice | undefined
  /** Instead of opening the booking's result, when nothing was left to pay. */
  onSettled?: (record: RecordRef) => void
  /** It has changed, or nobody can say: it is to be loaded again. */
  onChanged: () => void
}

type BookingKind = Extract<OrderKind, 'appointment' | 'standingRegistration' | 'conversion'>
type OnOrder = (order: LaterOrder) => void

/** The dialog that asks for a card before an appointment becomes a registration. */
export class CardCheck extends Scope {
  constructor(public IN_CARDNO = '') {
    super()
  }
  IN_CARDPWD = ''
}

/** Pays for a booking that stands already. */
export class LaterPayment extends Live {
  readonly sending = new Sending()
  private readonly settlement: OrderSettlement

  constructor(
    private readonly screen: Scope,
    private readonly ways: Ways,
  ) {
    super()
    this.settlement = new OrderSettlement(screen, ways.ROUTER)
  }

  private get records() {
    return injector.get('AppointmentRegistDetilService')
  }
  private get message() {
    return injector.get('VumoMessageService')
  }

  /** For its button, which spins. */
  isBusyWith(booking: AppointRegistRecord) {
    return (
      this.sending.isBusy || ['pay', 'convert'].includes(injector.get('BookingTurns').deedOn(booking) ?? '')
    )
  }

  /** `C_REG_ID`: by which of its ids the appointment is paid; `card`: chosen for it just now. */
  payAppointment(record: PayableRecord, C_REG_ID = record.C_REG_ID, card?: LaterCard) {
    const pay = () =>
      this.records.goToPay(
        { ...record, C_REG_ID },
        card,
        this.settle(record, 'appointment', !!card),
        this.ways.onChanged,
      )
    const { CONSULTATION_FLAG, CONSULTATION_FEE_TIPS } = record
    if (!CONSULTATION_FLAG || !CONSULTATION_FEE_TIPS) return pay()
    this.message.confirm({
      title: textsOf('appointment')('consent', '知情同意书'),
      content: CONSULTATION_FEE_TIPS,
      okText: textsOf('appointment')('agree', '确认'),
      tapBgToClose: true,
      onSelect: (isOk) => isOk && pay(),
    })
  }

  payRegistration(record: PayableRecord, card?: LaterCard) {
    this.records.goToPayRegist(
      record,
      card,
      this.settle(record, 'standingRegistration', !!card),
      this.ways.onChanged,
    )
  }

  /** `ask` makes the order. */
  pay(record: AppointRegistRecord, kind: BookingKind, ask: (onOrder: OnOrder, onLost: () => void) => void) {
    ask(this.settle(record, kind), this.ways.onChanged)
  }

  /** On the day of the visit. */
  convert(record: PayableRecord) {
    this.sending.start(() =>
      this.needsCard(
        record,
        this.screen.whileShown((isNeeded) => {
          if (isNeeded) this.askForCard(record)
          else this.sendConversion(record)
        }),
      ),
    )
  }

  private needsCard({ HOSPITAL_ID }: PayableRecord, answer: (isNeeded: boolean) => void) {
    const { hospital } = injector.get('Current')
    if (!HOSPITAL_ID || isCode(hospital.id, HOSPITAL_ID))
      return answer(isCode(hospital.is_appoint_to_regist_card_pwd, 1))
    const name = 'isAppointToRegistCardPwd'
    injector
      .get('HospitalService')
      .getParamValueByName(String(HOSPITAL_ID), name, ({ data }) => answer(isCode(data?.[name], 1)))
  }

  private askForCard(record: PayableRecord) {
    const text = textsOf('appointment')
    const check = Scope.under(this.screen, () => new CardCheck(record.CARD_NO))
    const submit = () => {
      const { IN_CARDNO, IN_CARDPWD } = check
      if (!IN_CARDNO || !IN_CARDPWD) {
        const content = text('isNotempty', '就诊卡号或密码不能为空')
        return this.message.broadcast({ content, duration: 3000 })
      }
      this.message.closePopup()
      this.sendConversion(record, injector.get('RsaUtilService').getRsaResult(IN_CARDPWD))
    }
    this.message.dialog({
      title: text('appoint2RegistCard', '预约转挂号就诊卡验证'),
      template: 'modules/business/appointment/views/delay_views/isVerifyMedicalCard',
      scope: check,
      buttons: [
        { text: text('cancel', '取消'), click: () => this.message.closePopup() },
        { text: text('isOk', '确定'), style: 'ok_button', click: submit },
      ],
    })
  }

  private sendConversion(record: PayableRecord, password?: string) {
    const settle = this.settle(record, 'conversion')
    const show = () => this.showConverted(record)
    this.records.appointToregist(
      record,
      password,
      (order) => (isCode(order?.IS_PAY, 0) ? show() : settle(order)),
      this.ways.onChanged,
    )
  }
  /** It needs no payment. */
  private showConverted({ HOSPITAL_ID, REG_ID }: PayableRecord) {
    const { ROUTER, visitState, onChanged } = this.ways
    if (ROUTER === 'appointment_result') return onChanged()
    const RECORD = { HOSPITAL_ID, REG_ID }
    if (visitState) injector.get('Router').returnTo(visitState, RECORD)
    else injector.get('Router').go('appointment_result', { RECORD, ROUTE_STATE: ROUTER })
  }

  /** The order is a copy: another try starts from the record as the server gave it. */
  private settle(record: PayableRecord, kind: BookingKind, isCardNew = false) {
    const settle = (reply: LaterOrder | null) => {
      // Without its number nobody can pay an order.
      if (!reply?.OUT_TRADE_NO && !exact(record.AMOUNT)?.eq(0)) {
        this.message.refused(null)
        return this.ways.onChanged()
      }
      const { CARD_NO, CARD_TYPE } = reply ?? {}
      this.settlement.pay(
        {
          ...bookingOrder(record, kind),
          ROUTER: this.ways.ROUTER,
          visitState: this.ways.visitState,
          AMOUNT: money(record.AMOUNT, { sign: '' }),
          MARK_DESC: textsOf('appointment')('markDesc', '挂号费'),
          MARK_DETAIL: record.MARK_DESC,
          CARD_NO: CARD_NO ?? record.CARD_NO,
          CARD_TYPE: CARD_TYPE ?? record.CARD_TYPE,
          APPOINT_SUCCESS_PAY: kind === 'conversion' || isCardNew ? undefined : 1,
        },
        reply ?? {},
        {
          booking: this.ways.booking?.(),
          onSettled: this.ways.onSettled,
          onDeclined: this.ways.onChanged,
        },
      )
    }
    // Whoever comes back as somebody else finds no payment there.
    return injector.get('Current').whileSame(this.screen.whileShown(settle), 'user', 'patient')
  }
}

/** What the button of a booking does now. "closed": it shows, but the hospital does not allow it yet. */
export function nextStep(
  record: PayableRecord,
): 'appointment' | 'registration' | 'convert' | 'closed' | null {
  if (!isCode(record.IS_SHOW_BUTTON, 1)) return null
  if (isCode(record.BUTTON_ACTION, 0)) return 'appointment'
  if (isCode(record.BUTTON_ACTION, 1)) return 'registration'
  if (!isCode(record.BUTTON_ACTION, 2)) return null
  return isCode(record.CAN_APPOINT2REGIST_FLAG, 0) ? 'closed' : 'convert'
}
