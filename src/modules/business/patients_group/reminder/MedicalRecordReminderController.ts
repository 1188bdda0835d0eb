/*
 * Shows the present and the past medical history of a reminder, from the data given or by the id
 * of its notice. The base class holds the record and folds both texts as one; a tap turns the
 * fold.
 */
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NoticeRecordService } from '../../messagecenter/NoticeRecordService'
import { type ReminderRecord, ReminderScreen } from './ReminderScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    medical_record_reminder: { medicalRecordData?: object; messageId?: string }
  }
}

interface RecordReminder extends ReminderRecord {
  NOW_MEDICAL_HISTORY?: string
  AGO_MEDICAL_HISTORY?: string
}

/** The summary of a medical record. */
export class MedicalRecordReminderController extends ReminderScreen<RecordReminder> {
  constructor(notices: NoticeRecordService, router: Router) {
    const { medicalRecordData, messageId } = router.opened('medical_record_reminder')
    super(notices, medicalRecordData, messageId)
  }

  protected override get texts() {
    // The order matters: both texts share one allowance of 70 characters, and the first is served
    // first. With 50 and 40 characters the first shows whole and the second is cut after 20.
    return [this.record.data?.NOW_MEDICAL_HISTORY, this.record.data?.AGO_MEDICAL_HISTORY]
  }
  showRecordDesc() {
    this.turn()
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.medical_record_reminder.controller')
  .type('controller')
  .name('MedicalRecordReminderController')
  .params(['NoticeRecordService', 'Router'])
  .action((...services) => new MedicalRecordReminderController(...services))
  .build()
