import { expect, test } from 'vitest'
import { VumoCalendarBuilder } from './VumoCalendarBuilder'

function monthOf(year: number, month: number, mark?: Record<string, string>) {
  const calendar = new VumoCalendarBuilder(mark)
  calendar.setYearAndMonth({ year, month })
  return calendar
}

test.each([
  // year, month, days of the month before, days of the month
  [2016, 2, 0, 29], // begins on a Monday
  [2016, 5, 6, 31], // begins on a Sunday
  [2000, 2, 1, 29],
  [1900, 2, 3, 28],
  [2100, 2, 0, 28],
  [2023, 2, 2, 28],
])('%i/%i has %i days before it and %i of its own', (year, month, before, length) => {
  const cells = monthOf(year, month).run().flat()
  expect(cells).toHaveLength(42)
  expect(cells.findIndex(({ isInMonth }) => isInMonth)).toBe(before)
  expect(cells.filter(({ isInMonth }) => isInMonth).map(({ day }) => day)).toEqual(
    Array.from({ length }, (_, index) => index + 1),
  )
  expect(cells[before + length].day).toBe(1)
})

test('turns past the ends of a year', () => {
  const calendar = monthOf(2016, 1)
  calendar.prevMonth()
  expect(calendar.getYearAndMonth()).toEqual({ year: 2015, month: 12 })
  calendar.nextMonth()
  calendar.nextYear()
  expect(calendar.getYearAndMonth()).toEqual({ year: 2017, month: 1 })
})

test('marks the day of a whole key, in its own month and calendar only', () => {
  const marked = (calendar: VumoCalendarBuilder) =>
    calendar
      .run()
      .flat()
      .filter(({ mark }) => mark)
      .map(({ day }) => day)
  const mark = { '2016/03/05': 'booked', '2016/3/6': 'booked' }
  expect(marked(monthOf(2016, 3, mark))).toEqual([5])
  expect(marked(monthOf(2016, 2, { '2016/03/01': 'booked' }))).toEqual([])
  expect(marked(monthOf(2016, 3))).toEqual([])
})
