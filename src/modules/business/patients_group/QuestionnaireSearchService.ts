/*
 * Holds the kind of number and the two numbers for a patient lookup as plain fields on an
 * injectable object; it neither checks them nor sends a request.
 */
import type { KeepsPerson } from '@/common/person'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the follow-up page looks a patient up by. */
export class QuestionnaireSearchService extends Live implements KeepsPerson {
  /** 0 inpatient number, 1 outpatient number. */
  deptType?: Code
  clinicNo?: string
  hospitalizationNo?: string

  forgetPerson() {
    // `deptType` stays, as it tells the kind of number and not whose: it may still be 1 while both
    // numbers are undefined.
    this.clinicNo = this.hospitalizationNo = undefined
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QuestionnaireSearchService: QuestionnaireSearchService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.questionnaire_search.service')
  .type('service')
  .name('QuestionnaireSearchService')
  .action(() => new QuestionnaireSearchService())
  .build()
