import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DeptRecord } from './AppointmentDeptGroupService'

export interface DoctorRecord extends DeptRecord {
  DOCTOR_CODE?: string
  DOCTOR_NAME?: string
  DOCTOR_TITLE?: string
  DOCTOR_DESC?: string
  HOSPITAL_NAME?: string
  /** null: the doctor page loads the doctor itself. */
  DOCTOR_SCHEDULE_LIST?: ScheduleRecord[] | null
  /** "doctor_patient_relation": the doctor page goes back to the home tab. */
  ROOT_NAME?: string
}

export interface ScheduleRecord {
  /** "0" appointment for a later day, "1" same-day registration. */
  BUSSINESS_TYPE?: Code
}

/** The doctor and the schedule of a booking in progress. */
export class AppointmentDoctorDetailService extends Live {
  doctorInfo?: DoctorRecord
  selSchedule?: ScheduleRecord
  /** The tab that the doctor page opens on, once: 1 consultation, 2 network clinic, else the schedule. */
  activeTab = 0
  /** The doctor whom the next visit of the doctor page follows for the current patient. */
  doctorQRcodeData?: { hospitalId?: string; deptCode?: string; doctorCode?: string }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDoctorDetailService: AppointmentDoctorDetailService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.doctor_detail.service')
  .type('service')
  .name('AppointmentDoctorDetailService')
  .action(() => new AppointmentDoctorDetailService())
  .build()
