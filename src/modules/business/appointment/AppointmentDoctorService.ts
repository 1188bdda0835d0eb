import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { PageAnswer } from '@/common/PagedRows'
import type { Code, HospitalRow } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BOOKING } from './AppointmentDeptGroupService'
import {
  type ClinicDetail,
  type DoctorRecord,
  isSameDay,
  scheduleState,
  type ScheduleRecord,
} from './booking'

/** The first that a doctor has says how the schedule stands. */
const summaries = [
  ['bookable', '有号'],
  ['early', '暂不可约'],
  ['over', '已下班'],
] as const

interface SecondVisitRequest {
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

interface DoctorsRequest {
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
  /** false: the screen itself says that it loads. */
  showLoading?: boolean
}

export interface DoctorsReply {
  rows?: DoctorRecord[]
  /** 1: the doctors' scores are shown. */
  ISSHOW_MYD?: Code
  IS_SHOW_AMOUNT?: Code
  /** 1: the department tells when it gives out numbers; `CARE` 1: this user is told. */
  HID_REMIND?: Code
  HID_REMIND_CARE?: { CARE?: Code } | null
  /** Kinds of clinics to choose from. */
  FILTER_CONDITIONS?: string[]
  IS_SHOW_FILTER_CONDITIONS?: Code
}

export interface DoctorListDigest {
  doctorListArr: DoctorRecord[]
  /** What to say of each doctor's schedule, by `DOCTOR_CODE`. */
  arrisschudleTime: Record<string, string>
}

/** Numbers of one schedule: whose, and when. */
export interface SlotRequest {
  hospitalId?: string
  deptCode?: string
  doctorCode?: string
  schedule: ScheduleRecord
  IS_REFERRAL?: Code
  IS_ONLINE?: Code
  USER_VS_ID?: string
  /** For visits that doctors arranged among themselves. */
  consultationFlag?: string
}
export type OnSlots = (reply: ServerResult<ClinicDetail | null | undefined>) => void

/** A doctor found in a city, with the place of the hospital. */
export type FoundDoctor = DoctorRecord & HospitalRow
interface AreaSearch {
  PROVINCE_CODE?: string
  /** Empty: the whole province. */
  CITY_CODE: string
  JUNIORDEPT_ID: string
  /** Empty: every hospital. */
  HOSPITAL_ID: string
  /** "YYYY/MM/DD" each. */
  days: string[]
}

/** The doctors of a department, and the numbers they have left. */
export class AppointmentDoctorService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** The doctors with their schedules; a refusal is shown here, and `onFail` gets its text. */
  queryDoctorData(
    { hospitalId, deptCode, bussinessType, showLoading, ...request }: DoctorsRequest,
    onDone: (data: DoctorsReply, digest: DoctorListDigest) => void,
    onFail?: (refusal?: string) => void,
  ) {
    this.http.connect<DoctorsReply | undefined>({
      url: BOOKING,
      params: {
        op: 'getDoctorListActionC',
        hospitalID: hospitalId,
        DEPT_CODE: deptCode,
        BUSSINESS_TYPE: bussinessType,
        ...request,
      },
      showLoading,
      refusal: 'TOAST',
      onSuccess: ({ data }) => onDone(data ?? {}, this.dealDoctorData(data?.rows ?? [], request.IS_REFERRAL)),
      onRefused: ({ message }) => onFail?.(message ?? ''),
      onError: () => onFail?.(),
    })
  }

  dealDoctorData(rows: DoctorRecord[], referral?: Code): DoctorListDigest {
    const isReferral = String(referral) === '2'
    const doctorListArr = rows.map((doctor) => {
      const schedules = (doctor.DOCTOR_SCHEDULE_LIST ?? []).filter(isNew)
      return {
        ...doctor,
        DOCTOR_SCORE: Number.parseFloat(String(doctor.DOCTOR_SCORE)),
        DOCTOR_SCHEDULE_LIST: schedules,
        DOCTOR_SPECIAL_CLINIC: isReferral && schedules.some(hasSpecialNumbers),
      }
    })
    const states = doctorListArr.map(({ DOCTOR_CODE, DOCTOR_SCHEDULE_LIST }) => {
      const found = DOCTOR_SCHEDULE_LIST.map(scheduleState)
      const [, text = '无号'] = summaries.find(([state]) => found.includes(state)) ?? []
      return [DOCTOR_CODE, text]
    })
    return { doctorListArr, arrisschudleTime: Object.fromEntries(states) }
  }

  /** What is left for a later day: every reply, a refusal included. */
  queryAppointSource(request: SlotRequest, onReply: OnSlots) {
    this.http.connect<ClinicDetail | null>({
      url: BOOKING,
      params: { op: 'getClinicDetailActionC', ...slotParams(request) },
      onSuccess: onReply,
    })
  }

  /** Whether the doctor knows the patient from an earlier visit; a refusal is shown here. */
  queryIsSecondVisit(
    request: SecondVisitRequest,
    onAnswer: (answer: { isSecondVisit?: boolean }) => void,
    { onRefused, onLost }: { onRefused?: () => void; onLost?: () => void } = {},
  ) {
    this.http.connect<{ isSecondVisit?: boolean } | null>({
      url: 'third:pay_consult/queryIsSecondVisitInfo',
      params: { ...request },
      refusal: 'TOAST',
      onSuccess: ({ data }) => onAnswer(data ?? {}),
      onRefused,
      onStopped: onRefused,
      onError: onLost,
    })
  }

  /** A page of a city's doctors; `onHospitals` gets every hospital that has some. */
  findDoctorData(
    { days, ...search }: AreaSearch,
    PAGE: number,
    answer: PageAnswer<FoundDoctor>,
    onHospitals: (rows: HospitalRow[]) => void,
  ) {
    // The server makes them a piece of its own question: nothing but days may get there.
    const CLINIC_DATES = days
      .filter((day) => /^\d{4}\/\d\d\/\d\d$/.test(day))
      .map((day) => `'${day}'`)
      .join()
    this.http.connect<{ HOSPITAL_LIST?: HospitalRow[]; DOCTOR_LIST?: FoundDoctor[] } | null>({
      url: BOOKING,
      params: { op: 'getDoctorByAreaActionC', ...search, CLINIC_DATES, PAGE },
      showLoading: false,
      refusal: 'NOTHING',
      onSuccess: ({ data }) => {
        const doctors = data?.DOCTOR_LIST ?? []
        onHospitals(data?.HOSPITAL_LIST ?? [])
        answer.rows(doctors, !doctors.length)
      },
      onRefused: ({ message }) => answer.refuse(message),
      onError: answer.fail,
    })
  }
}

/** Asks for one part of one day of one doctor. */
export const slotParams = ({
  hospitalId: hospitalID,
  deptCode: DEPT_CODE,
  doctorCode: DOCTOR_CODE,
  schedule: { CLINIC_DATE, CLINIC_DURATION: HB_TIME, HIS_SCHEDULE_ID },
  ...more
}: SlotRequest) => ({ hospitalID, DEPT_CODE, DOCTOR_CODE, CLINIC_DATE, HB_TIME, HIS_SCHEDULE_ID, ...more })

/** Some hospitals name a part of a day twice. */
const isNew = (schedule: ScheduleRecord, index: number, all: ScheduleRecord[]) =>
  schedule.CLINIC_DATE !== all[index - 1]?.CLINIC_DATE ||
  schedule.CLINIC_DURATION !== all[index - 1]?.CLINIC_DURATION

const hasSpecialNumbers = (schedule: ScheduleRecord) =>
  scheduleState(schedule) === 'bookable' &&
  Number(isSameDay(schedule) ? schedule.SPECIAL_REG_COUNT : schedule.SPECIAL_APPT_COUNT) > 0

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDoctorService: AppointmentDoctorService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.appointment_doctor.service')
  .type('service')
  .name('AppointmentDoctorService')
  .params(['HttpServiceBus'])
  .action((...services) => new AppointmentDoctorService(...services))
  .build()
