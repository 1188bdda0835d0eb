import { VumoModule } from '@/vumo_framework/VumoModule'
import { SurveyPage } from './SurveyMenu'

VumoModule()
  .group('vumo.helvaran.satisfaction.hospitalDoctor.controller')
  .type('controller')
  .name('HospitalDoctorController')
  .params([])
  .action(() => new SurveyPage('doctor'))
  .build()
