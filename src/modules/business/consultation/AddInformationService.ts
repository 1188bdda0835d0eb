import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The consultation being ordered. */
export interface ConsultParam {
  hospitalId?: string
  deptCode?: string
  doctorCode?: string
  /** Priced for a patient whom the doctor knows. */
  isRegular?: boolean
  /** The price for everybody else, and that for known patients. */
  beforeConsultAmount?: Code
  afterConsultAmount?: Code
  payAmount?: Code
}

/** What the consultation's form starts from. */
export class AddInformationService extends Live {
  consultParam?: ConsultParam
  /** The hospital's number of the patient. */
  patientId = ''
  /** The price depends on the patient: a change of patient asks for it. */
  switchCPforConsult = false
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    AddInformationService: AddInformationService
  }
}

VumoModule()
  .group('vumo.helvaran.consultation.add_information.service')
  .type('service')
  .name('AddInformationService')
  .action(() => new AddInformationService())
  .build()
