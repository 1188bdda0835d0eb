/*
 * Lets the patient tick inpatient reports, the last list of the claim. Instead of passing a number
 * on, it shows a message for two seconds and then opens claim_complete. A hold on checking spans
 * that time, so that the step cannot be finished twice.
 */
import { Current } from '@/common/Current'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { ReportMultipleService } from '../report_multiple/ReportMultipleService'
import { ClaimReports } from './ClaimReports'
import { QuickReportService } from './QuickReportService'

/**
 * In milliseconds, both for the message and for the timer, so that the two end together.
 */
const CHECKING = 2000

export class InHospitalReportController extends ClaimReports {
  readonly opened
  readonly checking = new Sending()
  protected readonly source = 'inpatient'
  protected readonly nothingChosen = textsOf('in_hospital_report')('checkNull', '请选择住院检查检验单')

  constructor(
    service: QuickReportService,
    reports: ReportMultipleService,
    private readonly router: Router,
    current: Current,
    private readonly messages: VumoMessageService,
  ) {
    super(service, reports, current, messages)
    this.opened = router.opened('in_hospital_report')
  }

  /** Nothing is sent: the papers have only been gathered. */
  protected goOn() {
    // next() still works during the wait; a second tap ends here and starts no second timer.
    if (this.checking.isBusy) return
    const release = this.checking.hold()
    const content = textsOf('in_hospital_report')('checking', '正在核对理赔资料...')
    this.messages.broadcast({ content, duration: CHECKING })
    // Leaving the screen during the wait must not pull the patient to claim_complete, so the
    // navigation is bound to this screen being shown.
    const finish = this.whileShown(() => this.router.go('claim_complete'))
    // The hold is released outside the wrapped callback, so it ends even if the navigation no
    // longer takes place.
    setTimeout(() => {
      release()
      finish()
    }, CHECKING)
  }
}

VumoModule()
  .group('vumo.helvaran.in_hospital_report.controller')
  .type('controller')
  .name('InHospitalReportController')
  .params(['QuickReportService', 'ReportMultipleService', 'Router', 'Current', 'VumoMessageService'])
  .action((...services) => new InHospitalReportController(...services))
  .build()
