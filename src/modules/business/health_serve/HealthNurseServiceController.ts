import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type NurseEntry, NurseService } from './NurseService'

/** The nurses' services, each with what it is. */
export class HealthNurseServiceController extends Scope {
  readonly entries: NurseEntry[]

  constructor(router: Router, nurses: NurseService) {
    super()
    this.entries = nurses.entries(router.opened('health_nurse_service'))
  }
}

VumoModule()
  .group('vumo.helvaran.health.nurse.service.controller')
  .type('controller')
  .name('HealthNurseServiceController')
  .params(['Router', 'NurseService'])
  .action((...services) => new HealthNurseServiceController(...services))
  .build()
