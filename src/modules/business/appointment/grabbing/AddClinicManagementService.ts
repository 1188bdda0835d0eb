import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { OnReply } from '@/common/LoadedRecord'
import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from '../AppointmentDeptGroupService'
import { type RushScheduleDay, type RushScheduleRow, toScheduleDay } from './rush_calendar'
import type { RushDetail, RushRecord, WatchKind } from './rush_record'

/** Whether an account may watch one more doctor. */
interface RushAllowance {
  AUTHENTICATION_SUCCESS?: boolean
  /** How far the account's real name is proved, and what to say about that. */
  FLAG?: Code
  AUTHENTICATION_MESSAGE?: string
  /** There is such a watch already. */
  IS_EXIT?: boolean
  MESSAGE?: string
}

export interface RushFeeInfo {
  /** The prepayments to choose from. */
  SCHEDULE_FEE?: Amount[] | null
  /** Nothing is to be paid. */
  IS_ONLY_ZERO?: unknown
  /** The prepayment is explained. */
  DECLARATION_SHOW?: Code
}

export interface RushQuery {
  hospitalID?: string
  DEPT_CODE?: string
  /** 2: appointments and registrations. */
  BUSSINESS_TYPE: 2
  DOCTOR_CODE?: string
  USER_VS_ID?: string
  TYPE: WatchKind
}

/** A watch to be set up. */
export interface RushRequest {
  /** The chosen schedules as JSON text; absent for every day to come. */
  SCHEDULE_DATA?: string
  DEPT_CODE?: string
  DEPT_NAME?: string
  DOCTOR_CODE?: string
  DOCTOR_NAME?: string
  HOSPITAL_ID?: string
  USER_ID?: string
  USER_VS_ID?: string
  TYPE: WatchKind
  LONG_TERM: '0' | '1'
  PATIENT_ID: string
  CARD_NO: string
  CARD_PWD: string
  PATIENT_NAME?: string
  IS_CREATE_CARD: 0 | 1
  ADVICE_AMOUNT?: Amount
  IS_ONLY_ZERO?: unknown
}

/** The new watch, with the order of its prepayment. */
export interface NewRush extends RushRecord {
  OUT_TRADE_NO?: string
}

/** Waits for numbers of doctors who have none left. */
export class AddClinicManagementService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  queryCanRushScheduleList(query: RushQuery, onReply: OnReply<RushScheduleDay[]>, onError: () => void) {
    this.http.connect<{ rows?: RushScheduleRow[] } | null>({
      url: BOOKING,
      params: { op: 'getCanRushScheduleActionC', ...query },
      showLoading: false,
      onSuccess: ({ success, message, data }) =>
        onReply({ success, message, data: data?.rows?.map(toScheduleDay) ?? [] }),
      onError,
    })
  }

  queryDoctorScheduleFee(query: RushQuery, onReply: OnReply<RushFeeInfo>, onError: () => void) {
    this.http.connect<RushFeeInfo | null>({
      url: BOOKING,
      params: { op: 'getDoctorScheduleFeeActionC', ...query },
      showLoading: false,
      onSuccess: ({ success, message, data }) => onReply({ success, message, data: data ?? {} }),
      onError,
    })
  }

  /** `onLost`: nobody knows whether it was set up. */
  confirm(request: RushRequest, onReply: (reply: ServerResult<NewRush | null>) => void, onLost: () => void) {
    this.http.connect<NewRush | null>({
      url: BOOKING,
      params: { op: 'addRushClinicActionC', ...request },
      onSuccess: onReply,
      onError: (reason) => typeof reason === 'string' && onLost(),
      seeResult: onLost,
    })
  }

  /** Whether a day is watched already: "false", or why it cannot be chosen. */
  judgeExitByDate(
    query: Pick<RushRequest, 'DEPT_CODE' | 'DOCTOR_CODE' | 'HOSPITAL_ID' | 'USER_ID' | 'USER_VS_ID'> &
      Pick<RushRequest, 'TYPE' | 'LONG_TERM' | 'CARD_NO'> & { CLINIC_DATE?: string },
    onDone: (answer: { EXIT?: unknown; REASON?: string }) => void,
  ) {
    this.http.connect<{ EXIT?: unknown; REASON?: string } | null>({
      url: BOOKING,
      params: { op: 'judgeRushDetailExitActionC', ...query },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data ?? {}),
    })
  }

  getInfoByRushId({ HOSPITAL_ID, RUSH_ID }: RushRecord, onReply: OnReply<RushDetail>, onError: () => void) {
    this.http.connect<RushDetail | null>({
      url: BOOKING,
      params: { op: 'getDetailInfoByRushIdActionC', HOSPITAL_ID, RUSH_ID },
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /** A refusal is shown here. */
  getUserRushNumber(USER_ID: string | undefined, TYPE: WatchKind, onDone: (answer: RushAllowance) => void) {
    this.http.connect<RushAllowance | null>({
      url: BOOKING,
      params: { op: 'getUserRushNumberActionC', USER_ID, TYPE },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data ?? {}),
    })
  }

  /** `onEnd` whatever came of it: only the record knows. */
  cancelRush({ HOSPITAL_ID, RUSH_ID }: RushRecord, onEnd: () => void) {
    this.http.connect({
      url: BOOKING,
      params: { op: 'updateCancelRushActionC', HOSPITAL_ID, RUSH_ID },
      refusal: 'TOAST',
      onSettled: onEnd,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddClinicManagementService: AddClinicManagementService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.add.clinic.management.service')
  .type('service')
  .name('AddClinicManagementService')
  .params(['HttpServiceBus'])
  .action((...services) => new AddClinicManagementService(...services))
  .build()
