/*
 * Keeps the visits to network clinics in a store and works out how each one stands whenever it is
 * asked for. A visit holds no status of its own: statusOfVisit derives it from the booking, the
 * application and the clock, so a visit moves on without a timer. The texts, the search for an
 * unfinished visit and the check of a prescriber all build on that one function. The samples from
 * earlier fill the store, and the bookings in it are also offered through bookedElsewhere.
 */
import dayjs from 'dayjs'
import { store } from '../core/operations'
import { page } from '../core/pages'
import { accountByPhone } from './accounts'
import { doctorOf } from './booking_doctors'
import { type Booking, bookedElsewhere, stateOf } from './bookings'
import { hospitalOf } from './hospitals'
import { visitOf } from './visits'

/**
 * In milliseconds, as Date.now() counts.
 */
const SECOND = 1000
const DAY = 86_400 * SECOND
/** So long a doctor takes. */
const THINKING = 12 * SECOND
/** Nobody hears of the doctors of this department in time. */
const SILENT = '03'

/** What the patient asks for. */
interface Application {
  description: string
  medicine: string
  exams: string
  pictures: string[]
  /**
   * In milliseconds. The doctor's time runs from here if the payment came earlier.
   */
  at: number
}
/** A visit to a doctor's network clinic. */
export interface OnlineVisit {
  booking: Booking
  /** "0" by video, "1" medicine or examinations. */
  type: '0' | '1'
  address?: { ADDRESS_ID?: string; NAME?: string; PHONE?: string; ADDRESS?: string }
  /**
   * Without it a visit of type "1" stays at status "0" once it is booked; a video visit gets on
   * without one.
   */
  application?: Application
  /** The doctor has got the message. */
  isTold?: boolean
  /** The doctor's answer has made an order of medicine. */
  isPrescribed?: boolean
  /** One from before stays as it is. */
  fixed?: string
}

const illness: Application = {
  description: '高血压三年，血压平稳，需要续开一个月的降压药，没有其他不适。',
  medicine: '氨氯地平片&nbsp;5mg×28片&nbsp;1盒<br>阿托伐他汀钙片&nbsp;20mg×7片&nbsp;4盒',
  exams: '',
  pictures: [],
  at: Date.now() - DAY,
}

/** The first account's owner has one of each. */
function earlier(): OnlineVisit[] {
  const [person] = accountByPhone('13800138000')!.patients
  let id = 870_000
  const made = (
    type: OnlineVisit['type'],
    fixed: string,
    day: number,
    code: string,
    more: Partial<OnlineVisit> = {},
  ): OnlineVisit => {
    // The code contains its own path: "2101032" gives hospital "2101", department "210103" and the
    // whole as the doctor.
    const hospitalId = code.slice(0, 4)
    const doctor = doctorOf(hospitalId, code.slice(0, 6), code)!
    const date = dayjs().add(day, 'day').format('YYYY/MM/DD')
    const session = { isToday: false, CLINIC_DATE: date, CLINIC_DURATION: '下午' as const }
    const card = person.cards.find(({ HOSPITAL_ID }) => HOSPITAL_ID === hospitalId)
    const isCancelled = fixed === '4' || fixed === '5'
    // The later fields replace those from visitOf. createdAt lies a day before the visit but never
    // in the future: day -20 gives 21 days ago, day 1 gives one day ago.
    const booking: Booking = {
      ...visitOf(hospitalId, doctor, session, person, card),
      ...{ REG_ID: String(++id), HID: '', time: '14:00-17:00', no: '', place: '', area: '', amount: 50 },
      label: `${doctor.DEPT_NAME}网络门诊`,
      createdAt: Date.now() + (Math.min(day, 0) - 1) * DAY,
      isCancelled,
    }
    // `more` comes last so that it can undo what was set before. The last sample needs this: "0"
    // leaves out its application, then `fixed` is cleared, so its status is worked out like that
    // of a new visit.
    return { booking, type, fixed, application: fixed === '0' ? undefined : illness, isTold: true, ...more }
  }
  return [
    made('1', '3', -20, '2101032'),
    made('0', '3', -18, '2101031'),
    made('1', '4', -15, '2101061'),
    made('0', '5', -12, '2101061'),
    made('0', '2', -6, '2101062'),
    made('1', '2', -4, '2201012', {
      address: { NAME: '陈思远', PHONE: '13800138000', ADDRESS: '北京市朝阳区澄湖东路12号院3号楼602室' },
    }),
    made('0', '1', 1, '2101072'),
    made('1', '1', 0, '2101071'),
    made('1', '0', 0, '2101051', { fixed: undefined }),
  ]
}
export const onlineVisits = store(earlier)
// A function and not a list, so that whoever calls it gets the bookings of that moment.
bookedElsewhere.push(() => onlineVisits.value.map(({ booking }) => booking))

export const onlineVisitOf = ({ REG_ID }: Pick<Booking, 'REG_ID'>) =>
  onlineVisits.value.find(({ booking }) => booking.REG_ID === REG_ID)

/** `BUSINESS_STATUS` */
export function statusOfVisit({ booking, type, fixed, application }: OnlineVisit) {
  // The order matters: a cancelled booking comes before `fixed`, so even a sample shows as
  // cancelled once its booking is. Each type has its own code for that.
  const state = stateOf(booking)
  if (state === 'cancelled') return type === '0' ? '5' : '4'
  if (fixed) return fixed
  if (state === 'failed') return '-2'
  if (state !== 'booked') return '-1'
  if (type === '1' && !application) return '0'
  // The later of the application and the payment counts; without a payment the booking's creation
  // stands in. Paid at 10:00:00 and applied for at 10:00:20, a visit is "1" until 10:00:32. Then a
  // department such as "210103" gives "3", others "2".
  const since = Math.max(application?.at ?? 0, booking.order?.paidAt ?? booking.createdAt)
  if (Date.now() < since + THINKING) return '1'
  return booking.DEPT_CODE.endsWith(SILENT) ? '3' : '2'
}

/**
 * Unfinished means waiting for payment or registration, for the application or for the doctor.
 * Visits that were answered, timed out, failed or cancelled don't count.
 */
export const unfinishedVisit = (userVsId?: string, doctorCode?: string) =>
  onlineVisits.value.find(
    (visit) =>
      visit.booking.USER_VS_ID === userVsId &&
      visit.booking.DOCTOR_CODE === doctorCode &&
      ['-1', '0', '1'].includes(statusOfVisit(visit)),
  )

/** By the doctor's account for messages. */
export const isPrescriber = (userId: string, yxUser: string) =>
  onlineVisits.value.some(
    (visit) =>
      visit.type === '1' &&
      visit.booking.USER_ID === userId &&
      yxUser === `hvdr${visit.booking.DOCTOR_CODE}` &&
      ['1', '2'].includes(statusOfVisit(visit)),
  )

/**
 * By type, then by status. "-1" and "-2" are missing because statusText answers them before it
 * looks here.
 */
const names: Record<OnlineVisit['type'], Partial<Record<string, string>>> = {
  0: { 1: '待接诊', 2: '问诊完成', 3: '超时未处理', 5: '已取消' },
  1: { 0: '待填写申请', 1: '待医生响应', 2: '订单完成', 3: '超时未响应', 4: '已取消' },
}
export function statusText(visit: OnlineVisit) {
  const status = statusOfVisit(visit)
  if (status === '-2') return '挂号失败'
  // "-1" covers every state before a booking is settled, so the booking is asked again to tell an
  // unpaid one from one still being registered.
  if (status === '-1') return stateOf(visit.booking) === 'unpaid' ? '待支付' : '挂号中'
  return names[visit.type][status] ?? ''
}

/**
 * The first table is for type "1", the second for video. A status without an entry gives an empty
 * tip.
 */
const [tips, video]: Partial<Record<string, string>>[] = [
  {
    '-1': '支付挂号费后，医生才能看到您的申请。',
    0: '挂号已成功，请填写申请，医生收到后开单。',
    1: '医生收到申请后会尽快开单，请留意消息。',
    2: '医生已开单，药品支付后24小时内发货。',
    3: '医生未在规定时间内响应，挂号费将在1至3个工作日内原路退回。',
    4: '挂号已取消，已支付的费用将原路退回。',
  },
  {
    '-1': '支付挂号费后，挂号才会生效。',
    1: '医生会在就诊时间内通过手机应用呼叫您，请保持网络畅通。',
    3: '医生未在规定时间内接诊，挂号费将在1至3个工作日内原路退回。',
  },
]
export function tipOf(visit: OnlineVisit) {
  const status = statusOfVisit(visit)
  // Must come before the table, whose text for "2" speaks of sending the medicine; without an
  // address the patient has to fetch it.
  if (visit.type === '1' && status === '2' && !visit.address) return '医生已开单，请到医院缴费取药或检查。'
  return (visit.type === '0' ? video : tips)[status] ?? ''
}

page(
  '/demo/online_clinic',
  () => `<p>13800138000（陈思远）在“网络门诊”中每种状态各有一个。医生主页的“网络门诊”中，各科室第1位医生可以申请，第2位已满，第3位停诊，第4位没有排班。</p>
    <ul><li>${hospitalOf('2101')!.row.HOSPITAL_NAME}：心血管内科免付预约，呼吸与危重症医学科当日挂号并付款；药品可选配送，只送到北京市东城、西城、朝阳、海淀区</li>
      <li>${hospitalOf('2201')!.row.HOSPITAL_NAME}：药品必须配送，只送到浙江省内</li>
      <li>消化内科的医生不响应，12秒后超时；其他医生12秒后开单或完成问诊</li></ul>
    <p>病情描述中写有“提交失败”时，医院第一次不接受申请，再次提交时接受。视频问诊只能<a href="/?shell=Android">在手机应用中</a>申请。</p>`,
  '网络门诊：购药开单和视频问诊',
)
