import dayjs from 'dayjs'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { VumoCalendarBuilder } from '@/vumo_framework/widgets/calendar/VumoCalendarBuilder'
import type { ScheduleRecord } from '../booking'

/** A day of a doctor, as the server gives it. */
export interface RushScheduleRow {
  /** "YYYY/MM/DD" */
  CLINIC_DATE?: string
  DOCTOR_SCHEDULE_LIST?: (ScheduleRecord & { RUSH_SCHEDULE_FLAG?: Code })[] | null
  /** 1: its numbers are not given out yet. */
  RUSH_SCHEDULE_FLAG?: Code
}

export interface RushScheduleDay extends RushScheduleRow {
  /** "0" none, "1" can be booked now, "2" full, "3" not given out yet. */
  SCHEDULE_TYPE: '0' | '1' | '2' | '3'
  /** The patient has chosen it. */
  CLINIC_IS_TAKEN: boolean
}

export const toScheduleDay = (row: RushScheduleRow): RushScheduleDay => {
  const schedules = row.DOCTOR_SCHEDULE_LIST ?? []
  const isBookable = schedules.some(({ ISTIME }) => isCode(ISTIME, 1))
  const isEarly = isCode(row.RUSH_SCHEDULE_FLAG, 1)
  const SCHEDULE_TYPE = !schedules.length ? '0' : isEarly ? '3' : isBookable ? '1' : '2'
  return { ...row, SCHEDULE_TYPE, CLINIC_IS_TAKEN: false }
}

/** Only where there is something to wait for. */
export const isSelectable = (day?: RushScheduleDay): day is RushScheduleDay =>
  day?.SCHEDULE_TYPE === '2' || day?.SCHEDULE_TYPE === '3'

export interface RushCalendarMonth {
  name: string
  /** From Monday to Sunday; 0 stands for the days of other months. */
  weeks: { dayCode: number; day?: RushScheduleDay }[][]
}

/** This month and the next, each day at its date. */
export function formatScheduleCalendarData(days: RushScheduleDay[]): RushCalendarMonth[] {
  const byDate = new Map(days.map((day) => [dayjs(day.CLINIC_DATE).format('YYYY/MM/DD'), day]))
  const calendar = new VumoCalendarBuilder()
  return [0, 1].map((turns) => {
    if (turns) calendar.nextMonth()
    const { year, month } = calendar.getYearAndMonth()
    const weeks = calendar.run().filter((week) => week.some(({ isInMonth }) => isInMonth))
    return {
      name: `${year}年${month}月`,
      weeks: weeks.map((week) =>
        week.map(({ day, isInMonth }) => ({
          dayCode: isInMonth ? day : 0,
          day: isInMonth ? byDate.get(dayjs(new Date(year, month - 1, day)).format('YYYY/MM/DD')) : undefined,
        })),
      ),
    }
  })
}

/** The style of a day: chosen ones of a kind that lie side by side in a week look like one band. */
export function styleClass(week: RushCalendarMonth['weeks'][number], index: number) {
  const day = week[index].day
  if (!isSelectable(day)) return ''
  const colour = day.SCHEDULE_TYPE === '2' ? 'Orange' : 'Blue'
  if (!day.CLINIC_IS_TAKEN) return `${colour.toLowerCase()}Optional`
  const joins = (other?: { day?: RushScheduleDay }) =>
    !!other?.day?.CLINIC_IS_TAKEN && other.day.SCHEDULE_TYPE === day.SCHEDULE_TYPE
  const [before, after] = [joins(week[index - 1]), joins(week[index + 1])]
  const place = before ? (after ? 'Midle' : 'Right') : after ? 'Left' : ''
  return `selected${colour}Optional${place}`
}
