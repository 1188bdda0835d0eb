import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Advice } from './archive'

declare module '@/screen_framework/states' {
  interface Opened {
    medical_information: { DETAIL_ADVICES_LIST: Advice[]; isOwn: () => boolean }
  }
}

/** What doctors have ordered during a stay. */
export class MedicalInformationController extends Scope {
  readonly opened

  constructor(router: Router) {
    super()
    this.opened = router.opened('medical_information')
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.medication.information.controller')
  .type('controller')
  .name('MedicalInformationController')
  .params(['Router'])
  .action((router) => new MedicalInformationController(router))
  .build()
