import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import { Current } from '@/common/Current'
import { isCode, isSameId } from '@/common/flags'
import { findOnPages, type PageAnswer } from '@/common/PagedRows'
import type { Code, CustomPatient, DeptRecord } from '@/common/records'
import { UnansweredService } from '@/common/UnansweredService'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BookingTurns } from '../payment/BookingTurns'
import { PaymentLedger } from '../payment/PaymentLedger'
import type { LaterOrder } from './AppointmentRegistDetilService'
import { BOOKING } from './AppointmentDeptGroupService'
import {
  type AppointRegistRecord,
  isFailed,
  isRecordOf,
  type RecordCodes,
  type RecordRef,
  type SentBooking,
  unpaidKind,
} from './booked_record'
import type { SlotChoice } from './booking'

/** A booking in the patient's list. */
export interface ListedRecord extends AppointRegistRecord {
  /** Text and style of its status. */
  STATUS_DESC?: string
  STATUS_DESC_STYLE?: string
  /** Seconds left to pay. */
  REMAIN_SECORDS?: Code
  IS_SUGGEST?: Code
  IS_SCORE?: Code
  /** 1: the server lets it be deleted. */
  DELET_FLAG?: Code
  /** What the server needs back when an order is cancelled. */
  AppointPaytimer?: Code
  /** When its order runs out, by the phone's clock. */
  deadline?: number
}

interface ListedPage {
  curHosTimerAppoint?: { AppointPaytimer?: Code } | null
  moreAppointRegs?: ListedRecord[] | null
}

type Whose = Pick<SentBooking, 'USER_ID' | 'USER_VS_ID' | 'HOSPITAL_ID'>

function deadlineOf({ APPOINT_TYPE, REGIST_TYPE, REMAIN_SECORDS }: ListedRecord) {
  const seconds = Number(REMAIN_SECORDS)
  const isUnpaid = isCode(APPOINT_TYPE, 7) || isCode(REGIST_TYPE, 8)
  return isUnpaid && seconds > 0 ? Date.now() + seconds * 1000 : undefined
}

/** What the current patient has booked. */
export class AppointmentRegistListService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
    private readonly turns: BookingTurns,
    private readonly ledger: PaymentLedger,
    private readonly unanswered: UnansweredService,
  ) {
    super()
  }

  private get whose(): Whose {
    const { user, patient, hospital } = this.current
    return { USER_ID: user.USER_ID, USER_VS_ID: patient.USER_VS_ID, HOSPITAL_ID: hospital.id }
  }

  getAppointList(
    page: number,
    answer: PageAnswer<ListedRecord>,
    { USER_ID, USER_VS_ID, HOSPITAL_ID }: Whose = this.whose,
  ) {
    if (!USER_VS_ID) return answer.rows([], true)
    this.http.connect<ListedPage | null>({
      url: 'multibusiness/action/VisitTreeAcionC.jspx',
      params: {
        op: 'getVisitTreeAppointMoreRecsActionC',
        ...{ USER_ID, USER_VS_ID, HOSPITAL_ID },
        CURRENT_PAGE: page,
      },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data }) => {
        const { AppointPaytimer } = data?.curHosTimerAppoint ?? {}
        const rows = (data?.moreAppointRegs ?? []).map((record) => ({
          ...record,
          AppointPaytimer,
          deadline: deadlineOf(record),
        }))
        answer.rows(rows, !rows.length)
      },
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }

  /** Makes the order of an appointment that waits for its payment. */
  onGoToPay(record: ListedRecord, onOk: (order: LaterOrder) => void, onLost?: () => void) {
    const { HID, HOSPITAL_ID: hospitalID, MARK_DESC, AMOUNT, REG_ID: C_REG_ID } = record
    const { user, card, hospital } = this.current
    // Numbers of patients are a hospital's own.
    const isHere = !hospitalID || isCode(hospital.id, hospitalID)
    const params = {
      op: 'afterAppoint2FeeActionC',
      ...{ HID, hospitalID, MARK_DESC, AMOUNT, C_REG_ID },
      postdata: JSON.stringify(record),
      USER_ID: user.USER_ID,
      PATIENT_ID: isHere ? card.PATIENT_ID : record.PATIENT_ID,
    }
    const onSuccess = ({ data }: { data: LaterOrder }) => onOk(data)
    const send = () =>
      this.http.connect<LaterOrder>({ url: BOOKING, params, refusal: 'TOAST', onSuccess, onError: onLost })
    void this.turns.start('pay', record, send, onLost)
  }

  /** Gives up an order that waits for its payment; `onEnd` whatever came of it. */
  onCancelPay(record: ListedRecord, onEnd: (reply?: ServerResult<unknown>) => void) {
    const { HOSPITAL_ID, REG_ID, REG_CREATE_TIME, AppointPaytimer: APPOINT_PAY_TIMER } = record
    const send = () =>
      this.http.connect({
        url: BOOKING,
        params: {
          op: 'cancelAfterAppointPayC',
          ...{ HOSPITAL_ID, C_REG_ID: REG_ID, REG_CREATE_TIME, APPOINT_PAY_TIMER, REG_ID },
        },
        onSuccess: (reply) => {
          if (reply.success) this.ledger.end(record, 'dropped')
          onEnd(reply)
        },
        onError: () => onEnd(),
      })
    void this.turns.start('cancel', record, send)
  }

  /** Whether a department, or a doctor there, can be booked once more; if not, the answer says why. */
  bookAgain(
    { DEPT_CODE, IS_ONLINE }: DeptRecord,
    HOSPITAL_ID: Code | undefined,
    DOCTOR_CODE: string | undefined,
    onAnswer: (answer: { CAN_AGAIN_APPOINT?: unknown; AGAIN_MESSAGE?: string }) => void,
  ) {
    this.http.connect<{ CAN_AGAIN_APPOINT?: unknown; AGAIN_MESSAGE?: string } | null>({
      url: BOOKING,
      params: { op: 'getDeptDetailActionC', HOSPITAL_ID, DEPT_CODE, IS_ONLINE, DOCTOR_CODE },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onAnswer(data ?? {}),
    })
  }

  /** Whether the current hospital's doctors can be written to. */
  addParameter(onOffered: () => void) {
    this.http.connect<Code | null>({
      url: 'patientwords/action/PatientWordsActionC.jspx',
      params: { op: 'queryParameter', hospitalID: this.current.hospital.id },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data }) => isCode(data, 1) && onOffered(),
    })
  }

  /** What is kept of a booking that is about to be sent, so that it can be found without an answer. */
  sending(
    { doctorInfo, SELECT_DEPTGROUPDATA, selSchedule }: SlotChoice,
    patient: CustomPatient,
  ): SentBooking {
    const { SERVER_TIME } = CACHE_CONSTANTS.STORAGE_CACHE
    return {
      USER_ID: this.current.user.USER_ID,
      USER_VS_ID: patient.USER_VS_ID,
      HOSPITAL_ID: this.current.hospital.id,
      DEPT_CODE: doctorInfo.DEPT_CODE || SELECT_DEPTGROUPDATA.DEPT_CODE,
      DOCTOR_CODE: doctorInfo.DOCTOR_CODE,
      REG_DATE: selSchedule.CLINIC_DATE,
      SENT_TIME: this.caches.getStorageCache().get<string>(SERVER_TIME) ?? '',
    }
  }

  /** The patient knows of a booking. While it waits for its payment nobody knows yet what comes of it. */
  seen({ HOSPITAL_ID, REG_ID }: RecordRef, record: RecordCodes = {}) {
    if (unpaidKind(record)) return
    // Nobody may have answered its cancelling.
    if (isFailed(record)) this.ledger.end({ HOSPITAL_ID, REG_ID }, 'dropped')
    this.unanswered.forget<Partial<SentBooking> | null>(
      (sent) => isSameId(sent?.REG_ID, REG_ID) && isSameId(sent?.HOSPITAL_ID, HOSPITAL_ID),
    )
  }

  /** The record of a booking whose answer got lost: null when there is none, undefined when nobody can say. */
  find(sent: SentBooking) {
    return findOnPages<ListedRecord>(
      (page, answer) => this.getAppointList(page, answer, sent),
      (records) => records.find((record) => isRecordOf(record, sent)),
    )
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentRegistListService: AppointmentRegistListService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.regist.List.service')
  .type('service')
  .name('AppointmentRegistListService')
  .params([
    'HttpServiceBus',
    'Current',
    'CacheServiceBus',
    'BookingTurns',
    'PaymentLedger',
    'UnansweredService',
  ])
  .action((...services) => new AppointmentRegistListService(...services))
  .build()
