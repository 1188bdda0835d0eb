import type { Code } from '../../src/common/records'
import { escapeHtml, page } from '../core/pages'
import { hospitalOf } from './hospitals'

/** How a hospital bills its outpatients. */
interface BillRules {
  about: string
  /** Its bills are settled on the page for insured patients. */
  isInsured?: boolean
  CHOOSE_MODEL: '0' | '1' | '2'
  /** "1", or why nothing can be paid here. */
  IS_PAY?: string
  TOTAL_ROUND?: Code
  /** How it finds bills to pay and paid ones: 1 by visit card, 4 by phone number, 8 by the number of the visit. */
  QUERY_PAY_TYPE?: Code
  QUERY_PAYMENT_PAYRESTYPE?: Code
  /** Whether bills can be paid, and those paid be seen. */
  flags?: { PAYMENT_FLAG: string; PAYMENT_PAYHIS_FLAG: string; PAY_SUBMIT_FLAG: string }
  /** Material that is charged on top. */
  extra?: { total: string; remark: string }
  /** Yuan off each order. */
  discount?: number
  /** Only what was paid can be seen. */
  showsHistory?: boolean
  refusal?: string
}

const ordinary: BillRules = { about: '', CHOOSE_MODEL: '1' }

const billRules: Record<string, BillRules> = {
  2101: {
    about: '同一天的账单可任选，按就诊卡查询',
    CHOOSE_MODEL: '1',
    QUERY_PAY_TYPE: 1,
    QUERY_PAYMENT_PAYRESTYPE: 1,
  },
  2201: {
    about: '同一天的账单一起支付，金额取整到角，另收材料费，按手机号查询已缴账单',
    CHOOSE_MODEL: '2',
    TOTAL_ROUND: 1,
    QUERY_PAY_TYPE: 8,
    QUERY_PAYMENT_PAYRESTYPE: 4,
    extra: { total: '3.50', remark: '一次性采血针 1.50元，胶片 2.00元' },
  },
  2202: { about: '每次支付一张账单，线上支付优惠1元', CHOOSE_MODEL: '0', discount: 1 },
  2203: {
    about: '未开通线上缴费，只能查看在窗口缴过的费用',
    CHOOSE_MODEL: '1',
    flags: { PAYMENT_FLAG: '0', PAYMENT_PAYHIS_FLAG: '1', PAY_SUBMIT_FLAG: '0' },
  },
  2301: {
    about: '医保结算：一张成功、一张仍在划价、一张结算失败、一张一直处理中',
    isInsured: true,
    CHOOSE_MODEL: '0',
  },
  2401: { about: '医保账单与其他账单在同一页，同一天的一起支付', CHOOSE_MODEL: '2' },
  2501: { about: '待缴页面只列出已缴账单', CHOOSE_MODEL: '1', showsHistory: true },
  2601: {
    about: '账单只能在窗口支付',
    CHOOSE_MODEL: '1',
    IS_PAY: '试运行期间请到一楼收费窗口缴费',
  },
  1001: { about: '拒绝查询', CHOOSE_MODEL: '1', refusal: '体验医院没有真实账单' },
}
export const billRulesAt = (id = '') => billRules[id] ?? ordinary

page(
  '/demo/bills',
  () => `<p>签到后约20秒，医生会开出新的检查单。医保联机交易密码 888888，短信验证码见 /demo/sms。</p>
    <table><tr><th>医院</th><th>门诊缴费</th></tr>${Object.entries(billRules)
      .map(([id, { about }]) => [hospitalOf(id)!.row.HOSPITAL_NAME, about])
      .map(([name, about]) => `<tr><td>${escapeHtml(name)}</td><td>${escapeHtml(about)}</td></tr>`)
      .join('')}</table>`,
  '门诊缴费：哪家医院演示哪种情况',
)
