/*
 * Shows the refunds of one hospital and opens what belongs to each: its progress, the form for
 * another account, or the bill or booking that was paid for. One class serves two states, and the
 * state decides which refunds are asked for. The list loads through MyRefundService and again on
 * each return to the screen, and the links pass the hospital on so that the next screen asks the
 * same one.
 */
import type { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { Question } from '@/common/owner'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import type { Opened } from '@/screen_framework/states'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { ClinicPaidMessageService } from '../clinic_payment/ClinicPaidMessageService'
import { MyRefundService } from './MyRefundService'
import type { RefundEntry } from './refunds'

/** The account's refunds, those under way or those of the past. */
export class RefundListScreen extends Scope {
  readonly refunds: LoadedList<RefundEntry>
  private readonly opened: Opened['my_refund']
  isPulled = false

  constructor(
    readonly state: 'my_refund' | 'refund_history',
    private readonly router: Router,
    service: MyRefundService,
    private readonly bills: ClinicPaidMessageService,
    listeners: VumoListenerRegister,
    private readonly current: Current,
  ) {
    super()
    this.opened = router.opened(state)
    // hospitalId is read inside the loader, at each load, so without a messageHospital a reload
    // follows a change of the current hospital.
    this.refunds = new LoadedList(
      'person',
      (onReply, onError) =>
        service.getMyRefundInfo(state === 'refund_history', onReply, onError, this.hospitalId),
      { question: new Question(this.opened, 'opened') },
    )
    // Coming back loads anew, since an account sent from 'refund_apply' may have changed an entry.
    listeners.regist({ when: 'ENTER', direction: 'back', action: () => this.refunds.load() })
  }

  /** Whose refunds these are. */
  get hospitalId() {
    return this.opened.messageHospital || this.current.hospital.id
  }

  doRefresh() {
    this.isPulled = false
    this.refunds.load()
  }
  toHistory() {
    this.router.go('refund_history', { messageHospital: this.hospitalId })
  }

  goRefundDetail(refund: RefundEntry) {
    const { MODEL_CODE, RETURN_ID, REFUND_TRADE_NO, OUT_TRADE_NO, RETURN_BALANCE } = refund
    const HOSPITAL_ID = refund.HOSPITAL_ID ?? this.hospitalId
    // '02' opens the screen for several rows, with a flag that makes loadDetail ignore serial
    // numbers; the other codes open the one for a single record.
    if (MODEL_CODE === '02')
      this.router.go('refund_detail', {
        params: {
          flag: 'myRefund',
          ...{ HOSPITAL_ID, RETURN_ID, REFUND_TRADE_NO, OUT_TRADE_NO, refundSum: RETURN_BALANCE },
        },
      })
    else this.router.go('refund_detail_new', { HOSPITAL_ID, REFUND_TRADE_NO, OUT_TRADE_NO })
  }
  goApplyRefund(refund: RefundEntry) {
    // The entry is spread last, so its own HOSPITAL_ID wins over that of the list.
    this.router.go('refund_apply', { applyInfo: { HOSPITAL_ID: String(this.hospitalId), ...refund } })
  }

  /** What was paid for can be seen. */
  hasDetail({ MODEL_CODE = '', STATUS, KEY }: RefundEntry) {
    // All three must hold: an entry '06' has no detail even with a KEY, nor has an '01' with
    // STATUS 10.
    return !!KEY && !isCode(STATUS, 10) && ['01', '02', '03', '05'].includes(MODEL_CODE)
  }
  goForDetail({ MODEL_CODE, KEY, HOSPITAL_ID }: RefundEntry) {
    // A clinic bill is found by its order number through the bill service; for the other codes KEY
    // is the id of a booking.
    if (MODEL_CODE === '02') return this.bills.getPaidList({ PLACE: '1', ORDER_NO: KEY, HOSPITAL_ID })
    this.router.go('appointment_regist_detil', {
      RECORD: { REG_ID: KEY, HOSPITAL_ID },
      ROUTE_STATE: this.state,
    })
  }
}
