/** A value, or none on that day. */
export type Point = number | null

export interface Axis {
  min: number
  max: number
  /** Between two lines; absent where any will do. */
  interval?: number
}

const stepOf = (size: number, parts: number) => Math.max(1, Math.ceil(size / parts))
const largest = (points: Point[]) => Math.max(...points.map((point) => point ?? 0))
const smallest = (points: Point[]) => Math.min(1000, ...points.filter((point) => point !== null))

/** Of weights and minutes; `emptyMax` where there is none yet. */
export function plainAxis(points: Point[], emptyMax: number): Axis {
  if (!points.length) return { min: 0, max: emptyMax }
  if (points.length === 1) {
    const interval = stepOf(points[0] ?? 0, 3)
    return { min: 0, max: 5 * interval, interval }
  }
  const top = Math.ceil(largest(points))
  const bottom = Math.floor(smallest(points))
  const interval = stepOf(top - bottom, 3)
  const min = bottom - interval
  if (min < 0) return { min: 0, max: 5 * interval, interval }
  return { min, max: top + interval + (interval - ((top - bottom) % interval)), interval }
}

export function pressureAxis(systolic: Point[], diastolic: Point[]): Axis {
  if (!systolic.length) return { min: 0, max: 200 }
  const low = smallest(diastolic)
  const interval = stepOf(largest(systolic) - low, 4)
  return { min: low - 2, max: low - 2 + 5 * interval, interval }
}

export function sugarAxis(points: Point[]): Axis {
  if (!points.length) return { min: 0, max: 15 }
  const top = Math.ceil(largest(points)) + 2
  const bottom = Math.floor(smallest(points)) - 2
  const interval = stepOf(top - bottom, 4)
  const min = Math.max(0, bottom)
  return { min, max: top + interval - ((top - min) % interval), interval }
}

/** Values as the server lists them, the newest first; "NULL" where a day has none. */
type Listed = string | number | null | undefined
const read = (value: Listed): Point => {
  const number = parseFloat(String(value))
  return isNaN(number) ? null : number
}

export interface Series {
  labels: string[]
  /** Lines over the same days, the oldest first. */
  lines: Point[][]
}

/** "2026-03-05" is shown as "03.05". */
export const dayLabel = (date = '') => (/^\d{4}-/.test(date) ? date.slice(5, 10).replace('-', '.') : date)

/** One line or several over the same days; it begins with the first day that has a value in any of them. */
export function seriesOf(dates: (string | undefined)[], ...lists: Listed[][]): Series {
  const lines = lists.map((list) => list.map(read).reverse())
  const labels = dates.map(dayLabel).reverse()
  const found = labels.findIndex((_, day) => lines.some((line) => line[day] !== null))
  const first = found < 0 ? labels.length : found
  return { labels: labels.slice(first), lines: lines.map((line) => line.slice(first)) }
}
