import { operation } from '../core/operations'
import { hospitalOf } from '../world/hospitals'
import { openHospital } from './hospitals'

// What the app asks before it opens a module: which of its screens suits the hospital.

operation('inHospitalPat/action/InHosPatientFeeActionC.jspx', 'getHospitalFeePermission', () => ({
  INHOSPITAL_PERMISSION: '1',
  INHOSPITA_QUERYTYPE: 0,
  SHOW_INPUT_VIEW: 0,
  PRECHARGE_PERMISSION: '1',
}))
operation(
  'inHospitalPat/action/InHospitalPatientHistoryFeeActionC.jspx',
  'getQueryInHospitalAndHistoryType',
  ({ params }) => openHospital(params.hospitalID) && { SHOW_INPUT_VIEW: 1 },
)
operation('patientRecharge/action/PatientRechargeActionC.jspx', 'queryPatientCharge', () => ({
  T_VERSION: '2.4.0',
}))
operation(
  'patientwords/action/PatientWordsActionC.jspx',
  'queryRegistJumpInfo',
  ({ params }) => hospitalOf(params.DOCTOR_HOSPITALID)?.row,
)
