import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { HospitalRow } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export type RegistJumpInfo = Pick<
  HospitalRow,
  'HOSPITAL_NAME' | 'MAILING_ADDRESS' | 'PROVINCE_CODE' | 'PROVINCE_NAME' | 'CITY_CODE' | 'CITY_NAME'
>

/** Finds the hospital that a doctor or a record belongs to, so that it can be made the current one. */
export class MyCareDoctorsService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  /** `onFail` gets what the server said, or nothing when it could not be reached. */
  queryHospitalInfo(
    hospitalId: string,
    onData: (hospital: RegistJumpInfo) => void,
    onFail?: (message?: string) => void,
  ) {
    this.http.connect<RegistJumpInfo | null>({
      url: '/patientwords/action/PatientWordsActionC.jspx',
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
  .params(['HttpServiceBus'])
  .action((...services) => new MyCareDoctorsService(...services))
  .build()
