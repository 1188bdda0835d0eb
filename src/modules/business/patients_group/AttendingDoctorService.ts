import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { ServerResult } from '@/app/HttpServiceBusService'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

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
export interface FollowUpReply {
  /** "000" known, "002" unknown. */
  followCode?: string
  userInfo?: FollowUpPatient
}

/** What the follow-up platform of a department knows. */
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
