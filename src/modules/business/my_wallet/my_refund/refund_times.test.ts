/*
 * Checks the due times of the refund stages, the correction of a refund's creation time and the
 * choice of its furthest step.
 */
import { expect, it } from 'vitest'
import { getDealingTime, withTimesInOrder } from './refund_times'
import { stepOf } from './refunds'

// The rows cover both sides of 14:00, and the first two roll over the end of a month and of a
// year.
it.each([
  ['2027-01-31 15:00:00', 0, '2027/02/01 12:00:00'],
  ['2026-12-31 14:00:00', 1, '2027/01/01 12:30:00'],
  ['2026-12-24 13:59:59', 1, '2026/12/24 18:30:00'],
  ['2026-12-24 13:59:59', 0, '2026/12/24 18:00:00'],
  ['2026-12-24 13:59:59', 3, '2026/12/24 13:59:59'],
  [undefined, 0, undefined],
] as const)('what comes in at %s is dealt with by kind %s until %s', (time, kind, until) => {
  expect(getDealingTime(time, kind)).toBe(until)
})

it('puts the times of a refund in order, and takes its furthest step', () => {
  // The trade lies an hour before the request; PAY_STATUS 5 counts as traded and moves CREATE_TIME
  // back, 4 does not.
  const late = { CREATE_TIME: '2026-12-24 10:00:00', TRADE_TIME: '2026-12-24 09:00:00' }
  expect(withTimesInOrder({ ...late, PAY_STATUS: 5 }).CREATE_TIME).toBe(late.TRADE_TIME)
  expect(withTimesInOrder({ ...late, PAY_STATUS: 4 }).CREATE_TIME).toBe(late.CREATE_TIME)
  // A missing THIRD_STATUS does not hold back step 4.
  expect([stepOf({ SECOND_STATUS: 'DONE', FOURTH_STATUS: 'DONE' }), stepOf({})]).toEqual([4, 1])
})
