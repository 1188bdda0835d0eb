import { Countdown } from '@/common/Countdown'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import '@/common/Current'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { patientOf } from '../../payment/pay_order'
import { describeGrab, type RushDetail } from './rush_record'
import { RushRecordScreen } from './RushRecordScreen'

const STATE = 'waiting_for_payment_detail'

/** An automatic grab that begins once its prepayment is there. */
export class WaitingForPaymentDetailController extends RushRecordScreen {
  readonly payTime = new Countdown()

  constructor() {
    super(STATE)
  }

  protected follow({ PAY_TIME }: RushDetail) {
    this.payTime.stop()
    const seconds = parseInt(String(PAY_TIME), 10)
    if (seconds > 0 && this.$isShown) this.payTime.start(seconds, () => this.load())
  }
  protected leave() {
    super.leave()
    this.payTime.stop()
  }

  goToPay() {
    const { record, payTime } = this
    if (!payTime.left) return
    const text = textsOf(STATE)
    this.router.go('payOrder', {
      payData: {
        kind: 'grab',
        patient: patientOf(record),
        hospitalID: record.HOSPITAL_ID ?? injector.get('Current').hospital.id,
        about: describeGrab(record),
        TRADE_NO: record.RUSH_TRADE_ORDER_NO,
        APPOINT_SUCCESS_PAY: 1,
        REMAIN_SECONDS: payTime.left,
        isShow: '0',
        IS_OPEN_BALANCE: 'fail',
        CARD_NO: record.CARD_NO,
        CARD_TYPE: record.CARD_TYPE,
        MARK_DESC: this.opened.DOCTOR_INFO?.CLINIC_LABEL || text('markDesc', '挂号费'),
        MARK_DETAIL: text('markDetail', '抢号预交金'),
        ROUTER: STATE,
        AMOUNT: record.ADVANCE_AMOUNT,
      },
      DOCTOR_INFO: this.opened.DOCTOR_INFO,
    })
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.waiting_for_payment_detail.controller')
  .type('controller')
  .name('WaitingForPaymentDetailController')
  .action(() => new WaitingForPaymentDetailController())
  .build()
