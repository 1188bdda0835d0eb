import dayjs from 'dayjs'
import { store } from '../core/operations'
import { isTaken } from './bookings'

/** First and last hour. */
const hours = { 上午: [8, 12], 下午: [13, 17], 白天: [8, 17], 全天: [8, 20], 昼夜: [0, 24] } as const
type Duration = keyof typeof hours

/** A part of a day at which a doctor sees patients, as it was planned. */
export interface Plan {
  /** Days from today. */
  day: number
  duration: Duration
  /** How many numbers other patients have left, and over how many times of arrival they are spread. */
  left?: number
  times?: number
  isStopped?: boolean
  /** Paid at the window, not with the booking. */
  isPaidThere?: boolean
}

/** One number: its patient comes at this time. */
export interface Place {
  HID: string
  time: string
  no: number
}
export interface Session {
  HIS_SCHEDULE_ID: string
  CLINIC_DATE: string
  CLINIC_DURATION: Duration
  /** "1" bookable, "2" over, "3" not open for bookings yet, "4" stopped, "0" full. */
  ISTIME: string
  /** Why it cannot be booked. */
  TIPS_MSG: string
  isToday: boolean
  isPaidThere: boolean
  /** The patient chooses when to come. */
  hasTimes: boolean
  /** What nobody has booked. */
  free: Place[]
}

/** Numbers are given out two weeks ahead. */
const DAYS_AHEAD = 14

const clock = (minutes: number) =>
  `${String(Math.floor(minutes / 60)).padStart(2, '0')}:${String(minutes % 60).padStart(2, '0')}`

/** Numbers that patients gave back, by schedule. */
const returned = store(() => new Map<string, number>())
export const returnPlace = ({ HIS_SCHEDULE_ID }: Pick<Session, 'HIS_SCHEDULE_ID'>) =>
  returned.value.set(HIS_SCHEDULE_ID, (returned.value.get(HIS_SCHEDULE_ID) ?? 0) + 1)

function placesOf(id: string, { duration, left: planned = 8, times = 8 }: Plan, from: number): Place[] {
  const left = planned + (returned.value.get(id) ?? 0)
  const [first, last] = hours[duration].map((hour) => hour * 60)
  const length = Math.floor((last - first) / times)
  const places = Array.from({ length: left }, (_, index) => {
    // Who comes first takes the early ones: what is left lies late.
    const at = times - 1 - (index % times)
    const start = first + at * length
    const time = `${clock(start)}-${clock(start + length)}`
    return {
      HID: `${id}-${index + 1}`,
      time,
      no: at * 3 + Math.floor(index / times) + 1,
      end: start + length,
    }
  })
  return places
    .filter(({ end }) => end > from)
    .sort((a, b) => a.no - b.no)
    .map(({ HID, time, no }) => ({ HID, time, no }))
}

export function sessionsOf(doctorCode: string, plans: Plan[]): Session[] {
  const now = dayjs()
  return plans.map((plan) => {
    const date = now.add(plan.day, 'day')
    const isToday = plan.day === 0
    const HIS_SCHEDULE_ID = `${doctorCode}-${date.format('MMDD')}${Object.keys(hours).indexOf(plan.duration)}`
    const minute = isToday ? now.hour() * 60 + now.minute() : -1
    const free = placesOf(HIS_SCHEDULE_ID, plan, minute).filter(({ HID }) => !isTaken(HID))
    const isOver = minute >= hours[plan.duration][1] * 60
    const [ISTIME, TIPS_MSG] = plan.isStopped
      ? ['4', '医生临时停诊']
      : isOver
        ? ['2', '该时段的门诊已结束，请选择其他时间']
        : plan.day > DAYS_AHEAD && !returned.value.has(HIS_SCHEDULE_ID)
          ? ['3', `号源于就诊前${DAYS_AHEAD}天开放预约`]
          : free.length
            ? ['1', '']
            : ['0', '号源已约满']
    return {
      HIS_SCHEDULE_ID,
      CLINIC_DATE: date.format('YYYY/MM/DD'),
      CLINIC_DURATION: plan.duration,
      ISTIME,
      TIPS_MSG,
      isToday,
      isPaidThere: plan.isPaidThere ?? false,
      hasTimes: plan.times !== 1,
      free,
    }
  })
}

/** Doctors keep their hours: the hospital knows them longer ahead than it takes bookings. */
export function sessionsAhead({ DOCTOR_CODE, plans }: { DOCTOR_CODE: string; plans: Plan[] }): Session[] {
  const usual = plans.filter(({ day }) => day > 0 && day < 14)
  const later = [14, 21, 28].flatMap((days) => usual.map((plan) => ({ ...plan, day: plan.day + days })))
  const known = new Set(plans.map(({ day }) => day))
  const all = [...plans, ...later.filter(({ day }) => !known.has(day) && known.add(day))]
  return sessionsOf(DOCTOR_CODE, all).sort((a, b) => a.CLINIC_DATE.localeCompare(b.CLINIC_DATE))
}
