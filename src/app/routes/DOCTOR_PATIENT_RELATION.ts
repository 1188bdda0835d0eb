import { routes } from './entry'

export const DOCTOR_PATIENT_RELATION = routes('doctor_patient_relation', {
  doctor_patient_relation: 'DoctorPatientRelationController',
  record_patient_idCard: 'RecordPatientInfoController',
  record_patient_number: 'RecordPatientInfoController',
  dept_patient_relation: 'DeptPatientRelationController',
})
