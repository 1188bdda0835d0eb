import dayjs from 'dayjs'
import { now } from './dates'

interface Day {
  /** "2026/12/24", as schedules have it. */
  date: string
  /** "12-24" */
  label: string
  /** "周四", or "今天". */
  name: string
  isToday: boolean
}
/** Monday to Sunday. */
export interface Week {
  /** "12月21日-12月27日" */
  label: string
  days: Day[]
}

const NAMES = [...'一二三四五六日']

/** The weeks from the one that holds today to the one that holds `last`; none when that is over or no date. */
export function weeksUntil(last: string | null | undefined, at: dayjs.ConfigType = now()): Week[] {
  const today = dayjs(at).startOf('day')
  const end = dayjs(last ?? null).valueOf()
  const weeks: Week[] = []
  let monday = today.subtract((today.day() + 6) % 7, 'day')
  while (monday.valueOf() <= end) {
    const days = NAMES.map((name, index) => {
      const day = monday.add(index, 'day')
      const isToday = day.isSame(today)
      return {
        date: day.format('YYYY/MM/DD'),
        label: day.format('M-D'),
        name: isToday ? '今天' : `周${name}`,
        isToday,
      }
    })
    const [first, last] = [monday, monday.add(6, 'day')].map((day) => day.format('M月D日'))
    weeks.push({ label: `${first}-${last}`, days })
    monday = monday.add(7, 'day')
  }
  return weeks
}
