/*
 * Checks how a doctor's schedule rows become kinds of day, how those days are laid out over two
 * calendar months, and which style chosen neighbours get. The rows pass through toScheduleDay,
 * then formatScheduleCalendarData, then styleClass, just as the functions build on each other. The
 * clock is frozen, because the months shown depend on today.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { formatScheduleCalendarData, type RushScheduleRow, styleClass, toScheduleDay } from './rush_calendar'

// Months count from 0 here, so 11 is December: the two months are December 2026 and January 2027,
// across the turn of a year.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 11, 31, 22) }))
afterEach(() => void vi.useRealTimers())

const FULL = { DOCTOR_SCHEDULE_LIST: [{ ISTIME: '0' }] }
/**
 * ISTIME 1 alone would make the day bookable, kind "1"; the flag is looked at first and makes it
 * "3".
 */
const EARLY = { DOCTOR_SCHEDULE_LIST: [{ ISTIME: 1 }], RUSH_SCHEDULE_FLAG: '1' }
const day = (date: string, row: RushScheduleRow = FULL) => toScheduleDay({ CLINIC_DATE: date, ...row })

it.each([
  [{ DOCTOR_SCHEDULE_LIST: [], RUSH_SCHEDULE_FLAG: 1 }, '0'],
  [{ DOCTOR_SCHEDULE_LIST: null }, '0'],
  [EARLY, '3'],
  [{ DOCTOR_SCHEDULE_LIST: [{ ISTIME: '0' }, { ISTIME: 1 }] }, '1'],
  [FULL, '2'],
])('%j is a day of kind %s', (row, kind) => {
  expect(toScheduleDay(row).SCHEDULE_TYPE).toBe(kind)
})

it('every day stands at its own date, also on the last evening of a month', () => {
  // The 1st of February lies past both months, so it must not turn up anywhere.
  const months = formatScheduleCalendarData([day('2027/01/01'), day('2027/01/04'), day('2027/02/01')])
  expect(months.map(({ name }) => name)).toEqual(['2026年12月', '2027年1月'])
  const placed = months.map(({ weeks }) =>
    weeks.flatMap((week) => week.filter((cell) => cell.day).map(({ dayCode }) => dayCode)),
  )
  // The 1st of January shares a week with the 31st of December, yet it may appear only under its
  // own month, so December stays empty.
  expect(placed).toEqual([[], [1, 4]])
  // January 2027 begins on a Friday.
  expect(months[1].weeks[0].map(({ dayCode }) => dayCode)).toEqual([0, 0, 0, 0, 1, 2, 3])
})

describe('chosen days side by side', () => {
  // From Monday the 4th to Thursday the 7th, and Monday the 11th.
  const dates = ['04', '05', '06', '07', '11'].map((date) => `2027/01/${date}`)
  const band = (kinds: RushScheduleRow[], chosen: number[]) => {
    // The choice must follow the spread, since toScheduleDay sets CLINIC_IS_TAKEN to false.
    const days = kinds.map((row, index) => ({
      ...day(dates[index], row),
      CLINIC_IS_TAKEN: chosen.includes(index),
    }))
    // December comes first and is skipped, as all dates lie in January.
    const [, { weeks }] = formatScheduleCalendarData(days)
    // Cells without a selectable day give '' and drop out, which leaves one class for each given
    // day, in order of date.
    return weeks.flatMap((week) => week.map((_, index) => styleClass(week, index))).filter(Boolean)
  }

  it.each([
    [
      [FULL, FULL, FULL],
      [0, 1, 2],
      ['selectedOrangeOptionalLeft', 'selectedOrangeOptionalMidle', 'selectedOrangeOptionalRight'],
    ],
    [
      [FULL, FULL, FULL],
      [0, 2],
      ['selectedOrangeOptional', 'orangeOptional', 'selectedOrangeOptional'],
    ],
    [
      [EARLY, EARLY, FULL],
      [0, 1, 2],
      ['selectedBlueOptionalLeft', 'selectedBlueOptionalRight', 'selectedOrangeOptional'],
    ],
  ])('%#: look like one band if they are of one kind', (kinds, chosen, classes) => {
    expect(band(kinds, chosen)).toEqual(classes)
  })
})
