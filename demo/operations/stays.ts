/*
 * Answers requests about hospital stays: what a hospital permits, the running stay with its costs,
 * the deposits, and the stays of the past. Stays and deposits live in the shared `inpatients`
 * store, which handlers read afresh and change in place. `stayRow` works out the money of a stay,
 * and the handlers for present and past stays build their answers on it, so the figures agree
 * between them. A top-up goes through an order first, and its payment callback adds the deposit
 * that later balances count.
 */
import dayjs from 'dayjs'
import { operation, Refusal, reply } from '../core/operations'
import { openOrder } from '../world/orders'
import { personOf } from '../world/patients'
import {
  dayCost,
  daysOf,
  type Deposit,
  depositsOf,
  inpatients,
  pastStays,
  presentStay,
  type Stay,
  stayOf,
} from '../world/stays'
import { serverTime } from '../world/time'
import { openHospital } from './hospitals'

const FEES = 'inHospitalPat/action/InHosPatientFeeActionC.jspx'
const HISTORY = 'inHospitalPat/action/InHospitalPatientHistoryFeeActionC.jspx'

/**
 * The one hospital that asks for an inpatient number before it shows anything. The query type
 * flags of several answers follow from this test, and a missing id counts as no.
 */
const needsNumber = (hospitalId?: string) => hospitalId === '2201'

operation(FEES, 'getHospitalFeePermission', ({ params: { hospitalID } }) => ({
  INHOSPITAL_PERMISSION: '1',
  INHOSPITA_QUERYTYPE: needsNumber(hospitalID) ? 1 : 0,
  SHOW_INPUT_VIEW: 0,
  PRECHARGE_PERMISSION: '1',
  PRECHARGE_QUERYTYPE: needsNumber(hospitalID) ? 1 : 0,
  INHOSPITALHISTORY_PERMISSION: 1,
  TOP_TIP: '住院号印在腕带和住院证上。',
  BOTTOM_TIP: '预交金用于住院期间的费用，出院时多退少补。',
}))
operation(FEES, 'queryPreChargePermission', ({ params: { hospitalID } }) => ({
  PERMISSION: 1,
  QUERY_TYPE: needsNumber(hospitalID) ? 1 : 0,
  SHOW_INPUT_VIEW: 0,
  BOTTOM_TIP: '预交金用于住院期间的费用，出院时多退少补。',
}))

/**
 * Costs are one day's cost times the days of the stay, and the balance is deposits minus costs. At
 * 300 a day for 4 days with 1000 paid in, TOTAL_COSTS is 1200.00 and BALANCE is -200.00, so a
 * negative balance means money is owed.
 */
function stayRow(stay: Stay) {
  const { INP_NO, VISIT_ID, HOSPITAL_ID, PATIENT_NAME, DEPT_NAME, BED_NO, from, to } = stay
  const days = daysOf(stay)
  // The starting 0 keeps `reduce` from throwing for a stay without deposits, which then shows
  // 0.00.
  const paid = depositsOf(stay).reduce((sum, { amount }) => sum + amount, 0)
  const cost = dayCost(stay) * days.length
  // An open stay has an empty DISCHARGE_DATE and one ARRAYINFO entry for each day; once `to` is
  // set, that list is empty and only the totals remain.
  return {
    ...{ INP_NO, VISIT_ID, HOSPITAL_ID, PATIENT_NAME, DEPT_NAME, BED_NO },
    PATIENT_ID: `P${INP_NO}`,
    ADMISSION_DATE: `${from} 08:00:00`,
    DISCHARGE_DATE: to ? `${to} 10:00:00` : '',
    TOTAL_COSTS: cost.toFixed(2),
    PREPAYMENTS: paid.toFixed(2),
    BALANCE: (paid - cost).toFixed(2),
    RESULT_TIP: '',
    SHOW_INP: needsNumber(HOSPITAL_ID) ? 1 : 0,
    ARRAYINFO: (to ? [] : days).map((BILLING_DATE_TIME) => ({
      ...{ INP_NO, VISIT_ID, HOSPITAL_ID, BILLING_DATE_TIME },
      PATIENT_ID: `P${INP_NO}`,
      SHOULD_PAY_FEE: dayCost(stay).toFixed(2),
      REAL_PAY_FEE: dayCost(stay).toFixed(2),
    })),
  }
}

operation(
  FEES,
  'queryInHospitalPatInfoNew',
  (call) => {
    const { hospitalID, INP_NO } = call.params
    const stay = presentStay(personOf(call), hospitalID, INP_NO)
    // The number is asked for only after the lookup failed, and only at the hospital that works by
    // number.
    const isMissing = needsNumber(hospitalID) && !stay
    // INFO is JSON text inside the answer, and an empty string when there is no stay, so TOTAL has
    // to be looked at before INFO is parsed.
    return {
      TOTAL: stay ? 1 : 0,
      INFO: stay ? JSON.stringify(stayRow(stay)) : '',
      QUERY_PROGRESS: 'DONE',
      RESULT_TIP: '没有找到正在住院的记录',
      KIND_TIP: '正在向医院查询，请稍后刷新',
      SHOW_INP_INPUT: isMissing ? 1 : 0,
      IS_SHOW_BALANCE: 1,
      PRECHARGE_QUERYTYPE: needsNumber(hospitalID) ? 1 : 0,
      TOP_TIP: '住院号印在腕带和住院证上。',
    }
  },
  { login: true },
)

operation(FEES, 'queryInHospitalDetail', ({ params: { INP_NO, hospitalID } }) => ({
  rows: stayOf(INP_NO, hospitalID).items,
}))

operation(HISTORY, 'queryInHospitalFromCloud', (call) => {
  const { URL_DATA } = call.params
  // A missing or empty URL_DATA becomes an empty object, which leaves both fields undefined and
  // leads to the search by person below. Malformed text makes `JSON.parse` throw.
  const { INP_NO, HOSPITAL_ID } = JSON.parse(URL_DATA || '{}')
  const person = personOf(call)
  // Without a number, the first stay of this person that has no end date is taken.
  const stay = INP_NO
    ? stayOf(INP_NO, HOSPITAL_ID)
    : inpatients.value.stays.find((one) => one.USER_VS_ID === person.USER_VS_ID && !one.to)
  if (!stay) throw new Refusal('没有正在住院的记录')
  return { total: 1, rows: [stayRow(stay)], IS_SHOW_BALANCE: 1 }
})

// Deposits

operation(FEES, 'queryPreFeeInfoByInpNo', (call) => {
  const { CURRENT_HOSPITAL_ID, INPATIENT_NO, HOME_INP_NO } = call.params
  // `||` rather than `??`, so that an empty INPATIENT_NO also falls through to HOME_INP_NO.
  const stay = presentStay(personOf(call), CURRENT_HOSPITAL_ID, INPATIENT_NO || HOME_INP_NO)
  // With no stay this stays falsy, which gives TOTAL 0 and an empty row list below. Otherwise the
  // number and the admission date are repeated under second names.
  const row = stay && { ...stayRow(stay), INPATIENT_NO: stay.INP_NO, ADMISS_DATE: `${stay.from} 08:00:00` }
  return {
    QUERY_PROGRESS: 'DONE',
    TOTAL: row ? 1 : 0,
    QUERY_TYPE: needsNumber(CURRENT_HOSPITAL_ID) ? 1 : 0,
    DATA: JSON.stringify({ rows: row ? [row] : [] }),
  }
})
operation(FEES, 'cancelCheck', () => null)

operation(
  'PreCharge/action/PreChargeActionC.jspx',
  'preffCharge',
  (call) => {
    const { AMOUNT, INPATIENT_NO, hospitalID } = call.params
    const stay = stayOf(INPATIENT_NO, hospitalID)
    // The negated comparison also refuses NaN, which a missing or non-numeric amount turns into;
    // `<= 0` would let it pass.
    if (!(Number(AMOUNT) > 0)) throw new Refusal('请输入正确的金额！')
    const order = openOrder({
      USER_ID: call.userId!,
      USER_VS_ID: stay.USER_VS_ID,
      HOSPITAL_ID: stay.HOSPITAL_ID,
      amount: Number(AMOUNT),
      title: '住院预交充值',
      detail: `${stay.PATIENT_NAME} ${stay.INP_NO}`,
      // The deposit is recorded in this callback and not when the order is opened, so an order
      // left unpaid doesn't change the balance. `paidAt` is therefore the moment the callback
      // runs.
      onPaid: () =>
        inpatients.value.deposits.push({
          PRED_ID: `Y${Date.now()}`,
          ...{ INP_NO: stay.INP_NO, HOSPITAL_ID: stay.HOSPITAL_ID, USER_VS_ID: stay.USER_VS_ID },
          ...{ amount: Number(AMOUNT), paidAt: Date.now(), order, status: 1 },
        }),
    })
    return reply({ OUT_TRADE_NO: order.TRADE_NO })
  },
  { login: true },
)

/**
 * A deposit without an order gets a trade number made from its own key: PRED_ID Y5 becomes TY5.
 */
const depositRow = ({ PRED_ID, amount, paidAt, status, code = '', order, INP_NO }: Deposit) => ({
  PRED_ID,
  INP_NO,
  HIS_STATUS: status,
  EXTRACT_CODE: code,
  AMOUNT: amount.toFixed(2),
  PAY_TIME: serverTime(paidAt),
  OUT_TRADE_NO: order?.TRADE_NO ?? `T${PRED_ID}`,
})

operation(FEES, 'getPreFeeDetail', (call) => {
  const person = personOf(call)
  const { PAGE = '1', ROWS = '10' } = call.params
  // `filter` makes a new array, so sorting newest first leaves the order of the shared store
  // alone.
  const all = inpatients.value.deposits
    .filter((one) => one.USER_VS_ID === person.USER_VS_ID && !one.isHidden)
    .sort((a, b) => b.paidAt - a.paidAt)
  // Pages count from 1: page 2 with 10 rows ends at 20 and takes entries 10 to 19.
  const end = Number(PAGE) * Number(ROWS)
  const page = all.slice(end - Number(ROWS), end)
  const monthOf = ({ paidAt }: Deposit) => dayjs(paidAt).format('YYYY/MM')
  // The page is grouped by month. A Set keeps the order of first appearance, so the newest month
  // comes first, and a month cut by a page border appears on both pages. QUERY_ALL tells that
  // nothing follows, which also holds for an empty list.
  return reply({
    data: {
      rows: [...new Set(page.map(monthOf))].map((month) => ({
        YEAR_OF_DATE: month.slice(0, 4),
        MONTH_OF_NUMBER: month.slice(5),
        PAYMENT_INFO: JSON.stringify(page.filter((one) => monthOf(one) === month).map(depositRow)),
      })),
    },
    message: end >= all.length ? 'QUERY_ALL' : '',
  })
})
// Hiding only sets a flag. The deposit stays in the store, and `getPreFeeDetail` leaves it out.
operation(FEES, 'hiddenPreFeeDetailByPrimaryKey', ({ params }) => {
  const found = inpatients.value.deposits.find(({ PRED_ID }) => PRED_ID === params.UNION_ID)
  if (!found) throw new Refusal('没有找到该记录')
  found.isHidden = true
})

// Stays of the past

export const pastRow = (stay: Stay) => ({
  ...stayRow(stay),
  C_INPM_ID: stay.INP_NO,
  DETAIL_DATA: JSON.stringify(
    stay.items.map((item) => {
      const days = daysOf(stay).length
      // The items of a stay hold the charges of one day, so they are multiplied by its days: 12.5
      // a day for 3 days gives 37.5. Rounding through `toFixed` removes floating point noise
      // before the value becomes a number again.
      const SHOULD_PAY_FEE = Number((item.SHOULD_PAY_FEE * days).toFixed(2))
      return { ...item, AMOUNT: item.AMOUNT * days, SHOULD_PAY_FEE }
    }),
  ),
})
operation(
  HISTORY,
  'queryInHospitalPatientHistoryFeeNew',
  (call) => {
    const { hospitalID, INHOSPITAL_NO, INVOICE_NO, CHANGE_QUERY } = call.params
    // Where a number is required, nothing is listed until an inpatient or invoice number arrives;
    // the input is shown instead. Only the inpatient number narrows the list.
    const isAsked = needsNumber(hospitalID) && !INHOSPITAL_NO && !INVOICE_NO
    const stays = isAsked
      ? []
      : pastStays(personOf(call), hospitalID).filter((one) => !INHOSPITAL_NO || one.INP_NO === INHOSPITAL_NO)
    return {
      TOTAL: stays.length,
      INFO: [{ PAYMENT_INFO: JSON.stringify(stays.map(pastRow)) }],
      SHOW_INPUT_VIEW: isAsked || CHANGE_QUERY ? 1 : 0,
      RESULT_TIP: '没有找到出院记录',
      TOP_TIP: '住院号印在出院小结上。',
      SHOW_INP: 1,
      SHOW_INVOICE: 0,
    }
  },
  { login: true },
)
// UNION_ID is the number of the stay here, the value that `pastRow` sends as C_INPM_ID.
operation(HISTORY, 'hiddenInHospitalHistoryByPrimaryKey', ({ params }) => {
  stayOf(params.UNION_ID).isHidden = true
})

operation(
  HISTORY,
  'getQueryInHospitalAndHistoryType',
  ({ params: { hospitalID } }) =>
    openHospital(hospitalID) && {
      SHOW_INPUT_VIEW: needsNumber(hospitalID) ? 0 : 1,
      SHOW_INP: 1,
      SHOW_INVOICE: 0,
    },
)
operation(
  HISTORY,
  'queryHospitalFeeForTree',
  (call) => {
    const { hospitalID, INHOSPITAL_NO } = call.params
    const person = personOf(call)
    const present = presentStay(person, hospitalID, INHOSPITAL_NO)
    const entries = [
      ...(present ? [{ ...stayRow(present), INHOSPITAL_DATE: `${present.from} 08:00:00` }] : []),
      ...pastStays(person, hospitalID).map(pastRow),
    ]
    // The message is JSON text when there are entries and a plain sentence when there are none, so
    // `total` decides how to read it.
    return reply({
      data: { total: entries.length, rows: [{ PAYMENT_INFO: JSON.stringify(entries) }] },
      message: entries.length
        ? JSON.stringify({ CHANGE_QUERY_TYPE: '更换医院', NO_MSG: '' })
        : '该医院没有住院记录',
    })
  },
  { login: true },
)
