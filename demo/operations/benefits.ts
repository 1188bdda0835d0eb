/*
 * Serves the cash-back pages: balance and movements, payouts to a bank card or as phone credit,
 * the user's bank cards and vouchers. The state of a user comes from benefitsOf and is changed in
 * place. Both kinds of payout go through takeOut, which makes the checks, lowers the balance and
 * records the movement. Handlers that read userId are registered with the login option, while the
 * lists of banks, regions and branches are open.
 */
import { type Call, operation, Refusal, reply } from '../core/operations'
import { accountOf } from '../world/accounts'
import { banks, benefitsOf, coupons, flagOf, LOCKED_ACCOUNT, REFUSED_CARD, redeem } from '../world/benefits'
import { partnerPage } from '../world/partner_page'
import { places } from '../world/regions'
import { serverTime } from '../world/time'

const BENEFITS = 'freeRgtPay/action/freeRgtPayActionC.jspx'
const login = { login: true }
const today = () => serverTime().slice(0, 10)

operation(
  BENEFITS,
  'queryFreeDetailActionC',
  ({ userId }) => {
    const { balance, movements } = benefitsOf(userId)
    return {
      CURRENT_BALANCE: balance.toFixed(2),
      fundExplain: '在线缴费和评价可以得到返现。余额满1元即可提现到银行卡，或充值到本账号的手机。',
      SHOW_CASH_DETAIL: '1',
      CASH_WAYS: '1,2',
      DETAIL_RECORD: movements.map((one) => ({ ...one, FLAG: flagOf(one) })),
    }
  },
  login,
)

/**
 * Pages can ask for this beforehand through checkBlackListProcess. takeOut asks again, because a
 * payout may be requested without that step.
 */
function refuseLocked(userId?: string) {
  if (accountOf(userId)?.record.PHONE_NUMBER === LOCKED_ACCOUNT)
    throw new Refusal('您的账号因操作异常已被限制提现，如有疑问请通过意见反馈联系我们。', {
      resultCode: '0020612',
    })
}
operation(BENEFITS, 'checkBlackListProcess', ({ userId }) => refuseLocked(userId), login)

/** Whoever takes money out is known by name, and has it. */
function takeOut({ userId }: Call, amount: number, more: { BANK_CARD_NO: string; isPhone?: boolean }) {
  refuseLocked(userId)
  // 1 lets the payout through and 2 means that the check of the name failed. Anything else,
  // including a missing flag that becomes NaN, counts as not yet done.
  const flag = Number(accountOf(userId)?.record.FLAG)
  if (flag !== 1)
    throw new Refusal(flag === 2 ? '您的实名认证未通过，请重新认证。' : '提现前请先完成实名认证。', {
      resultCode: flag === 2 ? '0150101' : '0150102',
    })
  const own = benefitsOf(userId)
  // Written as a negation so that NaN is refused too: a missing or unreadable amount fails every
  // comparison and would slip past amount < 1.
  if (!(amount >= 1)) throw new Refusal('最少申请一元')
  if (amount > own.balance) throw new Refusal('余额不足，请修改金额')
  // Rounding to cents removes the remainder of binary fractions: 1.1 - 1 gives
  // 0.10000000000000009, which is stored as 0.1.
  own.balance = Number((own.balance - amount).toFixed(2))
  // Put in front, so the latest movement comes first.
  own.movements.unshift({
    TYPE: '1',
    OPERATE_TIME: today(),
    AMOUNT: amount.toFixed(2),
    createdAt: Date.now(),
    ...more,
  })
}

operation(
  BENEFITS,
  'phoneFeePageDataInit',
  ({ userId }) => {
    const { balance } = benefitsOf(userId)
    // A balance of 25.5 offers 5, 10 and 20 with 5 selected. Below 5 the list is empty and nothing
    // is selected.
    const affordable = [5, 10, 20, 30, 50, 100].filter((amount) => amount <= balance).map(String)
    return { GameArea: '北京移动', DEFAULT_SELECTED: affordable[0], CAN_RECHARGE_ARRAY: affordable }
  },
  login,
)
operation(
  BENEFITS,
  'doPhoneFeeChargeProcess',
  (call) => {
    const { PHONE_NUMBER = '', CHARGE_AMOUNT } = call.params
    // The phone number takes the place of the card number in the movement, and isPhone tells the
    // two kinds apart.
    takeOut(call, Number(CHARGE_AMOUNT), { BANK_CARD_NO: PHONE_NUMBER, isPhone: true })
    return '话费充值已提交，三个工作日内到账'
  },
  login,
)

operation(BENEFITS, 'getUserBankMsg', ({ userId }) => ({ rows: benefitsOf(userId).bankCards }), login)
operation(
  BENEFITS,
  'getPersonalAccount',
  (call) => {
    const card = benefitsOf(call.userId).bankCards.find(
      ({ BANK_CARD_ID }) => BANK_CARD_ID === call.params.BANK_CARD_ID,
    )
    if (!card) throw new Refusal('没有找到该银行卡')
    // Tested before takeOut, so a card that can't receive money leaves the balance untouched.
    if (card.BANK_CARD_ID === REFUSED_CARD)
      throw new Refusal('该银行卡不能收款，请在银行卡列表中更换。', { resultCode: '0150103' })
    // takeOut throws when it refuses, so the reply below is reached only after the amount has left
    // the balance.
    takeOut(call, Number(call.params.GETMONEY), { BANK_CARD_NO: card.BANK_CARD_NO! })
    return reply({ success: true, message: '提现申请已提交，预计三个工作日内到账' })
  },
  login,
)
operation(
  BENEFITS,
  'deleteUserBankMsg',
  ({ params, userId }) => {
    const own = benefitsOf(userId)
    // An id that isn't in the list changes nothing and is not refused.
    own.bankCards = own.bankCards.filter(({ BANK_CARD_ID }) => BANK_CARD_ID !== params.BANK_CARD_ID)
  },
  login,
)
operation(
  BENEFITS,
  'saveUserBankMsg',
  ({ params: { BANK_CARD_NO = '', BANK_CARD_TYPE, BANK_OWNER }, userId }) => {
    const { bankCards } = benefitsOf(userId)
    // These refusals carry their text in data and not in the message.
    const refuse = (data: string) => new Refusal('', { data })
    if (BANK_OWNER !== accountOf(userId)?.record.NAME) throw refuse('持卡人必须是账号本人')
    if (bankCards.some((card) => card.BANK_CARD_NO === BANK_CARD_NO)) throw refuse('该银行卡已绑定')
    bankCards.push({ BANK_CARD_ID: `B${Date.now()}`, BANK_CARD_NO, BANK_CARD_TYPE })
  },
  login,
)

operation(BENEFITS, 'getBankTypeInfo', () => banks)
// places has a row for each city, so provinces repeat; the Map keyed by code leaves one entry for
// each.
operation(BENEFITS, 'getBankArea', () =>
  [...new Map(places.map((place) => [place.PROVINCE_CODE, place.PROVINCE_NAME]))].map(([code, name]) => ({
    BANK_PROVINCE_CODE: code,
    BANK_PROVINCE_NAME: name,
  })),
)
operation(BENEFITS, 'getBankAreaCity', ({ params }) =>
  places
    .filter(({ PROVINCE_CODE }) => PROVINCE_CODE === params.BANK_PROVINCE_CODE)
    .map(({ CITY_CODE, CITY_NAME }) => ({ BANK_CITY_CODE: CITY_CODE, BANK_CITY_NAME: CITY_NAME })),
)
operation(BENEFITS, 'getBankBranchinfo', ({ params }) => {
  const bank = banks.find(({ BANK_CODE }) => BANK_CODE === params.BANK_CODE)
  const city = places.find(({ CITY_CODE }) => CITY_CODE === params.BANK_CITY_CODE)
  // The same six streets serve any bank and city, and their index makes the codes differ: bank 102
  // in city 330100 would give 1023301000 to 1023301005.
  return ['人民路', '解放路', '中山路', '火车站', '大学城', '高新区'].map((street, index) => ({
    BANK_UNION_CODE: `${params.BANK_CODE}${params.BANK_CITY_CODE}${index}`,
    BANK_BRANCH_NAME: `${bank?.BANK_NAME}${city?.CITY_NAME}${street}支行`,
  }))
})

operation(BENEFITS, 'queryCouponsByUserIdActionC', coupons, login)
operation(
  BENEFITS,
  'queryCouponsRecord',
  ({ userId }) => ({
    couponsOpen: 1,
    LIST: benefitsOf(userId).vouchers,
    fundExplain: '每张抵用券只能兑换一次。兑换后在有效期内缴费，即可得到相应金额的返现。',
  }),
  login,
)
operation(
  BENEFITS,
  'exchangeCoupons',
  ({ params, userId }) => {
    const amount = redeem(userId, params.COUPONS_NO)
    // redeem answers with the amount, so zero or nothing means that the voucher was not exchanged.
    if (!amount) throw new Refusal('抵用券号无效或已兑换', { alertType: 'ALERT', resultCode: '0045102' })
    return reply({ success: true, message: `兑换成功，可提现金额${amount}元` })
  },
  login,
)
operation('apppay/action/PayActionC.jspx', 'getPaymentCashbackRule', () => ({
  rules: partnerPage('缴费返现规则'),
}))

operation(
  BENEFITS,
  'queryFreePayRecord',
  () => ({
    LIST: [
      {
        OPERATE_TIME: '2026-11-05',
        AMOUNT: 5,
        HOSPITAL_NAME: '北京澄湖医院',
        DEPT_NAME: '心血管内科',
      },
    ],
    fundExplain: '首次在线挂号的普通号挂号费由基金支付，每人一次。',
  }),
  login,
)
operation(
  BENEFITS,
  'getNJVisitStatusActionC',
  ({ userId }) => {
    // isBindPhone goes along with the refusal, so the page can tell a missing binding from other
    // failures.
    if (!accountOf(userId)?.binding12320)
      throw new Refusal('请先绑定12320账户，才能查询就诊状态。', { isBindPhone: 'bindPhone' })
    return reply({ success: true, message: '您最近一次预约已就诊，返现将在三个工作日内到账。' })
  },
  login,
)
