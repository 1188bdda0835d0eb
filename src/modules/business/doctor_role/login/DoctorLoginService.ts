import { Current } from '@/common/Current'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Which doctor an account acts as. */
export class DoctorLoginService {
  constructor(private readonly current: Current) {}

  /** 0 a doctor of the current hospital, 1 a doctor of another one, 2 no doctor. */
  checkIsBindingDoctor(): 0 | 1 | 2 {
    const user = this.current.user
    const hospital = this.current.hospital
    if (!user.DOCTOR_CODE) return 2
    return user.DOCTOR_HOSPITAL_ID === hospital.id ? 0 : 1
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorLoginService: DoctorLoginService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.login.service')
  .type('service')
  .name('DoctorLoginService')
  .params(['Current'])
  .action((...services) => new DoctorLoginService(...services))
  .build()
