import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { SupportingHospital } from './HealthCardService'

declare module '@/screen_framework/states' {
  interface Opened {
    supportHospital: { supportHosList: SupportingHospital[]; tip: string }
  }
}

/** The hospitals that take a health card. */
export class SupportHospitalController extends Scope {
  readonly opened

  constructor(router: Router) {
    super()
    this.opened = router.opened('supportHospital')
  }
}

VumoModule()
  .group('vumo.helvaran.supportHospital.controller')
  .type('controller')
  .name('SupportHospitalController')
  .params(['Router'])
  .action((...services) => new SupportHospitalController(...services))
  .build()
