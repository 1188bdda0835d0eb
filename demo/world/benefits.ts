/*
 * Keeps a wallet for each account: balance, movements, bank cards and vouchers. An account gets
 * the same starting wallet the first time it is asked for, and callers then work on the stored
 * object itself, so what they change stays. The state of a cash-out is worked out from the clock
 * on reading, without a timer. Banks and coupons are the same for everyone.
 */
import dayjs from 'dayjs'
import type { RebateDetailRecord } from '../../src/modules/business/my_wallet/apply_cash/rebates'
import type { CouponRecord } from '../../src/modules/business/my_wallet/coupons/CouponsRecordService'
import type { Voucher } from '../../src/modules/business/my_wallet/coupons/CouponsService'
import type { BankTypeRecord } from '../../src/modules/business/my_wallet/my_bank_card/EditBankCardMsgService'
import type { BoundBankCardRecord } from '../../src/modules/business/my_wallet/my_bank_card/RebateBankAddService'
import { store } from '../core/operations'
import { escapeHtml, page } from '../core/pages'
import { partnerPage } from './partner_page'

/** A cash-out goes on by itself: `FLAG` is worked out from its age. */
interface Movement extends RebateDetailRecord {
  /**
   * Milliseconds, as from `Date.now()`. The starting movements have none and keep the `FLAG` they
   * were given.
   */
  createdAt?: number
  isPhone?: boolean
}
interface Benefits {
  /** Yuan. */
  balance: number
  movements: Movement[]
  bankCards: BoundBankCardRecord[]
  vouchers: Voucher[]
}

/**
 * A negative number gives a day to come: `daysAgo(-60)` is 60 days from now.
 */
const daysAgo = (days: number) => dayjs().subtract(days, 'day').format('YYYY-MM-DD')

export const LOCKED_ACCOUNT = '13800138005'
/** To this one no money can be sent. */
export const REFUSED_CARD = 'B2'
/**
 * Keys must be in capitals, since `redeem` looks them up that way, and amounts above zero, since 0
 * would count as unknown.
 */
const OPEN_VOUCHERS: Record<string, number> = { DYQ10: 10, DYQ20: 20 }

/**
 * A function, not a constant: each account needs arrays of its own, or a voucher redeemed by one
 * would show up for all.
 */
const first = (): Benefits => ({
  balance: 86.5,
  movements: [
    { TYPE: '2', OPERATE_TIME: daysAgo(3), AMOUNT: 12.5 },
    {
      TYPE: '1',
      OPERATE_TIME: daysAgo(9),
      AMOUNT: '30',
      BANK_CARD_NO: '6227000081234563',
      FLAG: 2,
      DETAIL_INFO: '收款银行退回：户名与卡号不符。金额已退回余额。',
    },
    { TYPE: '1', OPERATE_TIME: daysAgo(20), AMOUNT: '20', BANK_CARD_NO: '', FLAG: '1' },
    { TYPE: '2', OPERATE_TIME: daysAgo(41), AMOUNT: '94.00' },
  ],
  bankCards: [
    { BANK_CARD_ID: 'B1', BANK_CARD_NO: '6222110045678907', BANK_CARD_TYPE: '中国工商银行' },
    { BANK_CARD_ID: REFUSED_CARD, BANK_CARD_NO: '6227000081234563', BANK_CARD_TYPE: '中国建设银行' },
  ],
  vouchers: [
    {
      COUPONS_NAME: '体检抵用券',
      COUPONS_NO: 'DYQ05',
      AMOUNT: 5,
      START_DATE: daysAgo(30),
      END_DATE: daysAgo(-60),
    },
  ],
})

/**
 * Callers without a user id share the entry under the empty string.
 */
const all = store(() => new Map<string, Benefits>())
export function benefitsOf(userId = '') {
  const own = all.value.get(userId) ?? first()
  all.value.set(userId, own)
  return own
}

/** Under way for a minute. */
export function flagOf({ FLAG, createdAt, isPhone }: Movement) {
  // Without a time of creation the stored value stands.
  if (!createdAt) return FLAG
  // At exactly 60,000 ms it is still under way. After 61 seconds a movement with `isPhone` goes
  // from 7 to 8, another from 0 to 1.
  const isDone = Date.now() - createdAt > 60_000
  return isPhone ? (isDone ? 8 : 7) : isDone ? 1 : 0
}

/** Yuan that a voucher is worth; each can be redeemed once. */
export function redeem(userId: string | undefined, number = '') {
  const { vouchers } = benefitsOf(userId)
  const amount = OPEN_VOUCHERS[number.toUpperCase()]
  // The list of vouchers is the only record of what was redeemed, so a voucher taken out of it
  // could be redeemed again. "dyq10" and "DYQ10" count as one.
  if (!amount || vouchers.some(({ COUPONS_NO }) => COUPONS_NO === number.toUpperCase())) return undefined
  vouchers.unshift({
    COUPONS_NAME: '购药抵用券',
    COUPONS_NO: number.toUpperCase(),
    AMOUNT: amount,
    START_DATE: daysAgo(0),
    END_DATE: daysAgo(-90),
  })
  // The balance is not touched here; the worth stays in the voucher.
  return amount
}

export const banks: BankTypeRecord[] = [
  { BANK_ID: '101', BANK_CODE: '102', BANK_NAME: '中国工商银行', MAINTYPE_STATUS: 1 },
  { BANK_ID: '102', BANK_CODE: '103', BANK_NAME: '中国农业银行', MAINTYPE_STATUS: 1 },
  { BANK_ID: '103', BANK_CODE: '105', BANK_NAME: '中国建设银行', MAINTYPE_STATUS: 1 },
  { BANK_ID: '201', BANK_CODE: '308', BANK_NAME: '澄湖农村商业银行', MAINTYPE_STATUS: 0 },
  { BANK_ID: '202', BANK_CODE: '309', BANK_NAME: '锦禾城市银行', MAINTYPE_STATUS: 0 },
  { BANK_ID: '500', BANK_CODE: '403', BANK_NAME: '邮政储蓄', MAINTYPE_STATUS: 0 },
]

/**
 * Built anew on each call, so that the end dates move along with today.
 */
export const coupons = (): CouponRecord[] => [
  {
    COUPONS_NAME: '互联网门诊优惠券',
    AMOUNT: 15,
    END_DATE: dayjs().endOf('month').format('YYYY-MM-DD'),
    STATUS: 'green|可使用',
    COUPONS_URL_PHONE: partnerPage('优惠券（手机）'),
    COUPONS_URL_PC: partnerPage('优惠券（电脑）'),
  },
  {
    COUPONS_NAME: '转诊优惠券',
    AMOUNT: 20,
    END_DATE: daysAgo(-14),
    STATUS: 'green|可使用',
    SOURCE_ID: '2201',
    ACTIVITY_ID: 'R2201',
  },
  { COUPONS_NAME: '复诊优惠券', AMOUNT: 10, END_DATE: daysAgo(12), STATUS: '已过期' },
]

/**
 * The locked account and the voucher numbers come from the constants. The other figures are typed
 * in, so a change to `first` or `flagOf` has to be repeated here.
 */
const notes = [
  '每个账号起初都有 86.50 元返现，两张银行卡，一张抵用券。提现约一分钟后到账。',
  '中国建设银行的卡不能收款，应用会带您去银行卡列表。',
  '新注册、填了身份证号而没有实名认证的账号，会被要求先认证。',
  `${LOCKED_ACCOUNT} 在黑名单中，不能提现。`,
  `可兑换的抵用券号：${Object.keys(OPEN_VOUCHERS).join('、')}`,
  '可绑定的银行卡号：6228480123456789（中国农业银行）、6217001234567890122（银行自选）。锦禾城市银行还要开户地和支行。',
  '转诊优惠券属于另一家医院，会先切换过去。',
]
page(
  '/demo/wallet',
  () => `<ul>${notes.map((note) => `<li>${escapeHtml(note)}</li>`).join('')}</ul>`,
  '钱包：返现、银行卡、优惠券、抵用券',
)
