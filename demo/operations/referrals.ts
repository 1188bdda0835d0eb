import { operation } from '../core/operations'
import { hospitalOf } from '../world/hospitals'
import { slide } from '../world/pictures'

/** Where each hospital sends its patients on, and how it counts there. */
const partners: Record<string, string[]> = { 2101: ['2201', '2203', '2501'], 2201: ['2202', '2101'] }

operation('hospital/action/ReferralHospitalQueryActionC.jspx', 'executeHosOfReferral', ({ params }) =>
  (partners[params.hospitalId ?? ''] ?? []).map((id, index) => {
    const { HOSPITAL_ID, HOSPITAL_NAME, MAILING_ADDRESS } = hospitalOf(id)!.row
    return {
      ...{ HOSPITAL_ID, HOSPITAL_NAME, MAILING_ADDRESS },
      REFERRA_LEVEL: String(index + 1),
      ADV_URL: slide(HOSPITAL_NAME, '转诊合作医院', 'sea'),
    }
  }),
)
