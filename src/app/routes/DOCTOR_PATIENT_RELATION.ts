import { routes } from './entry'

export const DOCTOR_PATIENT_RELATION = routes(
  { feature: 'doctor_patient_relation', acts: 'login' },
  {
    doctor_patient_relation: 'DoctorPatientRelationController',
    record_patient_idCard: 'RecordPatientInfoController',
    record_patient_number: 'RecordPatientInfoController',
    dept_patient_relation: 'DeptPatientRelationController',
  },
)
