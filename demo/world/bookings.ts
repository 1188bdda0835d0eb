import dayjs from 'dayjs'
import { tellOwners } from '../core/belonging'
import { Refusal, store } from '../core/operations'
import { accountByPhone } from './accounts'
import type { Case } from './booking_cases'
import { doctorsOf } from './departments'
import { sendMessage } from './messages'
import { openOrder, type Order, statusOf } from './orders'

/** What a patient has booked: all that the hospital has to know on the day. */
export interface Booking {
  REG_ID: string
  /** The number that it holds; empty at doctors who give none. */
  HID: string
  /** "0" for a later day, "1" for today. */
  TYPE: '0' | '1'
  HOSPITAL_ID: string
  DEPT_CODE: string
  DEPT_NAME: string
  IS_ONLINE: string
  DOCTOR_CODE: string
  DOCTOR_NAME: string
  /** "YYYY/MM/DD", the part of the day, the time to come and the place in the row. */
  date: string
  duration: string
  time: string
  no: string
  label: string
  place: string
  area: string
  USER_ID: string
  USER_VS_ID: string
  PATIENT_NAME: string
  ID_NO: string
  PHONE_NUMBER: string
  PATIENT_ID: string
  CARD_NO: string
  CARD_TYPE: string
  /** Yuan. */
  amount: number
  fees: { feedesc: string; fee: string }[]
  createdAt: number
  order?: Order
  /** Makes it a registration once it is paid; until then the appointment stands as it is. */
  conversion?: Order
  /** What is taken off the fee. */
  discounts?: { list: { preferentialName: string; preferentialFee: string }[]; isMerged: boolean }
  /** The patient has taken it off the bills to pay. */
  isOffBills?: boolean
  /** The hospital that sent the patient. */
  sender?: string
  /** The joint consultation that it is for. */
  reservationId?: string
  /** How the hospital confirms it. */
  confirms?: Case['confirms']
  /** To be paid on top of the fee. */
  surcharge?: Order
  hasOffers?: boolean
  /** Booked by a call; the patient pays later, with a card chosen then. */
  isByPhone?: boolean
  isCancelled?: boolean
  isSigned?: boolean
  isDeleted?: boolean
}

export type BookingState = 'unpaid' | 'waiting' | 'booked' | 'failed' | 'cancelled'

const LATE = 10_000

/** What the first account's owner booked before. */
function earlier(): Booking[] {
  const { record, patients } = accountByPhone('13800138000')!
  const [person] = patients
  const [doctor, other] = doctorsOf('2101', '210101')
  const [there] = doctorsOf('2201', '220101')
  const card = person.cards.find(({ HOSPITAL_ID }) => HOSPITAL_ID === '2201')!
  const made = (REG_ID: number, day: number, more: Partial<Booking> = {}): Booking => ({
    REG_ID: String(REG_ID),
    HID: '',
    TYPE: '0',
    HOSPITAL_ID: '2101',
    DEPT_CODE: doctor.DEPT_CODE,
    DEPT_NAME: doctor.DEPT_NAME,
    IS_ONLINE: '0',
    DOCTOR_CODE: doctor.DOCTOR_CODE,
    DOCTOR_NAME: doctor.DOCTOR_NAME,
    date: dayjs().add(day, 'day').format('YYYY/MM/DD'),
    duration: '上午',
    time: '09:00-09:30',
    no: '7号',
    label: `${doctor.DEPT_NAME}专家门诊`,
    place: '门诊楼2层',
    area: '门诊楼',
    USER_ID: record.USER_ID,
    USER_VS_ID: person.USER_VS_ID,
    PATIENT_NAME: person.OFTEN_NAME!,
    ID_NO: person.ID_NO!,
    PHONE_NUMBER: person.PHONE!,
    PATIENT_ID: person.cards[0].PATIENT_ID!,
    CARD_NO: person.cards[0].CARD_NO!,
    CARD_TYPE: '1',
    amount: 50,
    fees: [
      { feedesc: '挂号费', fee: '10.00' },
      { feedesc: '诊疗费', fee: '40.00' },
    ],
    createdAt: dayjs()
      .add(Math.min(day, 0) - 3, 'day')
      .valueOf(),
    ...more,
  })
  const { DOCTOR_CODE, DOCTOR_NAME } = other
  /** What still waits to be paid when somebody has looked around for a while. */
  const due = (amount: number, title: string) =>
    openOrder({
      ...{ HOSPITAL_ID: '2101', USER_ID: record.USER_ID, USER_VS_ID: person.USER_VS_ID },
      ...{ amount, title, detail: doctor.DEPT_NAME },
      deadline: Date.now() + 2 * 3600_000,
    })
  return [
    made(880003, -40, { TYPE: '1', DOCTOR_CODE, DOCTOR_NAME }),
    made(880010, -9),
    made(880011, -2, { TYPE: '1', DOCTOR_CODE, DOCTOR_NAME }),
    made(880004, -12, { confirms: 'never' }),
    made(880002, -5, { isCancelled: true, DOCTOR_CODE, DOCTOR_NAME }),
    made(880008, 3, { surcharge: due(20, '检查费') }),
    made(880001, 1),
    made(880006, 3, {
      isByPhone: true,
      PATIENT_ID: '',
      CARD_NO: '',
      order: openOrder({
        HOSPITAL_ID: '2101',
        USER_ID: record.USER_ID,
        USER_VS_ID: person.USER_VS_ID,
        amount: 50,
        title: '挂号费',
        detail: doctor.DEPT_NAME,
        deadline: Date.now() + 86_400_000,
      }),
    }),
    made(880005, 0, {
      HOSPITAL_ID: '2201',
      DEPT_CODE: there.DEPT_CODE,
      DEPT_NAME: there.DEPT_NAME,
      DOCTOR_CODE: there.DOCTOR_CODE,
      DOCTOR_NAME: there.DOCTOR_NAME,
      duration: '昼夜',
      time: '23:00-23:59',
      PATIENT_ID: card.PATIENT_ID!,
      CARD_NO: card.CARD_NO!,
    }),
    made(880009, 0, { TYPE: '1', order: due(50, '挂号费'), duration: '昼夜', time: '23:00-23:59' }),
    made(880007, 2, { order: due(50, '挂号费'), DOCTOR_CODE, DOCTOR_NAME }),
  ]
}

export const bookings = store(earlier)
tellOwners('booking', (id) => bookings.value.filter(({ REG_ID }) => REG_ID === id))
let last = 880100

export function keepBooking(booking: Omit<Booking, 'REG_ID' | 'createdAt'>) {
  const kept: Booking = { ...booking, REG_ID: String(++last), createdAt: Date.now() }
  bookings.value.push(kept)
  return kept
}

export function stateOf({ order, isCancelled, isByPhone, confirms, createdAt }: Booking): BookingState {
  const payment = order && statusOf(order)
  if (isCancelled || payment === 'cancelled') return 'cancelled'
  if (payment === 'open') return isByPhone ? 'waiting' : 'unpaid'
  if (confirms && Date.now() < (order?.paidAt ?? createdAt) + LATE) return 'waiting'
  return confirms === 'never' ? 'failed' : 'booked'
}

/** Held while it is being paid for, free again once that was given up. */
export const isTaken = (hid: string) =>
  bookings.value.some((booking) => booking.HID === hid && !['cancelled', 'failed'].includes(stateOf(booking)))

/** What only other records list, such as those of the network clinic. */
export const bookedElsewhere: (() => Booking[])[] = []
export function bookingOf(userId: string | undefined, regId?: string) {
  const all = [...bookings.value, ...bookedElsewhere.flatMap((list) => list())]
  const found = all.find((one) => one.REG_ID === regId && one.USER_ID === userId)
  if (!found || found.isDeleted) throw new Refusal('该记录不存在', { resultCode: '0020406' })
  return found
}

/** Until the patient's time is over. */
export const isAhead = ({ date, time }: Booking) =>
  `${date} ${time.slice(6) || '24:00'}` > dayjs().format('YYYY/MM/DD HH:mm')

/** On the day itself what is still unpaid becomes a registration. */
export const canConvert = (booking: Booking) =>
  booking.TYPE === '0' &&
  !booking.order &&
  stateOf(booking) === 'booked' &&
  isAhead(booking) &&
  booking.date === dayjs().format('YYYY/MM/DD')

export const tellPatient = (
  { PHONE_NUMBER, PATIENT_NAME, DEPT_NAME, DOCTOR_NAME, date, time }: Booking,
  advice = '请提前30分钟到院取号',
) =>
  sendMessage(
    PHONE_NUMBER,
    `【岚禾医疗】${PATIENT_NAME}您好，您已约好${date} ${time} ${DEPT_NAME}${DOCTOR_NAME}医生的门诊，${advice}。`,
  )

/** The next visit that is booked begins now. */
export function beginVisit() {
  const [next] = bookings.value
    .filter((booking) => stateOf(booking) === 'booked' && isAhead(booking))
    .sort((a, b) => `${a.date}${a.time}`.localeCompare(`${b.date}${b.time}`))
  if (!next) return '没有已约好的就诊'
  const now = dayjs()
  const soon = now.add(30, 'minute')
  const end = soon.isSame(now, 'day') ? soon : now.endOf('day')
  next.date = now.format('YYYY/MM/DD')
  next.time = `${now.format('HH:mm')}-${end.format('HH:mm')}`
  return `${next.PATIENT_NAME}在${next.DEPT_NAME}的就诊现在开始`
}
