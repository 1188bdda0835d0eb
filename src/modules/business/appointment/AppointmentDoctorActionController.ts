/*
 * Sets up the list of posts for the one doctor named in the opened state, leaving the rest to the
 * base class DoctorPosts, which gets the services through its constructor.
 */
import { ConsultDoctorMainService } from '@/modules/business/consultation/ConsultDoctorMainService'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { AppointmentDoctorActionService } from './AppointmentDoctorActionService'
import { DoctorPosts } from './doctor_info/DoctorPosts'

/** All posts of one doctor. */
export class AppointmentDoctorActionController extends DoctorPosts {
  readonly name?: string

  constructor(
    router: Router,
    message: VumoMessageService,
    posts: AppointmentDoctorActionService,
    service: ConsultDoctorMainService,
  ) {
    super(router, message, posts, service)
    // Without doctorInfo the empty object stands in, so the name and all parts of the key are
    // undefined instead of the constructor throwing.
    const { HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE, DOCTOR_NAME } =
      router.opened('doctor_action').doctorInfo ?? {}
    this.name = DOCTOR_NAME
    // Translates the record's field names into the key that getDoctorAction takes. It is set after
    // super() has run, so the base constructor cannot rely on it.
    this.doctor = { hospitalId: HOSPITAL_ID, deptCode: DEPT_CODE, doctorCode: DOCTOR_CODE }
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_action.controller')
  .type('controller')
  .name('AppointmentDoctorActionController')
  .params(['Router', 'VumoMessageService', 'AppointmentDoctorActionService', 'ConsultDoctorMainService'])
  .action((...services) => new AppointmentDoctorActionController(...services))
  .build()
