import { operation } from '../core/operations'
import { hospitalOf } from '../world/hospitals'

// What the app asks before it opens a module: which of its screens suits the hospital.

operation(
  'patientwords/action/PatientWordsActionC.jspx',
  'queryRegistJumpInfo',
  ({ params }) => hospitalOf(params.DOCTOR_HOSPITALID)?.row,
)
