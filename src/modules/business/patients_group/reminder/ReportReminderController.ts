/*
 * Announces a lab or exam report and opens its detail page on a tap. The base class holds the
 * record, from the data given or by the id of its notice. Whom the report is about is kept apart
 * from the current patient, since it may be somebody else, and goes along to the detail page.
 */
import { Current } from '@/common/Current'
import { timeText } from '@/common/dates'
import type { Code } from '@/common/records'
import { parsed } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { CustomPatientService } from '../../center/CustomPatientService'
import { NoticeRecordService } from '../../messagecenter/NoticeRecordService'
import { type ReminderRecord, ReminderScreen } from './ReminderScreen'

interface LabReport {
  LAB_ID?: string
  ITEM_NAME?: string
  TEST_NO?: string
  PHOTO_URL?: string
  RECORDING_TIME?: string
  PATIENT_ID?: string
  REPORT_DATE?: string
  LAB_SOURCE?: string
  PICTURE_STATUS?: string
  PICTURE_SOURCE?: string
}
interface ReportReminder extends ReminderRecord {
  C_REPORT_LAB_TEST_MASTER_EXT?: LabReport
  C_REPORT_EXAM_MASTER_EXT?: Record<string, unknown> & { EXAM_SUB_CLASS?: string; REPORT_DATE?: string }
}

declare module '@/screen_framework/states' {
  interface Opened {
    /** `userVsId`: whom the report is about, where the notice says so. */
    report_reminder: { reportData?: object; messageId?: string; userVsId?: Code }
  }
}

/** A report has come, perhaps that of somebody else than the current patient. */
export class ReportReminderController extends ReminderScreen<ReportReminder> {
  /**
   * Stays empty when the notice does not say whom it is about. The object is filled in, never
   * replaced, so whoever holds it sees a name that comes later.
   */
  readonly patient: { USER_VS_ID?: string; OFTEN_NAME?: string } = {}

  constructor(
    notices: NoticeRecordService,
    private readonly router: Router,
    private readonly current: Current,
    patients: CustomPatientService,
  ) {
    const { reportData, messageId, userVsId } = router.opened('report_reminder')
    super(notices, reportData, messageId)
    // Nobody is assumed here: taking the current patient instead could put a wrong name to the
    // report.
    if (!userVsId) return
    this.patient.USER_VS_ID = String(userVsId)
    // The name of the current patient is at hand; that of another is asked for and may come after
    // the constructor is done.
    if (patients.isCurrent(String(userVsId))) this.patient.OFTEN_NAME = current.patient.OFTEN_NAME
    else patients.nameOf(userVsId, (name) => (this.patient.OFTEN_NAME = name))
  }

  get lab() {
    // Undefined when the notice has no lab report, which clickItem relies on to tell the two kinds
    // apart.
    return parsed<LabReport>(this.record.data?.C_REPORT_LAB_TEST_MASTER_EXT)
  }
  get exam() {
    return parsed<NonNullable<ReportReminder['C_REPORT_EXAM_MASTER_EXT']>>(
      this.record.data?.C_REPORT_EXAM_MASTER_EXT,
    )
  }

  formatDate(date?: string) {
    return timeText(date)
  }

  clickItem() {
    const { lab, exam } = this
    const isOwn = this.current.mark('user')
    // Given as a function, so that the detail page asks for the patient when it needs one; the
    // name may still be on its way at the tap.
    const patient = () => this.patient
    // A lab report goes before an exam when a record has both. With neither, the tap does nothing.
    if (lab) {
      const { LAB_ID, PHOTO_URL, PATIENT_ID, LAB_SOURCE, PICTURE_STATUS, PICTURE_SOURCE } = lab
      // The names shift on the way: RECORDING_TIME becomes REPORT_DATE, and the report's own
      // REPORT_DATE becomes REPORT_TIME. Passing the report on as it is would therefore fill these
      // fields differently.
      this.router.go('lab_detail', {
        ...{ LAB_ID, PHOTO_URL, PATIENT_ID, LAB_SOURCE, PICTURE_STATUS, PICTURE_SOURCE },
        LAB_ITEM: lab.ITEM_NAME,
        LAB_TEST_NO: lab.TEST_NO,
        TEST_NO: lab.TEST_NO,
        REPORT_DATE: lab.RECORDING_TIME,
        REPORT_TIME: lab.REPORT_DATE,
        ...{ isOwn, patient },
      })
    } else if (exam) {
      this.router.go('exam_detail', { examDetailData: exam, isOwn, patient })
    }
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.report_reminder.controller')
  .type('controller')
  .name('ReportReminderController')
  .params(['NoticeRecordService', 'Router', 'Current', 'CustomPatientService'])
  .action((...services) => new ReportReminderController(...services))
  .build()
