/*
 * Plays both sides of an online consultation: the patient's order and a doctor whose behaviour
 * depends on the department. No timer runs. A consultation moves on when it is read, as goOn
 * compares the clock with the time of the last change and takes the step that is due. Payment
 * moves an order from unpaid to waiting; from there a doctor takes or rejects it, or endWaiting
 * passes it to other doctors or lets it expire. State and time have to change together, which is
 * why changes go through change. orderRow finally writes a record in the form that the app reads.
 */
import dayjs from 'dayjs'
import type { ConsultEvaluation, ConsultOrder } from '../../src/modules/business/consultation/consult_order'
import { ORDER } from '../../src/modules/business/consultation/order_states'
import { Refusal, store } from '../core/operations'
import { page } from '../core/pages'
import { accountByPhone, type DemoPatient } from './accounts'
import { type BookableDoctor, doctorOf } from './booking_doctors'
import { hospitalOf } from './hospitals'
import { openOrder, type Order, statusOf } from './orders'
import { slide } from './pictures'
import { serverTime } from './time'

const { UNPAID, WAITING, TAKEN, REJECTED, ENDED, FINISHED, CLOSED, CANCELLED, EXPIRED, TIME_UP, NOT_CALLED } =
  ORDER

/** What a patient has ordered from a doctor. */
export interface Consultation {
  id: number
  USER_ID: string
  person: DemoPatient
  hospitalId: string
  doctor: BookableDoctor
  /**
   * 1 is by text and pictures, 2 by telephone, 3 by video. The titles in order() are picked by
   * this number less one.
   */
  type: 1 | 2 | 3
  /**
   * With 0 the consultation skips payment and waits for the doctor at once.
   */
  amount: number
  name: string
  description: string
  history: string
  pictures: string[]
  /**
   * The patient agrees that another doctor may answer. It takes effect in endWaiting, once the
   * first doctor's time is over.
   */
  isShared: boolean
  state: number
  /** Since when. */
  since: number
  createdAt: number
  order: Order
  /** The doctor who took it instead of the first. */
  other?: BookableDoctor
  /** Nobody else is asked yet. */
  isAskingOthers?: boolean
  /**
   * The reason after a rejection, or the time of the call for telephone and video.
   */
  remark?: string
  evaluation?: ConsultEvaluation & { score: number }
  /**
   * The record stays in the store; consultationOf and consultationsOf pass over it.
   */
  isDeleted?: boolean
  /** The app has said that a payment is on its way. */
  payingSince?: number
  /** An order from before stays as it is. */
  isFixed?: boolean
}

const SECOND = 1000
const MINUTE = 60 * SECOND
const DAY = 24 * 60 * MINUTE
/** So long a doctor takes for the answer, and so long the one who does not answer has. */
const [THINKING, PATIENCE] = [8 * SECOND, 30 * SECOND]

/** How the doctors of some departments behave; all others take what comes. */
const REFUSES = '08'
const SILENT = '03'
const PASSES_ON = '04'
const FORGETS = '05'
/**
 * The last two digits are the kind of department, whatever the hospital: 210108 and 220108 both
 * give "08" and so refuse.
 */
const habitOf = ({ DEPT_CODE }: BookableDoctor) => DEPT_CODE.slice(-2)
/** Who does not find the time lets others answer. */
export const isOpenShare = (doctor: BookableDoctor) => habitOf(doctor) === PASSES_ON

const stateNames: Record<number, string> = {
  [UNPAID]: '待支付',
  [WAITING]: '待接诊',
  [TAKEN]: '咨询中',
  [REJECTED]: '已驳回',
  [ENDED]: '已结束',
  [FINISHED]: '已完成',
  [CLOSED]: '已关闭',
  [CANCELLED]: '已取消',
  [EXPIRED]: '超时未接诊',
  [TIME_UP]: '已完成',
  [NOT_CALLED]: '未回拨',
}
/**
 * Paid orders in these states are shown as refunded, while the order itself keeps the status
 * "paid".
 */
const refunded: number[] = [REJECTED, CANCELLED, EXPIRED, NOT_CALLED]

/**
 * Restarts the clock with each change, because goOn and dueTimeOf measure from it. Setting the
 * state alone would let the next step come too early. A "since" in the extra values wins over the
 * present time.
 */
export function change(one: Consultation, state: number, more: Partial<Consultation> = {}) {
  Object.assign(one, { state, since: Date.now(), ...more })
}

/** The first account's owner has one in every state. */
function earlier(): Consultation[] {
  const { record, patients } = accountByPhone('13800138000')!
  const [person] = patients
  const [first, second] = ['1', '2'].map((serial) => doctorOf('2101', '210101', `210101${serial}`))
  const bones = doctorOf('2101', '210108', '2101081')
  const there = doctorOf('2201', '220104', '2201041')
  // The examples count up from 6001 and new orders from 7001, so the two do not meet.
  let id = 6000
  const made = (state: number, daysAgo: number, more: Partial<Consultation> = {}): Consultation => {
    // Doctor, amount and hospital are taken out first so that the payment order is opened with the
    // same values as the record.
    const { doctor = first!, amount = 30, hospitalId = '2101' } = more
    const createdAt = Date.now() - daysAgo * DAY - 3600_000
    const order = openOrder({
      USER_ID: record.USER_ID,
      USER_VS_ID: person.USER_VS_ID,
      HOSPITAL_ID: hospitalId,
      amount,
      title: '图文咨询',
      detail: doctor.DOCTOR_NAME,
      deadline: state === UNPAID ? Date.now() + 2 * 3600_000 : undefined,
    })
    // Marked as paid directly, so that no payment has to be played through for the examples.
    if (state !== UNPAID) order.status = 'paid'
    return {
      id: ++id,
      USER_ID: record.USER_ID,
      person,
      hospitalId,
      doctor,
      type: 1,
      amount,
      name: '高血压',
      description: '最近两周早晨血压偏高，在150/95左右，偶尔头晕，没有胸闷。',
      history: '高血压三年，服用氨氯地平。',
      pictures: [slide('血压记录', '早晚各一次', 'leaf')],
      isShared: false,
      state,
      since: createdAt,
      createdAt,
      order,
      isFixed: true,
      ...more,
    }
  }
  // The unpaid one is not fixed, so it goes on like a new order once it is paid. The waiting one
  // has its time set a day ahead, which dueTimeOf reads as the end of the wait, so its countdown
  // starts at about 86400 seconds.
  return [
    made(UNPAID, 0, { isFixed: false }),
    made(WAITING, 0, { doctor: second, since: Date.now() + DAY }),
    made(TAKEN, 0, { since: Date.now() }),
    made(TAKEN, 0, { type: 2, amount: 60, remark: '今天 19:00-20:30' }),
    made(TAKEN, 0, { type: 3, amount: 80, remark: '今天 19:00-20:30', doctor: second }),
    made(FINISHED, 1),
    made(REJECTED, 2, { doctor: bones, name: '膝盖疼', remark: '需要当面检查，请到门诊就诊' }),
    made(TIME_UP, 6, {
      evaluation: { score: 4.5, ITEM_SCORES: itemsOf([5, 4]), SUGGEST_VALUE: '回复及时，讲得很清楚。' },
    }),
    made(ENDED, 9, { doctor: second }),
    made(CLOSED, 12, { type: 2, amount: 60 }),
    made(CANCELLED, 15),
    made(EXPIRED, 20, { doctor: there, hospitalId: '2201', isShared: true, isAskingOthers: true }),
    made(NOT_CALLED, 30, { type: 3, amount: 80 }),
  ]
}

export const consultations = store(earlier)
let lastId = 7000

export function order(made: Omit<Consultation, 'id' | 'order' | 'state' | 'since' | 'createdAt'>) {
  const { USER_ID, person, hospitalId: HOSPITAL_ID, doctor, amount, type } = made
  const now = Date.now()
  const order = openOrder({
    ...{ USER_ID, USER_VS_ID: person.USER_VS_ID, HOSPITAL_ID, amount, detail: doctor.DOCTOR_NAME },
    title: ['图文咨询', '电话咨询', '视频咨询'][type - 1],
    deadline: now + 30 * MINUTE,
    // This refers to a constant that is declared further down, so it may run only after order()
    // has got there. Called during openOrder it would throw.
    onPaid: () => change(one, WAITING),
  })
  const one: Consultation = { ...made, id: ++lastId, order, state: UNPAID, since: now, createdAt: now }
  // The newest stands first, which also decides which talk openTalk falls back on.
  consultations.value.unshift(one)
  if (!amount) change(one, WAITING)
  return one
}

/** What has happened since somebody last looked. */
function goOn(one: Consultation) {
  // The state is read once and the tests below use this copy, so one call takes at most one step.
  // An order found to be paid starts waiting now, and the doctor's eight seconds count from here.
  const { state, since, doctor, type, order } = one
  const passed = Date.now() - since
  // Notices payments of orders opened without a callback, as the unpaid example is. It comes
  // before the test for fixed records, so that those follow their payment too.
  if (state === UNPAID && statusOf(order) === 'paid') change(one, WAITING)
  if (state === UNPAID && statusOf(order) === 'cancelled') change(one, CANCELLED)
  if (one.isFixed) return one
  // Once others are asked, the first doctor's habit no longer counts, and whoever comes next takes
  // it after eight seconds.
  const habit = one.isAskingOthers ? '' : habitOf(doctor)
  // The silent departments and those that pass on stay waiting here; endWaiting has to be called
  // to move them.
  if (state === WAITING && passed > THINKING && habit !== SILENT && habit !== PASSES_ON) {
    if (habit === REFUSES) change(one, REJECTED, { remark: '需要当面检查，请到门诊就诊' })
    else {
      // The third doctor of the same department steps in, 2101043 for department 210104.
      const other = one.isAskingOthers
        ? doctorOf(one.hospitalId, doctor.DEPT_CODE, `${doctor.DEPT_CODE}3`)
        : undefined
      change(one, TAKEN, { other, remark: type === 1 ? '' : '今天 19:00-20:30' })
    }
  }
  // Only calls can be missed, so text consultations stay open. The 30 seconds count from the
  // moment the doctor took it.
  if (state === TAKEN && type !== 1 && habit === FORGETS && passed > PATIENCE) change(one, NOT_CALLED)
  return one
}

/**
 * Whole seconds left to wait, rounded up and not below 0. After 12.4 of 30 seconds it gives 18.
 * Others who are asked have a minute, and a fixed record ends at its own "since".
 */
const dueTimeOf = ({ state, since, isFixed, isAskingOthers }: Consultation) =>
  state === WAITING
    ? Math.max(
        0,
        Math.ceil((since + (isFixed ? 0 : isAskingOthers ? MINUTE : PATIENCE) - Date.now()) / SECOND),
      )
    : 0

/** The doctor had time enough. */
export function endWaiting(one: Consultation) {
  // The last second counts as over, so a countdown that ends slightly early is still accepted.
  if (one.state !== WAITING || dueTimeOf(one) > 1) return
  // Asking others is a fresh wait: change restarts the clock and a full minute follows. The flag
  // is set by then, so the next time the wait ends the order expires.
  if (one.isShared && !one.isAskingOthers) change(one, WAITING, { isAskingOthers: true })
  else change(one, EXPIRED)
}

export function consultationOf(userId: string | undefined, id?: string | number) {
  // Ids are compared as text because they may come as a number or a string. An order of another
  // account gets the same refusal as one that does not exist.
  const found = consultations.value.find((one) => String(one.id) === String(id) && one.USER_ID === userId)
  if (!found || found.isDeleted) throw new Refusal('该咨询订单不存在')
  return goOn(found)
}
/** What an account and a doctor talk about now: the one that is asked for, or else another one. */
export function openTalk(userId: string | undefined, yxUser?: string, id?: string) {
  // goOn runs inside the test, so a consultation whose doctor was due to take it by now already
  // counts as a talk.
  const talks = consultations.value.filter(
    (one) =>
      one.USER_ID === userId &&
      accountOfDoctor(one) === yxUser &&
      goOn(one).state === TAKEN &&
      one.type === 1,
  )
  return talks.find((one) => String(one.id) === id) ?? talks[0]
}
export const consultationsOf = (userVsId?: string) =>
  consultations.value.filter((one) => one.person.USER_VS_ID === userVsId && !one.isDeleted).map(goOn)

const servingDoctor = ({ other, doctor }: Consultation) => other ?? doctor
/** By which the messaging service knows them. */
const accountOfDoctor = (one: Consultation) => `hvdr${servingDoctor(one).DOCTOR_CODE}`

/**
 * Without stars it gives the blank form, with an empty score for each question; [5, 4] fills C1
 * with 5 and C2 with 4.
 */
export function itemsOf(stars: (number | '')[] = ['', '']) {
  return ['回复是否及时', '讲解是否清楚'].map((ITEM_NAME, index) => ({
    ITEM_ID: `C${index + 1}`,
    ITEM_NAME,
    SCORE_VALUE: stars[index],
  }))
}

/** As the consultation server writes it. */
export function orderRow(one: Consultation): ConsultOrder {
  const { doctor, person, state, order, evaluation } = one
  // The "share" fields and the messaging account follow the doctor who really answers, while the
  // plain doctor fields keep the one who was ordered.
  const serving = servingDoctor(one)
  const isPaid = order.status === 'paid'
  // payState is 1 when paid, 6 for a minute after the app reported a payment, and otherwise 0.
  // shareScDoctorId is 77 once another doctor has taken it, 0 while others are being asked and -1
  // if they never were. delFlag is 0 as long as the order is unpaid, waiting or taken.
  return {
    scConsultId: one.id,
    orderNo: order.TRADE_NO,
    consultType: one.type,
    orderState: state,
    orderStateDesc: stateNames[state],
    payState: isPaid ? 1 : Date.now() - (one.payingSince ?? 0) < MINUTE ? 6 : 0,
    payStateDesc: one.amount
      ? isPaid
        ? refunded.includes(state)
          ? '已退款'
          : '已支付'
        : '未支付'
      : '免费',
    free: !one.amount,
    payAmount: one.amount,
    payDueDate: state === UNPAID && order.deadline ? serverTime(order.deadline) : '',
    remark: one.remark ?? '',
    doctorDueTime: dueTimeOf(one),
    orderCreateTime: serverTime(one.createdAt),
    hospitalId: one.hospitalId,
    hospitalName: hospitalOf(one.hospitalId)?.row.HOSPITAL_NAME,
    deptCode: doctor.DEPT_CODE,
    deptName: doctor.DEPT_NAME,
    isOnline: '0',
    doctorName: doctor.DOCTOR_NAME,
    doctorTitle: doctor.DOCTOR_TITLE,
    doctorCode: doctor.DOCTOR_CODE,
    doctorPhoto: '',
    doctorSex: doctor.DOCTOR_SEX,
    doctorYxUser: accountOfDoctor(one),
    diseaseName: one.name,
    diseaseDescription: one.description,
    diseaseHistory: one.history,
    diseaseImg: one.pictures.join(),
    patientName: person.OFTEN_NAME,
    patientSex: Number(person.SEX) === 1 ? '男' : '女',
    patientAge: person.DATE_OF_BIRTH ? `${dayjs().diff(person.DATE_OF_BIRTH, 'year')}岁` : 'null',
    patientPhone: person.PHONE,
    scUserVsId: person.USER_VS_ID,
    evaluationTime: evaluation ? one.since : 0,
    satisfyResult: evaluation ?? null,
    smsList:
      state === TIME_UP
        ? [
            {
              medicineName: '苯磺酸氨氯地平片',
              spec: '5mg*7片',
              dosage: '5mg',
              usage: '口服',
              frequency: 'qd',
            },
          ]
        : [],
    isShare: one.isShared ? 1 : 0,
    shareScDoctorId: one.other ? 77 : one.isAskingOthers ? 0 : -1,
    shareDoctorName: serving.DOCTOR_NAME,
    shareDoctorTitle: serving.DOCTOR_TITLE,
    shareDoctorCode: serving.DOCTOR_CODE,
    shareDoctorPhoto: '',
    shareDoctorSex: serving.DOCTOR_SEX,
    doctorScore: evaluation?.score ?? null,
    delFlag: [UNPAID, WAITING, TAKEN].includes(state as 0) ? 0 : 1,
  }
}

// The text repeats the department codes, the 8 and the 30 seconds from the constants above, so a
// change there needs one here as well.
page(
  '/demo/consultations',
  () => `<p>13800138000（陈思远）在“咨询订单”中每种状态各有一个。新的咨询由所选医生的科室决定会发生什么：</p>
    <ul><li>骨科：8秒后驳回</li><li>消化内科：30秒内没有接诊，订单关闭</li>
      <li>内分泌科：30秒内没有接诊；允许其他医生接诊时，8秒后由同科室的另一位医生接诊</li>
      <li>神经内科：接诊，但电话或视频没有回拨</li><li>其他科室：8秒后接诊</li></ul>
    <p>各科室第1位医生的图文、电话可以咨询（视频已约满），第2位图文免费，第3位只接复诊患者，第4位暂停咨询。</p>
    <p>评价低于3颗星而没有写意见时，医院会请患者说明原因。</p>`,
  '在线咨询：哪个科室的医生接诊、驳回或超时',
)
