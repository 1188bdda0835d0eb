/*
 * Registers ClinicPaymentQueryController under a second name, so that the form for paid bills
 * shares its code; the class tells the pages apart by router.name.
 */
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ClinicPaymentQueryController } from './ClinicPaymentQueryController'

VumoModule()
  .group('vumo.helvaran.myWallet.clinicPaidQueryController.controller')
  .type('controller')
  .name('ClinicPaidQueryController')
  .params(['Router', 'Current', 'VumoMessageService', 'CommPatientDetailService'])
  .action((...services) => new ClinicPaymentQueryController(...services))
  .build()
