import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { RECHARGE } from './recharge'

/** What can be paid back from a card. */
export interface RefundableInfo {
  PATIENT_NAME?: string
  CARD_NO?: string
  /** The refund that is asked for. */
  REFUND_SERIAL_NO?: string
  TOTAL_AMOUNT?: Amount
  /** The top-ups that it consists of. */
  REFUND_ARRAY?: { OUT_TRADE_NO?: string; PAY_TIME?: string; AMOUNT?: Amount }[] | null
  /** What can be paid back at the window only. */
  OTHER_REFUND?: string | null
}

/** A refund, and the payments that it goes back to. */
export interface CardRefundRecordRow {
  OUT_TRADE_NO?: string
  CREATE_TIME?: string
  REFUND_AMOUNT?: Amount
  STATUS_NAME?: string
  /** "RED", "GREEN" or "BLACK". */
  DISPLAY_COLOUR?: string
  refundDetailJSONArray?: CardRefundItem[]
}
export interface CardRefundItem {
  REFUND_SERIAL_NO?: string
  /** 1: its progress can be seen. */
  IS_OPEN?: Code
  ERROR_MESSAGE?: string
  REFUND_AMOUNT?: Amount
  STATUS_NAME?: string
  DETAIL_DISPLAY_COLOUR?: string
}

declare module '@/screen_framework/states' {
  interface Opened {
    patient_card_refund: { rechargeInfo: RefundableInfo }
  }
}

/** Gets the money on a visit card back. */
export class PatientCardRefundService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  getCardChargeRefund(onInfo: (info: RefundableInfo) => void, CARD_NO: string) {
    this.http.connect<RefundableInfo | null>({
      url: RECHARGE,
      params: {
        op: 'getPatientCardRefundableInfoActionC',
        INPUT_NAME: this.current.patient.OFTEN_NAME,
        CARD_NO,
      },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onInfo(data ?? {}),
    })
  }

  /** The refunds of the current patient's cards. */
  getRefund(onReply: OnReply<CardRefundRecordRow[]>, onError: () => void) {
    this.http.connect<{ rows?: CardRefundRecordRow[] } | null>({
      url: RECHARGE,
      params: { op: 'queryPatientCardRefundRecordActionC' },
      showLoading: false,
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.rows }),
      onError,
    })
  }

  applyPatientCardRefund(onOk: () => void, { PATIENT_NAME, CARD_NO, REFUND_SERIAL_NO }: RefundableInfo) {
    this.http.connect({
      url: RECHARGE,
      params: {
        op: 'applyPatientCardRefundActionC',
        INPUT_NAME: PATIENT_NAME,
        ...{ CARD_NO, REFUND_SERIAL_NO },
      },
      refusal: 'TOAST',
      onSuccess: onOk,
      // The records know whether the application has arrived.
      onError: onOk,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PatientCardRefundService: PatientCardRefundService
  }
}

VumoModule()
  .group('vumo.helvaran.patient_card_refund.service')
  .type('service')
  .name('PatientCardRefundService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new PatientCardRefundService(...services))
  .build()
