import { dateNow } from './server_clock'

/** "3岁" or, in the first year, "4个月"; "" for what is no date or lies in a later year. */
export function ageText(birthDate?: string) {
  if (!birthDate) return ''
  const now = dateNow()
  const [thisYear, thisMonth, today] = [now.getFullYear(), now.getMonth() + 1, now.getDate()]
  const isWhole = birthDate.length >= 10
  const part = (from: number, to: number) => Number(birthDate.slice(from, to))
  const [year, month, day] = isWhole ? [part(0, 4), part(5, 7), part(8, 10)] : [thisYear, 0, 0]

  const isBeforeBirthday = thisMonth < month || (thisMonth === month && today < day)
  const years = thisYear - year - (thisYear > year && isBeforeBirthday ? 1 : 0)
  if (years >= 1) return `${years}岁`
  if (years !== 0) return ''
  if (year < thisYear) return `${12 - (month - thisMonth)}个月`
  return `${Math.max(1, thisMonth - month)}个月`
}
