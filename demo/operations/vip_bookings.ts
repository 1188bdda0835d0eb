/*
 * Takes requests for VIP bookings and lists them by patient. A request is checked against the
 * doctor's current fee, gets a payment order with a deadline of half an hour, and is stored
 * together with that order. Its status isn't stored: the list reads it from the order each time,
 * so payment or cancellation shows without an update here.
 */
import { operation, Refusal, reply, store } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { doctorOf } from '../world/booking_doctors'
import { doctorRow } from '../world/booking_rows'
import { hospitalOf } from '../world/hospitals'
import { openOrder, type Order, payOrder, statusOf } from '../world/orders'
import { patientOf } from '../world/patients'

const VIP = 'appointVip/action/AppontVipActionC.jspx'
const HALF_HOUR = 1_800_000

interface VipRequest {
  order: Order
  row: Record<string, string | undefined>
}
const requests = store<VipRequest[]>(() => [])

/** "YYYY/MM/DD" as the server writes a day. */
const dayOf = (date = '') => `${date.replace(/\//g, '-')} 00:00:00`

operation(VIP, 'sendAppointVipActionC', (call) => {
  const { params } = call
  const { hospitalID = '', DEPT_CODE, DOCTOR_CODE, REG_DATE_START = '', REG_DATE_END = '' } = params
  const account = ownAccount(call, params.USER_ID)
  const person = patientOf(account.patients, params.USER_VS_ID)
  const doctor = doctorOf(hospitalID, DEPT_CODE, DOCTOR_CODE)
  // Without a doctor the empty object leaves the fee undefined, and the next line refuses. Testing
  // for undefined instead of falsy lets a fee of 0 through.
  const { VIP_FEE, VIP_APPOINT_TERM, LOC_INFO } = doctor ? doctorRow(hospitalID, doctor) : {}
  if (!doctor || VIP_FEE === undefined) throw new Refusal('该医生不提供VIP预约')
  // Days written as YYYY/MM/DD sort as text in date order. A missing end day is an empty string,
  // which is less than any start, so it's refused too.
  if (!REG_DATE_START || REG_DATE_END < REG_DATE_START) throw new Refusal('就诊日期有误，请重新选择')
  // Compared as numbers, so "50" and "50.00" agree. A page still showing an old fee is turned
  // back.
  if (Number(params.AMOUNT) !== Number(VIP_FEE)) throw new Refusal('服务费已更新，请返回后重新申请')
  const order = openOrder({
    HOSPITAL_ID: hospitalID,
    USER_ID: account.record.USER_ID,
    USER_VS_ID: person.USER_VS_ID,
    amount: Number(VIP_FEE),
    title: 'VIP预约',
    detail: '服务费',
    deadline: Date.now() + HALF_HOUR,
  })
  // With nothing to pay, the order is settled at once; left open, the request would never show in
  // the list.
  if (!order.amount) payOrder(order)
  // New requests go to the front, which keeps the list newest first and lets the reply below read
  // its number from index 0.
  requests.value.unshift({
    order,
    row: {
      ORDER_NO: `V${order.TRADE_NO}`,
      HOSPITAL_ID: hospitalID,
      HOSPITAL_NAME: hospitalOf(hospitalID)?.row.HOSPITAL_NAME,
      DEPT_CODE: doctor.DEPT_CODE,
      DEPT_NAME: doctor.DEPT_NAME,
      IS_INVENTED_DEPT: '0',
      DOCTOR_CODE,
      DOCTOR_NAME: doctor.DOCTOR_NAME,
      LOC_INFO,
      VIP_APPOINT_TERM,
      AMOUNT: VIP_FEE,
      REG_DATE_START: dayOf(REG_DATE_START),
      REG_DATE_END: dayOf(REG_DATE_END),
      REG_DATE: '',
      PATIENT_NAME: person.OFTEN_NAME,
      ID_NO: person.ID_NO,
      PHONE_NUMBER: person.PHONE,
      USER_ID: account.record.USER_ID,
      USER_VS_ID: person.USER_VS_ID,
    },
  })
  return reply({ ORDER_NO: requests.value[0].row.ORDER_NO, data: { OUT_TRADE_NO: order.TRADE_NO } })
})

/** What was not paid for was never ordered. */
const states = { open: null, paid: ['0', '待处理'], cancelled: ['-1', '已取消'] } as const

operation(VIP, 'getAppointRecordsVipActionC', (call) => {
  const { USER_VS_ID, CURRENT_PAGE } = call.params
  patientOf(ownAccount(call).patients, USER_VS_ID)
  // Pages count from 1 and hold ten, so page 2 starts at index 10. The cut comes after unpaid
  // requests are dropped, so they take no places on a page.
  const first = (Number(CURRENT_PAGE) - 1) * 10
  return requests.value
    .filter(({ row }) => row.USER_VS_ID === USER_VS_ID)
    .flatMap(({ row, order }) => {
      const state = states[statusOf(order)]
      return state ? [{ ...row, STATUS: state[0], STATUS_DESC: state[1] }] : []
    })
    .slice(first, first + 10)
})
