import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { RecordRef } from './booked_record'
import type { Confirming, ScheduleRecord } from './booking'
import type { DoctorKey } from './DoctorConsultationService'
import type { MedicineApplication } from './network_clinic/MedicineApplication'
import { type OnlineClinicDetail, type OnlineState, stateOfVisit } from './network_clinic/online_visit'

/** A doctor in a hospital's network clinic. */
interface OnlineDoctor {
  DEPT_CODE?: string
  DOCTOR_CODE?: string
  /** 0 seeing patients, 1 full for today, 2 stopped. */
  NETWORK_STATUS?: Code
  DOCTOR_SCHEDULE_LIST?: ScheduleRecord[]
}
/** Who sees patients by video, and who prescribes from afar. */
export interface OnlineDoctors {
  diagnosisList: OnlineDoctor[]
  prescriptionList: OnlineDoctor[]
}

/** A visit that has begun, else the number to be booked for a new one. */
interface OnlineVisitRecord extends Partial<Confirming> {
  REG_ID?: string
  /** Absent: the current hospital. */
  HOSPITAL_ID?: Code
  /** By which the payment chooses its ways to pay. */
  netHosRegistFeeType?: Code
  /** Just booked: nothing behind it is of use any more. */
  isNew?: boolean
  /** Written, and not arrived when the visit was booked. */
  application?: MedicineApplication
  /** Opened to rate the doctor. */
  isForRating?: boolean
}

declare module '@/screen_framework/states' {
  interface Opened {
    video_interrogation: OnlineVisitRecord
    purchase_medince: OnlineVisitRecord
  }
}

const GONE = '0020406'
const VISITS = 'appoint/action/OnlinePrescriptionActionC.jspx'
const NETWORK_HOSPITAL = 'appoint/action/NetworkHospitalActionC.jspx'

/** Nobody who has just paid waits longer for what may not matter. */
const SOON = 5000

/** The last of these lists that holds anybody counts. */
const lists = ['RunningLst', 'EnoughLst', 'StopLst']

/** Visits by video. */
export class VideoInterrogationService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** How a doctor of the network clinic stands; a refusal is shown here. */
  queryDoctorData(
    { hospitalId: hospitalID, deptCode: DEPT_CODE, doctorCode: DOCTOR_CODE }: DoctorKey,
    USER_VS_ID: string | undefined,
    onDone: (doctors: OnlineDoctors) => void,
  ) {
    this.http.connect<Partial<Record<string, OnlineDoctor[]>> | null>({
      url: NETWORK_HOSPITAL,
      params: {
        op: 'getOnlineDoctorsByDeptIdActionC',
        ...{ hospitalID, DEPT_CODE, DOCTOR_CODE, USER_VS_ID, BUSSINESS_TYPE: '2', IS_ONLINE: '1' },
      },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => {
        const listOf = (kind: string) =>
          lists.reduce<OnlineDoctor[]>((found, list) => {
            const doctors = data?.[kind + list]
            return doctors?.length ? doctors : found
          }, [])
        onDone({ diagnosisList: listOf('diagnosis'), prescriptionList: listOf('prescription') })
      },
    })
  }

  /** Every reply; one without data when there is no such visit any more. */
  queryAppointDetail(
    { HOSPITAL_ID, REG_ID }: RecordRef,
    onReply: OnReply<OnlineClinicDetail>,
    onError?: () => void,
  ) {
    this.http.connect<OnlineClinicDetail | null>({
      url: VISITS,
      params: { op: 'getOnlineRecordDetailActionC', HOSPITAL_ID, REG_ID },
      onSuccess: (reply) => {
        if (reply.resultCode === GONE) return onReply({ success: true, data: null })
        // A record with nothing in it tells nothing of the visit.
        const isBlank = !Object.keys(reply.data ?? {}).length
        onReply({ ...reply, success: reply.success && !isBlank })
      },
      onError,
    })
  }

  /** The screen of a booking that is a visit online; none for any other, and when nobody can say soon. */
  findState({ HOSPITAL_ID, REG_ID }: RecordRef, onDone: (state?: OnlineState) => void) {
    let found: OnlineState | undefined
    this.http.connect<OnlineClinicDetail | null>({
      url: VISITS,
      params: { op: 'getOnlineRecordDetailActionC', HOSPITAL_ID, REG_ID },
      showLoading: false,
      refusal: 'NOTHING',
      errorText: '',
      timeout: SOON,
      onSuccess: ({ data }) => {
        if (isCode(data?.ONLINE_BUSINESS_TYPE, 0, 1)) found = stateOfVisit(data!)
      },
      onSettled: () => onDone(found),
    })
  }

  /** Whether a hospital sends medicine to an address; silent when nobody can say. */
  isInDistributionRange(hospitalID: string, ADDRESS_ID: string, onResult: (isIn: boolean) => void) {
    this.http.connect({
      url: NETWORK_HOSPITAL,
      params: { op: 'isInDistributionRangeActionC', hospitalID, ADDRESS_ID },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: () => onResult(true),
      onRefused: () => onResult(false),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VideoInterrogationService: VideoInterrogationService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.video_interrogation.service')
  .type('service')
  .name('VideoInterrogationService')
  .params(['HttpServiceBus'])
  .action((...services) => new VideoInterrogationService(...services))
  .build()
