/*
 * Shows a doctor's treatment plan as a list of steps. The record comes from the data the screen
 * was opened with or by the id of its notice, and the steps are read out of it on demand.
 */
import type { LoadedRecord } from '@/common/LoadedRecord'
import { rowsIn } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { NoticeRecordService } from '../../messagecenter/NoticeRecordService'

interface Step {
  date?: string
  content?: string
}
interface TreatmentPlan {
  title?: string
  doctorName?: string
  /**
   * Either rows or text, so it is read through `steps` and not directly.
   */
  planList?: Step[] | string
}

declare module '@/screen_framework/states' {
  interface Opened {
    treatment_plan_push: { treatmentPlan?: object; messageId?: string }
  }
}

/** What a doctor plans for the next weeks. */
export class TreatmentPlanController extends Scope {
  readonly record: LoadedRecord<TreatmentPlan>

  constructor(notices: NoticeRecordService, router: Router) {
    super()
    const { treatmentPlan, messageId } = router.opened('treatment_plan_push')
    this.record = notices.recordOf(treatmentPlan, messageId)
  }

  get steps() {
    // Worked out at each reading, not in the constructor, because the record may still be loading
    // then; until it is there, rowsIn gets undefined.
    return rowsIn(this.record.data?.planList)
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.treatment_plan.controller')
  .type('controller')
  .name('TreatmentPlanController')
  .params(['NoticeRecordService', 'Router'])
  .action((...services) => new TreatmentPlanController(...services))
  .build()
