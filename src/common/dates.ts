import dayjs from 'dayjs'

type Time = string | number | Date | null | undefined

const NAMES = [...'日一二三四五六']

/** What is no date stays as it came. */
function write(time: Time, form: (day: dayjs.Dayjs) => string) {
  const day = dayjs(time ?? null)
  if (!day.isValid()) return String(time ?? '')
  return (day.year() === dayjs().year() ? '' : day.format('YYYY年')) + form(day)
}

/** A day: "12月23日 周三", with `half` "12月23日 周三 上午"; the year stands there when it is another one. */
export const dayText = (date: Time, half = '') =>
  write(date, (day) => `${day.format('M月D日')} 周${NAMES[day.day()]}${half && ` ${half}`}`)

/** A point in time: "12月23日 14:05". */
export const timeText = (time: Time) => write(time, (day) => day.format('M月D日 HH:mm'))
