import { isCode } from '@/common/flags'
import { followPerson } from '@/common/follow_person'
import { LoadedRecord } from '@/common/LoadedRecord'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { ClinicPaidMessageService } from '../clinic_payment/ClinicPaidMessageService'
import { MyRefundService } from './MyRefundService'
import type { RefundEntry } from './refunds'

/** The account's refunds, those under way or those of the past. */
export class RefundListScreen extends Scope {
  readonly refunds: LoadedRecord<RefundEntry[]>
  isPulled = false

  constructor(
    readonly state: 'my_refund' | 'refund_history',
    private readonly router: Router,
    service: MyRefundService,
    private readonly bills: ClinicPaidMessageService,
    listeners: VumoListenerRegister,
  ) {
    super()
    const { messageHospital } = router.opened('refund_history')
    this.refunds = new LoadedRecord('todo', (onReply, onError) =>
      service.getMyRefundInfo(state === 'refund_history', onReply, onError, messageHospital),
    )
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.refunds.load() })
    followPerson(this, { forget: () => this.refunds.clear(), load: () => this.refunds.load() })
  }

  doRefresh() {
    this.isPulled = false
    this.refunds.load()
  }
  toHistory() {
    this.router.go('refund_history')
  }

  goRefundDetail({ MODEL_CODE, RETURN_ID, REFUND_TRADE_NO, OUT_TRADE_NO, RETURN_BALANCE }: RefundEntry) {
    if (MODEL_CODE === '02')
      this.router.go('refund_detail', {
        params: {
          flag: 'myRefund',
          ...{ RETURN_ID, REFUND_TRADE_NO, OUT_TRADE_NO, refundSum: RETURN_BALANCE },
        },
      })
    else this.router.go('refund_detail_new', { REFUND_TRADE_NO, OUT_TRADE_NO })
  }
  goApplyRefund(applyInfo: RefundEntry) {
    this.router.go('refund_apply', { applyInfo })
  }

  /** What was paid for can be seen. */
  hasDetail({ MODEL_CODE = '', STATUS, KEY }: RefundEntry) {
    return !!KEY && !isCode(STATUS, 10) && ['01', '02', '03', '05'].includes(MODEL_CODE)
  }
  goForDetail({ MODEL_CODE, KEY, HOSPITAL_ID }: RefundEntry) {
    if (MODEL_CODE === '02') return this.bills.getPaidList({ PLACE: '1', ORDER_NO: KEY, HOSPITAL_ID })
    this.router.go('appointment_regist_detil', {
      RECORD: { REG_ID: KEY, HOSPITAL_ID },
      ROUTE_STATE: this.state,
    })
  }
}
