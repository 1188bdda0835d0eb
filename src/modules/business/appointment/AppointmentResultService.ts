import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import { whereFrom } from '@/common/outside'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from './AppointmentDeptGroupService'
import type { RecordCodes, RecordRef } from './booked_record'
import type { SlotChoice } from './booking'
import type { ShownRecord } from './RecordScreen'

/** An insurance for the visit. */
interface InsuranceOffer {
  IS_SHOW_RISK?: unknown
  IS_SHOW_RISK_NEW?: unknown
  RISK_NAME?: string
  RISK_PHOTO?: string
  RISK_PREM?: Amount
  RISK_PREM_TEXT?: string
  RISK_OTHERS?: string
  RISK_URL?: string
  RISK_URL_WEIXIN?: string
  /** "1": the patient may tick that the insurer gives something along. */
  RISK_CHECK_BOX_UP?: Code
  /** By what the records of taps tell one offer from another. */
  RISK_OPERATION?: string
}

/** Somebody who goes along to the hospital. */
interface EscortOffer {
  SHOW_NEW_DIAGNOSIS?: unknown
  NEW_DIAGNOSIS_TITLE?: string
  NEW_DIAGNOSIS_TEXT?: string
  NEW_DIAGNOSIS_PHOTO?: string
  NEW_DIAGNOSIS_URL?: string
  NEW_DIAGNOSIS_URL_WEIXIN?: string
}

/** What became of a booking. */
export interface BookingResultReply extends ShownRecord, InsuranceOffer, EscortOffer {
  /** What happens next; "$suggestion$" stands for `SUGGESTION`, "$payTime$" for the time to pay. */
  FINAL_MSG?: string
  SUGGESTION?: string
  /** Seconds. */
  PAY_TIME?: Code
  RETURN_VISIT_TREE?: unknown
  IS_SHOW_COUPONS?: unknown
}

export type Outcome = 'waiting' | 'booked' | 'failed' | 'unpaid' | null

const outcomes: Partial<Record<string, Partial<Record<string, Outcome>>>> = {
  0: { 0: 'waiting', 1: 'booked', 2: 'failed', 7: 'unpaid' },
  1: { 0: 'waiting', 1: 'booked', 2: 'failed', 8: 'unpaid' },
  2: { 0: 'waiting', 5: 'booked', 6: 'failed' },
}

/** Right after a booking. */
export function outcomeOf({ TYPE, APPOINT_TYPE, REGIST_TYPE }: RecordCodes): Outcome {
  const code = isCode(TYPE, 1) ? REGIST_TYPE : APPOINT_TYPE
  return outcomes[String(TYPE)]?.[String(code)] ?? null
}

/** What became of a booking that was just made or paid. */
export class AppointmentResultService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  queryAppointmentResult(
    { HOSPITAL_ID, REG_ID, handleNoPayFlag }: RecordRef,
    booking: SlotChoice | undefined,
    onReply: OnReply<BookingResultReply>,
    onError: () => void,
  ) {
    this.http.connect<BookingResultReply | null>({
      url: BOOKING,
      params: {
        op: 'appointRegistResultActionC',
        HOSPITAL_ID,
        REG_ID,
        HANDLE_NO_PAY_FLAG: handleNoPayFlag,
        ICOM_FROM: whereFrom(),
        RUSH_ID: booking?.doctorInfo.RUSH_ID ?? '',
      },
      showLoading: false,
      onSuccess: (reply) => (reply.success && !reply.data ? onError() : onReply(reply)),
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentResultService: AppointmentResultService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.result.service')
  .type('service')
  .name('AppointmentResultService')
  .params(['HttpServiceBus'])
  .action((http) => new AppointmentResultService(http))
  .build()
