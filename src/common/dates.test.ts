/*
 * Compares the written form of days and times with a clock set to December 2026, including texts
 * that are no dates and must come back as they are.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayText, timeText } from './dates'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 11, 20) }))
afterEach(() => void vi.useRealTimers())

// The texts are made inside functions because the table is built before `beforeEach` sets the
// clock.
test.each([
  ['12月23日 周三', () => dayText('2026-12-23')],
  ['12月23日 周三 上午', () => dayText('2026/12/23 00:00:00', '上午')],
  ['2027年1月3日 周日 下午', () => dayText('20270103', '下午')],
  ['12月23日 14:05', () => timeText('2026-12-23 14:05:59')],
  ['2025年1月2日 08:00', () => timeText(new Date(2025, 0, 2, 8, 0).getTime())],
  ['12月23日 10:30', () => timeText('2026-12-23T10:30:00.000+0800')],
  ['待定 上午', () => dayText('待定', '上午')],
  ['待定 12', () => dayText('待定 12')],
  ['2026-02-30', () => dayText('2026-02-30')],
  ['2026-12-23 08:00-08:30', () => timeText('2026-12-23 08:00-08:30')],
  ['', () => timeText(null)],
])('%s', (wanted, text) => expect(text()).toBe(wanted))
