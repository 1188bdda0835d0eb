/*
 * Carries three optional codes on an injectable object, without checking them or acting on them;
 * there is no reset here, so a value stays on the instance until somebody overwrites it.
 */
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What a department's QR code says of the patient to choose. */
export class SelectPatientListService extends Live {
  registType?: Code
  deptType?: Code
  isChild?: Code
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    SelectPatientListService: SelectPatientListService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.my_doctor.select_patient_list.service')
  .type('service')
  .name('SelectPatientListService')
  .action(() => new SelectPatientListService())
  .build()
