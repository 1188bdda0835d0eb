import { operation } from '../core/operations'
import { hospitalOf } from '../world/hospitals'

// What the app asks before it opens a module: which of its screens suits the hospital.

operation('patientRecharge/action/PatientRechargeActionC.jspx', 'queryPatientCharge', () => ({
  T_VERSION: '2.4.0',
}))
operation(
  'patientwords/action/PatientWordsActionC.jspx',
  'queryRegistJumpInfo',
  ({ params }) => hospitalOf(params.DOCTOR_HOSPITALID)?.row,
)
