import { HttpServiceBus } from '@/app/HttpServiceBus'
import { isCode, isOn } from '@/common/flags'
import type { Code, CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from './AppointmentDeptGroupService'
import type { DoctorRecord } from './booking'
import type { DoctorKey } from './DoctorConsultationService'

const FOLLOWERS = 'patientwords/action/PatientWordsActionC.jspx'

/** For whom a doctor is followed: one of the account's patients, with their number at the hospital. */
export interface Follower {
  userVsId?: string
  patientId?: string
  /** 1: by the doctor's QR code. */
  careSource?: 0 | 1
}

/** `forceSatification`: from a survey, which a hospital closed for everything else may still ask for. */
export interface CareKey extends DoctorKey {
  forceSatification?: 'YES'
}

interface VisitRequest extends DoctorKey {
  assignDate?: string
  hid?: string
  consultationFlag?: string
  showLoading?: boolean
}

/** What a patient has to do with a doctor of the hospital's online clinic. */
export interface DoctorVisits {
  ALREADY_VISIT_COUNT?: Code
  /** 1: an order of theirs is not finished yet. */
  FLAG?: Code
  /** Of that order; 0: a visit by video. */
  ONLINE_BUSINESS_TYPE?: Code
  REG_ID?: string
  NET_HOS_REGIST_FEE_TYPE?: Code
}

/** What a patient has to do with a doctor. */
export class AppointmentDoctorDetailService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** Whether the patient follows the doctor; nobody in particular follows nobody. */
  loadDoctorCareInfo(
    { hospitalId, deptCode: DEPT_CODE, doctorCode, forceSatification }: CareKey,
    userVsId: string | undefined,
    onDone: (isFollowed: boolean, showsScores: boolean) => void,
  ) {
    this.http.connect<{ careFlag?: Code; ISSHOW_MYD?: Code } | null>({
      url: FOLLOWERS,
      params: { op: 'queryDoctorCareInfo', hospitalId, doctorCode, userVsId, DEPT_CODE, forceSatification },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(isOn(data?.careFlag), isCode(data?.ISSHOW_MYD, 1)),
    })
  }

  /** `onDone` once the server has it; a refusal is shown here. */
  careDoctor(
    { hospitalId, deptCode: DEPT_CODE, doctorCode, forceSatification }: CareKey,
    { userVsId = '', patientId = '', careSource = 0 }: Follower,
    isWanted: boolean,
    onDone: () => void,
  ) {
    const careFlag = isWanted ? '1' : '0'
    this.http.connect({
      url: FOLLOWERS,
      params: {
        op: 'saveCareDoctor',
        ...{
          hospitalId,
          doctorCode,
          careFlag,
          userVsId,
          DEPT_CODE,
          careSource,
          patientId,
          forceSatification,
        },
      },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: onDone,
    })
  }

  /** What the patient has to do with the doctor's online clinic. */
  judgeRegist(
    { HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE, IS_ONLINE }: DoctorRecord,
    { USER_ID = '', USER_VS_ID = '' }: Pick<CustomPatient, 'USER_ID' | 'USER_VS_ID'>,
    onDone: (visits: DoctorVisits) => void,
  ) {
    this.http.connect<DoctorVisits | null>({
      url: BOOKING,
      params: {
        op: 'getDoctorDetailActionC',
        ...{ HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE, IS_ONLINE, USER_ID, USER_VS_ID },
      },
      showLoading: false,
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data ?? {}),
    })
  }

  /** The doctors of an agreed day, for visits that doctors arranged among themselves. */
  getDoctorList(
    { hospitalId: hospitalID, deptCode, doctorCode, showLoading, ...visit }: VisitRequest,
    onDone: (data: { rows?: DoctorRecord[] }) => void,
    onFail?: () => void,
  ) {
    if (!hospitalID) return
    this.http.connect<{ rows?: DoctorRecord[] } | null>({
      url: BOOKING,
      params: {
        op: 'getDoctorListActionC',
        ...{ hospitalID, DEPT_CODE: deptCode, DOCTOR_CODE: doctorCode, ...visit },
      },
      showLoading,
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone({ rows: data?.rows ?? [] }),
      onRefused: onFail,
      onError: onFail,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDoctorDetailService: AppointmentDoctorDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_detail.service')
  .type('service')
  .name('AppointmentDoctorDetailService')
  .params(['HttpServiceBus'])
  .action((...services) => new AppointmentDoctorDetailService(...services))
  .build()
