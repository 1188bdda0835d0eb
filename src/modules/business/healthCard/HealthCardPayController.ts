import { isAmount, money } from '@/common/money'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type {} from '../payment/PayOrderController'
import { PLATFORM } from '../payment/order_kinds'
import { patientOf } from '../payment/pay_order'
import type {} from '../patient_card_recharge/PatientCardRecordsController'
import { type HealthCardItem, HealthCardService } from './HealthCardService'

declare module '@/screen_framework/states' {
  interface Opened {
    healthCardPay: { healthCardItem: HealthCardItem; isOwn: () => boolean }
  }
}

/** How much a regional health card is topped up with. */
export class HealthCardPayController extends Scope {
  readonly opened
  readonly sending = new Sending()
  inputMoney = ''

  constructor(
    private readonly service: HealthCardService,
    private readonly router: Router,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.opened = router.opened('healthCardPay')
  }

  doSubmit() {
    const { healthCardItem: card, isOwn } = this.opened
    const amount = this.inputMoney.trim()
    if (!card || !isOwn?.()) return
    if (!isAmount(amount)) {
      const content = textsOf('healthCardPay')('inputValidMoney', '请输入正确的金额！')
      return this.message.broadcast({ content, field: 'inputMoney' })
    }
    const open = (tradeNo: string) => this.pay(card, amount, tradeNo)
    this.sending.start(() => this.service.healthCardPatientRecharge(card, amount, open))
  }
  private pay(
    { cardNo: CARD_NO, cardType: CARD_TYPE, patientName }: HealthCardItem,
    amount: string,
    TRADE_NO: string,
  ) {
    const patient = patientOf()
    const title = textsOf('healthCardPay')('payTitle', '健康卡充值')
    const payData = {
      kind: 'healthCardTopUp' as const,
      patient,
      about: [patientName || patient.OFTEN_NAME, CARD_NO].filter(Boolean).join(' '),
      ...{ TRADE_NO, CARD_NO, CARD_TYPE },
      MARK_DESC: title,
      MARK_DETAIL: title,
      AMOUNT: money(amount, { sign: '' }),
      hospitalID: PLATFORM,
    }
    this.inputMoney = ''
    this.router.go('payOrder', { payData })
  }

  goToPatientRechargeRecords() {
    this.router.go('patient_card_records', { isHealthCard: 1 })
  }
}

VumoModule()
  .group('vumo.helvaran.healthCardPay.controller')
  .type('controller')
  .name('HealthCardPayController')
  .params(['HealthCardService', 'Router', 'VumoMessageService'])
  .action((...services) => new HealthCardPayController(...services))
  .build()
