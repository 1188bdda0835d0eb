/*
 * Checks the guards around late replies and double taps in a test app. `whileShown` and
 * `whileHere` bind a callback to a screen, `whileSame` binds it to account, patient and hospital,
 * and `Sending` locks a button until its requests have ended. The tests wrap a callback first,
 * then change the screen or the person, and call the wrapper by hand as a reply would.
 */
import { setFault } from '@demo/core/operations'
import { computed } from 'vue'
import { describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { Scope } from '@/screen_framework/scope'
import { whileHere } from './navigation'
import { Sending } from './Sending'

const { CURRENT_USER_RECORD, CURRENT_CUSTOM_PATIENT, CURRENT_CARD_INFO } = CACHE_CONSTANTS.MEMORY_CACHE

async function start() {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2201' } } })
  await app.pass()
  const memory = app.get('CacheServiceBus').getMemoryCache()
  return {
    ...app,
    current: app.get('Current'),
    memory,
    storage: app.get('CacheServiceBus').getStorageCache(),
  }
}

it('a reply leads on only from the screen that asked', async () => {
  const app = await start()
  const screen = await app.go<Scope>('set_up')
  const goOn = vi.fn()
  const onReply = screen.whileShown(goOn)
  await app.go('clinicStopNotice')
  // A reply that comes while another screen is on show is lost, not put off: after the return
  // `goOn` has only seen 'in time'.
  onReply('late')
  expect(goOn).not.toHaveBeenCalled()
  await app.go('set_up')
  onReply('in time')
  expect(goOn.mock.calls).toEqual([['in time']])
  screen.$destroy()
  onReply('too late')
  expect(goOn).toHaveBeenCalledOnce()
})

it('a request of a service leads on only from the screen that it was sent from, also out of a gate', async () => {
  const app = await start()
  await app.go('price')
  await app.go('set_up')
  const goOn = vi.fn()
  const onReply = whileHere(goOn)
  await app.go('clinicStopNotice')
  onReply('late')
  expect(goOn).not.toHaveBeenCalled()
  app.router.makeBehindCurrent()
  // This guard is taken after leaving the gate but before `pass` has let the router settle. It has
  // to belong to `set_up`, where the user arrives, and not to the gate.
  const onGateReply = whileHere(goOn)
  await app.pass()
  expect(app.router.name).toBe('set_up')
  onGateReply('in time')
  expect(goOn.mock.calls).toEqual([['in time']])
})

// Each row changes just one of the three, since any of them alone must be enough to drop the
// reply.
it.each<[string, (app: Awaited<ReturnType<typeof start>>) => void]>([
  ['account', ({ memory }) => memory.set(CURRENT_USER_RECORD, { USER_ID: '2' })],
  ['patient', ({ memory }) => memory.set(CURRENT_CUSTOM_PATIENT, { USER_VS_ID: '2' })],
  ['hospital', ({ storage }) => storage.apply('hospitalInfo', 'id', '2203')],
])('a reply about a person is dropped when there is another %s by then', async (_, change) => {
  const app = await start()
  const show = vi.fn()
  const onReply = app.current.whileSame(show)
  // Their card may come in between.
  app.memory.set(CURRENT_CARD_INFO, { CARD_NO: '2' })
  onReply('first')
  change(app)
  onReply('patients of the one before')
  expect(show.mock.calls).toEqual([['first']])
})

it('pages follow the patient and the hospital', async () => {
  const { current, memory, storage } = await start()
  // The template would write "undefined" for a missing id, so the last expectation also holds that
  // `current.hospital.id` is an empty text once `hospitalInfo` is removed.
  const shown = computed(() => `${current.patient.OFTEN_NAME ?? ''}@${current.hospital.id}`)
  expect(shown.value).toBe('@2201')
  memory.set(CURRENT_CUSTOM_PATIENT, { OFTEN_NAME: '许清和' })
  expect(shown.value).toBe('许清和@2201')
  // Changing a single field in place must reach the page just as replacing the whole patient does.
  memory.apply(CURRENT_CUSTOM_PATIENT, 'OFTEN_NAME', '许清')
  storage.remove('hospitalInfo')
  expect(shown.value).toBe('许清@')
})

describe('a button that sends', () => {
  const OP = 'queryStoppingNoticeActionC'
  async function form() {
    const app = await start()
    const ask = (onSuccess?: () => void) =>
      app.get('HttpServiceBus').connect({
        url: '/appoint/action/AppointActionC.jspx',
        params: { op: OP },
        onSuccess,
      })
    return { ...app, ask, sending: new Sending() }
  }

  it.each(['refuse', 'fail', 'rubbish', null] as const)(
    'sends nothing for a second tap (%s)',
    async (fault) => {
      const { ask, sending, pass } = await form()
      setFault(OP, fault)
      const send = vi.fn(() => ask())
      // Both taps come before any reply, so the second meets the lock that the first has set.
      // However the request ends, the lock must open again, or the user could not retry.
      sending.start(send)
      sending.start(send)
      expect([send.mock.calls.length, sending.isBusy]).toEqual([1, true])
      await pass(500)
      expect(sending.isBusy).toBe(false)
      sending.start(send)
      expect(send).toHaveBeenCalledTimes(2)
    },
  )

  it('stays locked until the last request that a reply has led to', async () => {
    const { ask, sending, pass } = await form()
    let isLast = false
    sending.start(() =>
      ask(() => {
        // The first request has been answered by now, so the fault meets only the one sent next.
        // The lock has to outlast the first reply and still open when the last request fails.
        setFault(OP, 'fail')
        ask()
        isLast = true
      }),
    )
    // Waiting for the flag stops right after the second request went out; passing a fixed time
    // could let it end before the lock is checked.
    await vi.waitFor(() => expect(isLast).toBe(true))
    expect(sending.isBusy).toBe(true)
    await pass(500)
    expect(sending.isBusy).toBe(false)
  })

  it('is free again when nothing was sent', () => {
    const sending = new Sending()
    sending.start(() => {})
    expect(sending.isBusy).toBe(false)
    // An error thrown before anything is sent has to reach the caller and still release the lock,
    // as no reply will come to do so.
    const broken = () => {
      throw new Error('broken')
    }
    expect(() => sending.start(broken)).toThrow('broken')
    expect(sending.isBusy).toBe(false)
  })
})
