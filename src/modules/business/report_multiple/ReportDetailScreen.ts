import type { OperationMonitor } from '@/app/services/OperationMonitor'
import { leaveScreen } from '@/common/navigation'
import type { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import type { Code } from '@/common/records'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import {
  canConsult,
  type ReportConsult,
  type ReportMultipleService,
  type ReportOpening,
} from './ReportMultipleService'

/** One report, seen only as long as `isOwn` says so. */
export abstract class ReportDetailScreen extends Scope {
  protected consult: ReportConsult = {}
  protected abstract readonly kind: 'LAB' | 'EXAM'
  protected abstract readonly opened: Partial<ReportOpening>

  constructor(
    protected readonly service: ReportMultipleService,
    protected readonly router: Router,
    private readonly monitor: OperationMonitor,
    private readonly current: Current,
  ) {
    super()
  }

  get isOwn() {
    return !!this.opened.isOwn?.()
  }
  get patient() {
    return this.opened.patient?.() ?? this.current.patient
  }
  get showDelBtn() {
    return !!this.opened.onDeleted
  }
  protected delete(id: Code | undefined, patientId: string | undefined, about: string) {
    const { onDeleted } = this.opened
    this.service.delReportItem({ id, kind: this.kind, patientId, about }, () => {
      onDeleted?.()
      leaveScreen()
    })
  }

  get canConsult() {
    return canConsult(this.consult)
  }
  /** The doctor is asked for the current patient: for whom that is has to be clear where the report may be another's. */
  goToConsultNewDoctor() {
    const { patient, current, router } = this
    if (patient.USER_VS_ID && isSameId(patient.USER_VS_ID, current.patient.USER_VS_ID))
      return this.goToDoctors()
    router.go('custom_patient', {
      onChosen: () => {
        router.makeBehindCurrent()
        this.goToDoctors()
      },
    })
  }
  /** Doctors of the department that the report belongs to, of all hospitals. */
  private goToDoctors() {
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
