import { isCode } from '@/common/flags'
import { onBack } from '@/common/navigation'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import {
  CUSTOM_PATIENT_SERVICES,
  CustomPatientController,
} from '@/modules/business/center/CustomPatientController'
import type { RecordOf } from '@/screen_framework/states'
import { VumoModule } from '@/vumo_framework/VumoModule'

const STATE = 'select_patient_list'
/** The department takes its patients by their numbers. */
const BY_NUMBER = 1

declare module '@/screen_framework/states' {
  interface Opened {
    select_patient_list: { registType?: Code; deptType?: Code; isChild?: Code }
  }
}

/** The user's patients, for whom a department's follow-up is looked for. */
export class SelectPatientListController extends CustomPatientController {
  private readonly department: RecordOf<'select_patient_list'>

  constructor(...services: ConstructorParameters<typeof CustomPatientController>) {
    super(...services)
    const { router } = this
    this.department = router.opened(STATE)
    const { deptType } = this.department
    this.opened = { onChosen: () => router.go('questionnaire_search', { deptType }) }
    onBack(() => router.go('home->MAIN_TAB'))
  }

  override get title() {
    return textsOf(STATE)('title', '切换就诊者')
  }
  override get prompt() {
    return textsOf(STATE)('prompt', '请选择您的就诊者')
  }

  override addPatient() {
    if (isCode(this.department.registType, BY_NUMBER))
      this.router.go('dept_patient_relation', { ...this.department })
    else super.addPatient()
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.select_patient_list.controller')
  .type('controller')
  .name('SelectPatientListController')
  .params(CUSTOM_PATIENT_SERVICES)
  .action((...services) => new SelectPatientListController(...services))
  .build()
