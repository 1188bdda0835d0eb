import dayjs from 'dayjs'
import { now } from '@/common/dates'
import { Live } from '@/screen_framework/scope'

interface YearAndMonth {
  year: number
  /** From 1. */
  month: number
}
export interface CalendarDay extends YearAndMonth {
  day: number
}

interface CalendarCell {
  day: number
  /** Days of the months around it fill the first and the last weeks. */
  isInMonth: boolean
  isToday: boolean
  /** Style name of a marked day. */
  mark?: string
}

/** The month that a calendar shows. */
export class VumoCalendarBuilder extends Live {
  private shown = now().startOf('month')
  private now = now()

  /** `mark`: style names by day, "2016/03/05". */
  constructor(public mark: Record<string, string> = {}) {
    super()
  }

  // Screens keep these operations by themselves, apart from the calendar.
  today = () => {
    this.now = now()
    this.shown = this.now.startOf('month')
  }
  getYearAndMonth = (): YearAndMonth => ({ year: this.shown.year(), month: this.shown.month() + 1 })
  setYearAndMonth = ({ year, month }: YearAndMonth) => {
    this.shown = dayjs(new Date(year, month - 1))
  }
  nextMonth = () => this.turn(1, 'month')
  prevMonth = () => this.turn(-1, 'month')
  nextYear = () => this.turn(1, 'year')
  prevYear = () => this.turn(-1, 'year')

  private turn(count: number, unit: 'month' | 'year') {
    this.shown = this.shown.add(count, unit)
  }

  /** Six weeks that begin on Mondays. */
  run(): CalendarCell[][] {
    const first = this.shown.subtract((this.shown.day() + 6) % 7, 'day')
    return [0, 1, 2, 3, 4, 5].map((week) =>
      [0, 1, 2, 3, 4, 5, 6].map((weekday) => {
        const date = first.add(week * 7 + weekday, 'day')
        const isInMonth = date.isSame(this.shown, 'month')
        return {
          day: date.date(),
          isInMonth,
          isToday: isInMonth && date.isSame(this.now, 'day'),
          mark: isInMonth ? this.mark[date.format('YYYY/MM/DD')] : undefined,
        }
      }),
    )
  }
}
