import { followPerson } from '@/common/follow_person'
import { exact, money } from '@/common/money'
import { openedQuestion } from '@/common/owner'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CardRefunds } from './CardRefunds'
import { PatientCardRefundService, type RefundableInfo } from './PatientCardRefundService'

/** Asks for the money on a card. */
export class PatientCardRefundController extends Scope {
  private readonly opened: { rechargeInfo?: RefundableInfo }
  readonly refunds: CardRefunds
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly service: PatientCardRefundService,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.opened = router.opened('patient_card_refund')
    const found = openedQuestion(this.opened, ['rechargeInfo'])
    found.forgetOthers()
    followPerson({ forget: () => found.forgetOthers() })
    this.refunds = new CardRefunds(service, router, message)
  }

  get info() {
    return this.opened.rechargeInfo
  }
  private get hasMoney() {
    return !!exact(this.info?.TOTAL_AMOUNT)?.gt(0)
  }
  /** There is nothing to pay back. */
  get isViewRefund() {
    return !this.hasMoney || (!this.info?.REFUND_ARRAY && !this.info?.OTHER_REFUND)
  }
  /** None of it can be paid back from here. */
  get isGrey() {
    return !this.hasMoney || !this.info?.REFUND_ARRAY
  }

  refundSubmitBtn() {
    const { info } = this
    if (!info || this.isGrey) return
    const text = textsOf('patient_card_recharge')
    const showRefund = () => this.router.go('patient_card_records', { fromApplyRefund: true })
    this.message.confirm({
      title: text('msgTitle', '提示'),
      about: `${money(info.TOTAL_AMOUNT)} ${info.CARD_NO ?? ''}`,
      content: text('confirmMessage', '确定申请退费？'),
      okText: text('yes', '确定'),
      cancelText: text('no', '取消'),
      onSelect: (isOk) =>
        isOk && this.sending.start(() => this.service.applyPatientCardRefund(showRefund, info)),
    })
  }
  queryRefund() {
    this.router.go('card_refund')
  }
  noticeMessage() {
    const text = textsOf('patient_card_refund')
    this.message.message({
      title: text('noticeMessage', '温馨提示'),
      content: text(
        'content',
        '岚禾退款金额不能大于您在岚禾的充值金额，退款将退还到您之前的充值账号中，您可通过退款记录查询详细的退款信息。',
      ),
      okText: textsOf('commonText')('iknowMsg', '我知道了'),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.patient_card_refund.controller')
  .type('controller')
  .name('PatientCardRefundController')
  .params(['Router', 'PatientCardRefundService', 'VumoMessageService'])
  .action((...services) => new PatientCardRefundController(...services))
  .build()
