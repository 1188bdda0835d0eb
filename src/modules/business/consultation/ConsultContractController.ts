import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The terms of consultations, which stand in the template. */
export class ConsultContractController extends Scope {}

VumoModule()
  .group('vumo.helvaran.consultation.consult_contract.controller')
  .type('controller')
  .name('ConsultContractController')
  .action(() => new ConsultContractController())
  .build()
