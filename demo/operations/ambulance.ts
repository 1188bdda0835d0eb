import { operation, Refusal, store } from '../core/operations'

/** What the ambulance service was told, the latest first. */
export const helpCalls = store<Record<string, string | undefined>[]>(() => [])

// Beijing has a second number for emergencies.
operation('hospitalInform/action/HospitalinforActionC.jspx', 'queryHelpPhoneActionC', ({ params }) =>
  params.CITY_CODE?.startsWith('11') ? '999' : '',
)
operation('third:ambulanceCalling/getPatientInfo', '', ({ params }) => {
  if (!params.userVsId || !params.patientName) throw new Refusal('缺少待急救者信息')
  helpCalls.value.unshift(params)
  return null
})
