import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** How the current hospital finds reports, and the numbers to find them by. */
export class ReportMultipleService extends Live implements KeepsPerson {
  /** 0 not offered, 1 or 2 card number, 3 ID number, 4 phone number. */
  QUERY_TYPE?: Code
  /** The same for inpatient reports; 6 inpatient number. */
  QUERY_TYPE_INHOSPITAL?: Code
  /** The tab that the report pages open on: "HOS" a hospital's reports, "REC" those of all. */
  IS_TAP_TAB?: 'HOS' | 'REC'
  CLINIC_NUM?: string
  INHOSPITAL_NUM?: string

  forgetPerson() {
    this.CLINIC_NUM = this.INHOSPITAL_NUM = undefined
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ReportMultipleService: ReportMultipleService
  }
}

VumoModule()
  .group('vumo.helvaran.report_multiple.service')
  .type('service')
  .name('ReportMultipleService')
  .action(() => new ReportMultipleService())
  .build()
