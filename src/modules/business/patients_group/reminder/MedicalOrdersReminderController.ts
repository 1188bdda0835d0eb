/*
 * Shows what a doctor has ordered, from the data the screen was opened with or by the id of its
 * notice. The base class holds the record and cuts long text; this class only names the text that
 * may be long and lets a tap unfold or fold it.
 */
import type { Router } from '@/screen_framework/router'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NoticeRecordService } from '../../messagecenter/NoticeRecordService'
import { type ReminderRecord, ReminderScreen } from './ReminderScreen'

declare module '@/screen_framework/states' {
  interface Opened {
    medical_orders_reminder: { doctorOrdersData?: object; messageId?: string }
  }
}

/** What the doctor of a stay has ordered. */
export class MedicalOrdersReminderController extends ReminderScreen<
  ReminderRecord & { ILLNESS_SUIT?: string }
> {
  constructor(notices: NoticeRecordService, router: Router) {
    // Read before super, which needs both values; `this` must not be touched until super has run.
    const { doctorOrdersData, messageId } = router.opened('medical_orders_reminder')
    super(notices, doctorOrdersData, messageId)
  }

  protected override get texts() {
    // While there is no record this is undefined, which counts as length 0, so nothing folds.
    return [this.record.data?.ILLNESS_SUIT]
  }
  showOrder() {
    this.turn()
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.medical_orders_reminder.controller')
  .type('controller')
  .name('MedicalOrdersReminderController')
  .params(['NoticeRecordService', 'Router'])
  .action((...services) => new MedicalOrdersReminderController(...services))
  .build()
