/*
 * Runs a consultation against a mocked talk and moves the clock by hand. `start` takes in an open
 * consultation numbered 7 and returns the mocks, the lines said so far and a way to let seconds
 * pass. Times in the data are seconds.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { OpenConsultation } from '../PersonalChatService'
import { Consultation } from './Consultation'

const LIMIT = '您的咨询时限已到，请尽快完成交流，医生随时可以结束此次咨询。'
const CLOSING = '温馨提示：订单即将自动关闭'
let consult: Consultation

function start(data: OpenConsultation) {
  startTestApp()
  const talk = { ask: vi.fn(), say: vi.fn(), end: vi.fn() }
  consult = new Consultation(talk)
  consult.take({ scConsultId: 7, isChatOpen: true, ...data })
  const said = () => talk.say.mock.calls.map(([text]) => text)
  return { talk, said, pass: (seconds: number) => vi.advanceTimersByTime(seconds * 1000) }
}
// Stops the interval and the listener, so that no test's clock ticks on into the next.
afterEach(() => consult.end())

it('counts the agreed time, then lets the talk go on until the hospital ends it', () => {
  // The agreed time is up at 120 s. The closing line comes at 240 s, when 300 - 240 = 60 reaches
  // `aheadTime`, and the end at 300 s.
  const { talk, said, pass } = start({ dueTime: 120, dueTimeHos: 300, aheadTime: 60, imAutoFinishTime: 1 })
  expect(consult).toMatchObject({ isShowClock: true, remainTime: '2:00' })
  pass(119)
  expect(said()).toEqual([])
  pass(1)
  expect(said()).toEqual([LIMIT])
  expect(consult.isShowClock).toBe(false)
  pass(120)
  expect(said()).toEqual([LIMIT, CLOSING])
  expect(talk.end).not.toHaveBeenCalled()
  pass(60)
  expect(talk.end.mock.calls).toEqual([[7]])
  expect(consult).toMatchObject({ isHideInputForm: true, isShowRightBtn: false })
})

it('ends with the agreed time where the hospital sets no other end', () => {
  // With `imAutoFinishTime` 0 the agreed time is the hard end: the closing line is due from 90 -
  // 30 = 60 s on.
  const { talk, said, pass } = start({ dueTime: 90, aheadTime: 30, imAutoFinishTime: 0 })
  expect(consult.remainTime).toBe('1:30')
  pass(89)
  expect(said()).toEqual([CLOSING])
  pass(1)
  expect(talk.end).toHaveBeenCalledOnce()
})

it('asks the server after the phone has slept, and ends nothing by its own clock', () => {
  const { talk, pass } = start({ dueTime: 90 })
  // The next tick sees a jump of more than five seconds and asks. While no answer is taken in, it
  // asks again once more than 15 s have gone by, which falls into the second ten seconds.
  vi.setSystemTime(Date.now() + 3600_000)
  pass(10)
  expect(talk.ask).toHaveBeenCalledOnce()
  pass(10)
  expect(talk.ask).toHaveBeenCalledTimes(2)
  expect(talk.end).not.toHaveBeenCalled()
})

// Only a consultation with a time limit can count as another one. The last row compares the number
// 7 with the string '7', which are the same consultation.
it.each([
  ['is closed', { isChatOpen: false }, undefined, true],
  ['has no limit', {}, undefined, false],
  ['is another one than the chat was opened for', { dueTime: 60 }, 8, true],
  ['is the one that the chat was opened for', { dueTime: 60 }, '7', false],
])('lets nobody write when the consultation %s: %j', (_, data, expected, isHidden) => {
  start({})
  consult.take({ scConsultId: 7, isChatOpen: true, ...data }, expected)
  expect(consult.isHideInputForm).toBe(isHidden)
})
