/*
 * Asks the server for stays, hides one, and finds out which numbers a hospital wants. The requests
 * share one address and differ by their op. Both list queries turn their rows into stays through
 * staysIn and hand the reply on as success, message and data, the form in which the controllers'
 * loaded records take it. Nothing is kept between calls.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { parsed } from '@/common/text'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HISTORY } from './InpatientPaymentService'
import { type Stay, staysIn } from './stays'

/**
 * The form before staysIn; PAYMENT_INFO may be missing or null in a row.
 */
type Rows = { PAYMENT_INFO?: string | null }[]

/** By which a hospital finds earlier stays. */
export interface StayNumbers {
  hospitalCode?: string
  invoiceNo?: string
}

export interface StayForm {
  /** What is asked for. */
  SHOW_INP?: Code
  SHOW_INVOICE?: Code
  /** Instead of it: details of the patient are missing. */
  SHOW_PERSION?: Code
  TOP_TIP?: string
}

/**
 * The server's answer once its INFO rows have become stays; the form's fields come along because
 * the same answer says what to ask for next.
 */
export interface PastStays extends StayForm {
  stays: Stay[]
  /** 1: none was found, so the numbers are asked for. */
  SHOW_INPUT_VIEW?: Code
  RESULT_TIP?: string
}

/** Stays, present and past, at whichever hospital. */
export class InpatientPaidService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  /**
   * An undefined hospitalID, which the record screen passes for the current hospital, becomes the
   * current id at the moment of the call. Numbers left out are sent as ''.
   */
  loadRecordData(
    { hospitalCode = '', invoiceNo = '' }: StayNumbers,
    { hospitalID = this.current.hospital.id, isChange = false },
    onReply: OnReply<PastStays>,
    onError: () => void,
  ) {
    this.http.connect<(Omit<PastStays, 'stays'> & { INFO?: Rows }) | null>({
      url: HISTORY,
      params: {
        op: 'queryInHospitalPatientHistoryFeeNew',
        CHANGE_QUERY: isChange ? 1 : undefined,
        INVOICE_NO: invoiceNo,
        INHOSPITAL_NO: hospitalCode,
        hospitalID,
      },
      showLoading: false,
      // A null answer stays null, and does not become a record with an empty list of stays.
      onSuccess: ({ success, message, data }) =>
        onReply({ success, message, data: data && { ...data, stays: staysIn(data.INFO) } }),
      onError,
    })
  }

  /**
   * The key goes out as UNION_ID; the detail screen passes the stay's C_INPM_ID for it. No onError
   * is given, so success is what a caller hears of.
   */
  delInpatientPaidRecord(onOk: () => void, UNION_ID?: string) {
    this.http.connect({
      url: HISTORY,
      params: { op: 'hiddenInHospitalHistoryByPrimaryKey', UNION_ID },
      refusal: 'TOAST',
      onSuccess: onOk,
    })
  }

  /** Stays that go on and those that are over, with what the button for another query says. */
  loadAll(
    hospitalID: string | undefined,
    { hospitalCode = '', invoiceNo = '' }: StayNumbers,
    onReply: OnReply<{ stays: Stay[]; buttonText?: string; bottomTip?: string }>,
    onError: () => void,
  ) {
    this.http.connect<{ total?: Code; rows?: Rows } | null>({
      url: HISTORY,
      params: {
        op: 'queryHospitalFeeForTree',
        hospitalID: hospitalID ?? this.current.hospital.id,
        INVOICE_NO: invoiceNo,
        INHOSPITAL_NO: hospitalCode,
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        const stays = staysIn(data?.rows)
        // In this answer the message is parsed for two texts, one for the button and one for
        // bottomTip. Where parsing gives nothing, both stay undefined.
        const { CHANGE_QUERY_TYPE, NO_MSG } =
          parsed<{ CHANGE_QUERY_TYPE?: string; NO_MSG?: string }>(message) ?? {}
        const found = { stays, buttonText: CHANGE_QUERY_TYPE, bottomTip: NO_MSG }
        // No stays means no success: a reply with success true and no rows goes on as false. The
        // two texts are still handed over in data.
        onReply({ success: success && stays.length > 0, message, data: found })
      },
      onError,
    })
  }

  /** How another hospital finds stays. */
  queryType(hospitalID: string, onType: (type: StayForm & { SHOW_INPUT_VIEW?: Code }) => void) {
    this.http.connect<StayForm>({
      url: HISTORY,
      params: { op: 'getQueryInHospitalAndHistoryType', hospitalID },
      refusal: 'TOAST',
      // Passed on as it came; changeHospital reads SHOW_INPUT_VIEW from it and gives the rest to
      // the form.
      onSuccess: ({ data }) => onType(data),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    InpatientPaidService: InpatientPaidService
  }
}

VumoModule()
  .group('vumo.helvaran.myWallet.inpatientPaid.service')
  .type('service')
  .name('InpatientPaidService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new InpatientPaidService(...services))
  .build()
