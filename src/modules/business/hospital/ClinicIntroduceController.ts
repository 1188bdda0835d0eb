/*
 * Registers the hospital introduction controller under a clinic name as well, so changes to that
 * class show here too.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HospitalIntroduceController } from './HospitalIntroduceController'

VumoModule()
  .group('vumo.helvaran.hospital.clinic_introduce.controller')
  .type('controller')
  .name('ClinicIntroduceController')
  .params(['Current', 'Router', 'HospitalDetailService'])
  .action((...services) => new HospitalIntroduceController(...services))
  .build()
