import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { doctorPhotoOf } from '@/common/doctor_photo'
import { isSameId } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import type { Code, HospitalRow } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorRecord } from '../appointment/booking'

export type RegistJumpInfo = Pick<
  HospitalRow,
  'HOSPITAL_NAME' | 'MAILING_ADDRESS' | 'PROVINCE_CODE' | 'PROVINCE_NAME' | 'CITY_CODE' | 'CITY_NAME'
>

/** A doctor whom a patient follows. */
export interface CaredDoctor extends DoctorRecord {
  /** 0: takes no appointments, no registrations for today. */
  APPOINT_POWER?: Code
  REGIST_POWER?: Code
}

/** Somebody who looks after a patient for long. */
export interface FamilyDoctor {
  /** 2 family doctor, 3 for a chronic disease. */
  type?: Code
  scDoctorId?: string
  /** The doctor's account at the messaging service. */
  yxUser?: string
  doctorName?: string
  doctorPhoto?: string
  doctorSex?: Code
  scUserVsId?: string
  patientName?: string
  userRole?: Code
}
export interface FamilyDoctors {
  oftenName?: string
  userVsId?: string
  myfamilyDoctorInfos?: FamilyDoctor[] | null
}

const PATIENT_WORDS = '/patientwords/action/PatientWordsActionC.jspx'
/** The doctors of a patient. Also finds the hospital of a doctor or a record, so that it can be made the current one. */
export class MyCareDoctorsService extends Live {
  /** The part of the page that was shown last: 1 followed, 2 bookings, 3 family doctors. */
  lastSelectPage = 1

  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {
    super()
  }

  queryMyCareList(onReply: OnReply<CaredDoctor[]>, onError: () => void) {
    const { user, patient, isHospitalFixed, launch } = this.current
    this.http.connect<{ rows?: CaredDoctor[] } | null>({
      url: PATIENT_WORDS,
      params: { op: 'queryMyCareList', userId: user.USER_ID, userVsId: patient.USER_VS_ID },
      showLoading: false,
      onSuccess: ({ success, data, message, alertType }) =>
        onReply({
          success,
          message: alertType === 'ALERT' ? message : undefined,
          data: (data?.rows ?? [])
            .filter(({ HOSPITAL_ID }) => !isHospitalFixed || isSameId(HOSPITAL_ID, launch.hospitalID))
            .map((doctor) => ({ ...doctor, DOCTOR_PIC_PATH: doctorPhotoOf(doctor.DOCTOR_PIC_PATH) })),
        }),
      onError,
    })
  }

  /** Of all patients of the account. */
  queryFamilyDoctor(onReply: OnReply<FamilyDoctors[]>, onError: () => void) {
    this.http.connect<FamilyDoctors[] | null>({
      url: 'third:familyDoctorInfo/queryFamilyDoctor',
      showLoading: false,
      onSuccess: onReply,
      onError,
    })
  }

  /** `onFail` gets what the server said, or nothing when it could not be reached. */
  queryHospitalInfo(
    hospitalId: string,
    onData: (hospital: RegistJumpInfo) => void,
    onFail?: (message?: string) => void,
  ) {
    this.http.connect<RegistJumpInfo | null>({
      url: PATIENT_WORDS,
      params: { op: 'queryRegistJumpInfo', DOCTOR_HOSPITALID: hospitalId },
      onSuccess: ({ data, message }) => (data ? onData(data) : onFail?.(message ?? '')),
      onError: () => onFail?.(),
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyCareDoctorsService: MyCareDoctorsService
  }
}

VumoModule()
  .group('vumo.helvaran.zerede.my_care_doctors.service')
  .type('service')
  .name('MyCareDoctorsService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new MyCareDoctorsService(...services))
  .build()
