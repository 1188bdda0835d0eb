import { HttpServiceBus, isYes, type ConnectOptions } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Attempt, Outcome } from './PaymentChannels'
import { APPOINT, PAY, PAYMENT } from './PayOrderService'
import { kindOf } from './order_kinds'
import {
  convertPayType,
  flagOf,
  forServer,
  FREE_REGISTRATION,
  getPlatformId,
  HEALTH_CARD,
  ownersOf,
  type PayOrder,
  PREPAID_CARD,
  SMALL_CHANGE,
} from './pay_order'

const REGISTER = 'register/action/RegisterActionC.jspx'

/** Slot and time; what was an appointment has them in one. */
const slotOf = (order: PayOrder) =>
  isCode(flagOf(order), 2) ? order.HID : `${order.HID ?? ''}/${order.CLINIC_DURATION ?? ''}`

const recordOf = ({ order, payType }: Attempt) => ({ ...forServer(order), PAY_TYPE: payType })

/** Payments that the hospital platform settles itself: no other app takes part. */
export class InHousePayments {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {}

  pay(attempt: Attempt) {
    const { payType, order } = attempt
    const flag = flagOf(order)
    const isAppointment = isCode(flag, 3)
    if (isCode(payType, SMALL_CHANGE)) return this.smallPay(attempt)
    if (isCode(payType, HEALTH_CARD)) return this.healthCardPay(attempt)
    if (isCode(payType, FREE_REGISTRATION))
      return isAppointment ? this.appointForFree(attempt) : this.registForFree(attempt)
    if (!flag) return this.prePayFee(attempt)
    return isAppointment ? this.appointPrepaidPay(attempt) : this.prepaidPay(attempt)
  }

  /** Nothing is left to pay. */
  registNoAmountPay(attempt: Attempt) {
    const { tradeNo, payType } = attempt
    return this.settle(attempt, {
      url: PAYMENT,
      params: { op: 'registNoAmountPay', TRADE_ORDER_NO: tradeNo, PAY_TYPE: payType },
    })
  }

  private prePayFee(attempt: Attempt) {
    const { order, tradeNo, payType } = attempt
    return this.settle(attempt, {
      url: PAYMENT,
      params: {
        op: 'prePayFee',
        TRADE_NO: tradeNo,
        PAY_TYPE: payType,
        PRESC_ATTR: order.PRESC_ATTR,
        ITEM_CLASS: order.ITEM_CLASS,
        ...this.proof(attempt),
      },
    })
  }

  private async appointPrepaidPay(attempt: Attempt): Promise<Outcome> {
    const { order, tradeNo, params, cardPwd = '' } = attempt
    const needsPassword = isCode(params.APPOINT_NEED_PASSWORD, 1)
    if (needsPassword && !cardPwd.trim()) {
      const content = this.i18n.get('payOrder.cardPwd', '请输入就诊卡密码')
      this.message.broadcast({ content, duration: 2000, field: 'cardPwd' })
      return 'failed'
    }
    return this.settleBooking(attempt, {
      url: APPOINT,
      type: 'POST',
      params: {
        op: 'AppointPrepaiedPayActionC',
        HID: order.HID,
        TRADE_NO: tradeNo,
        postdata: recordOf(attempt),
        PAY_TYPE: PREPAID_CARD,
        ...this.proof(attempt),
        CARD_PWD: needsPassword ? cardPwd : undefined,
      },
    })
  }

  private prepaidPay(attempt: Attempt) {
    const { order, tradeNo } = attempt
    return this.settleBooking(attempt, {
      url: REGISTER,
      type: 'POST',
      params: {
        op: 'prepaiedPayActionC',
        HID: slotOf(order),
        TRADE_NO: tradeNo,
        postdata: recordOf(attempt),
        PAY_TYPE: PREPAID_CARD,
        ...this.proof(attempt),
      },
    })
  }

  private appointForFree(attempt: Attempt) {
    const { order, tradeNo } = attempt
    return this.settleBooking(attempt, {
      url: APPOINT,
      params: {
        op: 'appointForFreeActionC',
        // The server wants the time here, under the slot's name.
        HID: order.CLINIC_DURATION,
        TRADE_NO: tradeNo,
        postdata: recordOf(attempt),
        PAY_TYPE: FREE_REGISTRATION,
        ...this.proof(attempt),
      },
    })
  }

  private registForFree(attempt: Attempt) {
    return this.settleBooking(attempt, {
      url: REGISTER,
      params: {
        op: 'registForFreeActionC',
        HID: slotOf(attempt.order),
        TRADE_NO: attempt.tradeNo,
        PAY_TYPE: FREE_REGISTRATION,
        ...this.proof(attempt),
      },
    })
  }

  private smallPay(attempt: Attempt) {
    const { order, tradeNo } = attempt
    return this.settle(attempt, {
      url: PAY,
      params: {
        op: 'changePay',
        TRANS_CODE: '01',
        TRADE_ORDER_NO: tradeNo,
        PAY_TYPE: SMALL_CHANGE,
        BUSINESSPAYTYPE: kindOf(order).business,
      },
    })
  }

  private healthCardPay(attempt: Attempt) {
    const { order, payTypes, payType, tradeNo } = attempt
    return this.settle(attempt, {
      url: PAY,
      params: {
        op: 'healthCardPay',
        TRANS_CODE: '01',
        TRADE_ORDER_NO: tradeNo,
        PAY_TYPE: convertPayType(order, payTypes, payType),
        BUSINESSPAYTYPE: kindOf(order).business,
        HEALTH_CARD_PLATFORM_ID: getPlatformId(payTypes, HEALTH_CARD),
      },
    })
  }

  /** The code sent by SMS and the phone that it went to; the hospital knows its own. */
  private proof({ msgCode, params }: Attempt) {
    const PHONE_NUMBER = isCode(params.phoneFlag, 1) ? '' : this.current.user.PHONE_NUMBER
    return { MSG_CODE: msgCode, PHONE_NUMBER }
  }

  private async settle(
    attempt: Attempt,
    request: ConnectOptions,
    onNo: Outcome = 'failed',
  ): Promise<Outcome> {
    attempt.begin()
    const params = { ...ownersOf(attempt.order), ...request.params }
    const reply = await this.http.request({ ...request, params, refusal: 'TOAST' })
    if (!reply) return 'asked'
    if (isYes(reply)) return 'paid'
    attempt.reason = reply.message
    return isCode(reply.resultCode, '0021501') ? 'failed' : onNo
  }

  /** The hospital keeps no slot for a refused payment. */
  private settleBooking(attempt: Attempt, request: ConnectOptions) {
    return this.settle(attempt, request, 'refused')
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    InHousePayments: InHousePayments
  }
}

VumoModule()
  .group('vumo.helvaran.payOrder.inHouse')
  .type('service')
  .name('InHousePayments')
  .params(['HttpServiceBus', 'Current', 'VumoMessageService', 'VumoI18nService'])
  .action((...services) => new InHousePayments(...services))
  .build()
