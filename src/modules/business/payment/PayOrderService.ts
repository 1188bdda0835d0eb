import { HttpServiceBus, isYes } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { CodeReply } from '@/common/Countdown'
import { Current } from '@/common/Current'
import { isCode, isOn } from '@/common/flags'
import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import { listIn } from '@/common/text'
import { Md5UtilService } from '@/modules/business/login/Md5UtilService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { AppointRegistRecord } from '../appointment/booked_record'
import type { BegunTrade, OrderTrace } from './PaymentLedger'
import { kindOf } from './order_kinds'
import {
  flagOf,
  forServer,
  FREE_REGISTRATION,
  ownersOf,
  payImage,
  type PayOrder,
  type PayTypeEntry,
  PREPAID_CARD,
} from './pay_order'

export const PAYMENT = 'payment/action/PaymentActionC.jspx'
export const PAY = 'apppay/action/PayActionC.jspx'
export const APPOINT = 'appoint/action/AppointActionC.jspx'
const INSURANCE = 'medicalSecurity/action/MedicalSecurityActionC.jspx'

/** Its trades count as paid only by the codes 1 and 3. */
const TERMINAL = 12

interface Offer {
  /** A list, mostly as JSON text. */
  payStyle?: Omit<PayTypeEntry, 'IMAGE'>[] | string
  changePay?: Amount
  paymentPrompt?: string
  paymentExplain?: string
  IS_ENABLE_AUTO_SKIP_PAY_PAGE?: Code
}

/** How an order may be paid. */
export interface PayOffer {
  payTypes: PayTypeEntry[]
  /** What the patient has in small change. */
  changePay?: Amount
  /** To be agreed to first. */
  prompt: string
  explanation: string
  /** The first pay type starts by itself. */
  skipsChoice: boolean
}

/** What a hospital asks for with a payment. */
export interface PayParams {
  /** "1": paying with the prepaid card, or with the free-registration benefit, takes a code sent by SMS. */
  prefee?: Code
  VerifyMsgForFree?: Code
  /** "1": it goes to the phone that the hospital knows of. */
  phoneFlag?: Code
  registExplain?: string
  /** "1": the prepaid card has a password. */
  APPOINT_NEED_PASSWORD?: Code
}

export interface CardBalance {
  HOSPITAL_NAME?: string
  PATIENT_ID?: string
  PATIENT_NAME?: string
  REST_AMOUNT?: Amount
  ID_NO?: string
  CARD_NO?: string
  /** 1: it can be topped up. */
  SHOW_REST?: Code
  /** "2": it cannot pay this amount. */
  IS_ABLE_PAY?: Code
}

/** "open": nobody can tell yet. */
export type TradeStatus = 'paid' | 'unpaid' | 'open'

/** What the server knows of an order and does with it. */
export class PayOrderService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly md5: Md5UtilService,
    private readonly i18n: VumoI18nService,
  ) {}

  /** The pay types that the server offers and the app knows. */
  bindPayType(
    order: PayOrder,
    isHealthCard: boolean,
    onReply: (reply: ServerResult<PayOffer | null>) => void,
    onError: () => void,
  ) {
    const isOnlineClinic = isCode(order.FEE_TYPE, 1)
    this.http.connect<Offer | null>({
      ...(isOnlineClinic ? this.onlineClinicOffer(order) : this.usualOffer(order, isHealthCard)),
      showLoading: false,
      onSuccess: (reply) => {
        const offer = reply.data ?? {}
        // Which ones there are can't be read: another try may tell.
        if (isOn(reply.success) && offer.payStyle && !listIn(offer.payStyle)) return onError()
        const isForPatients = isOnlineClinic || reply.alertType === 'ALERT'
        onReply({
          ...reply,
          success: isOn(reply.success),
          message: isForPatients ? reply.message : undefined,
          data: {
            payTypes: this.offered(order, offer),
            changePay: offer.changePay,
            prompt: isOnlineClinic ? '' : (offer.paymentPrompt ?? ''),
            explanation: isOnlineClinic ? '' : (offer.paymentExplain ?? ''),
            skipsChoice: !isOnlineClinic && isCode(offer.IS_ENABLE_AUTO_SKIP_PAY_PAGE, 1),
          },
        })
      },
      onError,
    })
  }

  private onlineClinicOffer(order: PayOrder) {
    const params = {
      op: 'getPayMethodForSuffCircle',
      ...ownersOf(order),
      hospitalId: order.hospitalID,
      modeCode: '10',
      orderNo: order.TRADE_NO,
    }
    return { url: `/${PAYMENT}`, params }
  }

  private usualOffer(order: PayOrder, isHealthCard: boolean) {
    const isBooking = !!flagOf(order)
    const { PRE_PAY_MARK, VUMO_HOSPITAL } = forServer(order)
    const params = {
      op: 'getPaymentMethod',
      ...ownersOf(order),
      publicServiceType: this.current.serviceType,
      userSource: this.current.userSource,
      // Of a booking the server knows the card: it only wants to know of one without.
      CARD_NO: !isBooking ? order.CARD_NO : order.CARD_NO === '' ? -1 : '',
      CARD_TYPE: order.CARD_TYPE,
      IS_SHOW: order.isShow,
      BUSINESSPAYTYPE: kindOf(order).business,
      MASTER_ID: order.MASTER_ID,
      TRADE_NO: order.TRADE_NO,
      PRE_PAY_MARK,
      VUMO_HOSPITAL,
      IS_ELECTRONIC_HEALTH_CARD: isHealthCard ? 1 : 0,
    }
    return { url: PAYMENT, params }
  }

  private offered(order: PayOrder, { payStyle }: Offer): PayTypeEntry[] {
    const listed = listIn(payStyle)
    const types = isCode(order.isShow, 1)
      ? [{ ITEM_VALUE: FREE_REGISTRATION, ITEM_NAME: this.i18n.get('payOrder.rebate', '免挂号费') }]
      : Array.isArray(listed)
        ? listed
        : []
    return types.flatMap((type) => {
      const IMAGE = payImage(type.ITEM_VALUE)
      const isItself = kindOf(order).topsUp === 'card' && isCode(type.ITEM_VALUE, PREPAID_CARD)
      return IMAGE === '0' || isItself ? [] : [{ ...type, IMAGE }]
    })
  }

  /** What the order's hospital asks for; nothing when it refuses to say, null when there is no answer. */
  async loadParams(order: PayOrder): Promise<PayParams | null> {
    const reply = await this.http.request<PayParams | undefined>({
      url: 'hospitalInform/action/HospitalinforActionC.jspx',
      params: {
        op: 'queryHospitalParam',
        ...ownersOf(order),
        hospitalId: order.hospitalID,
        paramName: 'prefee,phoneFlag,registExplain,VerifyMsgForFree,APPOINT_NEED_PASSWORD',
      },
      showLoading: false,
    })
    return reply && ((isOn(reply.success) && reply.data) || {})
  }

  /** Of the order's visit card, and whether it can pay so much. */
  async getCardBalance(order: PayOrder, amount: Amount): Promise<CardBalance | null> {
    const reply = await this.http.request<CardBalance | null>({
      url: '/patientRecharge/action/PatientRechargeActionC.jspx',
      params: {
        op: 'checkPatientRecharge',
        ...ownersOf(order),
        INPUT_NAME: order.patient.OFTEN_NAME,
        PAY_AMOUNT: amount,
        CARD_NO: order.CARD_NO,
      },
      showLoading: false,
    })
    return isYes(reply) ? reply.data : null
  }

  /** Has the code sent that the prepaid card or the free registration takes; null when none was. */
  async getValiteCode(order: PayOrder, payType: Code, { phoneFlag }: PayParams): Promise<CodeReply | null> {
    const isToHospitalsPhone = isCode(phoneFlag, 1) && isCode(payType, PREPAID_CARD)
    const reply = await this.http.request<CodeReply | null>({
      url: 'messagepush/action/MessageCheckActionC.jspx',
      refusal: 'TOAST',
      params: {
        op: 'sendRegCheckCodeActionC',
        ...ownersOf(order),
        hospitalId: order.hospitalID,
        userId: this.current.user.USER_ID,
        modId: '10001',
        patientId: order.patient.PATIENT_ID,
        userVsId: order.patient.USER_VS_ID,
        messageBusinessType: '1',
        messageType: isToHospitalsPhone ? '5' : '1',
        cardNo: isToHospitalsPhone ? order.CARD_NO : '',
      },
    })
    return isYes(reply) ? reply.data : null
  }

  /** Has the medical insurance send its code. */
  async getMdValiteCode(order: PayOrder) {
    const reply = await this.http.request({
      url: INSURANCE,
      refusal: 'TOAST',
      params: {
        op: 'getMessageCodeRequest',
        ...ownersOf(order),
        HOSPITAL_ID: order.hospitalID,
        TRADE_NO: order.TRADE_NO,
        SERIAL_NO: order.SERIAL_NO,
        BUSINESS_TYPE: '4003',
      },
    })
    return isYes(reply)
  }

  /** Asks the insurance to pay all. */
  mdNoPatientPay(order: PayOrder, code: string, password: string) {
    const { ID_NO, OFTEN_NAME } = order.patient
    return this.http.request({
      url: INSURANCE,
      refusal: 'TOAST',
      params: {
        op: 'settlementRequest',
        ...ownersOf(order),
        HOSPITAL_ID: order.hospitalID,
        ID_NO,
        OFTEN_NAME,
        TRADE_NO: order.TRADE_NO,
        MSG_CODE: code,
        MS_ONLINE_PASSWORD: this.insuranceDigest(code, password),
      },
    })
  }

  /** Asks for an order of its own for what the insurance leaves to the patient. */
  subPayorder(order: PayOrder, code: string, password: string) {
    const { MARK_DESC, MARK_DETAIL, TRADE_NO, SERIAL_NO, TOTAL } = order
    return this.http.request<unknown, { OUT_TRADE_NO?: string }>({
      url: INSURANCE,
      refusal: 'TOAST',
      params: {
        op: 'ownPayRequest',
        ...ownersOf(order),
        MODEL_HOSPITAL_ID: order.hospitalID,
        details: JSON.stringify(order.DETAILS),
        MARK_DESC,
        MARK_DETAIL,
        AMOUNT: order.PATIENT_PAY_AMOUNT,
        USER_ID: this.current.user.USER_ID,
        TRADE_NO,
        SERIAL_NO,
        TOTAL,
        MS_ONLINE_PASSWORD: this.insuranceDigest(code, password),
        MSG_CODE: code,
        IS_SUB: '1',
      },
    })
  }

  private insuranceDigest(code: string, password: string) {
    return this.md5.md5(`${this.md5.md5(password)}|${code}`)
  }

  /** Reports the patient's share as paid, a second time when the first report got lost; tells whether it was answered. */
  async updateStatus(order: OrderTrace, shareNo: string, isSilent = false) {
    const report = (refusal: 'TOAST' | 'NOTHING') =>
      this.http.request({
        url: INSURANCE,
        refusal,
        // The patient has paid, and would read that it failed.
        errorText: '',
        showLoading: !isSilent,
        params: {
          op: 'ownPaySetStatusRequest',
          ...ownersOf(order),
          TRADE_NO: order.TRADE_NO,
          SERIAL_NO: order.SERIAL_NO,
          TRADE_NO_SUB: shareNo,
        },
      })
    // It may have heard the first one, and refuse to hear it twice.
    return !!((await report(isSilent ? 'NOTHING' : 'TOAST')) ?? (await report('NOTHING')))
  }

  /** Tells the booking's side that somebody is paying; nobody waits for an answer. */
  announce(order: PayOrder) {
    if (!isCode(flagOf(order), 1, 2, 3) || kindOf(order).isAhead) return
    this.http.connect({
      url: APPOINT,
      params: {
        op: 'updatePayStatusByAppRegTypeActionC',
        ...ownersOf(order),
        C_REG_ID: order.C_REG_ID,
        HOSPITAL_ID: order.hospitalID,
      },
      showLoading: false,
    })
  }

  /** What became of a payment. Only a clear answer counts: no refusal, and nothing that is missing. */
  async tradeStatus(
    { hospitalID, patient }: Pick<PayOrder, 'hospitalID' | 'patient'>,
    { tradeNo, payType }: BegunTrade,
  ): Promise<TradeStatus> {
    const at = hospitalID || this.current.hospital.id
    const reply = await this.http.request<{ TRADE_STATUS?: Code } | null>({
      url: PAY,
      params: {
        op: 'payHandle',
        ...ownersOf({ hospitalID: at, patient }),
        hospitalId: at,
        TRADE_NO: tradeNo,
        TRANS_CODE: '05',
      },
      showLoading: false,
    })
    const status = reply?.data?.TRADE_STATUS
    if (!reply || !isOn(reply.success) || isCode(status, '')) return 'open'
    if (isCode(status, 0)) return 'unpaid'
    return isCode(payType, TERMINAL) && !isCode(status, 1, 3) ? 'open' : 'paid'
  }

  /** The booking that waits for its payment, as the hospital has it now; nothing where there is none yet. */
  async bookingOf(order: PayOrder) {
    const { business, isAhead, isHospitals } = kindOf(order)
    const REG_ID = order.REG_ID ?? order.C_REG_ID
    if (business !== 0 || isAhead || isHospitals || !REG_ID) return null
    const reply = await this.http.request<AppointRegistRecord | null>({
      url: APPOINT,
      params: {
        op: 'getAppointRegistDetailParaActionC',
        ...ownersOf(order),
        HOSPITAL_ID: order.hospitalID,
        REG_ID,
      },
      showLoading: false,
    })
    return isYes(reply) ? reply.data : null
  }

  /** Gives up the order of a booking; null when nobody knows whether that worked. */
  cancelPayOrder(order: PayOrder) {
    const { IS_RUSH_RECORD, IS_VIP_APPOINT } = forServer(order)
    return this.http.request({
      url: APPOINT,
      refusal: 'TOAST',
      params: {
        op: 'cancelPayOrder',
        ...ownersOf(order),
        TRADE_ORDER_NO: order.TRADE_NO,
        IS_RUSH_RECORD,
        IS_VIP_APPOINT,
      },
    })
  }

  /** Drops any other order: every answer will do. */
  cleanOrderNo(order: PayOrder) {
    return this.http.request({
      url: PAYMENT,
      params: {
        op: 'cleanOrderNo',
        ...ownersOf(order),
        MOEDL_HOSPITAL_ID: order.hospitalID,
        ORDER_NO: order.TRADE_NO,
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PayOrderService: PayOrderService
  }
}

VumoModule()
  .group('vumo.helvaran.payOrder.service')
  .type('service')
  .name('PayOrderService')
  .params(['HttpServiceBus', 'Current', 'Md5UtilService', 'VumoI18nService'])
  .action((...services) => new PayOrderService(...services))
  .build()
