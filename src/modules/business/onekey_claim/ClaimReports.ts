/*
 * Joins the ticking of ClaimList with the report services: QuickReportService fills the list and
 * ReportMultipleService opens a single report. A subclass adds where the reports come from, what
 * is said when nothing is ticked, and the next step.
 */
import { Current } from '@/common/Current'
import type { OnReply } from '@/common/LoadedRecord'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { ReportMultipleService } from '../report_multiple/ReportMultipleService'
import type { ReportRecord } from '../report_multiple/reports'
import { ClaimList } from './ClaimList'
import { QuickReportService, type ReportSource } from './QuickReportService'

/** The reports that belong to a claim. */
export abstract class ClaimReports extends ClaimList<ReportRecord> {
  /**
   * A subclass sets this after the constructor below has returned, so it can be read in load() but
   * not during construction.
   */
  protected abstract readonly source: ReportSource

  constructor(
    private readonly service: QuickReportService,
    private readonly reports: ReportMultipleService,
    current: Current,
    message: VumoMessageService,
  ) {
    super(current, message)
  }

  protected load(onReply: OnReply<ReportRecord[]>, onError: () => void) {
    this.service.getReportData(this.source, onReply, onError)
  }
  open(report: ReportRecord) {
    this.reports.open(report)
  }
}
