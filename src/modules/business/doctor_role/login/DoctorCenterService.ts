import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the doctor's own centre hands to the screens that it opens. */
export class DoctorCenterService extends Live {
  /** "doctorCenter": the role page was opened from there. */
  skipRoute = ''
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorCenterService: DoctorCenterService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor_role.center.service')
  .type('service')
  .name('DoctorCenterService')
  .action(() => new DoctorCenterService())
  .build()
