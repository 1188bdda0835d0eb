import type { KeepsPerson } from '@/common/person'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface RecordRef {
  HOSPITAL_ID?: string
  REG_ID?: string
}

/** The booked record that the detail and result pages show. */
export class AppointmentRegistDetilService extends Live implements KeepsPerson {
  /** Replaced as a whole, never changed: it may still be shown by a list. */
  RECORD: RecordRef = {}

  forgetPerson() {
    this.RECORD = {}
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentRegistDetilService: AppointmentRegistDetilService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.appointment_regist_detil.service')
  .type('service')
  .name('AppointmentRegistDetilService')
  .action(() => new AppointmentRegistDetilService())
  .build()
