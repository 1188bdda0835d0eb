import { type ConnectOptions, HttpServiceBus } from '@/app/HttpServiceBus'
import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BookingTurns, type Deed } from '../payment/BookingTurns'
import { PaymentLedger } from '../payment/PaymentLedger'
import { BOOKING } from './AppointmentDeptGroupService'
import type { AppointRegistRecord, RecordRef } from './booked_record'
import { type AppointCardList, type CardQuery, queryCards } from './booking_cards'

const REGISTRATION = 'register/action/RegisterActionC.jspx'
/** The server does not know the record any more. */
const GONE = '0020406'

/** An order for a booking that stands already. */
export interface LaterOrder {
  OUT_TRADE_NO?: string
  REMAIN_SECONDS?: Code
  isShow?: Code
  IS_OPEN_BALANCE?: string
  USER_PAY_AMOUNT?: Amount
  CARD_NO?: string
  CARD_TYPE?: Code
  /** Discounts: a list for registrations, else JSON text. */
  PREFERENTIAL_FEE?: string | { preferentialName?: string; preferentialFee?: Amount }[] | null
  isSupportMerge?: Code
  /** "0": nothing to pay. */
  IS_PAY?: Code
}

/** What may be paid on top of the fee. */
export interface Surcharge {
  /** JSON text: `data.REMAIN_SEC` seconds are left. */
  REMAING_TIME?: string
  SURCHARGE_RECORD?: {
    PAY_STATUS?: Code
    SURCHARGES_NAME?: string
    SURCHARGES_AMOUNT?: Code
    TRADE_ORDER_NO?: string
  }
  REG_RECORD?: { CARD_NO?: string; PATIENT_ID?: string; REG_ID?: string }
}

/** The card to pay with, when it is chosen after the booking. */
export interface LaterCard {
  CARD_NO?: string
  CARD_PWD?: string
  /** "1": the hospital makes one. */
  IS_CREATE_CARD?: '0' | '1'
}

/**
 * One booked record: what the servers say of it and what can be done with it. Refusals are shown here; `onLost` runs when
 * nobody can say whether something was done.
 */
export class AppointmentRegistDetilService extends Live {
  private readonly deleted = new Set<string>()

  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
    private readonly turns: BookingTurns,
    private readonly ledger: PaymentLedger,
  ) {
    super()
  }

  /** null: there is no such record any more. `onError` shows a refusal itself. */
  queryAppointRegistParaDetil<R extends AppointRegistRecord>(
    { HOSPITAL_ID, REG_ID }: RecordRef,
    onRecord: (record: R | null) => void,
    onError?: ConnectOptions<R>['onError'],
  ) {
    this.http.connect<R>({
      url: BOOKING,
      params: { op: 'getAppointRegistDetailParaActionC', HOSPITAL_ID, REG_ID },
      onSuccess: (reply) => {
        if (reply.success && reply.data) onRecord(reply.data)
        else if (reply.resultCode === GONE) onRecord(null)
        else if (reply.success) onError?.('RESPONSE_SYNTAX_ERROR')
        else if (onError) onError(reply)
        else this.message.refused(reply)
      },
      onError,
    })
  }

  querySurchargesFeeDetil({ HOSPITAL_ID, REG_ID }: RecordRef, onData: (surcharge: Surcharge) => void) {
    this.ask<Surcharge>(BOOKING, 'querySurchargesFeeDetil', { HOSPITAL_ID, REG_ID }, onData)
  }

  deleteList(record: AppointRegistRecord, onOk: () => void, onLost?: () => void) {
    const { HOSPITAL_ID: hospitalID, REG_ID, USER_VS_ID } = record
    const url = 'multibusiness/action/VisitTreeAcionC.jspx'
    const op = 'deleteAppintRegistRecordActionC'
    const params = { hospitalID, REG_ID, USER_VS_ID }
    const done = () => {
      this.deleted.add(`${hospitalID}/${REG_ID}`)
      onOk()
    }
    void this.turns.start('delete', record, () => this.ask(url, op, params, done, onLost))
  }
  /** The patient has deleted it since the app started. */
  isDeleted = ({ HOSPITAL_ID, REG_ID }: RecordRef) => this.deleted.has(`${HOSPITAL_ID}/${REG_ID}`)

  /** What the server says is shown. */
  sign({ HOSPITAL_ID, REG_ID }: RecordRef, REG_DATE: string, onDone: (isSigned: boolean) => void) {
    this.http.connect({
      url: BOOKING,
      params: { op: 'appointSignActionC', HOSPITAL_ID, REG_ID, REG_DATE },
      onSuccess: (reply) => {
        this.message.outcome(reply)
        onDone(reply.success)
      },
    })
  }

  /** `true` once the patient gets the message about the visit again. */
  reSendMsg({ HOSPITAL_ID, REG_ID }: RecordRef, onReply: (isSent: boolean, message?: string) => void) {
    this.http.connect({
      url: BOOKING,
      params: { op: 'reSendMsgActionC', HOSPITAL_ID, REG_ID },
      onSuccess: ({ success, message }) => onReply(success && message === 'true', message),
    })
  }

  // Cancelling

  /** A warning to show before the booking is cancelled, if there is one. */
  riskAppointCancel({ HOSPITAL_ID, REG_ID }: RecordRef, onOk: (warning: string) => void) {
    this.ask<{ RISK_CANCEL_MSG?: string } | null>(
      BOOKING,
      'regCancelVerifyActionC',
      { hospitalID: HOSPITAL_ID, REG_ID },
      (data) => onOk(data?.RISK_CANCEL_MSG?.trim() ?? ''),
    )
  }
  appointCancel(record: AppointRegistRecord, onOk: () => void, onLost?: () => void) {
    const { HOSPITAL_ID: hospitalID, REG_ID, C_REG_ID } = record
    this.giveUp(record, BOOKING, 'abandonAppointActionC', { hospitalID, REG_ID, C_REG_ID }, onOk, onLost)
  }
  /** To be asked before `appointCancel` where the hospital wants it. */
  appointCancelDelay(record: AppointRegistRecord, onOk: () => void) {
    const { HOSPITAL_ID: hospitalID, REG_ID, C_REG_ID } = record
    this.ask(BOOKING, 'abandonAppointDelayActionC', { hospitalID, REG_ID, C_REG_ID }, onOk)
  }
  registCancel(record: AppointRegistRecord, onOk: () => void, onLost?: () => void) {
    const { HOSPITAL_ID: hospitalID, C_REG_ID, USER_ID } = record
    const params = { hospitalID, C_REG_ID, USER_ID }
    this.giveUp(record, REGISTRATION, 'abandonRegisterActionC', params, onOk, onLost)
  }
  appointToregistCancel(record: AppointRegistRecord, onOk: () => void, onLost?: () => void) {
    const { HOSPITAL_ID, REG_ID } = record
    this.giveUp(record, BOOKING, 'abandonAppoint2RegistActionC', { HOSPITAL_ID, REG_ID }, onOk, onLost)
  }
  offlineCancel(record: AppointRegistRecord, CANCEL_ACTION: Code, onOk: () => void, onLost?: () => void) {
    const { HOSPITAL_ID, REG_ID } = record
    const params = { HOSPITAL_ID, REG_ID, CANCEL_ACTION }
    this.giveUp(record, BOOKING, 'offlineCancelActionC', params, onOk, onLost)
  }
  /** An appointment that waits for its payment. */
  cancelAppointOrder(record: AppointRegistRecord, onOk: () => void, onLost?: () => void) {
    const { HOSPITAL_ID, REG_CREATE_TIME, REG_ID } = record
    const params = { HOSPITAL_ID, REG_CREATE_TIME, REG_ID }
    this.giveUp(record, BOOKING, 'cancelAfterAppointPayActionC', params, onOk, onLost)
  }
  /** A registration that does. */
  cancelRegisterOrder(record: AppointRegistRecord, onOk: () => void, onLost?: () => void) {
    const { HOSPITAL_ID, REG_CREATE_TIME, REG_ID } = record
    const params = { HOSPITAL_ID, REG_CREATE_TIME, REG_ID }
    this.giveUp(record, BOOKING, 'cancelRegisterLockActionC', params, onOk, onLost)
  }

  // Paying a booking that stands

  /** On the day itself an appointment becomes a registration. */
  appointToregist(
    record: AppointRegistRecord,
    CARD_PWD: string | undefined,
    onOk: (order: LaterOrder) => void,
    onLost?: () => void,
  ) {
    const { HOSPITAL_ID: hospitalID, REG_ID, USER_ID, C_REG_ID, MARK_DESC, AMOUNT } = record
    const params = { hospitalID, REG_ID, USER_ID, C_REG_ID, MARK_DESC, AMOUNT, CARD_PWD }
    this.order('convert', record, BOOKING, 'changeAppoint2RegesiterActionC', params, onOk, onLost)
  }
  /** The caller says by which of its ids the record is paid. */
  goToPay(
    record: AppointRegistRecord & { C_REG_ID?: string },
    card: LaterCard | undefined,
    onOk: (order: LaterOrder) => void,
    onLost?: () => void,
  ) {
    const { HOSPITAL_ID: hospitalID, PATIENT_ID, USER_ID, C_REG_ID, MARK_DESC, AMOUNT } = record
    const params = { hospitalID, PATIENT_ID, USER_ID, C_REG_ID, MARK_DESC, AMOUNT, ...card }
    this.order('pay', record, BOOKING, 'afterAppoint2FeeActionC', params, onOk, onLost)
  }
  goToPayRegist(
    record: AppointRegistRecord,
    card: LaterCard | undefined,
    onOk: (order: LaterOrder) => void,
    onLost?: () => void,
  ) {
    const { HOSPITAL_ID, C_REG_ID, PATIENT_ID } = record
    const params = { HOSPITAL_ID, C_REG_ID, PATIENT_ID, ...card }
    this.order('pay', record, REGISTRATION, 'afterRegist2FeeActionC', params, onOk, onLost)
  }
  queryClientinfo(query: Omit<CardQuery, 'isAppoint'>, onCards: (cards: AppointCardList) => void) {
    queryCards(this.http, { ...query, isAppoint: 0 }, onCards)
  }

  private ask<T>(url: string, op: string, params: object, onOk: (data: T) => void, onLost?: () => void) {
    this.http.connect<T>({
      url,
      params: { op, ...params },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onOk(data),
      onError: onLost,
    })
  }

  private order(
    deed: Deed,
    record: AppointRegistRecord,
    url: string,
    op: string,
    params: object,
    onOk: (order: LaterOrder) => void,
    onLost?: () => void,
  ) {
    void this.turns.start(deed, record, () => this.ask<LaterOrder>(url, op, params, onOk, onLost), onLost)
  }

  /** Shows what the server says to it. */
  private giveUp(
    record: AppointRegistRecord,
    url: string,
    op: string,
    params: object,
    onOk: () => void,
    onLost?: () => void,
  ) {
    const send = () =>
      this.http.connect({
        url,
        params: { op, ...params },
        refusal: 'TOAST',
        onSuccess: ({ message }) => {
          this.ledger.end(record, 'dropped')
          if (message) this.message.broadcast({ content: message })
          onOk()
        },
        onError: onLost,
      })
    void this.turns.start('cancel', record, send, onLost)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentRegistDetilService: AppointmentRegistDetilService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.appointment_regist_detil.service')
  .type('service')
  .name('AppointmentRegistDetilService')
  .params(['HttpServiceBus', 'VumoMessageService', 'BookingTurns', 'PaymentLedger'])
  .action((...services) => new AppointmentRegistDetilService(...services))
  .build()
