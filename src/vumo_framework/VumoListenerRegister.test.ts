/*
 * Checks through a running test app when the handlers of a screen run. Each log line holds the
 * number of the built screen, the event and the other state, so it shows whether a screen was kept
 * or built anew.
 */
import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { ListenerRecord, When } from './VumoListenerRegister'

/** Starts the app; each registration screen registers these handlers while it is built, and they write a log. */
function start(handlers: Pick<ListenerRecord, 'when' | 'direction'>[]) {
  const app = startTestApp()
  const log: string[] = []
  let built = 0
  app.router.onView(({ name, state }) => {
    // LOADED comes once per built view, so each screen registers its own handlers and gets its own
    // number.
    if (name !== 'LOADED' || state !== 'regist_user') return
    const screen = ++built
    for (const handler of handlers)
      app.get('VumoListenerRegister').regist<When>({
        ...handler,
        focus: state,
        action: (record) => {
          const { from, to } = record as { from?: string; to?: string }
          log.push(`${screen} ${handler.when} ${from ?? to}`)
        },
      })
  })
  // Emptying the log on reading leaves only what happened since the last look.
  return { ...app, newLog: () => log.splice(0) }
}

it('runs enter handlers by the way the screen is entered', async () => {
  const app = start([
    { when: 'BEFORE_ENTER' },
    { when: 'ENTER', direction: 'back' },
    { when: 'AFTER_ENTER', direction: 'both' },
    { when: 'LEAVE' },
  ])
  await app.go('login')
  await app.go('regist_user')
  expect(app.newLog()).toEqual(['1 BEFORE_ENTER login', '1 AFTER_ENTER login'])
  await app.go('find_password')
  expect(app.newLog()).toEqual(['1 LEAVE find_password'])
  app.router.back()
  await app.pass()
  // The number is still 1, so the screen was kept. BEFORE_ENTER has no direction and therefore
  // stays silent on the way back.
  expect(app.newLog()).toEqual(['1 ENTER login', '1 AFTER_ENTER login'])
})

it('keeps the handlers of each screen when a state lies in the history twice', async () => {
  const app = start([{ when: 'BEFORE_LEAVE' }, { when: 'LEAVE' }])
  await app.go('regist_user')
  await app.go('regist_user', { second: true })
  app.newLog()
  app.router.back()
  app.router.back()
  // Both views share a state name, yet each back step runs the handlers of the view being left:
  // first screen 2, then screen 1.
  expect(app.newLog()).toEqual([
    '2 BEFORE_LEAVE regist_user',
    '2 LEAVE regist_user',
    '1 BEFORE_LEAVE home->MAIN_TAB',
    '1 LEAVE home->MAIN_TAB',
  ])
})
