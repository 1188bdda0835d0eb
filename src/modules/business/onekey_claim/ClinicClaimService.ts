/*
 * Fetches what a patient has paid for outpatient care and brings bills and registrations into one
 * shape. Each row of the reply holds a text with further rows; these are unpacked into one flat
 * list, and receiptOf() gives each a common payTime and amount. The screen can then list both
 * kinds alike, while the original fields stay for opening the details.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import { parsed, rowsIn } from '@/common/text'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PaidRow } from '../my_wallet/clinic_payment/bills'

/** A paid bill, or a paid registration, which has a department. */
export interface ClinicReceipt extends PaidRow {
  ORDER_TIME?: string
  REG_CREATE_TIME?: string
  ACTUAL_AMOUNT?: Amount
  /** "YYYY-MM-DD HH:mm:ss" */
  payTime: string
  amount?: Amount
  /** Bills of such a hospital are looked up in another way. */
  isLargeChannel: boolean
}

export class ClinicClaimService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  /** What the patient has paid for outpatient care at the current hospital. */
  getClinicData(onReply: OnReply<ClinicReceipt[]>, onError: () => void) {
    this.http.connect<{ rows?: { PAYMENT_INFO?: string }[] } | null>({
      url: 'payment/action/PaymentActionC.jspx',
      params: {
        op: 'getClaimsPayHis',
        HOSPITALID_TREE: this.current.hospital.id,
        SORT_RULE: 1,
        FROM_HOSPITAL_VIEW: 1,
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        // The mark comes as JSON inside the message, not in the data, and holds for the whole
        // reply, so each receipt gets the same value.
        const isLargeChannel = parsed<{ TIPS?: string }>(message)?.TIPS === 'isLargeChannel'
        // Two outer rows holding 2 and 3 receipts become one list of 5, in the order of the reply.
        const rows = (data?.rows ?? []).flatMap(({ PAYMENT_INFO }) => rowsIn<ClinicReceipt>(PAYMENT_INFO))
        onReply({ success, message, data: rows.map((row) => receiptOf(row, isLargeChannel)) })
      },
      onError,
    })
  }
}

/**
 * Returns a copy with the added fields, and leaves the parsed row as it was.
 */
function receiptOf(row: ClinicReceipt, isLargeChannel: boolean): ClinicReceipt {
  const { DEPT_NAME, ORDER_TIME, REG_CREATE_TIME, PAY_DATE, ACTUAL_AMOUNT, ACCOUNT_SUM } = row
  // A registration uses its order time, or its creation time if that is missing or empty; a bill
  // uses its payment date.
  const time = DEPT_NAME ? ORDER_TIME || REG_CREATE_TIME : PAY_DATE
  // A time like "YYYY-MM-DD HH:mm:ss.0" has 21 characters and is cut to the first 19, which drops
  // the fraction. Without any time, payTime is an empty text.
  return {
    ...row,
    payTime: (time ?? '').slice(0, 19),
    amount: DEPT_NAME ? ACTUAL_AMOUNT : ACCOUNT_SUM,
    isLargeChannel,
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ClinicClaimService: ClinicClaimService
  }
}

VumoModule()
  .group('vumo.helvaran.clinic_claim.service')
  .type('service')
  .name('ClinicClaimService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new ClinicClaimService(...services))
  .build()
