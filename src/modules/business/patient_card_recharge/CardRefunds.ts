import { isCode } from '@/common/flags'
import { LoadedList } from '@/common/LoadedRecord'
import { escapeMarkup, textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import type { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import type {
  CardRefundItem,
  CardRefundRecordRow,
  PatientCardRefundService,
} from './PatientCardRefundService'

/** The refunds of visit cards as several screens show them. */
export class CardRefunds extends Live {
  readonly rows: LoadedList<CardRefundRecordRow>

  constructor(
    service: PatientCardRefundService,
    private readonly router: Router,
    private readonly message: VumoMessageService,
  ) {
    super()
    this.rows = new LoadedList('person', (onReply, onError) => service.getRefund(onReply, onError), {
      empty: textsOf('patient_card_records')('noRefund', '暂无退费记录'),
    })
  }

  showDetail({ OUT_TRADE_NO }: CardRefundRecordRow, { REFUND_SERIAL_NO, IS_OPEN }: CardRefundItem) {
    if (isCode(IS_OPEN, 1)) this.router.go('refund_detail', { params: { OUT_TRADE_NO, REFUND_SERIAL_NO } })
  }
  alertFailue(reason?: string) {
    if (!reason) return
    const text = textsOf('patient_card_records')
    this.message.message({
      title: text('noticeMessage', '失败原因'),
      content: text('message', escapeMarkup(reason)),
      okText: textsOf('commonText')('iknowMsg', '我知道了'),
    })
  }
}
