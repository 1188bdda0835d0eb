/*
 * Keeps a patient's visit-card money at a hospital: topping it up, listing the top-ups and giving
 * the unspent part back. The purse goes by patient and hospital, so the card number is checked but
 * does not choose the purse. Paying takes two steps: patientRecharge opens an order, and its
 * onPaid callback later credits the purse and fills the shared topUps list. A refund takes two
 * requests as well: the info request hands out a serial number, and the application must send it
 * back. That serial becomes the key by which the refund list groups its parts.
 */
import { type Call, operation, Refusal } from '../core/operations'
import { PLATFORM } from '../world/health_cards'
import { hospitalOf } from '../world/hospitals'
import { openOrder } from '../world/orders'
import { cardsAt, personOf } from '../world/patients'
import { balanceOf, cardPurse, payInto } from '../world/purses'
import { rechargeRulesAt, type TopUp, topUps } from '../world/recharges'
import { isOver, openRefund, type Refund, refunds } from '../world/refunds'
import { serverTime } from '../world/time'

const RECHARGE = 'patientRecharge/action/PatientRechargeActionC.jspx'
const OLDER = '2.1.50'
/**
 * This version gets a narrower record list: just the hospital and the card it asks for.
 */
const isOlder = ({ params }: Call) => params.opVersion === OLDER

const cardsOf = (call: Call) => cardsAt(personOf(call), call.params.hospitalID)
const purseOf = (call: Call) => cardPurse(personOf(call).USER_VS_ID, call.params.hospitalID)

/**
 * Accepts the number in either form, CARD_NO or CARD_SHOW. A number that is not among this
 * patient's cards at this hospital is refused, so handlers also call this purely as a check.
 */
function cardOf(call: Call) {
  const { CARD_NO } = call.params
  const card = cardsOf(call).find((one) => [one.CARD_NO, one.CARD_SHOW].includes(CARD_NO))
  if (!card) throw new Refusal('没有找到该就诊卡，请核对卡号')
  return card
}

operation(
  RECHARGE,
  'queryPatientCharge',
  (call) => {
    const { settings } = rechargeRulesAt(call.params.hospitalID)
    const rows = cardsOf(call)
    // A default card of type '0' is passed over; CARD_NO then goes out as an empty string while
    // the list still holds every card.
    const card = rows.find(({ IS_DEFAULT, CARD_TYPE }) => IS_DEFAULT === 1 && CARD_TYPE !== '0')
    return { ...settings, CARD_NO: card?.CARD_NO ?? '', CARD_LIST: JSON.stringify({ rows }) }
  },
  { login: true },
)

operation(RECHARGE, 'queryPatientRestAmount', (call) => {
  // Called for its refusal alone: an unknown card number must stop here, before a balance goes
  // out.
  cardOf(call)
  return {
    REST_AMOUNT: balanceOf(purseOf(call)).toFixed(2),
    BUTTON: '刷新余额',
    CARD_LIST: JSON.stringify({ rows: cardsOf(call) }),
  }
})

operation(RECHARGE, 'queryPatientRechargeMasterActionC', (call) => {
  const person = personOf(call)
  const card = cardOf(call)
  // Unlike in queryPatientRestAmount, the balance stays a number and CARD_LIST an object instead
  // of JSON text.
  return {
    total: 1,
    rows: [{ ...card, ID_NO: person.ID_NO, TOTAL_AMOUNT: balanceOf(purseOf(call)) }],
    HOSPITAL_NAME: hospitalOf(call.params.hospitalID)?.row.HOSPITAL_NAME,
    STATUS: rechargeRulesAt(call.params.hospitalID).choosesLater ? '2' : '0',
    STRAIGHT: '1',
    CARD_NO: card.CARD_NO,
    CARD_LIST: { rows: cardsOf(call) },
  }
})

operation(
  RECHARGE,
  'patientRecharge',
  (call) => {
    const { AMOUNT, hospitalID = '' } = call.params
    const { CARD_NO = '' } = cardOf(call)
    const { USER_VS_ID, OFTEN_NAME } = personOf(call)
    const amount = Number(AMOUNT)
    // Written as a negation so that NaN is refused too: a missing or non-numeric AMOUNT fails just
    // like zero or a negative one.
    if (!(amount > 0)) throw new Refusal('请输入正确的金额！')
    const purse = purseOf(call)
    const order = openOrder({
      USER_ID: call.userId!,
      USER_VS_ID,
      HOSPITAL_ID: hospitalID,
      amount,
      title: '就诊卡充值',
      detail: `${OFTEN_NAME} ${CARD_NO}`,
      // Must not run before openOrder has returned, since it reads order, which has no value until
      // then. Purse and amount were fixed when the order was opened.
      onPaid: () => {
        payInto(purse, amount)
        topUps.value.push({
          PATD_ID: `C${Date.now()}`,
          OUT_TRADE_NO: order.TRADE_NO,
          HOSPITAL_ID: hospitalID,
          ...{ USER_VS_ID, CARD_NO, amount },
          paidAt: Date.now(),
        })
      },
    })
    return order.TRADE_NO
  },
  { login: true },
)

const recordOf = ({ PATD_ID, OUT_TRADE_NO, CARD_NO, amount, paidAt, isRefunded }: TopUp) => ({
  ...{ PATD_ID, OUT_TRADE_NO, CARD_NO },
  AMOUNT: amount.toFixed(2),
  ERROR_MSG: 'green|支付成功',
  STATUS: isRefunded ? 'orange|已退费' : 'green|充值成功',
  PAY_TIME: serverTime(paidAt),
  CREATE_TIME: serverTime(paidAt),
})
operation(RECHARGE, 'queryPatientRechargeRecord', (call) => {
  const { QUERY_PLACE, hospitalID, CARD_NO, PAGE = '1', ROWS = '10', VUMO_HOSPITAL } = call.params
  const { USER_VS_ID } = personOf(call)
  // Platform top-ups and hospital top-ups never share a list: VUMO_HOSPITAL decides which kind is
  // shown. QUERY_PLACE '1' narrows it to one hospital. The filters make a new array, so sorting
  // leaves topUps in its stored order.
  const all = topUps.value
    .filter((one) => one.USER_VS_ID === USER_VS_ID && !one.isHidden)
    .filter((one) => (one.HOSPITAL_ID === PLATFORM) === (VUMO_HOSPITAL === PLATFORM))
    .filter((one) => (QUERY_PLACE !== '1' && !isOlder(call)) || one.HOSPITAL_ID === hospitalID)
    .filter((one) => !isOlder(call) || one.CARD_NO === CARD_NO)
    .sort((a, b) => b.paidAt - a.paidAt)
  // Page 2 with 10 rows gives end 20 and the slice 10 to 20; total still counts the whole filtered
  // list.
  const end = Number(PAGE) * Number(ROWS)
  return { total: all.length, rows: all.slice(end - Number(ROWS), end).map(recordOf) }
})
operation(RECHARGE, 'hiddenPatientRechargeByPrimaryKey', (call) => {
  const { USER_VS_ID } = personOf(call)
  const found = topUps.value.find(
    (one) => one.PATD_ID === call.params.UNION_ID && one.USER_VS_ID === USER_VS_ID,
  )
  if (!found) throw new Refusal('没有找到该记录')
  // Takes the record out of the list only. refundable does not look at isHidden, so the money can
  // still be returned.
  found.isHidden = true
})

/** What is left of the top-ups that were made here; the rest was paid in at the window. */
function refundable(call: Call) {
  const { USER_VS_ID } = personOf(call)
  const here = topUps.value.filter(
    (one) => one.USER_VS_ID === USER_VS_ID && one.HOSPITAL_ID === call.params.hospitalID && !one.isRefunded,
  )
  // Shares the balance out in stored order. With 120 left and top-ups of 100 and 50, the parts are
  // 100 and 20; with 80 left, the first takes all and the second drops out.
  let rest = balanceOf(purseOf(call))
  return here.flatMap((topUp) => {
    const amount = Math.min(rest, topUp.amount)
    rest -= amount
    return amount > 0 ? [{ topUp, amount }] : []
  })
}
/**
 * Made from the purse and the first refundable top-up, so it stays the same between the info
 * request and the application, and no longer fits once that top-up is refunded.
 */
const serialOf = (call: Call) => `S${purseOf(call)}${refundable(call)[0]?.topUp.PATD_ID}`.replace(/ /g, '-')

operation(RECHARGE, 'getPatientCardRefundableInfoActionC', (call) => {
  const { CARD_NO } = cardOf(call)
  const parts = refundable(call)
  const total = parts.reduce((sum, { amount }) => sum + amount, 0)
  // With a balance of 200 and refundable top-ups of 150, the remaining 50 is reported as paid in
  // at the window.
  const atWindow = balanceOf(purseOf(call)) - total
  return {
    PATIENT_NAME: call.params.INPUT_NAME,
    CARD_NO,
    REFUND_SERIAL_NO: serialOf(call),
    TOTAL_AMOUNT: total.toFixed(2),
    REFUND_ARRAY: parts.length
      ? parts.map(({ topUp, amount }) => ({
          OUT_TRADE_NO: topUp.OUT_TRADE_NO,
          PAY_TIME: serverTime(topUp.paidAt),
          AMOUNT: amount.toFixed(2),
        }))
      : undefined,
    OTHER_REFUND: atWindow > 0 ? `另有 ${atWindow.toFixed(2)} 元是在窗口充值的，请到窗口退费。` : undefined,
  }
})

operation(RECHARGE, 'applyPatientCardRefundActionC', (call) => {
  const key = serialOf(call)
  // Worked out once, before the loop: marking top-ups and lowering the purse changes what
  // refundable and serialOf would return, and all parts must carry the same key.
  const parts = refundable(call)
  if (!parts.length || call.params.REFUND_SERIAL_NO !== key) throw new Refusal('没有可退的金额')
  for (const { topUp, amount } of parts) {
    topUp.isRefunded = true
    payInto(purseOf(call), -amount)
    openRefund({
      ...{ OUT_TRADE_NO: topUp.OUT_TRADE_NO, HOSPITAL_ID: topUp.HOSPITAL_ID, USER_VS_ID: topUp.USER_VS_ID },
      ...{ USER_ID: call.userId!, MODEL_CODE: '06', amount, title: '就诊卡充值', key },
    })
  }
})

/**
 * An error is tested first, so it outranks a refund that is over.
 */
const statusOf = (refund: Refund) =>
  refund.error ? ['RED', '退款失败'] : isOver(refund) ? ['GREEN', '已退款'] : ['BLACK', '退款中']
operation(RECHARGE, 'queryPatientCardRefundRecordActionC', (call) => {
  const { USER_VS_ID } = personOf(call)
  const own = refunds.value.filter((one) => one.USER_VS_ID === USER_VS_ID)
  // A Set keeps the order of first appearance; reversed, the application stored last comes first.
  const rows = [...new Set(own.map(({ key }) => key))].reverse().map((key) => {
    const parts = own.filter((one) => one.key === key)
    // The last part speaks for the whole application; the detail rows show each part's own status.
    const [DISPLAY_COLOUR, STATUS_NAME] = statusOf(parts.at(-1)!)
    return {
      OUT_TRADE_NO: parts[0].OUT_TRADE_NO,
      CREATE_TIME: serverTime(parts[0].createdAt),
      REFUND_AMOUNT: parts.reduce((sum, { amount }) => sum + amount, 0).toFixed(2),
      ...{ DISPLAY_COLOUR, STATUS_NAME },
      refundDetailJSONArray: parts.map((refund) => ({
        REFUND_SERIAL_NO: key,
        IS_OPEN: 1,
        REFUND_AMOUNT: refund.amount.toFixed(2),
        ERROR_MESSAGE: refund.error,
        DETAIL_DISPLAY_COLOUR: statusOf(refund)[0],
        STATUS_NAME: statusOf(refund)[1],
      })),
    }
  })
  return { total: rows.length, rows }
})

operation(RECHARGE, 'patientRechargeToMsg', ({ params }) => {
  // closed is itself the text shown to the user, and its presence turns permission into FAIL.
  const { closed } = rechargeRulesAt(params.hospitalID)
  return {
    permission: closed ? 'FAIL' : 'SUCCESS',
    message: closed ?? '充值的金额可用于挂号和缴费，余额在窗口退回。',
  }
})
operation(RECHARGE, 'queryPatientRecharge', (call) => {
  const person = personOf(call)
  // Checked first, so that a name that does not match reveals neither card number nor balance.
  if (call.params.INPUT_NAME !== person.OFTEN_NAME) throw new Refusal('卡号与姓名不符')
  return {
    CARD_NO: cardOf(call).CARD_NO,
    TOTAL_FEE: balanceOf(purseOf(call)).toFixed(2),
    QUERY_TIME: serverTime(),
  }
})
