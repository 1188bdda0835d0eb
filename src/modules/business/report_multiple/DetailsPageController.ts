import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ReportItem } from './hospital_reports'

/** Which kinds of report a hospital lets be looked up. */
export class DetailsPageController extends Scope {
  readonly reportSupport: ReportItem[]

  constructor(router: Router) {
    super()
    this.reportSupport = router.opened('details_page').reportSupport ?? []
  }
}

VumoModule()
  .group('vumo.helvaran.report.multiple.details.page.controller')
  .type('controller')
  .name('DetailsPageController')
  .params(['Router'])
  .action((router) => new DetailsPageController(router))
  .build()
