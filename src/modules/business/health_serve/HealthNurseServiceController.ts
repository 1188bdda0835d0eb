import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HealthService } from './HealthService'
import { type NurseEntry, NurseService } from './NurseService'

/** The nurses' services, each with what it is. */
export class HealthNurseServiceController extends Scope {
  readonly entries: NurseEntry[]

  constructor(health: HealthService, nurses: NurseService) {
    super()
    this.entries = nurses.entries(health.nurseServiceNavControl)
  }
}

VumoModule()
  .group('vumo.helvaran.health.nurse.service.controller')
  .type('controller')
  .name('HealthNurseServiceController')
  .params(['HealthService', 'NurseService'])
  .action((...services) => new HealthNurseServiceController(...services))
  .build()
