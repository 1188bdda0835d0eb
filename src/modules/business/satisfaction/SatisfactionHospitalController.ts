/*
 * Makes the page for the hospital's side; `SurveyPage` gets its survey from the parent menu.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { SurveyPage } from './SurveyMenu'

VumoModule()
  .group('vumo.helvaran.satisfaction.satisfactionHospital.controller')
  .type('controller')
  .name('SatisfactionHospitalController')
  .params([])
  .action(() => new SurveyPage('hospital'))
  .build()
