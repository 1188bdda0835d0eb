import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The reminder of a report, of a doctor's orders or of a medical record: its record, or the id to load it by. */
export class ReminderService extends Live {
  reportData?: Record<string, unknown>
  doctorOrdersData?: Record<string, unknown>
  medicalRecordData?: Record<string, unknown>
  isReportFromWeiXin = false
  isDoctorOrderFromWeiXin = false
  isMedicalRecordFromWeiXin = false
  messageId?: string
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ReminderService: ReminderService
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.reminder.service')
  .type('service')
  .name('ReminderService')
  .action(() => new ReminderService())
  .build()
