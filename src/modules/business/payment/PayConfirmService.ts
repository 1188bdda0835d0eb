import { HttpServiceBus, isYes } from '@/app/HttpServiceBus'
import type { Amount } from '@/common/money'
import { VarnelLoginService } from '@/modules/business/launch/VarnelLoginService'
import { RsaUtilService } from '@/modules/business/login/RsaUtilService'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ownersOf } from './pay_order'
import type { Outcome } from './PaymentChannels'
import { PAY } from './PayOrderService'

/** A card of the partner bank; the wallet has no number and no phone of its own. */
export interface PartnerCard {
  cardNo?: string
  mobile?: string
}

/** What the partner bank's user can pay from. */
export interface PartnerAccount {
  cardList?: PartnerCard[] | null
  /** In the wallet. */
  balance?: Amount
}

/** What the partner bank is asked to pay, and who wants to know how that ended. */
export interface PartnerPayment {
  AMOUNT: string
  /** Whose order it is, and where. */
  owners: ReturnType<typeof ownersOf>
  TRADE_NO: string
  onLeft: (outcome: Outcome) => void
}

/** Payments from a card or the wallet of the partner bank's user. */
export class PayConfirmService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly partner: VarnelLoginService,
    private readonly message: VumoMessageService,
    private readonly rsa: RsaUtilService,
    private readonly i18n: VumoI18nService,
  ) {}

  /** The card's own phone, or that of the partner's user, which only the server can read. */
  private phoneOf({ mobile }: PartnerCard) {
    return mobile || this.rsa.getRsaResult([...(this.partner.phoneNumber ?? '')].reverse().join(''))
  }

  /** Has the code sent; true when it was. */
  async getMsgCode({ owners }: PartnerPayment, card: PartnerCard) {
    const reply = await this.http.request({
      url: `/${PAY}`,
      refusal: 'TOAST',
      params: {
        op: 'sendRegCheckCodeActionC',
        ...owners,
        userNo: this.partner.objectid,
        messageType: '2',
        PHONE_NUMBER: this.phoneOf(card),
        USER_NAME: this.partner.name,
        modId: '10001',
      },
    })
    return isYes(reply)
  }

  /** True when paid, false when refused, null when no answer came. */
  async paySubmit(payment: PartnerPayment, code: string, password: string, card: PartnerCard) {
    const isCard = !!card.mobile
    const reply = await this.http.request<unknown>({
      url: `/${PAY}`,
      params: {
        op: 'tppay',
        ...payment.owners,
        hospitalId: payment.owners.hospitalID,
        userNo: this.partner.objectid,
        totalAmt: payment.AMOUNT,
        out_trade_no: payment.TRADE_NO,
        PHONE_NUMBER: this.phoneOf(card),
        MSG_CODE: code,
        cardAmt: isCard ? payment.AMOUNT : '',
        balanceAmt: isCard ? '' : payment.AMOUNT,
        paySecurt: this.rsa.getRsaResult(password),
        businessType: 'APP',
        payType: isCard ? '01' : '02',
        cardNo: card.cardNo ? this.rsa.getRsaResult(card.cardNo) : '',
        areaCode: '',
      },
    })
    if (!reply || isYes(reply)) return reply && true
    const text = typeof reply.data === 'string' ? reply.data : ''
    this.message.refused(reply, text || this.i18n.get('payConfirm.payFail', '支付失败'))
    return false
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PayConfirmService: PayConfirmService
  }
}

VumoModule()
  .group('vumo.helvaran.payConfirm.service')
  .type('service')
  .name('PayConfirmService')
  .params(['HttpServiceBus', 'VarnelLoginService', 'VumoMessageService', 'RsaUtilService', 'VumoI18nService'])
  .action((...services) => new PayConfirmService(...services))
  .build()
