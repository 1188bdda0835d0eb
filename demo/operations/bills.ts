/*
 * Lets a patient see and pay what is owed to hospitals. toPay lists unpaid bookings and bills; the
 * REC_MASTER_ID in its rows is what getOrderNoForFee needs to find the chosen bills, price them
 * and tie them to one order. Once that order is paid, its onPaid callback settles the bills.
 * Bills, bookings and orders are shared live objects that the handlers change in place, and the
 * rules of each hospital decide rounding, extras, discounts and whether paying online is open.
 */
import dayjs from 'dayjs'
import { type Call, operation, Refusal, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { billRulesAt } from '../world/bill_rules'
import { type Bill, billOf, bills, billsOf, checkPayable, settle, takeBack, totalOf } from '../world/bills'
import { bookings, stateOf } from '../world/bookings'
import { hospitals } from '../world/hospitals'
import { numberToPay, openOrder, secondsLeft, statusOf } from '../world/orders'
import { cardsAt, patientOf } from '../world/patients'
import { serverTime } from '../world/time'
import { recordOf } from './booking_records'

const PAYMENT = 'payment/action/PaymentActionC.jspx'
const INSURANCE = 'medicalSecurity/action/MedicalSecurityActionC.jspx'

// The answer lies in success or refusal: null means the hospital takes insurance, a Refusal means
// it doesn't. The hospital may arrive under either spelling of the parameter.
operation(PAYMENT, 'getIfMedicalInsurance', ({ params }) => {
  if (!billRulesAt(params.hospitalID ?? params.hospitalId).isInsured) throw new Refusal('')
  return null
})

/**
 * The minutes of VISIT_DATE are the last two characters of REC_MASTER_ID, so an id ending in 07
 * shows 09:07:00; ids must end in digits for a readable time. A bill without insurance gets
 * MS_STATUS '0', ETL_READ '1' and an empty STATUS.
 */
function rowOf(one: Bill, CHOOSE_MODEL: string) {
  const { insurance, items, DEPT_NAME, DOCTOR_NAME, REC_MASTER_ID, SERIAL_NO, VISIT_DATE } = one
  const { PATIENT_ID, CARD_NO, ITEM_CLASS, PRESC_ATTR, HOSPITAL_ID } = one
  return {
    ...{ REC_MASTER_ID, SERIAL_NO, PATIENT_ID, CARD_NO, ITEM_CLASS, PRESC_ATTR },
    VISIT_DATE: `${VISIT_DATE} 09:${REC_MASTER_ID.slice(-2)}:00`,
    ITEM_NAME: one.ITEM_CLASS,
    ACCOUNT_SUM: totalOf(one),
    PATIENT_PAY_AMOUNT: insurance ? String(insurance.own) : '',
    MS_STATUS: insurance ? '1' : '0',
    ETL_READ: insurance?.STATUS === '1000' ? '0' : '1',
    STATUS: insurance?.STATUS ?? '',
    ERROR_MSG: insurance?.STATUS === '3000' ? '医保账户状态异常' : '',
    EQUAL_FLAG: 'true',
    CHOOSE_MODEL,
    SHOW_NAME: `科室：${DEPT_NAME}，医生：${DOCTOR_NAME}，类别：${one.ITEM_CLASS}`,
    PAYDETAIL: items,
    HOSPITAL_ID,
  }
}

/** What a patient may pay at a hospital; nothing, when there is none. */
function groupAt(HOSPITAL_ID: string, open: Bill[]) {
  const { CHOOSE_MODEL, IS_PAY = '1', TOTAL_ROUND = 2 } = billRulesAt(HOSPITAL_ID)
  const here = open.filter((one) => one.HOSPITAL_ID === HOSPITAL_ID)
  if (!here.length) return []
  // Exact to the cent: TOTAL_ROUND is only passed along here, and getOrderNoForFee does the
  // rounding.
  const TOTAL = here.reduce((sum, one) => sum + totalOf(one), 0).toFixed(2)
  const PAYMENT_INFO = JSON.stringify(here.map((one) => rowOf(one, CHOOSE_MODEL)))
  return [{ HOSPITAL_ID, CHOOSE_MODEL, IS_PAY, TOTAL_ROUND, TOTAL, PAYMENT_INFO }]
}

/** Paid bills by month, where a hospital shows nothing else. */
function monthsOf(paid: Bill[]) {
  const monthOf = ({ paidAt }: Bill) => dayjs(paidAt).format('YYYY/MM')
  // A Set keeps first appearances, so the months follow the order of the paid bills and aren't
  // sorted.
  return [...new Set(paid.map(monthOf))].map((MONTH_OF_YEAR) => ({
    MONTH_OF_YEAR,
    PAYMENT_INFO: JSON.stringify(
      paid
        .filter((one) => monthOf(one) === MONTH_OF_YEAR)
        .map((one) => ({
          ...rowOf(one, '0'),
          ACCOUNT_FLAG: one.ACCOUNT_FLAG,
          PAY_DATE: serverTime(one.paidAt),
        })),
    ),
  }))
}

/**
 * The state 'unpaid' has to imply an order, because secondsLeft reads it unchecked. Bookings taken
 * off the list by hiddenPayResByPrimaryKey stay out, and without a hospitalId those of all
 * hospitals are returned.
 */
function unpaidBookings(userVsId: string, hospitalId?: string) {
  return bookings.value
    .filter((one) => one.USER_VS_ID === userVsId && stateOf(one) === 'unpaid' && !one.isOffBills)
    .filter((one) => !hospitalId || one.HOSPITAL_ID === hospitalId)
    .map((one) => ({
      ...recordOf(one),
      ACTUAL_AMOUNT: one.amount.toFixed(2),
      REMAIN_SECORDS: secondsLeft(one.order!),
    }))
}

function toPay(call: Call) {
  const { params } = call
  const person = patientOf(ownAccount(call).patients, params.USER_VS_ID)
  const id = params.HOSPITALID_TREE || params.hospitalID
  const rules = billRulesAt(id)
  if (rules.refusal) throw new Refusal(rules.refusal)
  const { INPUT_PATIENT_ID, CARD_NO } = params
  // One typed number is compared with both numbers of a card, and INPUT_PATIENT_ID wins over
  // CARD_NO when both are sent.
  const isOwnCard = ({ PATIENT_ID = '', CARD_NO: number = '' }) =>
    [PATIENT_ID, number].includes(INPUT_PATIENT_ID || CARD_NO || '')
  // Without any number the patient's bills are shown unfiltered. A number that is on none of the
  // person's cards yields no bills, but no refusal either.
  const isFound = !(INPUT_PATIENT_ID || CARD_NO) || person.cards.some(isOwnCard)
  const everything = isFound ? billsOf(person) : []
  const open = everything.filter((one) => !one.ACCOUNT_FLAG)
  // Insured patients see what they owe everywhere, unless they have come for one hospital.
  const places =
    params.IS_MEDICAL_INSURANCE === '1' && !params.HOSPITALID_TREE
      ? [...new Set([id ?? '', ...hospitals.map(({ row }) => row.HOSPITAL_ID)])]
      : [id ?? '']
  const flags = rules.flags ?? { PAYMENT_FLAG: '1', PAYMENT_PAYHIS_FLAG: '1', PAY_SUBMIT_FLAG: '1' }
  const isClosed = flags.PAYMENT_FLAG === '0'
  // A closed hospital wins over showsHistory, and history reads from everything because open has
  // already lost the paid bills. The bookings in REG keep to id even when an insured patient sees
  // bills from all places.
  return reply({
    data: {
      REG: params.IS_NEED_APPOINT_OR_REGIST ? [] : unpaidBookings(person.USER_VS_ID, id),
      PAY: isClosed
        ? []
        : rules.showsHistory
          ? monthsOf(everything.filter((one) => one.ACCOUNT_FLAG && one.HOSPITAL_ID === id))
          : places.flatMap((place) => groupAt(place, open)),
      CLINIC_TOTAL_FEE_INFO: '合计金额按医院规定取整',
      QUERY_PAY_TYPE: rules.QUERY_PAY_TYPE ?? 0,
      QUERY_PAYMENT_PAYRESTYPE: rules.QUERY_PAYMENT_PAYRESTYPE ?? 0,
      CARD_LIST: JSON.stringify({ rows: cardsAt(person, id) }),
      ...flags,
    },
    message: JSON.stringify({
      TIPS: '',
      CONFIG_TIPS: '就诊卡号印在就诊卡正面；门诊号印在挂号凭条上。',
      ...(isClosed && { RETURN_MSG: '本院未开通线上门诊缴费，请到收费窗口缴费' }),
    }),
  })
}
operation(PAYMENT, 'paymentBusiness', toPay)
operation(PAYMENT, 'paymentBusinessNew', toPay)

operation(PAYMENT, 'queryAddInfo', (call) => {
  const [one] = idsIn(call.params.REC_MASTER_ID).map((id) => billOf(ownAccount(call).patients, id))
  const extra = billRulesAt(one.HOSPITAL_ID).extra
  return { ADD_INFO: JSON.stringify(extra ?? { total: '0' }), ADD_KEY: extra ? `A${one.HOSPITAL_ID}` : '' }
})

/**
 * Stray commas do no harm: 'a,,b' gives a and b, and a missing parameter gives an empty list.
 */
const idsIn = (keys = '') => keys.split(',').filter(Boolean)
operation(PAYMENT, 'hiddenPayResByPrimaryKey', (call) => {
  const keys = idsIn(call.params.PRIMARY_KEY)
  // A key may name a booking or a bill. Bookings are tried first, and a match ends the call, so
  // bills are touched only when no booking fits.
  const booking = bookings.value.find((one) => one.USER_ID === call.userId && keys.includes(one.REG_ID))
  if (booking) return void (booking.isOffBills = true)
  // All bills are looked up before the first is hidden, so a lookup that throws leaves none of
  // them changed.
  const chosen = keys.map((id) => billOf(ownAccount(call).patients, id))
  if (!chosen.length) throw new Refusal('没有找到该账单')
  for (const one of chosen) one.isHidden = true
})

operation(PAYMENT, 'getOrderNoForFee', (call) => {
  const { params, userId = '' } = call
  const { patients } = ownAccount(call)
  const details: { REC_MASTER_ID: string }[] = JSON.parse(params.details ?? '[]')
  const chosen = details.map(({ REC_MASTER_ID }) => billOf(patients, REC_MASTER_ID))
  // Has to run before the destructuring below, which needs at least one bill. The first bill's
  // hospital then sets the rules for the whole payment.
  checkPayable(chosen)
  const [{ HOSPITAL_ID }] = chosen
  const { IS_PAY = '1', TOTAL_ROUND = 2, extra, discount = 0 } = billRulesAt(HOSPITAL_ID)
  // Any value but '1' is itself the text of the refusal.
  if (IS_PAY !== '1') throw new Refusal(IS_PAY)
  const isByInsurance = params.IS_MS_PAY === '1'
  if (isByInsurance && chosen.some(({ insurance }) => insurance && insurance.STATUS !== '1001'))
    throw new Refusal('您有订单未划价完成，不能使用医保支付')

  // With TOTAL_ROUND 2, a sum of 1.005 times 100 is 100.49999999999999 in floating point; the
  // added 1e-6 lifts it over the half, so it becomes 101 and then 1.01. The extra comes after
  // rounding: a total of '5' makes 6.01.
  const exact = chosen.reduce((sum, one) => sum + totalOf(one), 0)
  const scale = 10 ** Number(TOTAL_ROUND)
  const amount = Number(
    (Math.round(exact * scale + 1e-6) / scale + (params.ADD_KEY ? Number(extra?.total) : 0)).toFixed(2),
  )
  // toFixed clears the noise of the subtraction (0.3 - 0.1 becomes 0.2), which the strict
  // comparison with begun.amount relies on.
  const due = Number((amount - discount).toFixed(2))
  // Uninsured bills count in full. A bill of 80 with an own share of 20 and an uninsured one of 30
  // give 50; from an amount of 110, 60 is left for the insurance.
  const own = chosen.reduce((sum, one) => sum + (one.insurance?.own ?? totalOf(one)), 0)
  const detail = chosen.map((one) => one.ITEM_CLASS).join('、')
  const onPaid = () => settle(chosen, isByInsurance)
  const [{ order: begun }] = chosen
  // An order is taken up again only if it is open, costs the same and covers exactly the chosen
  // bills. If it was opened for A and B and now only A is chosen, B breaks the match. This
  // compares objects, so billOf must return the very ones in bills.value.
  const isSame =
    !!begun &&
    statusOf(begun) === 'open' &&
    begun.amount === due &&
    bills.value.every((one) => (one.order === begun) === chosen.includes(one))
  // A reused order gets the new callback, since the patient may have switched insurance on or off
  // since it was opened.
  const order = isSame
    ? Object.assign(begun, { onPaid })
    : openOrder({
        USER_ID: userId,
        USER_VS_ID: chosen[0].USER_VS_ID,
        HOSPITAL_ID,
        amount: due,
        title: '门诊缴费',
        detail,
        onPaid,
      })
  for (const one of chosen) one.order = order
  return {
    OUT_TRADE_NO: isSame ? numberToPay(order) : order.TRADE_NO,
    DESC: detail,
    TOTAL_FEE: due,
    ...(discount ? { FEE_DISCOUNT_SWITCH: '1', ORIGINAL_FEE: amount, DISCOUNT_FEE: discount } : {}),
    IS_PAID: '0',
    ...(isByInsurance && {
      PATIENT_PAY_AMOUNT: own,
      MEDICAL_SECURITY_PAY_AMOUNT: Number((amount - own).toFixed(2)),
      MEDICAL_SECURITY_ACCOUNT_PAY_AMOUNT: 0,
      VISITING_CARD_PAY_AMOUNT: 0,
    }),
  }
})

operation(INSURANCE, 'queryPreSettlementAndSettlementStatus', (call) => {
  const { SERIAL_NO, VISIT_DATE = '', USER_VS_ID, HOSPITAL_ID } = call.params
  const person = patientOf(ownAccount(call).patients, USER_VS_ID)
  // rowOf sends the visit date with a time behind it, hence startsWith. Requiring insurance here
  // is what makes the unchecked access below hold.
  const found = billsOf(person, HOSPITAL_ID).find(
    (one) =>
      one.insurance && (SERIAL_NO ? one.SERIAL_NO === SERIAL_NO : VISIT_DATE.startsWith(one.VISIT_DATE)),
  )
  if (!found) throw new Refusal('没有找到医保账单')
  const { STATUS, own } = found.insurance!
  return {
    STATUS,
    TRADE_NO: found.order?.TRADE_NO ?? '',
    PATIENT_PAY_AMOUNT: String(own),
    ERROR_MSG: STATUS === '3000' ? '医保账户状态异常' : '',
  }
})
operation(INSURANCE, 'backToPre', (call) => {
  const { patients } = ownAccount(call)
  const { TRADE_NO } = call.params
  // The result of billOf is dropped on purpose: a lookup that throws for a bill outside this
  // account's patients ends the call before takeBack changes the order.
  for (const one of bills.value)
    if (one.order && one.order.TRADE_NO === TRADE_NO) billOf(patients, one.REC_MASTER_ID)
  takeBack(TRADE_NO)
})
