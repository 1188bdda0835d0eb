/*
 * Serves online consultations from a doctor's offer through order, cancellation and finish to the
 * evaluation. The price shown and the price checked when an order is written come from the same
 * row of offers, picked by the last digit of the doctor's code, so both sides agree on the amount.
 * Once written, an order is found again by the caller's user id and its consultation id.
 * Cancelling, finishing and evaluating then compare its state with ORDER and refuse if the step
 * does not fit.
 */
import { type Call, operation, Refusal, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { type BookableDoctor, doctorOf } from '../world/booking_doctors'
import {
  change,
  consultationOf,
  consultationsOf,
  endWaiting,
  isOpenShare,
  itemsOf,
  order,
  orderRow,
} from '../world/consultations'
import { ORDER } from '../../src/modules/business/consultation/order_states'
import { cancelOrder } from '../world/orders'
import { patientOf } from '../world/patients'
import { keepIllnessPicture, picturesUnder } from '../world/photos'
import { scoreOf } from '../world/surveys'

const CONSULT = 'third:pay_consult/'
const DAY = 86_400

/** Open to everyone, to known patients only, paused, not now, not at all. */
const [OPEN, KNOWN, PAUSED, LATER, CLOSED] = [1, 5, 2, 3, 4]
/** By text, by phone, by video: for one doctor after the other. */
const offers = [
  { states: [OPEN, OPEN, OPEN], prices: [30, 60, 80], known: [20, '', 50], isFull: [false, false, true] },
  { states: [OPEN, LATER, CLOSED], prices: [0, 50, 0], known: [0, 30, 0], isFull: [false, false, false] },
  {
    states: [KNOWN, KNOWN, KNOWN],
    prices: [40, 80, 100],
    known: [0, 50, 100],
    isFull: [false, false, false],
  },
  {
    states: [PAUSED, PAUSED, PAUSED],
    prices: [30, 60, 80],
    known: [20, 40, 60],
    isFull: [false, false, false],
  },
]
/**
 * Counts from 0 by the last digit of the code: one ending in 3 gives 2. One ending in 0 gives -1,
 * which is why both lookups in offers raise the result to at least 0.
 */
export const serialOf = ({ DOCTOR_CODE }: BookableDoctor) => Number(DOCTOR_CODE.slice(-1)) - 1

/** Who comes by a doctor's code may know no department. */
export function doctorAsked(hospitalId = '', deptCode?: string, doctorCode = '') {
  // An empty deptCode falls back like a missing one, to the first six characters of the doctor's
  // code: 21010103 is looked up in department 210101.
  const doctor = doctorOf(hospitalId, deptCode || doctorCode.slice(0, 6), doctorCode)
  if (!doctor) throw new Refusal('没有找到该医生')
  return doctor
}

operation(`${CONSULT}getConsultDoctorInf`, '', ({ params }) => {
  const doctor = doctorAsked(params.hospitalId, params.deptCode, params.doctorCode)
  // The remainder lets four offers serve more doctors: a code ending in 6 has serial 5, and 5 % 4
  // picks the second row. Without Math.max a serial of -1 would pick no row and the destructuring
  // would throw.
  const { states, prices, known, isFull } = offers[Math.max(serialOf(doctor), 0) % offers.length]
  // The position in this list is the index into the arrays of the offer, so the order im, phone,
  // video must match theirs. Each round yields five prefixed fields, such as imState 1, imPrice 30
  // and imPreferentialPrice 20 for the first offer, and Object.assign below merges the three
  // objects into one.
  const kinds = ['im', 'phone', 'video'].map((kind, at) => ({
    [`${kind}State`]: states[at],
    [`${kind}Price`]: prices[at],
    [`${kind}PreferentialPrice`]: known[at],
    [`${kind}IsFree`]: prices[at] ? 0 : 1,
    [`${kind}IsFull`]: isFull[at],
  }))
  return {
    doctorVo: {
      doctorName: doctor.DOCTOR_NAME,
      doctorPhoto: '',
      deptName: doctor.DEPT_NAME,
      doctorSex: doctor.DOCTOR_SEX,
      doctorDic: doctor.DOCTOR_DESC,
      ...Object.assign({}, ...kinds),
      imAutoFinishTime: DAY,
      isOpenShare: isOpenShare(doctor) ? 1 : 0,
      shareReminder: isOpenShare(doctor) ? '医生未及时接诊时，由同科室的其他医生接诊，费用不变' : '',
    },
  }
})

operation(`${CONSULT}doctor/duration/query`, '', ({ params }) => {
  // Called only for its refusal when the doctor is unknown; the hours do not depend on who was
  // found.
  doctorAsked(params.hospitalId, params.deptCode, params.doctorCode)
  return {
    durationList: ['周二 19:00-20:30', '周四 19:00-20:30', '周六 9:00-11:00'].map((duration) => {
      // The space is the separator, so 周二 19:00-20:30 becomes week 周二 and time 19:00-20:30.
      const [week, time] = duration.split(' ')
      return { week, time }
    }),
  }
})

const reminders = {
  pay: '超时订单自动关闭，医生未接诊自动退款。',
  im: '详细描述病情以便医生接诊，咨询期间不限交流次数。',
  phone: '医生会在约定时间拨打您的电话，请保持畅通。',
  video: '请在网络良好、光线充足的地方等候医生呼叫。',
}
// The keys become the last part of the operation names, so a new key adds an operation and a
// renamed one moves it.
for (const [kind, reminder] of Object.entries(reminders))
  operation(`${CONSULT}reminder/${kind}`, '', () => ({ reminder }))

// Orders

operation(`${CONSULT}order/image/upload`, '', ({ params, file }) =>
  keepIllnessPicture(params.sequenceNo, file, params.serverId),
)

operation(
  `${CONSULT}order/write`,
  '',
  (call) => {
    const { params, userId = '' } = call
    const { diseaseName = '', diseaseDescription = '', diseaseHistory = '', hospitalId = '' } = params
    const doctor = doctorAsked(hospitalId, params.deptCode, params.doctorCode)
    const person = patientOf(ownAccount(call).patients, params.userVsId)
    // A missing description counts as an empty one and is refused like any text under 20
    // characters.
    if (!diseaseName || diseaseDescription.length < 20) throw new Refusal('请填写疾病名称和病情描述')
    // The request counts the kinds from 1 and the arrays of the offer from 0, hence type - 1
    // below.
    const type = Number(params.consultType) as 1 | 2 | 3
    const { states, prices, known } = offers[Math.max(serialOf(doctor), 0) % offers.length]
    // Holding a card of this hospital makes a patient known; earlier consultations with the doctor
    // are not looked at.
    const isKnown = person.cards.some(({ HOSPITAL_ID }) => HOSPITAL_ID === hospitalId)
    if (states[type - 1] === KNOWN && !isKnown) throw new Refusal('医生仅对复诊患者提供咨询服务。')
    // An empty string means there is no special price, while 0 is a real price that makes the
    // consultation free. The test is therefore for a number, not for truth: a known patient pays
    // 60 by phone under the first offer and 0 by text under the third.
    const own = known[type - 1]
    const amount = isKnown && typeof own === 'number' ? own : prices[type - 1]
    const isFree = params.free === 'true'
    // The app must send the amount worked out here, and free must be true exactly when that amount
    // is 0. A known patient writing by text under the first offer passes with payAmount 20 and is
    // refused with 30. An amount of 0 without free set to true is refused too.
    if (amount !== (isFree ? 0 : Number(params.payAmount)) || isFree !== !amount)
      throw new Refusal('咨询费用已更新，请返回医生主页重新选择')
    const one = order({
      ...{ USER_ID: userId, person, hospitalId, doctor, type, amount },
      ...{ name: diseaseName, description: diseaseDescription, history: diseaseHistory },
      pictures: picturesUnder(params.sequenceNo),
      isShared: isOpenShare(doctor) && params.isShare === '1',
    })
    const { scConsultId, orderNo, payDueDate } = orderRow(one)
    return { scConsultId, hvOrderNo: orderNo, payDueDate }
  },
  { login: true },
)

/**
 * The caller's id goes into the lookup beside the consultation id; the order operations below
 * start from this result.
 */
const asked = ({ params, userId }: Call) => consultationOf(userId, params.scConsultId)

operation(`${CONSULT}order/view`, '', (call) => orderRow(asked(call)), { login: true })
operation(
  `${CONSULT}order/list`,
  '',
  (call) => {
    // The list belongs to one patient of the account, not to the account as a whole.
    const { USER_VS_ID } = patientOf(ownAccount(call).patients, call.params.userVsId)
    return { orderList: consultationsOf(USER_VS_ID).map(orderRow) }
  },
  { login: true },
)
operation(`${CONSULT}order/delete`, '', (call) => {
  const one = asked(call)
  // The flag is worked out by orderRow, which also fills the rows of the list and the view, so the
  // refusal follows the same flag the app receives.
  if (!orderRow(one).delFlag) throw new Refusal('进行中的订单不能删除')
  // The order is only marked and stays in the store.
  one.isDeleted = true
  return reply({ message: '删除成功' })
})
operation(`${CONSULT}order/cancel`, '', (call) => {
  const one = asked(call)
  const { UNPAID, WAITING, CANCELLED } = ORDER
  if (one.state !== UNPAID && one.state !== WAITING) throw new Refusal('订单状态已变更，无法取消')
  // An unpaid consultation has its payment order cancelled as well; a waiting one skips this. The
  // state is read before change is called with CANCELLED.
  if (one.state === UNPAID) cancelOrder(one.order)
  change(one, CANCELLED)
})
operation(`${CONSULT}order/overtime/doctor/update`, '', (call) => endWaiting(asked(call)))
operation(`${CONSULT}order/finish`, '', (call) => {
  const one = asked(call)
  if (one.state !== ORDER.TAKEN) throw new Refusal('该咨询已结束')
  change(one, Number(call.params.orderState))
})
operation(`${CONSULT}pay/available`, '', (call) => ({ payAvailable: asked(call).state === ORDER.UNPAID }))
// void drops the value of the assignment, so the time stamp is not sent back as the answer.
operation(`${CONSULT}pay/state/revert`, '', (call) => void (asked(call).payingSince = Date.now()))

const SURVEY = 'satisfaction/action/EachBusinessSatisfactionActionC.jspx'
operation(SURVEY, 'getSatisfactionItem', () => reply({ rows: itemsOf() }))
operation(SURVEY, 'calculateDataScore', ({ params }) => ({
  score: scoreOf(JSON.parse(params.postdata ?? '{}').ITEM_SCORES),
  isBadPopup: 1,
}))
operation(`${CONSULT}doctor/satisfy/write`, '', ({ params, userId }) => {
  // The key is postData here but postdata in calculateDataScore, and the two spellings are not
  // interchangeable. REG_ID carries the consultation's id.
  const { REG_ID, ITEM_SCORES, SUGGEST_VALUE, DOCTOR_SCORE: score } = JSON.parse(params.postData ?? '{}')
  const one = consultationOf(userId, REG_ID)
  // An evaluation is written once; a second attempt is refused before the state is looked at.
  if (one.evaluation) throw new Refusal('您已评价过该医生')
  if (one.state !== ORDER.FINISHED && one.state !== ORDER.TIME_UP) throw new Refusal('咨询尚未完成，不能评价')
  one.evaluation = { ITEM_SCORES, SUGGEST_VALUE, score }
})

/** Whose name is verified may set up a reminder or a grab. */
operation('appoint/action/AppointActionC.jspx', 'getUserRushNumberActionC', (call) => {
  const { FLAG } = ownAccount(call, call.params.USER_ID).record
  // Number lets FLAG be the text 1 as well as the number.
  const isVerified = Number(FLAG) === 1
  return {
    AUTHENTICATION_SUCCESS: isVerified,
    FLAG,
    AUTHENTICATION_MESSAGE: isVerified ? '' : '请先完成实名认证，再设置放号提醒和自动抢号。',
    IS_EXIT: false,
    MESSAGE: '',
  }
})
