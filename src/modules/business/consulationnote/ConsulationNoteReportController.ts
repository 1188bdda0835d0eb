/*
 * Holds the consultation that the opener hands over through the router; nothing is loaded here.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ConsultationNoteDetail } from './ConsulationNoteService'

declare module '@/screen_framework/states' {
  interface Opened {
    consulationnotereport: { reportData: ConsultationNoteDetail; isOwn: () => boolean }
  }
}

/** What the doctors concluded. */
export class ConsulationNoteReportController extends Scope {
  readonly record: ConsultationNoteDetail
  /**
   * Tells at the time of the call whether the record still belongs to the current user and
   * patient, where the opener passed it on.
   */
  readonly isOwn?: () => boolean

  constructor(router: Router) {
    super()
    // Opened without parameters, the page gets an empty record and no `isOwn`, so neither may be
    // relied on.
    const { reportData = {}, isOwn } = router.opened('consulationnotereport')
    this.record = reportData
    this.isOwn = isOwn
  }
}

VumoModule()
  .group('vumo.helvaran.consulationnote.report.controller')
  .type('controller')
  .name('ConsulationNoteReportController')
  .params(['Router'])
  .action((...services) => new ConsulationNoteReportController(...services))
  .build()
