import type { OperationMonitor } from '@/app/services/OperationMonitor'
import { leaveScreen } from '@/common/navigation'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { canConsult, type ReportConsult, type ReportMultipleService } from './ReportMultipleService'

/** One report. It is seen only as long as its patient is the current one. */
export abstract class ReportDetailScreen extends Scope {
  protected consult: ReportConsult = {}
  protected abstract readonly kind: 'LAB' | 'EXAM'
  protected abstract readonly opened: { isOwn?: () => boolean; onDeleted?: () => void }

  constructor(
    protected readonly service: ReportMultipleService,
    protected readonly router: Router,
    private readonly monitor: OperationMonitor,
  ) {
    super()
  }

  get isOwn() {
    return !!this.opened.isOwn?.()
  }
  get showDelBtn() {
    return !!this.opened.onDeleted
  }
  protected delete(id: Code | undefined, patientId: string | undefined, about: string) {
    const leave = this.whileShown(leaveScreen)
    const { onDeleted } = this.opened
    this.service.delReportItem({ id, kind: this.kind, patientId, about }, () => {
      onDeleted?.()
      leave()
    })
  }

  get canConsult() {
    return canConsult(this.consult)
  }
  /** Doctors of the department that the report belongs to, of all hospitals. */
  goToConsultNewDoctor() {
    const { SENIOR_ID, SENIOR_NAME } = this.consult
    this.monitor.record(
      this.kind === 'LAB' ? 'lab_consult_doctor_list' : 'exam_consult_doctor_list',
      'report',
    )
    this.router.go('consult_doctor_list', {
      hospitalId: '',
      doctorTypeTmp: 'ALL',
      defaultDept: { code: String(SENIOR_ID ?? ''), name: SENIOR_NAME },
    })
  }
}
