import { afterEach, expect, test, vi } from 'vitest'
import { Countdown } from './Countdown'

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
