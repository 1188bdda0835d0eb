import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { DeptRecord } from './AppointmentDeptGroupService'

export interface DoctorRecord extends DeptRecord {
  DOCTOR_CODE?: string
  DOCTOR_NAME?: string
  DOCTOR_TITLE?: string
  DOCTOR_DESC?: string
  DOCTOR_PIC_PATH?: string
  /** From 0 to 5. */
  DOCTOR_SCORE?: Code
  /** How many people follow the doctor. */
  CARE_COUNT?: Code
  HOSPITAL_NAME?: string
  /** null: the doctor page loads the doctor itself. */
  DOCTOR_SCHEDULE_LIST?: ScheduleRecord[] | null
  /** "doctor_patient_relation": the doctor page goes back to the home tab. */
  ROOT_NAME?: string
}

export interface ScheduleRecord {
  /** "YYYY/MM/DD" */
  CLINIC_DATE?: string
  CLINIC_DURATION?: string
  /** "1" bookable, "2" off duty, "3" not yet bookable, "4" stopped, else full. */
  ISTIME?: Code
  /** "0" appointment for a later day, "1" same-day registration. */
  BUSSINESS_TYPE?: Code
}

/** The doctor and the schedule of a booking in progress. */
export class AppointmentDoctorDetailService extends Live {
  doctorInfo?: DoctorRecord
  selSchedule?: ScheduleRecord
  /** The tab that the doctor page opens on, once: 1 consultation, 2 network clinic, else the schedule. */
  activeTab = 0
  /** Dates as 2024-5-3; the doctor page opens on the first week that has one of them. */
  selectDate?: string[]
  /** The doctor's place in the list that opened the page, and what following changed there: 1, -1 or 0. */
  doctorCare?: { index: number; careFlag: number }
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
