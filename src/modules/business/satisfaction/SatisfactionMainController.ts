/*
 * Sends the patient on to one of two lists, outpatient visits or hospital stays; it loads nothing
 * and keeps no state but the router.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Where links about surveys lead: visits and stays are rated apart. */
export class SatisfactionMainController extends Scope {
  constructor(private readonly router: Router) {
    super()
  }

  rateVisit() {
    this.router.go('satisfaction_clinic')
  }
  rateStay() {
    this.router.go('satisfaction_hospital_list')
  }
}

VumoModule()
  .group('vumo.helvaran.satisfaction.satisfactionMain.controller')
  .type('controller')
  .name('SatisfactionMainController')
  .params(['Router'])
  .action((...services) => new SatisfactionMainController(...services))
  .build()
