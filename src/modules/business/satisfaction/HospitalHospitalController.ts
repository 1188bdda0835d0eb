import { VumoModule } from '@/vumo_framework/VumoModule'
import { SurveyPage } from './SurveyMenu'

VumoModule()
  .group('vumo.helvaran.satisfaction.hospitalHospital.controller')
  .type('controller')
  .name('HospitalHospitalController')
  .params([])
  .action(() => new SurveyPage('hospital'))
  .build()
