import dayjs from 'dayjs'
import { asInChina, serverNow } from './server_clock'

type Time = string | number | Date | null | undefined

const NAMES = [...'日一二三四五六']

/** A server's day or time, as clocks in China show it: compare it with `now()` or with another one. */
export const inChina = (time: Time) =>
  dayjs(typeof time === 'string' || !time ? (time ?? null) : asInChina(time))

/** What the hospitals' clocks show now. The phone's may be wrong, or set to another zone. */
export const now = () => inChina(serverNow())

/** Year, month and day, perhaps with a time behind them. */
const WRITTEN =
  /^(\d{4})([-/.]?)(\d\d?)\2(\d\d?)(\d{6}|[T\s]+\d\d?:\d\d(:\d\d([.:]\d+)?)?(Z|\+\d\d:?\d\d)?)?$/
/** Browsers read a date into "待定 12", and into the 30th of February. */
function isDate(text: string) {
  const [, year, , month, day] = WRITTEN.exec(text.trim()) ?? []
  return dayjs(`${year}-${month}-${day}`).format('M-D') === `${Number(month)}-${Number(day)}`
}

/** What is no date stays as it came. */
function write(time: Time, form: (day: dayjs.Dayjs) => string) {
  const day = inChina(time)
  if (!day.isValid() || (typeof time === 'string' && !isDate(time))) return String(time ?? '')
  return (day.year() === now().year() ? '' : day.format('YYYY年')) + form(day)
}

/** Lines may end behind a hyphen: "08:00-08:30" stays together. */
export const timeSpan = (text?: string | null) => (text ?? '').replace(/(:\d\d-)(?=\d)/g, '$1\u2060')

/** A day: "12月23日 周三", with `half` "12月23日 周三 上午"; the year stands there when it is another one. */
export const dayText = (date: Time, half?: string | null) =>
  [write(date, (day) => `${day.format('M月D日')} 周${NAMES[day.day()]}`), timeSpan(half)]
    .filter(Boolean)
    .join(' ')

/** A point in time: "12月23日 14:05". */
export const timeText = (time: Time) => write(time, (day) => day.format('M月D日 HH:mm'))
