/*
 * Checks how many weeks a schedule spans, how they are labelled and where today stands in them,
 * with a fixed present moment passed in.
 */
import { expect, test } from 'vitest'
import { weeksUntil } from './weeks'

// The last column counts from Monday as 0 over the days of all weeks: Wednesday is 2, Sunday 6.
test.each([
  // A Wednesday, and the Sunday of the week after.
  ['2026-12-23 23:59:00', '2027/01/03', 2, '12月21日-12月27日', 2],
  // A Sunday ends its week.
  ['2026-12-27', '2026/12/27', 1, '12月21日-12月27日', 6],
  ['2026-12-27', '2026/12/28', 2, '12月21日-12月27日', 6],
  ['2026-12-28', '2026/12/28', 1, '12月28日-1月3日', 0],
])('on %s a schedule until %s has %i weeks from %s', (now, last, count, label, today) => {
  const weeks = weeksUntil(last, now)
  expect([weeks.length, weeks[0].label]).toEqual([count, label])
  const days = weeks.flatMap(({ days }) => days)
  expect(days.map(({ name }) => name).indexOf('今天')).toBe(today)
  expect(days.filter(({ isToday }) => isToday)).toHaveLength(1)
  expect(days[today].date).toBe(now.slice(0, 10).replace(/-/g, '/'))
})

// The 20th is the Sunday before this week's Monday; the others are no dates, and no comparison
// with them holds.
test.each([['2026/12/20'], ['没有'], [''], [undefined]])('until %s there is no week', (last) => {
  expect(weeksUntil(last, '2026-12-23')).toEqual([])
})
