import type { CustomPatient } from '@/common/records'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { ChatDoctor } from './MyDoctorListService'
import { SelectPatientsService } from './SelectPatientsService'

const STATE = 'select_patients'

declare module '@/screen_framework/states' {
  interface Opened {
    select_patients: { customsPatientsList: CustomPatient[]; curDoctorInfo: ChatDoctor }
  }
}

/** For whom a doctor is asked. */
export class SelectPatientsController extends Scope {
  readonly patients: CustomPatient[]
  chosen: string | undefined
  readonly sending = new Sending()
  private readonly doctor

  constructor(
    private readonly router: Router,
    private readonly message: VumoMessageService,
    private readonly service: SelectPatientsService,
  ) {
    super()
    const { customsPatientsList = [], curDoctorInfo } = router.opened(STATE)
    this.patients = customsPatientsList
    this.doctor = curDoctorInfo
    this.chosen = customsPatientsList[0]?.USER_VS_ID
  }

  private get patient() {
    return this.patients.find(({ USER_VS_ID }) => USER_VS_ID === this.chosen)
  }
  /** What the doctor reads. */
  get greeting() {
    const { OFTEN_NAME = '' } = this.patient ?? {}
    return textsOf(STATE)('hello_message', '医生您好，我是{{name}}', { name: OFTEN_NAME })
  }

  submit() {
    const { patient, doctor, greeting } = this
    if (!patient || !doctor) {
      const content = textsOf(STATE)('noPatient', '您还未选择任何就诊者不能提交')
      return void this.message.message({ content })
    }
    this.sending.start(() =>
      this.service.addDoctorRequest(doctor, patient, greeting, () => this.router.back()),
    )
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.select_patients.controller')
  .type('controller')
  .name('SelectPatientsController')
  .params(['Router', 'VumoMessageService', 'SelectPatientsService'])
  .action((...services) => new SelectPatientsController(...services))
  .build()
