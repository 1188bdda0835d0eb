import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The department whose attending doctors are offered. */
export class AttendingDoctorService extends Live {
  hospitalId?: string
  deptCode?: string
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
  .action(() => new AttendingDoctorService())
  .build()
