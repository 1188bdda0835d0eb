import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { parsed } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { RefundInformation } from '../my_refund/refunds'
import type { PaidBill, PaidInfo } from './bills'
import { PAYMENT } from './ToPayService'

interface OnPaid {
  onBill(bill: PaidInfo): void
  /** One order may stand for several bills. */
  onSeveral(bills: PaidInfo[]): void
  onNone(text?: string): void
  onError?(): void
}

/** A paid bill, and what can be done with it. */
export class PaidRecordService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  loadPaidRecord(bill: PaidBill, { onBill, onSeveral, onNone, onError }: OnPaid) {
    const { PLACE, ORDER_NO, REC_MASTER_ID, PAY_TIME, EXTRA_KEY, isLargeChannel } = bill
    // The list of large payments is asked once; afterwards the bill is one like any other.
    bill.isLargeChannel = false
    this.http.connect<{ total?: Code; rows?: PaidInfo[] } | null>({
      url: PAYMENT,
      params: {
        op: isLargeChannel ? 'queryLargeChannelPayDetail' : 'queryPayDetail',
        hospitalID: bill.HOSPITAL_ID ?? this.current.hospital.id,
        ...{ PLACE, ORDER_NO, REC_MASTER_ID, PAY_TIME, EXTRA_KEY },
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        const rows = (success && data?.rows) || []
        if (rows.length > 1) onSeveral(rows)
        else if (rows[0]) onBill(rows[0])
        else onNone(message)
      },
      onError,
    })
  }

  /** Whether patients say what they were given, and what they are told about it. */
  isPermitAddConfirm(
    onReply: (isPermitted: boolean, tip?: string) => void,
    hospitalId = this.current.hospital.id,
  ) {
    this.http.connect<unknown, { confirmResult?: Code; tipText?: string }>({
      url: PAYMENT,
      params: { op: 'querySysParamsPermitConfirm', hospitalId },
      showLoading: false,
      onSuccess: ({ confirmResult, tipText }) => onReply(isCode(confirmResult, 1), tipText),
    })
  }
  updatePaidRecordConfirm({ HOSPITAL_ID }: PaidInfo, ids: string[], onLost: () => void) {
    this.http.connect({
      url: PAYMENT,
      params: {
        op: 'updatePaidRecordConfirm',
        hospitalID: HOSPITAL_ID || this.current.hospital.id,
        para: JSON.stringify(ids),
      },
      showLoading: false,
      refusal: 'TOAST',
      onRefused: onLost,
      onError: onLost,
    })
  }

  /** What of the bill can be paid back. */
  refundApply(onReply: (information: RefundInformation) => void, { REC_MASTER_ID, HOSPITAL_ID }: PaidInfo) {
    this.http.connect<RefundInformation | null>({
      url: PAYMENT,
      params: {
        op: 'queryApplyInfo',
        REC_MASTER_ID,
        hospitalID: HOSPITAL_ID || this.current.hospital.id,
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) =>
        onReply({
          ...data,
          rows: (data?.rows ?? []).map((row) => ({ ...row, DETAILS: parsed(row.DETAILS) ?? undefined })),
        }),
    })
  }

  deleteClinicPaid(onOk: () => void, PAY_ID?: string, ADD_KEY?: string) {
    this.http.connect({
      url: PAYMENT,
      params: { op: 'hiddenPayHisByPrimaryKey', PAY_ID, ADD_KEY },
      refusal: 'TOAST',
      onSuccess: onOk,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PaidRecordService: PaidRecordService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.paidRecord.service')
  .type('service')
  .name('PaidRecordService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new PaidRecordService(...services))
  .build()
