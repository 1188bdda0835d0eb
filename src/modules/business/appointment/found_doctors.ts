import dayjs from 'dayjs'
import { now } from '@/common/dates'
import { isCode } from '@/common/flags'
import { exact, money } from '@/common/money'
import { textsOf } from '@/common/text'
import { weeksUntil } from '@/common/weeks'
import { type DoctorRecord, scheduleState, type ScheduleRecord } from './booking'

/** What doctors are looked for by; an empty list lets everything through. */
export interface DoctorFilter {
  /** "YYYY/MM/DD" */
  days: string[]
  clinicTypes: string[]
}
export interface FoundDoctor {
  doctor: DoctorRecord
  /** "有号" */
  status: string
  /** "5月3日上午、5月4日下午"; worked out when it is read: of hundreds of doctors a screen shows a few. */
  readonly freeDays: string
  /** The part of the schedule that was looked for. */
  schedules: ScheduleRecord[]
}

/** How many parts of days a summary looks at. */
const LOOKED_AT = 3

/** This week, from its Monday on, and the two after it. */
export function daysToChoose() {
  const today = now()
  return weeksUntil(today.add(2, 'week').format())
    .flatMap(({ days }) => days)
    .map(({ date, label, name }) => ({
      value: date,
      text: label,
      note: name,
      disabled: date < today.format('YYYY/MM/DD'),
    }))
}

const found = (
  doctor: DoctorRecord,
  status: string,
  schedules: ScheduleRecord[],
  free: ScheduleRecord[],
) => ({
  doctor,
  status,
  schedules,
  get freeDays() {
    return free
      .map(({ CLINIC_DATE, CLINIC_DURATION }) => `${dayjs(CLINIC_DATE).format('M月D日')}${CLINIC_DURATION}`)
      .join('、')
  },
})

const hasNumbers = ({ ISTIME, BUSSINESS_TYPE, APPOINT_COUNT, REG_COUNT }: ScheduleRecord) =>
  !isCode(ISTIME, 0) &&
  !(isCode(BUSSINESS_TYPE, 0) && Number(APPOINT_COUNT) <= 0) &&
  !(isCode(BUSSINESS_TYPE, 1) && Number(REG_COUNT) <= 0)

/** What a visit costs, "¥30.00起" where it depends on the day. */
export function feeText({ schedules }: FoundDoctor) {
  const fees = schedules.map(({ SUM_FEE }) => exact(SUM_FEE)).filter((fee) => !!fee)
  const [lowest, next] = [...new Set(fees.map(Number))].sort((a, b) => a - b)
  return money(lowest) + (next === undefined ? '' : textsOf('appointment')('atLeast', '起'))
}

/** Doctors who are full on the chosen days come last, or not at all when a kind of clinic is chosen too. */
export function findDoctors(
  doctors: DoctorRecord[],
  states: Record<string, string>,
  { days, clinicTypes }: DoctorFilter,
): FoundDoctor[] {
  const full: FoundDoctor[] = []
  const matching = doctors.flatMap((doctor) => {
    const all = doctor.DOCTOR_SCHEDULE_LIST ?? []
    const schedules = clinicTypes.length
      ? all.filter(({ CLINIC_TYPE = '' }) => clinicTypes.includes(CLINIC_TYPE))
      : all
    if (clinicTypes.length && !schedules.length) return []
    const status = states[doctor.DOCTOR_CODE!]
    if (!days.length) {
      const next = schedules.slice(0, LOOKED_AT).filter((part) => scheduleState(part) === 'bookable')
      return found(doctor, status, schedules, next)
    }
    const wanted = all.filter(({ CLINIC_DATE = '' }) => days.includes(CLINIC_DATE))
    const free = wanted.filter(hasNumbers).slice(0, LOOKED_AT)
    if (free.length) return found(doctor, status, schedules, free)
    if (wanted.length) full.push(found(doctor, '无号', schedules, []))
    return []
  })
  return clinicTypes.length ? matching : [...matching, ...full]
}
