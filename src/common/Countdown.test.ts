import { afterEach, expect, test, vi } from 'vitest'
import { Countdown, Countdowns } from './Countdown'

afterEach(() => void vi.useRealTimers())

test('the time goes on while the phone sleeps, and a refused request frees the button', () => {
  vi.useFakeTimers()
  const countdown = new Countdown()
  countdown.lock()
  expect(countdown.isLocked).toBe(true)
  countdown.release()
  expect(countdown.isLocked).toBe(false)

  countdown.start(120)
  vi.advanceTimersByTime(1000)
  expect(countdown.left).toBe(119)
  vi.setSystemTime(Date.now() + 100_000) // No timer runs meanwhile.
  vi.advanceTimersByTime(1000)
  expect(countdown.left).toBe(18)
  vi.setSystemTime(Date.now() + 100_000)
  vi.advanceTimersByTime(1000)
  expect(countdown.isLocked).toBe(false)
  expect(vi.getTimerCount()).toBe(0)
})

test('the rows of a list that was replaced end nothing any more', () => {
  vi.useFakeTimers()
  const countdowns = new Countdowns()
  const [reloadOld, reload] = [vi.fn(), vi.fn()]
  countdowns.start([2], reloadOld)
  countdowns.start([undefined, 5, 5], reload)
  vi.advanceTimersByTime(2000)
  expect([0, 1, 7].map((index) => countdowns.left(index))).toEqual([0, 3, 0])
  vi.advanceTimersByTime(4000)
  expect([reloadOld, reload].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
})
