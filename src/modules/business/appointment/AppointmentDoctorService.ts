import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorRecord } from './AppointmentDoctorDetailService'

/** The first that a doctor has says how the schedule stands. */
const scheduleStates = [
  ['1', '有号'],
  ['3', '暂不可约'],
  ['2', '已下班'],
]

export interface SecondVisitRequest {
  userId?: string
  userVsId?: string
  hospitalId?: string
  deptCode?: string
  doctorCode?: string
  idCardNo?: string
  patientName?: string
  phone?: string
  patientId?: string
}

export interface DoctorsRequest {
  hospitalId: string
  deptCode?: string
  /** Absent: all doctors of the department. */
  DOCTOR_CODE?: string
  USER_VS_ID?: string
  /** 2: bookings for later days and for today. */
  bussinessType: 2
  IS_ONLINE?: Code
  IS_REFERRAL?: Code
  IS_INVENTED_DEPT?: Code
}

export interface DoctorsReply {
  rows?: DoctorRecord[]
  /** 1: the doctors' scores are shown. */
  ISSHOW_MYD?: Code
}

export interface DoctorListDigest {
  doctorListArr: DoctorRecord[]
  /** What to say of each doctor's schedule, by `DOCTOR_CODE`. */
  arrisschudleTime: Record<string, string>
}

/** The doctors of a department. */
export class AppointmentDoctorService extends Live {
  /** The last list that was shown. */
  DOCTOR_LIST: DoctorRecord[] = []

  constructor(
    private readonly http: HttpServiceBus,
    private readonly message: VumoMessageService,
  ) {
    super()
  }

  /** The doctors with their schedules; a refusal is shown here. */
  queryDoctorData(
    { hospitalId, deptCode, bussinessType, ...request }: DoctorsRequest,
    onDone: (data: DoctorsReply, digest: DoctorListDigest) => void,
    onFail?: () => void,
  ) {
    this.http.connect<DoctorsReply | undefined>({
      url: '/appoint/action/AppointActionC.jspx',
      params: {
        op: 'getDoctorListActionC',
        hospitalID: hospitalId,
        DEPT_CODE: deptCode,
        BUSSINESS_TYPE: bussinessType,
        ...request,
      },
      onSuccess: ({ success, message, data }) => {
        if (success) return onDone(data ?? {}, this.dealDoctorData(data?.rows ?? []))
        this.message.refused({ message }, undefined, 3000)
        onFail?.()
      },
      onError: () => onFail?.(),
    })
  }

  dealDoctorData(doctors: DoctorRecord[]): DoctorListDigest {
    const states = doctors.map(({ DOCTOR_CODE, DOCTOR_SCHEDULE_LIST }) => {
      const codes = (DOCTOR_SCHEDULE_LIST ?? []).map(({ ISTIME }) => String(ISTIME))
      const [, state = '无号'] = scheduleStates.find(([code]) => codes.includes(code)) ?? []
      return [DOCTOR_CODE, state]
    })
    return { doctorListArr: doctors, arrisschudleTime: Object.fromEntries(states) }
  }

  /** Whether the doctor knows the patient from an earlier visit; a refusal is shown here. */
  queryIsSecondVisit(request: SecondVisitRequest, onAnswer: (answer: { isSecondVisit?: boolean }) => void) {
    this.http.connect<{ isSecondVisit?: boolean } | null>({
      url: 'third:pay_consult/queryIsSecondVisitInfo',
      params: { ...request },
      onSuccess: ({ success, data, message }) => {
        if (success) onAnswer(data ?? {})
        else this.message.refused({ message }, undefined, 3000)
      },
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDoctorService: AppointmentDoctorService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.appointment_doctor.service')
  .type('service')
  .name('AppointmentDoctorService')
  .params(['HttpServiceBus', 'VumoMessageService'])
  .action((...services) => new AppointmentDoctorService(...services))
  .build()
