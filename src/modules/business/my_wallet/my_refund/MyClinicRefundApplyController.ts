/*
 * Lets the user pick items of a paid bill and applies for their refund. The rows come with the
 * opening of the screen; `chosen` is a part of them, from which both the sum and the request are
 * taken. After a question the application goes to `MyRefundService`, and the way leads on to the
 * refund's detail or, when no result came, back to the bill.
 */
import { isCode } from '@/common/flags'
import { money, sumOf } from '@/common/money'
import type { Code } from '@/common/records'
import { openedFor } from '@/common/owner'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { MyRefundService } from './MyRefundService'
import type { RefundApplyRow } from './refunds'

/** Which items of a paid bill are to be paid back. */
export class MyClinicRefundApplyController extends Scope {
  readonly rows: RefundApplyRow[]
  readonly isOwn: () => boolean
  chosen: RefundApplyRow[] = []
  private readonly hospitalId?: Code
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly service: MyRefundService,
    private readonly message: VumoMessageService,
  ) {
    super()
    const opened = router.opened('clinic_refund_apply')
    const { refundInformation, HOSPITAL_ID } = opened
    this.isOwn = openedFor('account', opened)
    this.rows = refundInformation?.rows ?? []
    this.hospitalId = HOSPITAL_ID
    // A single item is chosen in advance. It goes through `isChecked`, so one that may not be
    // chosen stays out; `rows` has to be set by then.
    if (this.rows.length === 1) this.isChecked(this.rows[0])
  }

  mayChoose({ CHECK_FLAG }: RefundApplyRow) {
    return isCode(CHECK_FLAG, 0)
  }
  get isButtonGrey() {
    return !this.rows.some((row) => this.mayChoose(row))
  }
  get sum() {
    return sumOf(this.chosen.map(({ APPLY_MONEY }) => APPLY_MONEY))
  }

  /**
   * Switches one row and keeps the others. With rows A, B, C and C chosen, tapping A gives A and
   * C: for A `false !== true` lets it in, for B `false !== false` leaves it out, for C `true !==
   * false` keeps it. Rows are compared as objects, so a copy of a row would change nothing.
   */
  isChecked(row: RefundApplyRow) {
    if (!this.mayChoose(row)) return
    // In the order of the list.
    this.chosen = this.rows.filter((other) => this.chosen.includes(other) !== (other === row))
  }

  refundErrorInfo({ ERROR_MESSAGE }: RefundApplyRow) {
    this.message.message({ title: textsOf('commonText')('noticeMsg', '提示'), content: ERROR_MESSAGE })
  }

  refundSubmitBtn() {
    // Each switch puts a new array into `chosen`, so this one stays as it was when the question
    // was put, and the request matches the sum shown in it.
    const { chosen } = this
    // Also true for an empty list, so from here on there is a first row to read from.
    if (this.isButtonGrey) return
    const text = textsOf('refund_apply')
    const [first] = this.rows
    if (!chosen.length)
      return this.message.broadcast({ content: text('chooseTip', '请选择退款项进行退款！') })
    // These describe the bill as a whole and are read from the first row, whether or not it is
    // chosen.
    const { REC_MASTER_ID, OUT_TRADE_NO, PAYMENT_TYPE } = first
    const HOSPITAL_ID = this.hospitalId
    // The application is done with: back leads from the refund to the bill.
    const follow = () => {
      this.router.makeBehindCurrent()
      this.router.go('refund_detail', {
        params: {
          flag: 'clinicRefund',
          ...{ HOSPITAL_ID, REC_MASTER_ID, OUT_TRADE_NO, PAYTYPE_FLAG: PAYMENT_TYPE },
        },
      })
    }
    // The bill knows whether the application has arrived.
    const lookAgain = () => {
      // Without a result the application may still have arrived, so the message speaks of no
      // failure and points to the bill's state.
      this.router.back()
      this.message.broadcast({ content: text('lost', '没有收到结果，请查看账单的退费状态') })
    }
    // With `||` an empty tip, and not just a missing one, gives way to the default question.
    this.message.confirm({
      about: money(this.sum),
      content: text('msg', first.PAYMENT_REFUND_TIPS || '是否提交退款申请？'),
      okText: text('submit', '申请退款'),
      onSelect: (isOk) =>
        isOk &&
        this.sending.start(() =>
          this.service.confirmRefundApply(
            follow,
            lookAgain,
            { HOSPITAL_ID, OUT_TRADE_NO, REC_MASTER_ID },
            chosen,
          ),
        ),
    })
  }
}

VumoModule()
  .group('vumo.helvaran.myClinicRefundApply.controller')
  .type('controller')
  .name('MyClinicRefundApplyController')
  .params(['Router', 'MyRefundService', 'VumoMessageService'])
  .action((...services) => new MyClinicRefundApplyController(...services))
  .build()
