import { isCode } from '@/common/flags'
import { underHeadings } from '@/common/headings'
import { money } from '@/common/money'
import { openedQuestion } from '@/common/owner'
import { PagedRows } from '@/common/PagedRows'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type { OfPatient } from '../../payment/after_payment'
import type { Deposit } from './deposits'
import type { PerpaidRecordService } from './PerpaidRecordService'
import '@/app/services/OperationMonitor'

/** The deposits as two screens show them. */
export class DepositList extends Live {
  readonly rows: PagedRows<Deposit>

  constructor(
    private readonly service: PerpaidRecordService,
    private readonly router: Router,
    private readonly message: VumoMessageService,
    /** Whose; those of the current patient without one. */
    readonly opened: OfPatient = {},
  ) {
    super()
    this.rows = new PagedRows(
      'person',
      (page, answer) => service.loadData(page, this.rows.rows, answer, opened.patient),
      { question: openedQuestion(opened, ['patient']) },
    )
  }

  /** Under the months in which they were paid in. */
  get months() {
    return underHeadings(this.rows.rows, ({ month }) => month)
  }
  /** Some can be collected with a code. */
  get isViewCode() {
    return this.rows.rows.some(({ HIS_STATUS, EXTRACT_CODE }) => isCode(HIS_STATUS, 1) && !!EXTRACT_CODE)
  }
  goDetail({ HIS_STATUS, OUT_TRADE_NO }: Deposit) {
    if (isCode(HIS_STATUS, 3)) this.router.go('refund_detail_new', { OUT_TRADE_NO })
  }
  delete({ PRED_ID, AMOUNT, PAY_TIME }: Deposit) {
    const text = textsOf('perpaid_record')
    this.message.confirm({
      title: textsOf('commonText')('msgTitle', '消息'),
      about: `${money(AMOUNT)} ${PAY_TIME ?? ''}`,
      content: text('delTip', '请确认是否删除该条记录？'),
      okText: textsOf('commonText')('delete', '删除'),
      isLoss: true,
      onSelect: (isOk) => {
        if (!isOk) return
        injector.get('OperationMonitor').record('deleteRecord', 'perpaid_record')
        this.service.deleteRecord(() => this.rows.load(), PRED_ID)
      },
    })
  }
}
