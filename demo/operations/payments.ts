/*
 * Plays the payment side of the demo: it offers pay methods, starts payments at outside providers
 * and settles orders from a visit card, the change purse, the insurance or a bank card. Most
 * handlers find the order through ownOrder, which ties it to the caller, and end in payOrder;
 * payments from a purse go through payFrom, which moves the money too. A payment sent to the till
 * ends in the demo/pay operations, which know just the trade number, and the app learns the
 * outcome by asking payHandle with TRANS_CODE 05.
 */
import { type Call, operation, Refusal, reply, Stranger } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { sendCode, useCode } from '../world/messages'
import { cancelOrder, openOrder, type Order, orderOf, payOrder, statusOf } from '../world/orders'
import '../world/pay_page'
import { payTypesAt } from '../world/pay_types'
import { cardsAt } from '../world/patients'
import { balanceOf, cardPurse, changePurse, payInto } from '../world/purses'
import { decrypt } from '../world/secrets'
import { hospitalOf } from '../world/hospitals'
import { isProved } from './insurance_cards'

const PAYMENT = 'payment/action/PaymentActionC.jspx'
const PAY = 'apppay/action/PayActionC.jspx'
const APPOINT = 'appoint/action/AppointActionC.jspx'
const REGISTER = 'register/action/RegisterActionC.jspx'
const INSURANCE = 'medicalSecurity/action/MedicalSecurityActionC.jspx'

/**
 * The port follows the PORT variable, so the till's address stays right when the server runs
 * elsewhere than on 5173.
 */
const TILL = `http://127.0.0.1:${process.env.PORT ?? 5173}/demo/payments/till`

function ownOrder({ userId }: Call, tradeNo?: string) {
  const order = orderOf(tradeNo)
  // Somebody else's order is refused in the words for one that was not found, so the answer does
  // not tell that the number exists.
  if (order.USER_ID !== userId) throw new Refusal('没有找到该订单')
  return order
}

/** Refuses a payment whose order can be paid all the same, once the patient has mended what was wrong. */
const STAYS_OPEN = { resultCode: '0021501' }

function payFrom(purse: string, order: Order) {
  // A payment that is asked for again has been made.
  if (statusOf(order) === 'paid') return
  // The balance is checked before anything changes: 50 pays an order of 50, while 49.99 is refused
  // and the order stays payable.
  if (balanceOf(purse) < order.amount) throw new Refusal('余额不足，请充值或选择其他支付方式', STAYS_OPEN)
  // Comes before the deduction, so that the purse is untouched if payOrder throws.
  payOrder(order)
  payInto(purse, -order.amount)
}

/**
 * Requests spell the hospital's id in two ways, and both are read. Hospital 2201 alone adds the
 * balance of the change purse; for the others the condition is false, and spreading false adds
 * nothing.
 */
const methods = (call: Call) => ({
  ...payTypesAt(call.params.hospitalID ?? call.params.hospitalId, {
    system: call.params.PHONEOPERATINGSYS,
    userSource: call.params.operateUserSource,
  }),
  ...((call.params.hospitalID ?? call.params.hospitalId) === '2201' && {
    changePay: balanceOf(changePurse(call.userId)).toFixed(2),
  }),
})
operation(PAYMENT, 'getPaymentMethod', methods, { login: true })
/** Consultations are not paid from a visit card. */
const consultMethods = (call: Call) => {
  // payStyle comes from methods as JSON text, but leaves here as a parsed array, without the
  // changePay that methods may have added.
  const { payStyle } = methods(call)
  const types: { ITEM_VALUE: string }[] = JSON.parse(payStyle)
  return { payStyle: types.filter(({ ITEM_VALUE }) => !['3', '6'].includes(ITEM_VALUE)) }
}
operation(
  PAYMENT,
  'getPayMethodForSuffCircle',
  (call) => (call.params.modeCode === '10' ? consultMethods(call) : methods(call)),
  { login: true },
)

operation(PAYMENT, 'registNoAmountPay', (call) => {
  const order = ownOrder(call, call.params.TRADE_ORDER_NO)
  // Only an order of nothing gets through: an amount of 0 is falsy, 0.01 is not.
  if (order.amount) throw new Refusal('订单尚有费用未支付')
  payOrder(order)
  return reply({ success: 'success' })
})
operation(APPOINT, 'updatePayStatusByAppRegTypeActionC', () => null)

operation(PAYMENT, 'alipayPayment', (call) => ({
  ANDROID_PAY_INFO: `trade=${ownOrder(call, call.params.out_trade_no).TRADE_NO}`,
}))
operation(PAYMENT, 'wxPayment', (call) =>
  reply({ content: { prepayid: ownOrder(call, call.params.out_trade_no).TRADE_NO } }),
)
// The trade number stands in for the provider's prepay id. WeChat expects timeStamp as text in
// seconds, hence the division by 1000 and String.
operation(PAY, 'wxWebPay', (call) =>
  reply({
    appId: 'demo',
    timeStamp: String(Math.floor(Date.now() / 1000)),
    nonceStr: 'demo',
    package: `prepay_id=${ownOrder(call, call.params.out_trade_no).TRADE_NO}`,
    signType: 'MD5',
    paySign: 'demo',
  }),
)

operation(PAY, 'payHandle', (call) => {
  const { TRADE_NO, TRANS_CODE, PAY_TYPE = '' } = call.params
  const order = ownOrder(call, TRADE_NO)
  // Asking for the status comes before the check for open orders, since a paid or closed order
  // must still be able to answer: '1' for paid, '0' for anything else.
  if (TRANS_CODE === '05') return { TRADE_STATUS: order.status === 'paid' ? '1' : '0' }
  if (order.status !== 'open')
    throw new Refusal(order.status === 'paid' ? '订单已支付，请勿重复支付' : '订单已关闭，无法支付')
  const address = `${TILL}?TRADE_NO=${order.TRADE_NO}`
  // The shape of the answer depends on PAY_TYPE: these three get address and number as separate
  // pairs, 22 gets a finished address, 53 gets number and amount without an address. Whatever is
  // left, a missing type included, gets the address as html.
  if (['10', '12', '29'].includes(PAY_TYPE))
    return [
      { name: 'PAYMENT_URL', value: TILL },
      { name: 'TRADE_NO', value: order.TRADE_NO },
    ]
  if (PAY_TYPE === '22') return { PAY_URL: address, DELAY_TIME: 500 }
  if (PAY_TYPE === '53') return { ORDERID: order.TRADE_NO, PAYMENT: order.amount.toFixed(2) }
  return reply({ html: address, DELAY_TIME: 500, waitTime: 500 })
})

/** The till of the demo hospital: it knows nobody, as those of banks. */
operation('demo/pay', 'show', ({ params }) => {
  const { amount, title, detail } = orderOf(params.TRADE_NO)
  // Empty parts are dropped before joining, so an order without detail shows its title with no
  // trailing dot.
  return { amount: amount.toFixed(2), title: [title, detail].filter(Boolean).join(' · ') }
})
operation('demo/pay', 'pay', ({ params }) => payOrder(orderOf(params.TRADE_NO)))
/** An order of nothing in particular, for trials. */
operation('demo/pay', 'open', ({ params: { USER_ID = '', HOSPITAL_ID = '2101', amount } }) =>
  openOrder({ USER_ID, HOSPITAL_ID, amount: Number(amount), title: '挂号费', detail: '' }),
)

/** The code that a hospital wants with a payment from a card. */
function checkCode(call: Call) {
  const { PHONE_NUMBER, MSG_CODE } = call.params
  // The phone in the request goes first, and an empty or missing one falls back to the account's.
  // STAYS_OPEN is passed along so that a refused code need not cost the user the order.
  if (MSG_CODE) useCode(PHONE_NUMBER || ownAccount(call).record.PHONE_NUMBER, MSG_CODE, STAYS_OPEN)
}
function payFromCard(call: Call) {
  // The order is found first, so a wrong trade number is refused before the code is looked at. An
  // order made for a certain patient takes a card of that patient only, and the purse is the one
  // at the order's hospital, whatever hospital the request names.
  const order = ownOrder(call, call.params.TRADE_NO)
  checkCode(call)
  if (order.USER_VS_ID && order.USER_VS_ID !== call.params.USER_VS_ID) throw new Stranger('USER_VS_ID')
  if (order.HOSPITAL_ID === '2501' && call.params.CARD_PWD !== undefined && call.params.CARD_PWD !== '123456')
    throw new Refusal('就诊卡密码错误', STAYS_OPEN)
  payFrom(cardPurse(call.params.USER_VS_ID, order.HOSPITAL_ID), order)
}
operation(PAYMENT, 'prePayFee', payFromCard)
operation(APPOINT, 'AppointPrepaiedPayActionC', payFromCard)
operation(REGISTER, 'prepaiedPayActionC', payFromCard)

function payForFree(call: Call) {
  checkCode(call)
  payOrder(ownOrder(call, call.params.TRADE_NO))
}
operation(APPOINT, 'appointForFreeActionC', payForFree)
operation(REGISTER, 'registForFreeActionC', payForFree)

operation(PAY, 'changePay', (call) =>
  payFrom(changePurse(call.userId), ownOrder(call, call.params.TRADE_ORDER_NO)),
)
operation(PAY, 'healthCardPay', (call) => payOrder(ownOrder(call, call.params.TRADE_ORDER_NO)))

operation('messagepush/action/MessageCheckActionC.jspx', 'sendRegCheckCodeActionC', (call) =>
  sendCode(ownAccount(call).record.PHONE_NUMBER),
)
operation('patientRecharge/action/PatientRechargeActionC.jspx', 'checkPatientRecharge', (call) => {
  const { CARD_NO, hospitalID, INPUT_NAME, PAY_AMOUNT } = call.params
  const person = ownAccount(call).patients.find(({ OFTEN_NAME }) => OFTEN_NAME === INPUT_NAME)
  // An unknown name yields an empty card list, so it ends in the same refusal as an unknown card.
  // Without CARD_NO the first card at the hospital is taken.
  const card = cardsAt(person ?? { cards: [] }, hospitalID).find((one) => !CARD_NO || one.CARD_NO === CARD_NO)
  if (!card) throw new Refusal('没有找到该就诊卡')
  // A card was found, so person exists from here on. The rest is compared with the wanted amount:
  // 80 against 100 gives IS_ABLE_PAY '2', 100 against 100 gives '1'.
  const rest = balanceOf(cardPurse(person?.USER_VS_ID, hospitalID))
  return {
    HOSPITAL_NAME: hospitalOf(hospitalID)?.row.HOSPITAL_NAME,
    PATIENT_ID: card.PATIENT_ID,
    PATIENT_NAME: INPUT_NAME,
    REST_AMOUNT: rest.toFixed(2),
    ID_NO: person?.ID_NO,
    CARD_NO: card.CARD_NO,
    SHOW_REST: 1,
    IS_ABLE_PAY: rest < Number(PAY_AMOUNT) ? '2' : '1',
  }
})

operation(APPOINT, 'cancelPayOrder', (call) => cancelOrder(ownOrder(call, call.params.TRADE_ORDER_NO)))
operation(PAYMENT, 'cleanOrderNo', (call) => cancelOrder(ownOrder(call, call.params.ORDER_NO)))

function checkInsured(call: Call) {
  if (!isProved(call)) throw new Refusal('医保联机交易密码错误')
}
operation(INSURANCE, 'settlementRequest', (call) => {
  checkInsured(call)
  payOrder(ownOrder(call, call.params.TRADE_NO))
})
/** What the insurance leaves to the patient is an order of its own. */
operation(INSURANCE, 'ownPayRequest', (call) => {
  checkInsured(call)
  const whole = ownOrder(call, call.params.TRADE_NO)
  if (whole.status === 'paid') throw new Refusal('账单已结算，请勿重复支付')
  // The copy keeps the patient and hospital of the whole bill but drops onPaid, or paying the part
  // would set off what belongs to the whole. For a bill of 300 with an AMOUNT of 120, the patient
  // pays an order of 120, and the bill itself waits for ownPaySetStatusRequest.
  const { TRADE_NO } = openOrder({ ...whole, amount: Number(call.params.AMOUNT), onPaid: undefined })
  return reply({ OUT_TRADE_NO: TRADE_NO })
})
operation(INSURANCE, 'ownPaySetStatusRequest', (call) => {
  // TRADE_NO_SUB is the number that ownPayRequest returned as OUT_TRADE_NO. The part has to be
  // paid before the whole bill is settled.
  if (ownOrder(call, call.params.TRADE_NO_SUB).status !== 'paid') throw new Refusal('自付部分尚未支付')
  payOrder(ownOrder(call, call.params.TRADE_NO))
})

const PARTNER_PASSWORD = '123456'
operation(PAY, 'queryCards', () => ({
  cardList: [
    { cardNo: '6222000000005678', mobile: '13800138001' },
    { cardNo: '6222000000001234', mobile: '13800138001' },
  ],
  balance: 88.5,
}))
// partnerPhone is a const declared further down, which works because the handler runs only once
// the module has loaded.
operation(PAY, 'sendRegCheckCodeActionC', ({ params: { PHONE_NUMBER = '' } }) =>
  sendCode(partnerPhone(PHONE_NUMBER)),
)
operation(PAY, 'tppay', (call) => {
  const { PHONE_NUMBER, MSG_CODE, paySecurt, out_trade_no } = call.params
  // The phone has to be turned into the same form as when the code was sent, or the code would be
  // sought under another number.
  useCode(partnerPhone(PHONE_NUMBER), MSG_CODE)
  if (decrypt(paySecurt) !== PARTNER_PASSWORD) throw new Refusal('支付密码错误')
  payOrder(ownOrder(call, out_trade_no))
})
/** A card's own phone comes as it is, the partner's user's backwards and encrypted. */
const partnerPhone = (phone = '') => (phone.length > 20 ? [...decrypt(phone)].reverse().join('') : phone)
