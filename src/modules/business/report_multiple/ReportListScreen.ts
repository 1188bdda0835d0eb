import dayjs from 'dayjs'
import { Current } from '@/common/Current'
import { dayText } from '@/common/dates'
import { isSameId } from '@/common/flags'
import type { Headed } from '@/common/headings'
import { type PageAnswer, PagedRows } from '@/common/PagedRows'
import { OperationMonitor } from '@/app/services/OperationMonitor'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { AuthenticationService } from '../center/AuthenticationService'
import { PatientCheck } from './PatientCheck'
import { ReportMultipleService } from './ReportMultipleService'
import { isLab, type ReportRecord, reportTitle } from './reports'
import type { Tips } from './report_tips'

export interface ReportListServices {
  router: Router
  current: Current
  service: ReportMultipleService
  authentication: AuthenticationService
  message: VumoMessageService
  monitor: OperationMonitor
}

/** Reports under headings, from the newest span of time to "the rest", which also takes what has no date. */
export function byTime(
  rows: readonly ReportRecord[],
  spans: [heading: string, holds: (date: dayjs.Dayjs) => boolean][],
): Headed<ReportRecord>[] {
  const groups = spans.map(([heading]): Headed<ReportRecord> => ({ heading, rows: [] }))
  for (const row of rows) {
    const date = dayjs(row.REPORT_DATE || null)
    const at = spans.findIndex(([, holds]) => date.isValid() && holds(date))
    groups[at < 0 ? groups.length - 1 : at].rows.push(row)
  }
  return groups.filter((group) => group.rows.length)
}

const isSameReport = (one: ReportRecord, other: ReportRecord) =>
  isLab(one) === isLab(other) &&
  isSameId(one.EXAM_ID, other.EXAM_ID) &&
  isSameId(one.HOSPITAL_ID, other.HOSPITAL_ID) &&
  isSameId(one.PATIENT_ID, other.PATIENT_ID)

/** What the lists of reports share. They belong to one person: nothing outlives a change of patient, hospital or account. */
export abstract class ReportListScreen extends Scope {
  readonly reports: PagedRows<ReportRecord>
  readonly check: PatientCheck
  tips = ''
  tipsIsShow = true
  emptyText = ''
  private request = 0

  constructor(
    protected readonly state: 'report_multiple' | 'index_hosp',
    protected readonly services: ReportListServices,
  ) {
    super()
    const { service, current, message } = services
    this.reports = new PagedRows('person', (page, answer) => this.load(page, answer), {
      onClear: () => this.forget(),
    })
    this.check = new PatientCheck(service, current, message, {
      completePatient: () => this.completePatient(),
      onPassed: () => this.reports.load(),
    })
  }

  protected abstract load(page: number, answer: PageAnswer<ReportRecord>): void
  abstract get groups(): Headed<ReportRecord>[]

  get current() {
    return this.services.current
  }

  /** What was said beside the reports goes with them. */
  protected forget() {
    this.request++
    this.check.forget()
    this.explain({ tips: '', emptyText: '' })
  }

  /** `show` runs only for the newest request, and never after a change of person. */
  protected ifNewest() {
    const request = ++this.request
    return <A extends unknown[]>(show: (...values: A) => void) =>
      (...values: A) => {
        if (request === this.request) show(...values)
      }
  }

  protected explain({ tips, emptyText }: Tips) {
    Object.assign(this, { tips, emptyText, tipsIsShow: true })
  }

  clickItem(report: ReportRecord) {
    this.services.service.open(report, () => this.removeReport(report))
  }
  delReportData(report: ReportRecord) {
    this.services.service.delReportItem(
      {
        id: report.EXAM_ID,
        kind: report.REPORT_FLAG,
        patientId: report.PATIENT_ID,
        about: `${reportTitle(report)} ${dayText(report.REPORT_DATE)}`,
      },
      () => this.removeReport(report),
    )
  }
  private removeReport(report: ReportRecord) {
    this.reports.remove((row) => isSameReport(row, report))
  }

  // Links

  private comeBack() {
    const { router } = this.services
    return () => void router.returnTo(this.state)
  }
  choosePatient() {
    this.services.router.go('custom_patient', { onChosen: this.comeBack() })
  }
  goToHospitalView() {
    this.services.router.go('hospital_selector', { onChosen: this.comeBack() })
  }
  goToQueryByCard() {
    this.services.router.go('mulreport_query_by_card')
  }
  goToSetPatientInfo() {
    this.services.router.go('mulreport_query_by_card', { isPatientDoubted: true })
  }
  goToAuth() {
    const { authentication, current } = this.services
    authentication.openFor(this, current.patient, { onDone: () => this.reports.load() })
  }
  /** Reports are found by what is written there. */
  private completePatient() {
    const comeBack = this.comeBack()
    this.services.router.go('comm_patient_detail', {
      onSaved: () => {
        this.reports.load()
        comeBack()
      },
    })
  }

  /** For those who see nothing or too little. */
  get lossText() {
    return textsOf('report_multiple')('missing', '查不到报告？')
  }
}
