import { isCode } from '@/common/flags'
import { money } from '@/common/money'
import { leaveScreen, onBack } from '@/common/navigation'
import { openedQuestion } from '@/common/owner'
import { PagedRows } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { statusOf } from '@/common/status'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { RecordOf } from '@/screen_framework/states'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { OfPatient } from '../payment/after_payment'
import type { PayOrder } from '../payment/pay_order'
import { CardRefunds } from './CardRefunds'
import { PatientCardRecordsService, type RechargeRecordRow } from './PatientCardRecordsService'
import { PatientCardRefundService } from './PatientCardRefundService'

declare module '@/screen_framework/states' {
  interface Opened {
    patient_card_records: OfPatient & {
      /** A top-up has just been paid. */
      fromPayOrder?: boolean
      /** 1: those of the regional health card. */
      isHealthCard?: Code
      /** The order that the card was topped up for. */
      lastPayData?: PayOrder
      /** A refund has just been asked for. */
      fromApplyRefund?: boolean
      /** The list that is shown. */
      showHead?: 'recharge' | 'refund'
    }
  }
}

/** The top-ups of a patient's cards, and what was paid back. */
export class PatientCardRecordsController extends Scope {
  readonly opened: RecordOf<'patient_card_records'>
  readonly records: PagedRows<RechargeRecordRow>
  readonly refunds: CardRefunds

  constructor(
    private readonly router: Router,
    private readonly service: PatientCardRecordsService,
    refunds: PatientCardRefundService,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.opened = router.opened('patient_card_records')
    const where = {
      isHealthCard: isCode(this.opened.isHealthCard, 1),
      fromHospital: router.entries.some(
        ({ state, record }) => state.name === 'patient_card_recharge' && record.fromHospital,
      ),
    }
    this.records = new PagedRows(
      'person',
      (page, answer) =>
        service.queryChargeRecord(page, this.records.rows.length, where, answer, this.opened.patient),
      { question: openedQuestion(this.opened, ['patient']) },
    )
    this.refunds = new CardRefunds(refunds, router, message)
    onBack(() => this.goBack())
  }

  get showHead() {
    const { showHead, fromApplyRefund } = this.opened
    return showHead ?? (fromApplyRefund ? 'refund' : 'recharge')
  }
  /** It stays with the entry of the history: back from a detail the same list is shown. */
  set showHead(name) {
    this.opened.showHead = name
  }
  /** After a payment or an application only what it led to is shown. */
  get hasTabs() {
    const { fromPayOrder, isHealthCard, fromApplyRefund } = this.opened
    return !fromPayOrder && !isCode(isHealthCard, 1) && !fromApplyRefund
  }

  /** Some of it may have gone back. */
  mayBeRefunded({ ERROR_MSG, STATUS }: RechargeRecordRow) {
    return [ERROR_MSG, STATUS].some((status) => {
      const { tone, text } = statusOf(status)
      return !!text && (tone !== 'success' || text.includes('退'))
    })
  }
  goRefundDetail({ OUT_TRADE_NO }: RechargeRecordRow) {
    this.router.go('refund_detail_new', { OUT_TRADE_NO })
  }
  delCardRechargeRecords({ PATD_ID, AMOUNT, PAY_TIME }: RechargeRecordRow) {
    const common = textsOf('commonText')
    this.message.confirm({
      title: common('msgTitle', '消息'),
      about: `${money(AMOUNT)} ${PAY_TIME ?? ''}`,
      content: textsOf('patient_card_records')('delConfirm', '请确认是否删除该条记录？'),
      okText: common('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) =>
        isOk && this.service.delCardRechargeRecords(() => this.records.load(), PATD_ID, this.opened.patient),
    })
  }

  private goBack() {
    const { fromPayOrder, isHealthCard, fromApplyRefund } = this.opened
    const { router } = this
    if (fromPayOrder && isCode(isHealthCard, 1)) return void router.returnTo('healthCard')
    // Before the payment and its form: the top-up, or the order that the card was topped up for.
    if (fromPayOrder && router.behind === 'payOrder') return void router.back(3)
    if (fromApplyRefund && router.behind === 'patient_card_refund') return void router.back(2)
    leaveScreen()
  }
}

VumoModule()
  .group('vumo.helvaran.patient_card_records.controller')
  .type('controller')
  .name('PatientCardRecordsController')
  .params(['Router', 'PatientCardRecordsService', 'PatientCardRefundService', 'VumoMessageService'])
  .action((...services) => new PatientCardRecordsController(...services))
  .build()
