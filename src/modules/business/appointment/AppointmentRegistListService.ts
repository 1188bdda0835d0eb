import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from './AppointmentDeptGroupService'
import { type AppointRegistRecord, isRecordOf } from './booked_record'
import type { DeptRecord, SlotChoice } from './booking'

/** A booking in the patient's list. */
export interface ListedRecord extends AppointRegistRecord {
  /** Text and style of its status. */
  STATUS_DESC?: string
  STATUS_DESC_STYLE?: string
  /** Seconds left to pay. */
  REMAIN_SECORDS?: Code
  IS_NEED_VISIT?: Code
  IS_SUGGEST?: Code
  IS_SCORE?: Code
  /** 1: the server lets it be deleted. */
  DELET_FLAG?: Code
}

/** What the current patient has booked. */
export class AppointmentRegistListService extends Live {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
    private readonly caches: CacheServiceBus,
  ) {
    super()
  }

  getAppointList(page: number, answer: PageAnswer<ListedRecord>) {
    const { user, patient, hospital } = this.current
    this.http.connect<{ moreAppointRegs?: ListedRecord[] } | null>({
      url: 'multibusiness/action/VisitTreeAcionC.jspx',
      params: {
        op: 'getVisitTreeAppointMoreRecsActionC',
        USER_ID: user.USER_ID,
        USER_VS_ID: patient.USER_VS_ID,
        HOSPITAL_ID: hospital.id,
        CURRENT_PAGE: page,
      },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data }) => answer.rows(data?.moreAppointRegs, !data?.moreAppointRegs?.length),
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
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

  /**
   * To be called before a booking is sent. When nobody can say what became of it, the answer looks it up: `onFound` gets
   * null if there is none, and `onFail` runs if that cannot be said either.
   */
  watch(booking: SlotChoice) {
    const hospitalId = this.current.hospital.id
    const since = this.caches.getStorageCache().get<string>(CACHE_CONSTANTS.STORAGE_CACHE.SERVER_TIME)
    return (onFound: (record: ListedRecord | null) => void, onFail: () => void) =>
      this.getAppointList(1, {
        rows: (rows) =>
          onFound(rows?.find((record) => isRecordOf(record, booking, hospitalId, since ?? '')) ?? null),
        refuse: onFail,
        fail: onFail,
      })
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
  .params(['HttpServiceBus', 'Current', 'CacheServiceBus'])
  .action((...services) => new AppointmentRegistListService(...services))
  .build()
