import { LoadedList } from '@/common/LoadedRecord'
import { leaveScreen, onBack } from '@/common/navigation'
import { openedQuestion } from '@/common/owner'
import type { CardInfo } from '@/common/records'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { OfPatient } from '../payment/after_payment'
import type { RechargeRecordRow } from '../patient_card_recharge/PatientCardRecordsService'
import { RechargeRecordsService } from './RechargeRecordsService'

declare module '@/screen_framework/states' {
  interface Opened {
    recharge_records: OfPatient & {
      card?: CardInfo
      /** A top-up has just been paid. */
      fromPayOrder?: boolean
    }
  }
}

/** The top-ups of one card at a hospital with an older server. */
export class RechargeRecordsController extends Scope {
  readonly records: LoadedList<RechargeRecordRow>
  /** What the hospital says about them. */
  tip = ''
  isPulled = false

  constructor(
    private readonly router: Router,
    service: RechargeRecordsService,
  ) {
    super()
    const opened = router.opened('recharge_records')
    const { fromPayOrder } = opened
    this.records = new LoadedList(
      'person',
      (onReply, onError) =>
        service.queryChargeRecord(
          (reply) => {
            if (onReply(reply)) this.tip = (reply.success && reply.message) || ''
          },
          onError,
          opened,
        ),
      {
        empty: textsOf('recharge_record')('emptyText', '暂无充值记录'),
        question: openedQuestion(opened, ['card', 'patient']),
        onClear: () => this.closeTip(),
      },
    )
    // Past the payment, to the top-up.
    onBack(() => (fromPayOrder && router.behind === 'payOrder' ? router.back(2) : leaveScreen()))
  }

  refresh() {
    this.isPulled = false
    this.records.load()
  }
  closeTip() {
    this.tip = ''
  }
  goCardBalance() {
    this.router.go('card_balance')
  }
}

VumoModule()
  .group('vumo.helvaran.recharge_records.controller')
  .type('controller')
  .name('RechargeRecordsController')
  .params(['Router', 'RechargeRecordsService'])
  .action((...services) => new RechargeRecordsController(...services))
  .build()
