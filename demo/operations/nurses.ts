/*
 * Gives out the page addresses of the nurse services, with the same address under both field
 * names.
 */
import { operation, Refusal } from '../core/operations'
import { partnerPage } from '../world/partner_page'

const NURSES = 'appoint/action/DiagnosisActionC.jspx'
const both = (address: string) => ({ DIAGNOSIS_URL: address, DIAGNOSIS_URL_WEIXIN: address })

operation(NURSES, 'DealDiagnosisUrlFromSysParam', () => both(partnerPage('护士陪诊')))

const goods: Record<string, string> = { '2 8': '护士上门', '3 4': '治疗陪护' }
operation(NURSES, 'getNurseEscortUrlFromTendra', ({ params }) => {
  // goodsType 2 with tag 8 makes the key '2 8'; a pair that is not in the table is refused.
  const name = goods[`${params.goodsType} ${params.tag}`]
  if (!name) throw new Refusal('没有这项服务')
  if (params.isLog === '1' && !params.PHONE_NUMBER) throw new Refusal('缺少用户信息')
  return both(partnerPage(name))
})
