import { routes } from './entry'

export const ONEKEY_CLAIM_ROUTER = routes('onekey_claim', {
  one_quick_claim: { controller: 'OneQuickClaimController', file: 'index' },
  medical_records: 'MedicalRecordsController',
  accident_records: 'AccidentRecordsController',
  clinic_claim: 'ClinicClaimController',
  claim_inpatient_general: 'ClaimInpatientGeneralController',
  clinic_report: 'ClinicReportController',
  in_hospital_report: 'InHospitalReportController',
  claim_complete: 'ClaimCompleteController',
})
