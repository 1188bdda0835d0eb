/*
 * Answers the home page's small requests, mostly with fixed or empty results.
 */
import { operation } from '../core/operations'

/** Now and then a doctor writes a post. */
operation('third:doctor_dynamics/getNewStatus', '', ({ params }) => {
  // One post per full five minutes between the two dates, at most 9: 12 minutes give 2, and 45 or
  // more give 9.
  const minutes = (Number(params.endDate) - Number(params.startDate)) / 60_000
  return { momentsSum: Math.min(9, Math.floor(minutes / 5)), commentAndReplyRecords: [] }
})

operation('drugstore/action/FetchDrugsActionC.jspx', 'fetchDrugs', () => null)
operation('multipleQuery/action/MultipleQueryActionC.jspx', 'enterSelectDate', () => null)
operation('hospitalInform/action/HospitalinforActionC.jspx', 'queryShowHelpActionC', ({ params }) => ({
  ShowHelp: params.CITY_CODE?.startsWith('11') ?? false,
}))
