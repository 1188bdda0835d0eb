/*
 * Fetches a patient's reports for the two report steps of a claim and decides whether they may be
 * listed. Both steps use the same request and differ only in REPORT_SOURCE. Reports that are not
 * shown are answered as an empty list.
 */
import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { OnReply } from '@/common/LoadedRecord'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { type HospitalReports, reportsIn } from '../report_multiple/hospital_reports'
import type { ReportRecord } from '../report_multiple/reports'

/**
 * Where the report was made; getReportData() turns it into the server's code.
 */
export type ReportSource = 'clinic' | 'inpatient'

export class QuickReportService {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly current: Current,
  ) {}

  /** The patient's reports at the current hospital; none where it does not show them to this patient. */
  getReportData(source: ReportSource, onReply: OnReply<ReportRecord[]>, onError: () => void) {
    this.http.connect<HospitalReports | null>({
      url: 'report/action/ExamActionC.jspx',
      params: {
        op: 'queryReportData',
        HOSPITAL_ID: this.current.hospital.id || undefined,
        IS_TAP_TAB: 'HOS',
        REPORT_SOURCE: source === 'clinic' ? '0' : '1',
      },
      showLoading: false,
      onSuccess: ({ success, message, data }) => {
        // Off means that both kinds are switched off: with EXAM_STATUS 0 and LAB_STATUS 1 the
        // reports can still be shown.
        const isOff = isCode(data?.EXAM_STATUS, 0) && isCode(data?.LAB_STATUS, 0)
        // The patient must have passed the check as well, whatever the two statuses say.
        const isShown = !isOff && isCode(data?.IS_CHECK_PASS, 1)
        // The server's success is kept even when the reports are withheld, so ClaimList sees a
        // valid empty list and presets "none" instead of reporting a problem.
        onReply({ success, message, data: isShown ? reportsIn(data) : [] })
      },
      onError,
    })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    QuickReportService: QuickReportService
  }
}

VumoModule()
  .group('vumo.helvaran.clinic_report.service')
  .type('service')
  .name('QuickReportService')
  .params(['HttpServiceBus', 'Current'])
  .action((...services) => new QuickReportService(...services))
  .build()
