/*
 * Fetches the current stay with its daily bills and keeps the last one that was answered with
 * success. Each kept stay is paired with a check on the user, patient and hospital it was asked
 * for. The getter consults that check at every reading, so a stay disappears from view as soon as
 * one of them changes, without being told.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { parsed } from '../my_wallet/clinic_payment/bills'
import type { FeeItem, Stay } from '../my_wallet/inpatient_payment/stays'

interface DayBill {
  BILL_DATE?: string
  dateData: FeeItem[]
}
export interface CurrentStay extends Stay {
  /** Given when the patient is in hospital. */
  PATIENT_ID?: string
  /** 1: a stay can be looked up by its number. */
  SHOW_INP?: Code
  SEX?: Code
  billData: DayBill[]
}
type Reply = Omit<CurrentStay, 'billData'> & { BILL_DATE_DATA?: string }

/**
 * The JSON is nested: the text lists days, and each day carries its fees as another JSON text.
 * Where either gives nothing, an empty list takes its place, so callers can loop without a check.
 */
const daysIn = (text?: string) =>
  (parsed<(DayBill & { DATE_DATA?: string })[]>(text) ?? []).map((day) => ({
    ...day,
    dateData: parsed<FeeItem[]>(day.DATE_DATA) ?? [],
  }))

/** The stay of a patient who is in hospital now. */
export class inpatientBusinessService extends Live implements KeepsPerson {
  private last: { stay: CurrentStay; isSame: () => boolean } | null = null

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  /**
   * A stay that no longer matches is hidden here, not removed.
   */
  get inPaymentData() {
    return this.last?.isSame() ? this.last.stay : null
  }
  forgetPerson() {
    this.last = null
  }

  loadData(onReply: OnReply<CurrentStay>, onError: () => void) {
    // Taken before the request, so the reply is measured against whoever was current when it was
    // asked for.
    const isSame = this.current.mark('user', 'patient', 'hospital')
    this.http.connect<Reply[] | null>({
      url: 'inHospitalPat/action/InHosPatientFeeActionC.jspx',
      params: { op: 'queryInHospitalPayment', INP_NO: '', PATIENT_NAME: '', INPUT_FLAG: '' },
      showLoading: false,
      onSuccess: ({ success, message, data, alertType }) => {
        // A reply overtaken by a change is dropped whole: nothing is stored, no message appears
        // and `onReply` is not called.
        if (!isSame()) return
        const { BILL_DATE_DATA, ...found } = data?.[0] ?? {}
        const stay = { ...found, billData: daysIn(BILL_DATE_DATA) }
        // Stored before `onReply` runs, so a callback that reads `inPaymentData` finds the new
        // stay. A reply without success leaves the earlier one in place.
        if (success) this.last = { stay, isSame }
        if (success && isCode(stay.SHOW_INP, 1) && !stay.PATIENT_ID && alertType === 'ALERT')
          this.message.broadcast({ content: message })
        onReply({ success, message, data: stay })
      },
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    inpatientBusinessService: inpatientBusinessService
  }
}

VumoModule()
  .group('vumo.helvaran.zerede.inpatientBusiness.service')
  .type('service')
  .name('inpatientBusinessService')
  .params(['HttpServiceBus', 'Current', 'VumoMessageService'])
  .action((...services) => new inpatientBusinessService(...services))
  .build()
