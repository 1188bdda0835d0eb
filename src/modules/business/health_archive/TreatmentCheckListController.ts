import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ArchiveReport } from './archive'

declare module '@/screen_framework/states' {
  interface Opened {
    treatment_check_list: { DETAIL_CHECK_LIST: ArchiveReport[]; isOwn: () => boolean }
  }
}

/** The reports of a visit. */
export class TreatmentCheckListController extends Scope {
  readonly opened

  constructor(private readonly router: Router) {
    super()
    this.opened = router.opened('treatment_check_list')
  }

  open(CHECK_DETAIL: ArchiveReport) {
    this.router.go('treatment_check_detail', { CHECK_DETAIL, isOwn: this.opened.isOwn ?? (() => false) })
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.treatment.check.list.controller')
  .type('controller')
  .name('TreatmentCheckListController')
  .params(['Router'])
  .action((router) => new TreatmentCheckListController(router))
  .build()
