import { afterEach, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { OnDone, OnFail } from '@/screen_framework/plugins'

type Request = { function: string; params?: unknown }

/** A phone whose plugin answers with what `answers` has for an operation: a failure when it is a number. */
function startPhone(answers: Record<string, unknown> = {}) {
  const asked: Request[] = []
  vi.stubGlobal('device', { platform: 'Android' })
  vi.stubGlobal('NeteaseIMPlugin', {
    imMethod(onDone: OnDone, onFail: OnFail, request: Request) {
      asked.push(request)
      const answer = answers[request.function]
      if (typeof answer === 'number') onFail(answer)
      else if (answer) onDone(answer)
    },
  })
  const app = startTestApp({ stored: { yxLoginInfo: { yxUser: 'hvpa1' } } })
  const events = app.get('IMEventService')
  const states = vi.spyOn(events, 'onConnectStateListener')
  const lists = vi.spyOn(events, 'receiveSession')
  return { app, asked, states, lists, dispatch: app.get('IMDispatch') }
}
afterEach(() => vi.unstubAllGlobals())

it('hands everything to the plugin as it is, texts with the version of the app', () => {
  const { asked, dispatch } = startPhone()
  dispatch.sendTextMessage({ type: 'text', to: 'hvdr1', scene: 0, content: '您好' })
  dispatch.clearUnreadCount('66001', 1)
  dispatch.markMsgRead({ type: 'text', id: 'a' })
  expect(asked).toEqual([
    {
      function: 'sendTextMessage',
      params: { type: 'text', to: 'hvdr1', scene: 0, content: '您好', remoteExtension: { ver: '0.0' } },
    },
    { function: 'clearUnreadCount', params: { to: '66001', scene: 1 } },
  ])
})

it('takes in the chats after every login, even when there are none', () => {
  const { states, lists, dispatch } = startPhone({ loginNIM: 'ok', queryRecentContacts: [] })
  dispatch.loginNIM('key', 'hvpa1', 'token')
  expect(states.mock.calls).toEqual([[6]])
  expect(lists.mock.calls).toEqual([[[]]])
})

it.each([
  [415, [[2]]],
  [302, [[11]]],
  [500, []],
])('a login that fails with %s says so of the connection: %s', (code, expected) => {
  const { states, dispatch } = startPhone({ loginNIM: code })
  dispatch.loginNIM('key', 'hvpa1', 'token')
  expect(states.mock.calls).toEqual(expected)
})

it('tells nobody what the service answers to somebody who has logged off', () => {
  let answer: OnDone = () => {}
  const { app, dispatch } = startPhone()
  vi.stubGlobal('NeteaseIMPlugin', { imMethod: (onDone: OnDone) => (answer = onDone) })
  const { MEMORY_CACHE } = CACHE_CONSTANTS
  const logIn = (USER_ID: string) =>
    app.get('CacheServiceBus').getMemoryCache().set(MEMORY_CACHE.CURRENT_USER_RECORD, { USER_ID })
  const heard = vi.fn()
  logIn('1')
  dispatch.revokeMessage({ type: 'text', id: 'a' }, heard)
  answer(null)
  expect(heard).toHaveBeenCalledOnce()
  dispatch.revokeMessage({ type: 'text', id: 'b' }, heard)
  logIn('2')
  answer(null)
  expect(heard).toHaveBeenCalledOnce()
})

const said = { type: 'text', id: 'a', content: '您好', scene: 0 } as const

it.each([
  ['a list', [said], [said]],
  ['a list as its text', JSON.stringify([said]), [said]],
  ['none', null, []],
  ['a list with gaps and strangers', [null, 'x', 5, {}, said], [said]],
  ['a record', { msgs: [said] }, 'failed'],
  ['a broken text', '[{', 'failed'],
  ['a list of which nothing can be read', [null, {}], 'failed'],
])('reads the history when the phone answers with %s', (_, answer, expected) => {
  let heard: unknown
  const { dispatch } = startPhone()
  vi.stubGlobal('NeteaseIMPlugin', { imMethod: (onDone: OnDone) => onDone(answer) })
  dispatch.getMessageList(
    { to: 'hvdr1', scene: 0 },
    5,
    undefined,
    (messages) => (heard = messages),
    () => (heard = 'failed'),
  )
  expect(heard).toEqual(expected)
})

it('leaves out of a message what can’t be what it should', () => {
  const { app, dispatch } = startPhone({
    queryRecentContacts: [
      { id: 66001, scene: '1', unreadCount: '2', lastMsg: { type: 'custom', attach: 'no JSON', id: 'b' } },
      { id: 'hvdr1', lastMsg: { type: 'image', attach: '{"url":"https://a/b","w":"x"}', content: {} } },
      { id: null },
    ],
  })
  const heard = vi.fn()
  dispatch.queryRecentContacts(heard)
  const [[[group, doctor, ...others]]] = heard.mock.calls
  expect(group).toEqual({ id: '66001', scene: 1, unreadCount: 2, lastMsg: { type: 'custom', id: 'b' } })
  expect(doctor).toEqual({
    ...{ id: 'hvdr1', scene: 0 },
    lastMsg: { type: 'image', attach: { url: 'https://a/b' } },
  })
  expect(others).toEqual([])

  const events = app.get('IMEventService')
  const shown: unknown[] = []
  app
    .get('VumoBroadcastService')
    .doRegister(app.get('AppScope'), 'receiveMsg', (message) => shown.push(message))
  const attach = { type: 3, accounts: 'hvpa1', users: [null, { account: 'hvpa2', nick: 5 }], team: null }
  for (const told of [null, 'x', {}, JSON.stringify(said), { type: 'notification', attach }])
    events.receiveMsg(told as never)
  expect(shown).toEqual([
    said,
    { type: 'notification', attach: { type: 3, users: [{ account: 'hvpa2', nick: '5' }] } },
  ])
})
