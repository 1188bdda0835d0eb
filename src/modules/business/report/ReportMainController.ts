import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import './CheckController'
import './InspectionController'

declare module '@/screen_framework/states' {
  interface Opened {
    /** The tab to open on: 0 exams, 1 lab tests. */
    report: { tabIndex?: number }
  }
}

/** Reports as the current hospital keeps them by itself. */
export class ReportMainController extends Scope {
  tab: number

  constructor(router: Router) {
    super()
    this.tab = Number(router.opened('report').tabIndex) ? 1 : 0
  }
}

VumoModule()
  .group('vumo.helvaran.report.main.controller')
  .type('controller')
  .name('ReportMainController')
  .params(['Router'])
  .action((router) => new ReportMainController(router))
  .build()
