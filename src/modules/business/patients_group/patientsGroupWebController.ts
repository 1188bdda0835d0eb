import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

declare module '@/screen_framework/states' {
  interface Opened {
    /** Of a link in a chat. */
    patient_group_web: { webUrl: string }
  }
}

/** A page that somebody has sent in a chat. */
export class PatientsGroupWebController extends Scope {
  readonly webUrl: string

  constructor(router: Router) {
    super()
    this.webUrl = router.opened('patient_group_web').webUrl ?? ''
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.patients_group_web.controller')
  .type('controller')
  .name('patientsGroupWebController')
  .params(['Router'])
  .action((router) => new PatientsGroupWebController(router))
  .build()
