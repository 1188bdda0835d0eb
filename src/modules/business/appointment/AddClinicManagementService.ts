import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

export interface RushRecord {
  HOSPITAL_ID?: string
  RUSH_ID?: string
  /** "0" reminder, "1" automatic grab. */
  ADD_CLINIC_TYPE?: Code
}

/** The slot grab that the grab pages show. */
export class AddClinicManagementService extends Live implements KeepsPerson {
  DOCTOR_INFO?: RushRecord
  /** The tab that the list of grabs opens on: 0 reminders, 1 automatic grabs. */
  rush_type: Code = 0

  forgetPerson() {
    this.DOCTOR_INFO = undefined
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddClinicManagementService: AddClinicManagementService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.add.clinic.management.service')
  .type('service')
  .name('AddClinicManagementService')
  .action(() => new AddClinicManagementService())
  .build()
