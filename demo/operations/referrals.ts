/*
 * Answers with a hospital's referral partners, cutting each down to four fields and adding a
 * picture made from its name.
 */
import { operation } from '../core/operations'
import { slide } from '../world/pictures'
import { partnersOf } from '../world/referrals'

operation('hospital/action/ReferralHospitalQueryActionC.jspx', 'executeHosOfReferral', ({ params }) =>
  partnersOf(params.hospitalId).map(({ HOSPITAL_ID, HOSPITAL_NAME, MAILING_ADDRESS, REFERRA_LEVEL }) => ({
    ...{ HOSPITAL_ID, HOSPITAL_NAME, MAILING_ADDRESS, REFERRA_LEVEL },
    ADV_URL: slide(HOSPITAL_NAME, '转诊合作医院', 'sea'),
  })),
)
