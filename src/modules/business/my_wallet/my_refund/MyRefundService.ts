/*
 * Sends the requests about refunds: the list, the progress of one payment's refunds, another
 * account for the money, and the application for items of a paid bill. Each method builds the
 * parameters for HttpServiceBus and hands the outcome to the caller's callbacks; no reply is kept
 * here. Except for the list, whose caller names the hospital, a request goes to the hospital of
 * the refund or bill, or to the current one if that is missing.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { RefundApplyRow, RefundDetailRow, RefundEntry, RefundLocator } from './refunds'

const RETURN = 'payment/action/ReturnActionC.jspx'

/** Whose account gets money that could not go back the way it came. */
interface BankAccount {
  USER_NAME: string
  USER_BANK_LASTCARD: string
  USER_PHONE_NUMBER: string
}

export interface RefundRows {
  total?: Code
  rows?: RefundDetailRow[]
  /** One refund, as JSON text of such rows. */
  REFUND_DATA?: string
  TIPS?: string
}

/** Money that is paid back: asked for, listed and followed. */
export class MyRefundService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  getMyRefundInfo(isOver: boolean, onReply: OnReply<RefundEntry[]>, onError: () => void, hospitalID: Code) {
    this.http.connect<{ INFO?: RefundEntry[] } | null>({
      url: RETURN,
      params: { op: 'getRegReturnRecsActionC', hospitalID, QUERY_TYPE: isOver ? '1' : '0' },
      showLoading: false,
      // The list lies in INFO; with null data the caller gets undefined rows, not an exception.
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data?.INFO }),
      onError,
    })
  }

  /** Names another account for a refund. */
  refundApply(
    onReply: (reply: ServerResult) => void,
    onLost: () => void,
    refund: RefundEntry,
    account: BankAccount,
  ) {
    // The payment number is sent under another name, TRADE_NO, inside the postdata text together
    // with the account, while the other three fields are parameters of their own.
    const { OUT_TRADE_NO: TRADE_NO, PAYMENT_TYPE, MODEL_CODE, TYPE } = refund
    this.http.connect({
      url: RETURN,
      params: {
        op: 'saveReturnMoney',
        hospitalID: this.hospitalOf(refund),
        postdata: JSON.stringify({ TRADE_NO, ...account, RETURN_TYPE: '0' }),
        ...{ PAYMENT_TYPE, MODEL_CODE, TYPE },
      },
      onSuccess: onReply,
      onError: onLost,
    })
  }

  /** Asks for some items of a paid bill to be paid back. */
  confirmRefundApply(
    onOk: () => void,
    onLost: () => void,
    bill: Pick<RefundApplyRow, 'OUT_TRADE_NO' | 'REC_MASTER_ID'> & { HOSPITAL_ID?: Code },
    chosen: RefundApplyRow[],
  ) {
    const { OUT_TRADE_NO, REC_MASTER_ID } = bill
    const hospitalID = this.hospitalOf(bill)
    // The chosen rows are copied with checked: true, so the caller's rows stay as they were.
    const REFUND_DETAIL = JSON.stringify(chosen.map((row) => ({ ...row, checked: true })))
    this.http.connect({
      url: RETURN,
      type: 'POST',
      params: { op: 'applyRefundRecsActionC', hospitalID, OUT_TRADE_NO, REFUND_DETAIL, REC_MASTER_ID },
      refusal: 'TOAST',
      onSuccess: onOk,
      onError: onLost,
    })
  }

  private hospitalOf({ HOSPITAL_ID }: { HOSPITAL_ID?: Code }) {
    // With || an empty HOSPITAL_ID also falls back to the current hospital, not just a missing
    // one.
    return HOSPITAL_ID || this.current.hospital.id
  }

  loadDetail(
    locator: RefundLocator & { RUSH_TYPE?: string },
    onReply: OnReply<RefundRows>,
    onError: () => void,
  ) {
    // The flag only picks the branch here and is left out of the parameters.
    const { flag, ...numbers } = locator
    // A serial number counts only without a flag: { REFUND_SERIAL_NO: '7' } asks the recharge
    // address, while the same number with flag 'myRefund' asks RETURN.
    const isOfCard = !flag && !!locator.REFUND_SERIAL_NO
    // The two undefined entries must stay after the spread of numbers: they override the locator's
    // refundSum and HOSPITAL_ID, and the hospital goes out as hospitalID instead.
    this.http.connect<RefundRows | null>({
      url: isOfCard ? 'patientRecharge/action/PatientRechargeActionC.jspx' : RETURN,
      params: {
        op: isOfCard ? 'queryPatientCardRefundDetailActionC' : 'getRefundDetail',
        ...numbers,
        hospitalID: this.hospitalOf(locator),
        refundSum: undefined,
        HOSPITAL_ID: undefined,
      },
      showLoading: false,
      // Success without data is turned into a failure, so a caller that sees success has data to
      // read.
      onSuccess: ({ success, message, data }) => onReply({ success: success && !!data, message, data }),
      onError,
    })
  }
}

/**
 * Adds the service to the injector's types under the name it is registered with below.
 */
declare module '@/screen_framework/injector' {
  interface Injectables {
    MyRefundService: MyRefundService
  }
}

VumoModule()
  .group('vumo.helvaran.myRefund.service')
  .type('service')
  .name('MyRefundService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new MyRefundService(...services))
  .build()
