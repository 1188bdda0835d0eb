/*
 * Runs the watches that patients set on a doctor's numbers: a watch either tells the patient of a
 * free number or books it against a prepayment. Records are kept in one list, filled with samples
 * on first use, and their state is worked out by stateOf from order, booking, flags and dates
 * instead of being stored. freeSlot is where a number turns up: it picks a watch, returns a place
 * to a session, and then either leaves a notice or makes the booking. The app collects the notice
 * through takeNotice, and surplus prepayment goes back through giveBack.
 */
import dayjs from 'dayjs'
import { Refusal, store } from '../core/operations'
import { accountByPhone, accounts } from './accounts'
import { doctorOf, SHOWCASE } from './booking_doctors'
import { doctorRow, feesOf, numberRows, scheduleRow } from './booking_rows'
import { bookings, keepBooking, tellPatient } from './bookings'
import { sendMessage } from './messages'
import { openOrder, type Order, statusOf } from './orders'
import { patientOf } from './patients'
import { openRefund, refunds } from './refunds'
import { returnPlace, type Session, sessionsAhead } from './sessions'
import { visitOf } from './visits'

/** A doctor whose numbers somebody waits for. */
export interface Grab {
  RUSH_ID: string
  /** "0": told when there is a number; "1": it is booked for the patient. */
  TYPE: '0' | '1'
  HOSPITAL_ID: string
  DEPT_CODE: string
  DOCTOR_CODE: string
  USER_ID: string
  /** "YYYY/MM/DD"; none: any day. */
  dates: string[]
  createdAt: number
  /** The others belong to bookings that are to be made. */
  USER_VS_ID?: string
  CARD_NO?: string
  /** The prepayment. */
  order?: Order
  REG_ID?: string
  hasFailed?: boolean
  isCancelled?: boolean
  /** The schedule of which there was a number, told to the patient. */
  freed?: string
}
type GrabState = 'unpaid' | 'watching' | 'released' | 'grabbed' | 'failed' | 'over'

export const MINUTES_TO_PAY = 15

/**
 * The samples cover different cases: a reminder only, a paid watch, one awaiting payment, one
 * booked and one failed. G1 is one hour old and G5 five hours.
 */
function first(): Grab[] {
  const { record, patients } = accountByPhone('13800138000')!
  const { USER_ID } = record
  const [{ USER_VS_ID, cards }] = patients
  // A reminder, type "0", gets no patient or card, as nothing is booked for it. The extra fields
  // come last so that they can replace the default dates.
  const grab = (id: number, doctor: number, more: Partial<Grab> = {}): Grab => ({
    RUSH_ID: `G${id}`,
    TYPE: '1',
    HOSPITAL_ID: SHOWCASE,
    DEPT_CODE: `${SHOWCASE}01`,
    DOCTOR_CODE: `${SHOWCASE}01${doctor}`,
    USER_ID,
    dates: [3, 16].map((day) => dayjs().add(day, 'day').format('YYYY/MM/DD')),
    createdAt: dayjs().subtract(id, 'hour').valueOf(),
    ...(more.TYPE !== '0' && { USER_VS_ID, CARD_NO: cards[0].CARD_NO }),
    ...more,
  })
  const prepayment = {
    HOSPITAL_ID: SHOWCASE,
    USER_ID,
    USER_VS_ID,
    amount: 50,
    title: '抢号预交金',
    detail: '',
  }
  const deadline = Date.now() + MINUTES_TO_PAY * 60_000
  // A function, so that each paid sample has an order of its own.
  const paid = () => ({ ...openOrder(prepayment), status: 'paid' as const })
  return [
    grab(1, 2, { TYPE: '0', dates: [] }),
    grab(2, 1, { order: paid() }),
    grab(3, 2, { order: openOrder({ ...prepayment, amount: 30, deadline }) }),
    grab(4, 1, { order: paid(), REG_ID: '880001', dates: [dayjs().add(1, 'day').format('YYYY/MM/DD')] }),
    grab(5, 3, { hasFailed: true, dates: [dayjs().subtract(2, 'day').format('YYYY/MM/DD')] }),
  ]
}

/** Made when somebody first looks: the time to pay runs from then. */
const kept = store<Grab[] | null>(() => null)
/**
 * Only null triggers the samples. A list emptied by dropGrabs stays empty, since an empty array is
 * not null.
 */
const all = () => (kept.value ??= first())
/**
 * Starts above the samples G1 to G5, so the first record added is G101 and no id is used twice.
 */
let last = 100

export function keepGrab(grab: Omit<Grab, 'RUSH_ID' | 'createdAt'>) {
  const added: Grab = { ...grab, RUSH_ID: `G${++last}`, createdAt: Date.now() }
  all().push(added)
  return added
}
/**
 * The filter makes a copy, so the sort does not disturb the order of adding, which freeSlot
 * depends on.
 */
export const grabsOf = (userId?: string) =>
  all()
    .filter(({ USER_ID }) => USER_ID === userId)
    .sort((a, b) => b.createdAt - a.createdAt)

/**
 * Searches the user's own records only; somebody else's id is refused just like an unknown one.
 */
export function grabOf(userId?: string, id?: string) {
  const found = grabsOf(userId).find(({ RUSH_ID }) => RUSH_ID === id)
  if (!found) throw new Refusal('没有找到该记录')
  return found
}
/**
 * Compares by identity: pass the stored objects, as grabsOf returns them, because copies would
 * remove nothing.
 */
export function dropGrabs(gone: Grab[]) {
  kept.value = all().filter((grab) => !gone.includes(grab))
}

/** As long as nobody has booked its number. */
export const freedSession = (grab: Grab) =>
  grab.freed
    ? sessionsAhead(doctorWatched(grab)).find(
        ({ HIS_SCHEDULE_ID, free }) => HIS_SCHEDULE_ID === grab.freed && free.length,
      )
    : undefined

/**
 * The first match decides, so the order is part of the rule. A booking outweighs everything, and a
 * cancelled payment ends the watch before its dates are looked at. A released watch falls back to
 * watching, or to over, once its number has been taken.
 */
export function stateOf(grab: Grab): GrabState {
  const { order, REG_ID, hasFailed, isCancelled, dates } = grab
  if (REG_ID) return 'grabbed'
  if (hasFailed) return 'failed'
  const payment = order && statusOf(order)
  if (isCancelled || payment === 'cancelled') return 'over'
  if (payment === 'open') return 'unpaid'
  if (freedSession(grab)) return 'released'
  const today = dayjs().format('YYYY/MM/DD')
  // Dates of this form sort as text, and today does not count as past. A watch for the days 3 and
  // 16 ahead is over from day 17. Without dates a watch does not expire.
  return dates.length && dates.every((date) => date < today) ? 'over' : 'watching'
}

export function doctorWatched({ HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE }: Grab) {
  const doctor = doctorOf(HOSPITAL_ID, DEPT_CODE, DOCTOR_CODE)
  if (!doctor) throw new Refusal('没有找到该医生')
  return doctor
}

/** What nobody needs of a prepayment goes back. */
function giveBack({ order, HOSPITAL_ID, USER_ID, RUSH_ID }: Grab, amount: number) {
  // Covers watches without a prepayment, unpaid orders and a fee that used up the whole sum.
  if (order?.status !== 'paid' || amount <= 0) return
  const { TRADE_NO: OUT_TRADE_NO, title } = order
  // The key ties the refund to the watch; refundOf finds it by the same id and gives 0 if there is
  // none.
  openRefund({ OUT_TRADE_NO, MODEL_CODE: '03', HOSPITAL_ID, USER_ID, amount, title, key: RUSH_ID })
}
export const refundOf = ({ RUSH_ID }: Grab) => refunds.value.find(({ key }) => key === RUSH_ID)?.amount ?? 0

export function cancelGrab(grab: Grab) {
  // Must run before the flag is set, since stateOf answers "over" afterwards. An unpaid watch is
  // refused here as well.
  if (!['watching', 'released'].includes(stateOf(grab))) throw new Refusal('该记录已不能取消，请刷新后查看')
  grab.isCancelled = true
  giveBack(grab, grab.order?.amount ?? 0)
}

/** What the app tells the user with its next question. */
const notices = store(() => new Map<string, object>())
/**
 * Reading removes the notice, so it is handed out once. There is one place for each user, and a
 * newer notice replaces one not yet collected.
 */
export function takeNotice(userId = '') {
  const notice = notices.value.get(userId)
  notices.value.delete(userId)
  return notice
}

/** Somebody gives back a number: the watch that was set up last gets it. */
export function freeSlot(): string {
  // Last means last in the list, where keepGrab appends, and not the latest createdAt: among the
  // samples G1 is the newest but stands first.
  const grab = all()
    .filter((one) => stateOf(one) === 'watching')
    .at(-1)
  if (!grab) return '没有正在进行的提醒或抢号'
  const { dates, HOSPITAL_ID, USER_ID, TYPE, RUSH_ID } = grab
  const doctor = doctorWatched(grab)
  // Sessions of today are passed over even when today is among the dates; an empty list of dates
  // accepts each later day.
  const isWatched = ({ CLINIC_DATE, isToday }: Session) =>
    !isToday && (!dates.length || dates.includes(CLINIC_DATE))
  const freed = sessionsAhead(doctor).find(isWatched)
  if (!freed) return '所选日期没有门诊'
  returnPlace(freed)
  // Looked up afresh after returnPlace, because the code below takes a place from the session's
  // free ones.
  const session = sessionsAhead(doctor).find(
    ({ HIS_SCHEDULE_ID }) => HIS_SCHEDULE_ID === freed.HIS_SCHEDULE_ID,
  )!
  const about = `${doctor.DEPT_NAME}${doctor.DOCTOR_NAME}医生${session.CLINIC_DATE}${session.CLINIC_DURATION}`
  const row = scheduleRow(doctor, session)
  const { patients, record } = accounts.value.find((account) => account.record.USER_ID === USER_ID)!

  if (TYPE === '0') {
    const person = doctorRow(HOSPITAL_ID, doctor)
    const [slot] = numberRows(HOSPITAL_ID, doctor, session)
    // Later spreads win where names coincide, and the date and the amount are set last from the
    // session and its total fee.
    const POST_DATA = { ...person, ...row, ...slot, REG_DATE: session.CLINIC_DATE, AMOUNT: row.SUM_FEE }
    const detail = { HOSPITAL_ID, RUSH_ID, BUSSINESS_TYPE: '0', APPOINT_PAY_WAY: '1', POST_DATA }
    notices.value.set(USER_ID, { status: 1, message: `${about}有号了，先约先得。`, detail })
    // Remembering the schedule turns the state to "released" as long as that session has a free
    // place. Nothing is reserved for the patient.
    grab.freed = session.HIS_SCHEDULE_ID
    sendMessage(record.PHONE_NUMBER, `【岚禾医疗】${about}有号了，请尽快预约。`)
    return `已放号并提醒：${about}`
  }
  const person = patientOf(patients, grab.USER_VS_ID)
  const { sum } = feesOf(doctor)
  const [place] = session.free
  const booking = keepBooking({
    ...place,
    no: `${place.no}号`,
    ...visitOf(
      HOSPITAL_ID,
      doctor,
      session,
      person,
      person.cards.find(({ CARD_NO }) => CARD_NO === grab.CARD_NO),
    ),
    label: row.CLINIC_LABEL,
    place: row.CLINIC_POSITION,
    area: row.HOSPITAL_AREA,
    amount: sum,
  })
  // From here on stateOf reports the watch as grabbed, so a later freeSlot passes it over.
  grab.REG_ID = booking.REG_ID
  // Only the part above the fee goes back: of 50 prepaid, a fee of 30 returns 20. A fee equal to
  // or above the prepayment returns nothing.
  giveBack(grab, (grab.order?.amount ?? 0) - sum)
  notices.value.set(USER_ID, { status: 3, detail: { HOSPITAL_ID, RUSH_ID } })
  tellPatient(booking)
  return `已放号并抢到：${about}`
}
export const bookingOfGrab = ({ REG_ID }: Grab) => bookings.value.find((one) => one.REG_ID === REG_ID)
