import { routes } from './entry'

export const SP_MEDICAL_RECORD_ROUTER_TABLE = routes('sp_medical_record', {
  sp_medical_record: { controller: 'MedicalRecordController', file: 'index' },
  sp_clinic_hos_record: 'ClinicHosRecordController',
  sp_evaluate: 'EvaluateController',
  add_sat_extend_patient_info: 'addSatExtendPatientInfoController',
  sms_quick_evaluate: 'SmsQuickEvaluateController',
})
