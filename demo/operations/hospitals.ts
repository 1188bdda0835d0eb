/*
 * Answers two requests for a hospital's settings. Both end in paramsOf, which goes through
 * openHospital when an id is given, so an unknown or closed hospital refuses the request before
 * any setting is sent.
 */
import { operation, Refusal, reply } from '../core/operations'
import { bookingParams } from '../world/booking_rules'
import { commonParams, hospitalOf } from '../world/hospitals'

const HOSPITAL = 'hospitalInform/action/HospitalinforActionC.jspx'

export function openHospital(id?: string) {
  const hospital = hospitalOf(id)
  if (!hospital) throw new Refusal('没有找到该医院')
  if (hospital.closed) throw new Refusal('', { data: { type: 'CLOSEHOS', message: hospital.closed } })
  return hospital
}

/** The asked settings by name: of a hospital, or what holds before one is chosen. */
function paramsOf(id: string | undefined, names = '') {
  const params = id ? openHospital(id).params : {}
  // Later spreads win: a hospital's own value replaces the booking value, which replaces the
  // common one.
  const known = { ...commonParams, ...bookingParams(id), ...params }
  // An unknown name is left out, so 'A,B' with only A known gives just A.
  return Object.fromEntries(names.split(',').flatMap((name) => (name in known ? [[name, known[name]]] : [])))
}

operation(HOSPITAL, 'queryHosConfig', ({ params }) => {
  const { rights, rules, slides } = openHospital(params.hospitalId)
  return reply({
    data: { ShowRush: '1', CAN_REFERRAL: '1', REG_ID: '', ADV: slides },
    ModuleTOAPP: JSON.stringify({ data: rights }),
    AppPageConfig: rules,
    HosParam: paramsOf(params.hospitalId, params.paramName),
  })
})

operation(HOSPITAL, 'queryHospitalParam', ({ params }) => {
  const data = paramsOf(params.hospitalId ?? params.hospitalID, params.paramName)
  // Sent both at the top level and under data.
  return reply({ ...data, data })
})
