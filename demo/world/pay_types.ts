/*
 * Decides which ways to pay a hospital offers and in which order. payTypesAt takes the hospital's
 * own rule where there is one and fills each gap with the usual answer for the place where the
 * patient is. A demo page lists the same rules for whoever tries them out.
 */
import { escapeHtml, page } from '../core/pages'
import { hospitalOf } from './hospitals'

/**
 * The keys go to the app as ITEM_VALUE, so they can't be renumbered here alone. A code offered
 * without a name here would lose its ITEM_NAME, as JSON leaves out undefined.
 */
const names: Record<number, string> = {
  0: '支付宝（合作应用）',
  1: '银联支付',
  2: '微信支付（合作应用）',
  3: '预交金支付',
  4: '全民付',
  5: '交通银行',
  6: '免挂号费',
  8: '岚禾支付',
  10: '华康银行',
  11: '工商银行',
  12: '全民付网页',
  16: '桐坪银行',
  21: '银联在线支付',
  22: '信用支付',
  24: '支付宝收银台',
  25: '健康卡支付',
  27: '微信支付',
  32: '微信支付',
  33: '微信公众号支付',
  38: '支付宝',
  49: '支付宝',
  50: '建设银行',
  53: '建设银行客户端',
  54: '建设银行网页',
}

interface PayRules {
  /** Instead of what suits the place where the patient is. */
  types?: number[]
  /** Shown before the patient pays. */
  prompt?: string
  skipsChoice?: boolean
  /**
   * For the demo page only; payTypesAt doesn't send it.
   */
  note: string
}

/** What hospitals do their own way; the others take what is usual. */
const rules: Record<string, PayRules> = {
  2201: {
    note: '预交金支付需要短信验证码；可用零钱',
    prompt: '请先核对就诊人和金额。',
  },
  2202: { note: '列出全部支付方式', types: Object.keys(names).map(Number) },
  2203: { note: '自动打开支付页面', types: [24, 49, 3], skipsChoice: true },
  2401: { note: '只有一种支付方式', types: [49] },
  2501: { note: '预交金支付需要就诊卡密码' },
}

interface Place {
  /** "1" Android, "2" iOS, else a browser. */
  system?: string
  userSource?: string
}

/**
 * The source "3" counts before the system, so it gives the same list on a phone as in a browser.
 */
function usual({ system, userSource }: Place) {
  if (userSource === '3') return [16, 49, 3]
  return system === '1' || system === '2' ? [32, 38, 1, 3] : [49, 27, 3, 21]
}

/** The pay types of a hospital as its server lists them. */
export function payTypesAt(hospitalId: string | undefined, place: Place) {
  // Gaps are filled field by field: "2201" has a prompt but no types and gets the usual ones,
  // while "2401" offers only 49 everywhere. An unknown or missing hospital gets all the defaults.
  const { types = usual(place), prompt = '', skipsChoice } = rules[hospitalId ?? ''] ?? {}
  return {
    payStyle: JSON.stringify(types.map((code) => ({ ITEM_VALUE: String(code), ITEM_NAME: names[code] }))),
    paymentPrompt: prompt,
    paymentExplain: '支付成功后费用不可转让，如需退费请联系医院收费窗口。',
    IS_ENABLE_AUTO_SKIP_PAY_PAGE: skipsChoice ? 1 : 0,
  }
}

page(
  '/demo/payments',
  () =>
    `<p>付款时打开的页面或应用都由演示医院代替，可以选择“已支付”、“支付失败”或“离开”。</p>
    <table><tr><th>医院</th><th>支付方式</th></tr>${Object.entries(rules)
      .map(
        ([id, { note }]) =>
          `<tr><td>${escapeHtml(hospitalOf(id)?.row.HOSPITAL_NAME)}</td><td>${escapeHtml(note)}</td></tr>`,
      )
      .join('')}</table>
    <p>预交金余额：每张就诊卡 100 元，零钱 60 元。就诊卡密码和桐坪银行支付密码 123456，医保联机交易密码 888888。</p>
    <p>在手机客户端中：<a href="/?shell=Android">安卓</a>、<a href="/?shell=iOS">iOS</a>；在微信中：<a href="/?shell=WeChat">网页</a>。</p>`,
  '支付方式',
)
