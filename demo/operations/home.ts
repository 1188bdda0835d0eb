import { operation } from '../core/operations'
import { offer, slide } from '../world/pictures'

operation('precisionMarketing/action/PrecisionMarketingActionC.jspx', 'queryPMPicture', ({ params }) => {
  const isShown = params.hospitalID === '2101'
  // What floats over a screen is round, the others are as wide as the screen.
  const isWide = params.PIC_TYPE !== '2'
  const PICTURE = {
    PICTURE: isWide ? slide('家庭药箱', '常备常安，按需搭配', 'dawn') : offer('家庭药箱', 'dawn'),
    BUSINESS_ID: '31',
    COMMODITY_MODE: 1,
    TITLE: '家庭药箱 按需搭配',
  }
  return isShown ? { IS_OPEN: 1, PICTURE } : { IS_OPEN: 0 }
})

/** Now and then a doctor writes a post. */
operation('third:doctor_dynamics/getNewStatus', '', ({ params }) => {
  const minutes = (Number(params.endDate) - Number(params.startDate)) / 60_000
  return { momentsSum: Math.min(9, Math.floor(minutes / 5)), commentAndReplyRecords: [] }
})

operation('drugstore/action/FetchDrugsActionC.jspx', 'fetchDrugs', () => null)
operation('multipleQuery/action/MultipleQueryActionC.jspx', 'enterSelectDate', () => null)
operation('hospitalInform/action/HospitalinforActionC.jspx', 'queryShowHelpActionC', ({ params }) => ({
  ShowHelp: params.CITY_CODE?.startsWith('11') ?? false,
}))
