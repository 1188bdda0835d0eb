/*
 * Lets the patient tick outpatient reports for a claim, and sends their number on to
 * in_hospital_report. Loading and opening come from ClaimReports, ticking and the check for an
 * empty choice from ClaimList.
 */
import { Current } from '@/common/Current'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ReportMultipleService } from '../report_multiple/ReportMultipleService'
import { ClaimReports } from './ClaimReports'
import { QuickReportService } from './QuickReportService'

declare module '@/screen_framework/states' {
  interface Opened {
    in_hospital_report: { selectReportNumbers: number }
  }
}

export class ClinicReportController extends ClaimReports {
  readonly opened
  /**
   * QuickReportService sends this as REPORT_SOURCE '0'; the inpatient step uses '1'.
   */
  protected readonly source = 'clinic'
  protected readonly nothingChosen = textsOf('clinic_report')('checkNull', '请选择门诊检查检验单')

  /**
   * The order must match the params at the registration below, since the services are handed over
   * by position.
   */
  constructor(
    service: QuickReportService,
    reports: ReportMultipleService,
    private readonly router: Router,
    current: Current,
    message: VumoMessageService,
  ) {
    super(service, reports, current, message)
    this.opened = router.opened('clinic_report')
  }

  /**
   * Reached only with ticked reports or with "none" chosen, in which case the number is 0.
   */
  protected goOn(selectReportNumbers: number) {
    this.router.go('in_hospital_report', { selectReportNumbers })
  }
}

VumoModule()
  .group('vumo.helvaran.clinic_report.controller')
  .type('controller')
  .name('ClinicReportController')
  .params(['QuickReportService', 'ReportMultipleService', 'Router', 'Current', 'VumoMessageService'])
  .action((...services) => new ClinicReportController(...services))
  .build()
