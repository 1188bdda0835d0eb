import type { KeepsPerson } from '@/common/person'
import type { Code, CurrentUserRecord, CustomPatient } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the QR code of a doctor or a hospital service hands to the pages that ask for the patient. */
export class DoctorPatientRelationService extends Live implements KeepsPerson {
  /** The doctor's QR code. */
  DOCTOR_UUID?: string
  doctorName?: string
  deptName?: string
  /** A known patient, whose data is not asked again. */
  patientInfo?: Pick<CustomPatient, 'OFTEN_NAME' | 'ID_NO' | 'PHONE'>
  /** The known account to log in as, without registering. */
  retInfo?: CurrentUserRecord
  /** 1: reports also need the card number. */
  reportAdditionalCard?: number
  /** 1: reports also need the inpatient number. */
  reportAdditionalInpNo?: number
  /** The outpatient payment also needs the card number. */
  paymentAdditionalCard?: boolean
  /** The deposit also needs the inpatient number. */
  paymentAdditionalInpNo?: boolean
  registType?: Code
  deptType?: Code

  forgetPerson() {
    this.patientInfo = this.retInfo = undefined
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    DoctorPatientRelationService: DoctorPatientRelationService
  }
}

VumoModule()
  .group('vumo.helvaran.doctor.patient.relation.service')
  .type('service')
  .name('DoctorPatientRelationService')
  .action(() => new DoctorPatientRelationService())
  .build()
