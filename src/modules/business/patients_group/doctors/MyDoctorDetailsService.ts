import { HttpServiceBus } from '@/app/HttpServiceBus'
import type { OnReply } from '@/common/LoadedRecord'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ChatDoctor } from './MyDoctorListService'

const DOCTOR = 2

/** One doctor, as far as the messaging service knows them. */
export class MyDoctorDetailsService extends Live {
  constructor(private readonly http: HttpServiceBus) {
    super()
  }

  getMyDoctorInfo(yxUser: string, onSuccess: OnReply<ChatDoctor>, onError: () => void) {
    this.http.connect<ChatDoctor | null>({
      url: 'third:patientDoctor/getdoctordetail',
      params: { yxUser, userRole: DOCTOR },
      showLoading: false,
      onSuccess,
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyDoctorDetailsService: MyDoctorDetailsService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.my_doctor_details.service')
  .type('service')
  .name('MyDoctorDetailsService')
  .params(['HttpServiceBus'])
  .action((...services) => new MyDoctorDetailsService(...services))
  .build()
