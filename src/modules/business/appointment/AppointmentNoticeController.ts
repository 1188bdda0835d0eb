/*
 * Works out the booking terms once, when the screen is created, from the doctor and department
 * passed by the opener, with the same `termsOf` that the doctor's page uses.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DoctorChoice } from './booking'
import { termsOf } from './doctor_info/terms'

declare module '@/screen_framework/states' {
  interface Opened {
    appointment_notice: DoctorChoice
  }
}

/** The terms on which a doctor is booked. */
export class AppointmentNoticeController extends Scope {
  readonly terms

  constructor(router: Router) {
    super()
    // Either part may be missing; empty objects keep `termsOf` from receiving undefined.
    const { doctorInfo = {}, SELECT_DEPTGROUPDATA = {} } = router.opened('appointment_notice')
    this.terms = termsOf(doctorInfo, SELECT_DEPTGROUPDATA)
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.notice.controller')
  .type('controller')
  .name('AppointmentNoticeController')
  .params(['Router'])
  .action((...services) => new AppointmentNoticeController(...services))
  .build()
