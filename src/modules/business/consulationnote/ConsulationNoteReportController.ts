import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ConsultationNoteDetail } from './ConsulationNoteService'

declare module '@/screen_framework/states' {
  interface Opened {
    consulationnotereport: { reportData: ConsultationNoteDetail }
  }
}

/** What the doctors concluded. */
export class ConsulationNoteReportController extends Scope {
  /** Nothing after a reload. */
  readonly record?: ConsultationNoteDetail

  constructor(router: Router) {
    super()
    this.record = router.opened('consulationnotereport').reportData
  }
}

VumoModule()
  .group('vumo.helvaran.consulationnote.report.controller')
  .type('controller')
  .name('ConsulationNoteReportController')
  .params(['Router'])
  .action((...services) => new ConsulationNoteReportController(...services))
  .build()
