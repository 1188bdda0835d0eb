/*
 * Joins the doctor's and the hospital's survey of one outpatient visit under one menu.
 * `SurveyMenu` does the work of keeping and changing sides; this class gives it the two subjects
 * and the way to each screen. A side shown for the first time opens directly, and its `Survey`
 * loads the questions.
 */
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { SatisfactionDoctorService } from './SatisfactionDoctorService'
import { SatisfactionHospitalService } from './SatisfactionHospitalService'
import { type OpenedSurvey, type Side, SurveyMenu } from './SurveyMenu'
import type { SurveyRecord } from './visit_survey'

/** What a patient says after an outpatient visit. */
export class SatisfactionMenuController extends SurveyMenu<SurveyRecord> {
  constructor(
    private readonly router: Router,
    doctor: SatisfactionDoctorService,
    hospital: SatisfactionHospitalService,
  ) {
    super(router.opened('satisfaction_menu'), { doctor, hospital })
  }

  protected open(side: Side) {
    // The path is built from the side, so the states declared below must keep these endings.
    this.router.go(`satisfaction_menu.satisfaction_${side}`)
  }
}

declare module '@/screen_framework/states' {
  // The clinic list goes straight to a child state with its record, so the children take the same
  // data as the menu.
  interface Opened {
    satisfaction_menu: OpenedSurvey<SurveyRecord>
    'satisfaction_menu.satisfaction_doctor': OpenedSurvey<SurveyRecord>
    'satisfaction_menu.satisfaction_hospital': OpenedSurvey<SurveyRecord>
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.satisfactionMenu.controller')
  .type('controller')
  .name('SatisfactionMenuController')
  .params(['Router', 'SatisfactionDoctorService', 'SatisfactionHospitalService'])
  .action((...services) => new SatisfactionMenuController(...services))
  .build()
