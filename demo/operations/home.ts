import { operation, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { hospitalOf } from '../world/hospitals'
import { noticesOf } from '../world/notices'
import { partnerPage } from '../world/partner_page'
import { selectedPatient } from '../world/patients'
import { offer, slide } from '../world/pictures'

const ADVERT = 'advertisement/action/AdvappActionC.jspx'

const adverts = [
  { ADV_NAME: '护士上门 温暖到家', line: '换药 抽血 术后护理，足不出户', theme: 'leaf', ADV_CLASS: 1 },
  { ADV_NAME: '一份保障 全家安心', line: '住院津贴与门诊意外保障', theme: 'dawn', ADV_CLASS: 2 },
  { ADV_NAME: '睡个好觉', line: '听医生讲讲睡眠那些事', theme: 'tea', ADV_CLASS: 1 },
] as const

operation(ADVERT, 'queryHomeAdvActionC', () =>
  adverts.map(({ ADV_NAME, line, theme, ADV_CLASS }, index) => ({
    ADV_ID: String(101 + index),
    ADV_URL: slide(ADV_NAME, line, theme),
    ADV_LOCAL: partnerPage(ADV_NAME),
    ADV_NAME,
    ADV_CLASS,
    ADV_IS_SHARE: 1,
    ADV_SHARE_TITLE: ADV_NAME,
    ADV_SHARE_DESCRIBE: line,
  })),
)

operation(ADVERT, 'queryHospitalIntroduceActionC', ({ params }) => {
  const row = hospitalOf(params.hospitalId)?.row
  return (
    row && {
      ...row,
      HOSPITAL_SCORE: 4.8,
      SHOW_SCORE: true,
      ADV_HOSPITAL_INTRO: introduction(row.HOSPITAL_NAME),
    }
  )
})
const introduction = (name: string) =>
  `<p>${name}集医疗、教学、科研与预防保健于一体，坚持以病人为中心，为周边居民提供全年不间断的诊疗服务。</p>
<p>门诊时间：周一至周日 8:00 — 17:30，急诊 24 小时开放。</p>`

operation(ADVERT, 'getInsurancePageUrl', () => partnerPage('保险'))

operation('messageCenter/action/MessageCenterActionC.jspx', 'queryMessageNum', (call) => {
  const patient = selectedPatient(ownAccount(call), call.params.hospitalID)
  return {
    messageWindowNum: patient ? noticesOf(patient.USER_VS_ID).length : 0,
    messageCenterNum: patient ? 2 : 0,
  }
})

operation('sortquery/action/SortQueryActionC.jspx', 'getSortParams', () =>
  reply({ QUEUE_METHOD_CHOOSE: '1', HAS_USER_QUEUELIST: 'true', ONLY_USERQUEUE_INFO: '0' }),
)

operation('precisionMarketing/action/PrecisionMarketingActionC.jspx', 'queryPMPicture', ({ params }) => {
  const isShown = params.hospitalID === '2101'
  const isWide = params.PIC_TYPE === '8'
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
