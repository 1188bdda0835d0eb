/*
 * Keeps the top-up rules of the demo hospitals and a store of top-ups already paid. The rules sit
 * in one table keyed by hospital id; rechargeRulesAt reads it for a single hospital and the demo
 * page lists it whole, so a changed entry shows in both. The stored top-ups start from first,
 * which takes their patient from the demo account.
 */
import dayjs from 'dayjs'
import { escapeHtml, page } from '../core/pages'
import { store } from '../core/operations'
import { accountByPhone } from './accounts'
import { hospitalOf } from './hospitals'
import { partnerPage } from './partner_page'

/** How a hospital tops visit cards up. */
interface RechargeRules {
  about: string
  settings: object
  /** Why it takes no top-ups, at a hospital with an older server. */
  closed?: string
  /** The card is chosen together with the amount. */
  choosesLater?: boolean
}

/**
 * These bases are spread first in the table, so a key written after the spread wins: 2301 starts
 * from nothing and turns PATIENT_QUERY back to 1.
 */
const everything = { T_VERSION: '2.4.0', PATIENT_RECHARGE: 1, PATIENT_QUERY: 1, PATIENT_RETURN: 1 }
const nothing = { T_VERSION: '2.4.0', PATIENT_RECHARGE: 0, PATIENT_QUERY: 0, PATIENT_RETURN: 0 }
const ownPage = { ...everything, PATIENT_RETURN: 0, IS_SUPPORT_THIRD_RECHARGE_METHED: 1 }
const TIP = '就诊卡号是卡片正面的10位数字。充值后可用于挂号、缴费，余额可随时申请退回。'

const rechargeRules: Record<string, RechargeRules> = {
  2101: { about: '充值、查余额、退费', settings: { ...everything, HRCM_PATIENTRECHARGE_TIP: TIP } },
  2201: { about: '旧版服务器：先查是否允许充值', settings: { T_VERSION: '2.1.50' } },
  2202: {
    about: '在医院自己的网页上充值',
    settings: { ...ownPage, THIRD_RECHARGE_METHED_URL: partnerPage('医院充值') },
  },
  2203: {
    about: '卡号只能选择，不能输入；确认时可以换卡',
    settings: { ...everything, IS_OPEN_RHCMS: 1 },
    choosesLater: true,
  },
  2301: { about: '只能查余额', settings: { ...nothing, PATIENT_QUERY: 1 } },
  2401: { about: '只能在手机应用中充值', settings: { ...ownPage, ACCESS_TYPE: 2 } },
  2501: {
    about: '没有查到社保卡',
    settings: { ...everything, IS_OPEN_RHCMS: 1, HOS_CARD_TYPE: 2 },
  },
  2601: { about: '不能充值', settings: { ...nothing, MESSAGE: '本院使用电子就诊卡，无需充值。' } },
}
/**
 * A hospital without an entry, or a missing id, gets full settings and an empty description.
 */
export const rechargeRulesAt = (id = '') => rechargeRules[id] ?? { about: '', settings: everything }

/** Money that was paid onto a visit card. */
export interface TopUp {
  PATD_ID: string
  OUT_TRADE_NO: string
  HOSPITAL_ID: string
  USER_VS_ID: string
  CARD_NO: string
  /** Yuan. */
  amount: number
  paidAt: number
  isRefunded?: boolean
  isHidden?: boolean
}

/**
 * Twelve top-ups, oldest first: index 0 is 50 yuan 400 days ago, index 11 is 160 yuan 70 days ago.
 * Just that last one is not refunded.
 */
function first(): TopUp[] {
  const [{ USER_VS_ID }] = accountByPhone('13800138000')!.patients
  return Array.from({ length: 12 }, (_, index) => ({
    PATD_ID: `C${index}`,
    OUT_TRADE_NO: `TC${index}`,
    HOSPITAL_ID: '2101',
    USER_VS_ID,
    CARD_NO: '0010026718',
    amount: 50 + 10 * index,
    paidAt: dayjs()
      .subtract(400 - index * 30, 'day')
      .valueOf(),
    isRefunded: index < 11,
  }))
}
export const topUps = store(first)

// Each key of the table must be a hospital that hospitalOf knows, or rendering this page throws.
page(
  '/demo/recharges',
  () => `<p>每位就诊者在每家医院的卡上起初都有 100 元。</p>
    <table><tr><th>医院</th><th>就诊卡充值</th></tr>${Object.entries(rechargeRules)
      .map(
        ([id, { about }]) =>
          `<tr><td>${escapeHtml(hospitalOf(id)!.row.HOSPITAL_NAME)}</td><td>${escapeHtml(about)}</td></tr>`,
      )
      .join('')}</table>`,
  '就诊卡充值：哪家医院演示哪种情况',
)
