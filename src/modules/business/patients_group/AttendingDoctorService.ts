import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code } from '@/common/records'
import { listOf } from '@/common/requests'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { tellRefusal } from './refusal'

/** Whom the follow-up platform is asked for. */
export interface FollowUpQuery {
  hospitalizationNo: string
  clinicNo: string
  phoneNumber: string
  idNo: string
  patientName: string
  /** 0 inpatient number, 1 outpatient number. */
  deptType?: Code
  hospitalId?: string
  isChild: Code
}
/** A patient as the platform knows them. */
export interface FollowUpPatient {
  idNo?: string
  dateOfBirth?: string
  sex?: Code
  phoneNumber?: string
  deptType?: Code
}
interface FollowUpReply {
  /** "000" known, "002" unknown. */
  followCode?: string
  userInfo?: FollowUpPatient
}

/** A doctor of a department, as one who treats patients for long. */
export interface AttendingDoctor {
  scDoctorId: Code
  hospitalId: string
  hospital?: string
  deptCode?: string
  dept?: string
  doctorCode?: string
  name?: string
  title?: string
  feature?: string
  photo?: string
  /** 1: a man. */
  sex?: Code
  isOnline?: Code
}
export interface AttendingDoctors {
  doctorList?: AttendingDoctor[] | null
  hospitalName?: string
  hospitalLogo?: string
  deptName?: string
}
/** The follow-up page of a patient. */
interface FollowUpTab {
  /** "001" there is one, "002" not yet, "003" none. */
  followCode?: string
  /** Its address. */
  followMessage?: string
}

/** The doctors of a department who treat patients for long, and what its follow-up platform knows. */
export class AttendingDoctorService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getMoxenUserInf(
    query: FollowUpQuery,
    onReply: (reply: ServerResult<FollowUpReply | null>) => void,
    onFail?: () => void,
  ) {
    this.http.connect<FollowUpReply | null>({
      url: 'third:patientDoctor/follow/moxen/userInfo',
      params: { ...query },
      onSuccess: onReply,
      onError: () => onFail?.(),
    })
  }
  getMoxenFollowTab(
    { isChild: _, ...query }: FollowUpQuery,
    onReply: (reply: ServerResult<FollowUpTab | null>) => void,
    onFail: () => void,
  ) {
    this.http.connect<FollowUpTab | null>({
      url: 'third:patientDoctor/follow/zenth/getTab',
      params: { ...query },
      showLoading: false,
      onSuccess: onReply,
      onError: onFail,
    })
  }

  getDoctorList(
    { hospitalId, deptCode }: { hospitalId?: string; deptCode?: string },
    onSuccess: OnReply<AttendingDoctors>,
    onError: () => void,
  ) {
    this.http.connect<AttendingDoctors | null>({
      url: 'third:patientDoctor/follow/doctor/list',
      params: { hospitalId, deptCode },
      showLoading: false,
      onSuccess: ({ data, ...reply }) =>
        onSuccess({ ...reply, data: data && { ...data, doctorList: listOf(data.doctorList) } }),
      onError,
    })
  }
  /** The user follows the doctor. */
  SaveDoctorPatient(USER_ID: string | undefined, scDoctorId: Code) {
    this.http.connect({
      url: 'third:patientDoctor/follow/doctor/save',
      params: { USER_ID, scDoctorId },
      showLoading: false,
      ...tellRefusal(),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AttendingDoctorService: AttendingDoctorService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.attending_doctor.service')
  .type('service')
  .name('AttendingDoctorService')
  .params(['HttpServiceBus'])
  .action((...services) => new AttendingDoctorService(...services))
  .build()
