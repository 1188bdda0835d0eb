import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { BillChoice } from './BillChoice'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-12-24T10:00'), toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

const bills = [
  { id: 'a', day: '2026/12/24', sum: '10.265' },
  { id: 'b', day: '2026/12/24', sum: 5.1 },
  { id: 'c', day: '2026/12/23', sum: '0.2' },
]

function choice(CHOOSE_MODEL: string, { answer = true, TOTAL_ROUND = '2', anyDay = false } = {}) {
  const ask = vi.fn((goOn: () => void) => void (answer && goOn()))
  const made = new BillChoice<(typeof bills)[number]>({
    amountOf: ({ sum }) => sum,
    dayOf: anyDay ? undefined : ({ day }) => day,
    ask,
  })
  made.show({ CHOOSE_MODEL, TOTAL_ROUND, PAYMENT_INFO: bills })
  const tap = (...ids: string[]) => ids.forEach((id) => made.tap(bills.find((bill) => bill.id === id)!))
  return { made, ask, tap, ids: () => made.chosen.map(({ id }) => id).join('') }
}

it.each<[string, string, Parameters<typeof choice>[1], string[], chosen: string]>([
  ['one at a time', '0', {}, ['a', 'b', 'b'], 'b'],
  ['several of a day', '1', {}, ['a', 'b'], 'ab'],
  ['one taken back', '1', {}, ['a', 'b', 'a'], 'b'],
  ['another day instead', '1', {}, ['a', 'b', 'c'], 'c'],
  ['another day refused', '1', { answer: false }, ['a', 'b', 'c'], 'ab'],
  ['days together', '1', { anyDay: true }, ['a', 'c'], 'ac'],
  ['today as a whole', '2', {}, [], 'ab'],
  ['the whole day taken back', '2', {}, ['b'], ''],
  ['another whole day', '2', {}, ['c'], 'c'],
  ['everything together', '2', { anyDay: true }, [], 'abc'],
])('%s', (_, model, options, taps, chosen) => {
  const { tap, ids } = choice(model, options)
  tap(...taps)
  expect(ids()).toBe(chosen)
})

it.each([
  ['3', '15.365', false],
  ['2', '15.37', true],
  ['0', '15', true],
  ['-1', '20', true],
])('rounds to %s decimals: %s', (TOTAL_ROUND, total, isRounded) => {
  const { made, tap } = choice('1', { TOTAL_ROUND })
  tap('a', 'b')
  expect([made.total.toString(), made.isRounded]).toEqual([total, isRounded])
})
