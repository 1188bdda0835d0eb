import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A department; whoever enters with a doctor leaves the doctor's fields in it as well. */
export interface DeptRecord {
  DEPT_CODE?: string
  DEPT_NAME?: string
  HOSPITAL_ID?: string
  /** 1: a department that consults online. */
  IS_ONLINE?: Code
}

/** The department chosen for a booking. */
export class AppointmentDeptGroupService extends Live {
  SELECT_DEPTGROUPDATA: DeptRecord = {}
  /** The hospital to switch back to when the department list is left in referral mode. */
  HOSPITAL_ID_HISTORY?: string
  REFERRAL_REG_ID?: string
  /** 0 ordinary booking, 2 referral. */
  IS_REFERRAL?: Code
  /** Who opened the department list, and where its choice leads. */
  ROUTER_STATE?: string
  TO_ROUTER_STATE?: string
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AppointmentDeptGroupService: AppointmentDeptGroupService
  }
}

VumoModule()
  .group('vumo.helvaran.appointment.service')
  .type('service')
  .name('AppointmentDeptGroupService')
  .action(() => new AppointmentDeptGroupService())
  .build()
