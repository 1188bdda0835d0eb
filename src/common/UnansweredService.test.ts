/*
 * Runs `UnansweredService` in a test app with mocked `send` and `look`, so that a test decides
 * what the server answers and what the records say. `records.answer` is read at the moment of a
 * look: changing it between two steps changes what the next look finds. `app.pass` moves the time
 * on which the second look and the expiry depend.
 */
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { Matter } from './UnansweredService'

const FOR_LI: Matter = ['booking', 'li', '2101', '罗锦书', '2026/12/30']
const FOR_WANG: Matter = ['booking', 'wang', '2101', '罗锦书', '2026/12/30']

function start(stored = {}) {
  const app = startTestApp({ stored })
  const service = app.get('UnansweredService')
  const records: { answer: string | null | undefined } = { answer: undefined }
  const look = vi.fn((_: { since: string }) => Promise.resolve(records.answer))
  return {
    app,
    service,
    records,
    look,
    // `end` is handed out unawaited, so that a test can pass time or settle the answer meanwhile.
    // `try` is a reserved word and cannot become a variable, hence the `...one` in the tests.
    try(matter: Matter, answer: 'yes' | 'no' | null | Promise<'yes'>) {
      const send = vi.fn(() => Promise.resolve(answer))
      return { send, end: service.send(matter, { since: '08:00' }, { send, look }) }
    },
  }
}

it('what was answered, yes or no, may be sent again; what was not, only once the records know', async () => {
  const { app, service, records, look, ...one } = start()
  for (const answer of ['no', 'yes'] as const)
    expect(await one.try(FOR_LI, answer).end).toEqual({ reply: answer })
  expect(look).not.toHaveBeenCalled()

  // Without an answer `send` looks at once; undefined leaves the entry open, so the next try looks
  // again instead of sending.
  expect(await one.try(FOR_LI, null).end).toEqual({ reply: null, found: undefined })
  const again = one.try(FOR_LI, 'yes')
  expect(await again.end).toEqual({ reply: null, found: undefined })
  expect(again.send).not.toHaveBeenCalled()
  // Somebody else's is another matter.
  expect(await one.try(FOR_WANG, 'yes').end).toEqual({ reply: 'yes' })

  records.answer = null
  // The first look finds null. The entry is younger than a minute, so another look follows after
  // 4000 ms, here 3000 + 1000.
  const last = service.find(FOR_LI, look)
  await app.pass(3000)
  // The server may still have been at work at the first look.
  records.answer = 'found'
  await app.pass(1000)
  expect(await last).toBe('found')
  expect(service.isOpen(FOR_LI)).toBe(false)
  expect(await one.try(FOR_LI, 'yes').end).toEqual({ reply: 'yes' })
})

it('it stays open when the app is loaded anew, also while it was on its way', async () => {
  const first = start()
  // This promise never settles: the entry must have been stored before the answer.
  const sent = first.try(FOR_LI, new Promise<'yes'>(() => {}))
  expect(sent.send).toHaveBeenCalled()
  const unanswered = first.app.get('CacheServiceBus').getStorageCache().get('unanswered')

  const second = start({ unanswered })
  const again = second.try(FOR_LI, 'yes')
  await again.end
  expect(again.send).not.toHaveBeenCalled()
  expect(second.look).toHaveBeenCalledWith({ since: '08:00' })
})

it('after thirty days nobody waits for it any more', async () => {
  const { app, service, ...one } = start()
  await one.try(FOR_LI, null).end
  // 29.9 + 0.2 = 30.1 days, just past the limit of 30.
  await app.pass(29.9 * 24 * 3600_000)
  expect(service.isOpen(FOR_LI)).toBe(true)
  await app.pass(0.2 * 24 * 3600_000)
  expect(service.isOpen(FOR_LI)).toBe(false)
})

it('who asks while it is on its way waits for the answer before the records are read', async () => {
  const { records, look, ...one } = start()
  let answer!: (reply: 'yes') => void
  const first = one.try(FOR_LI, new Promise<'yes'>((resolve) => (answer = resolve)))
  const second = one.try(FOR_LI, 'yes')
  // One microtask would be enough for `find` to reach `look` if it did not wait for the first
  // answer.
  await Promise.resolve()
  expect(look).not.toHaveBeenCalled()
  records.answer = 'found'
  answer('yes')
  expect(await first.end).toEqual({ reply: 'yes' })
  expect(await second.end).toEqual({ reply: null, found: 'found' })
  expect(second.send).not.toHaveBeenCalled()
})
