/*
 * Tests the arithmetic behind the charts: the ends and steps of the axes, the series with their
 * gaps, and where a value stands among its levels. The functions are called directly with small
 * lists, without the app.
 */
import { expect, it } from 'vitest'
import { standingOf, standingOfWeight, WEIGHT_LEVELS } from './measures'
import { pages } from './trends'
import { plainAxis, pressureAxis, seriesOf, sugarAxis } from './trend_axis'

// For 65.2 and 72.8 the rounded ends are 65 and 73, so the step is 8 / 3 rounded up, 3. The axis
// begins a step lower at 62 and ends at 77, five steps of 3 on.
it.each([
  ['two weights', plainAxis([65.2, 72.8], 100), [62, 77, 3]],
  ['one weight', plainAxis([70], 100), [0, 120, 24]],
  ['no weight', plainAxis([], 100), [0, 100, undefined]],
  ['short exercises', plainAxis([5, 60], 200), [0, 95, 19]],
  ['pressures', pressureAxis([120, 140], [80, 90]), [78, 153, 15]],
  ['sugar', sugarAxis([5.2, 7.8]), [3, 11, 2]],
  ['low sugar', sugarAxis([0.8, 1.5]), [0, 6, 2]],
])('the axis of %s', (_, { min, max, interval }, wanted) => {
  expect([min, max, interval]).toEqual(wanted)
})

// The two oldest days have no value and are dropped, but the gap on 03.04 stays.
it('a trend begins with its first value and keeps the gaps between', () => {
  const days = ['2026-03-05', '2026-03-04', '2026-03-03', '2026-03-02', '2026-03-01']
  expect(seriesOf(days, [71, 'NULL', '70', 'NULL', 'NULL'])).toEqual({
    labels: ['03.03', '03.04', '03.05'],
    lines: [[70, null, 71]],
  })
  // What one line lacks moves nothing of the other.
  expect(seriesOf(days.slice(0, 2), [120, 'NULL'], [80, 85])).toEqual({
    labels: ['03.04', '03.05'],
    lines: [
      [null, 120],
      [85, 80],
    ],
  })
})

// The end 23.9 still belongs to its level. For 22 the way is 3.5 of the 5.4 between 18.5 and 23.9,
// or 65%.
it.each([
  [22, '正常', '65%'],
  [23.9, '正常', '100%'],
  [24, '偏胖', '3%'],
  [26.9, '偏胖', '100%'],
  [29.9, '肥胖', '100%'],
  [30, '重度肥胖', '0%'],
])('a body-mass index of %s is %s', (bmi, text, offset) => {
  const standing = standingOfWeight(bmi)!
  expect([WEIGHT_LEVELS[standing.at].text, standing.offset]).toEqual([text, offset])
})

it('reads level and place from a status', () => {
  expect([standingOf('6-2'), standingOf('4'), standingOf('')]).toEqual([
    { at: 6, offset: '50%' },
    { at: 4, offset: '0' },
    null,
  ])
})

it('a week without a number is a gap, not a weight of nothing', () => {
  const weeks = ['71.234', null, '', '70'].map((WEIGHT_WEEK) => ({ WEIGHT_WEEK }))
  expect(pages.weight([[{ WEIGHT: 70 }], weeks])!.charts[1].lines).toEqual([[70, null, null, 71.23]])
})
