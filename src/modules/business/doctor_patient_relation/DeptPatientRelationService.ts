import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What a department's QR code hands to the page that asks for the patient. */
export class DeptPatientRelationService extends Live {
  registType?: Code
  /** 0 inpatient number, 1 outpatient number. */
  deptType?: Code
  /** 1: the patient is a child. */
  isChild?: Code
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DeptPatientRelationService: DeptPatientRelationService
  }
}

VumoModule()
  .group('vumo.helvaran.dept.patient.relation.service')
  .type('service')
  .name('DeptPatientRelationService')
  .action(() => new DeptPatientRelationService())
  .build()
