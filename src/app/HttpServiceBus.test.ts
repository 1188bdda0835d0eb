/*
 * Checks what `HttpServiceBus.connect` sends and what becomes of each kind of reply. `start`
 * builds a test app over a stubbed `fetch`, and its `ask` sends one request, lets the app run on
 * and returns the callbacks heard, in order. The tests compare that list with the app's state, its
 * popup or toast and its caches. They cover the queue for background requests, signatures,
 * refusals, replies that move the user elsewhere, callbacks that throw and the cache of answers.
 */
import { createHash } from 'node:crypto'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { LoadedRecord } from '@/common/LoadedRecord'
import { PagedRows } from '@/common/PagedRows'
import { noHospital } from '@/common/records'
import { askAfresh, BackgroundRequests, listOf } from '@/common/requests'
import { Sending } from '@/common/Sending'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import type { ConnectOptions } from './HttpServiceBus'
import { startTestApp } from './testing'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS

// Each `start` stubs the global `fetch`, which would otherwise stay in place for the next test.
afterEach(() => vi.unstubAllGlobals())

/**
 * The path must end after `a` or go on with a query, so a request for `hangs` is not matched and
 * stays without an answer.
 */
const isOwn = (address: unknown) => /\/APP\/a(\?|$)/.test(String(address))
const city = { CITY_NAME: '杭州市' }

/** The app with a server that answers the test's own requests; what the app asks for besides never comes. */
function start(answer: unknown = {}) {
  const app = startTestApp({ stored: { [STORAGE_CACHE.LAST_PROVINCE_CITY_INFO]: city } })
  // Each call needs a new `Response`, since a body can be read only once. Other requests neither
  // succeed nor fail, so their outcome cannot disturb what a test looks at.
  const server = vi.fn<typeof fetch>((address) =>
    isOwn(address) ? Promise.resolve(new Response(JSON.stringify(answer))) : new Promise(() => {}),
  )
  vi.stubGlobal('fetch', server)
  // Takes the place of the random check text that the start of the app draws, so that `codeOf` can
  // work out the same signature.
  app.get('CacheServiceBus').getMemoryCache().set(MEMORY_CACHE.TOKEN_4_FULL_CHECK, 'T')
  // Options come last and replace the recorders: a test that passes its own `onSuccess` no longer
  // finds "success" in the list, even when the callback has run.
  const ask = async (options: Partial<ConnectOptions> = {}) => {
    const heard: string[] = []
    app.get('HttpServiceBus').connect({
      url: 'a',
      showLoading: false,
      onSuccess: () => heard.push('success'),
      onError: () => heard.push('error'),
      onSettled: () => heard.push('settled'),
      ...options,
    })
    await app.pass()
    return heard
  }
  return { ...app, server, ask }
}

const md5 = (text: string) => createHash('md5').update(text).digest('hex')
/**
 * The digest of the text is joined with `@@` and the check text, here `T`, and digested again.
 */
const codeOf = (text: string) => md5(`${md5(text)}@@T`)

it('asks for what nobody waits for one after the other', async () => {
  const app = start()
  // Forgets the requests of the app's start; the stub goes on answering.
  app.server.mockClear()
  const background = new BackgroundRequests()
  const asked = () =>
    app.server.mock.calls.map(([address]) => /x=\w+/.exec(String(address))?.[0]).filter(Boolean)
  const ask = (url: string, x: number) =>
    background.add(() => app.get('HttpServiceBus').connect({ url, params: { x }, showLoading: false }))
  ask('a', 1)
  background.add(() => {})
  background.add(() => {
    throw new Error('has nothing to ask')
  })
  // The two entries before this one send nothing, one of them by throwing, and must not hold up
  // the queue. Request 2 goes out once 1 is answered, then 3, which never gets an answer, so 4 is
  // still waiting at the end.
  ask('a', 2)
  ask('hangs', 3)
  ask('a', 4)
  expect(asked()).toEqual(['x=1'])
  await app.pass(1000)
  expect(asked()).toEqual(['x=1', 'x=2', 'x=3'])
})

it('signs the very text of a request', async () => {
  const { ask, server } = start()
  // The null `hospitalID` and the wiped `loc` must be missing from the query. The space becomes
  // `+`, `@` stays as it is, and `name` comes before `op`.
  await ask({ params: { op: 'x', name: 'a b@c', hospitalID: null }, paramsWiper: ['loc'] })
  await ask({ type: 'POST', params: { op: 'x', list: [{ a: '1 2' }] } })
  const own = server.mock.calls.filter(([address]) => isOwn(address))
  const [[address], [, post]] = own
  const [, query, code] = /\?(.*)&HV_CHECK_SUFFIX=(.*)$/.exec(String(address))!
  expect(query).toContain('name=a+b@c&op=x')
  expect(query).not.toMatch(/loc=|hospitalID=/)
  // For a GET the signature covers the query exactly as it was sent, encoding included.
  expect(code).toBe(codeOf(query))

  const { HV_CHECK_SUFFIX, ...form } = Object.fromEntries(new URLSearchParams(String(post?.body)))
  expect(form.list).toBe('[{"a":"1 2"}]')
  const names = Object.keys(form).sort()
  // For a POST it covers the decoded values instead, as `name=value` pairs sorted by name and
  // joined with `&`.
  expect(HV_CHECK_SUFFIX).toBe(codeOf(names.map((name) => `${name}=${form[name]}`).join('&')))
})

const refusedTips = '暂时无法办理，请稍后再试'
// TOAST shows the reply's message, then the caller's `refusalText`, then a general text. ALERT
// shows a message only if the reply has both that and the alert type, and NOTHING stays silent.
// `onRefused` is called once in each row, in place of `onSuccess`.
it.each<[ConnectOptions['refusal'], object, toast: string | undefined, refusalText?: string]>([
  ['TOAST', { message: 'no' }, 'no', '获取失败'],
  ['TOAST', {}, '获取失败', '获取失败'],
  ['TOAST', {}, refusedTips],
  ['ALERT', { message: 'no' }, undefined],
  ['ALERT', { message: 'no', alertType: 'ALERT' }, 'no'],
  ['ALERT', { alertType: 'ALERT' }, undefined],
  ['NOTHING', { message: 'no', alertType: 'ALERT' }, undefined],
])('a refusal with %s of %o shows %s', async (refusal, reply, toast, refusalText) => {
  const { ask, get } = start({ success: false, ...reply })
  // Clears whatever the start may have shown, so that an undefined `toast` in a row really means
  // that the refusal showed nothing.
  get('Overlays').toast = null
  const onRefused = vi.fn()
  expect(await ask({ refusal, refusalText, onRefused })).toEqual(['settled'])
  expect([onRefused.mock.calls.length, get('Overlays').toast?.content]).toEqual([1, toast])
  expect(await start({ success: true }).ask({ refusal })).toEqual(['success', 'settled'])
})

/**
 * The reply is dealt with before it reaches the caller, who hears neither success nor error, only
 * that the request is over.
 */
const KEPT = ['settled']
const PASSED = ['success', 'settled']
const FAILED = ['error', 'settled']
const HOME = 'home->MAIN_TAB'
const rush = { type: 'RUSHSTATUS', rushData: { status: 3 } }

// Without a `refusal` option, a plain `success: false` still reaches `onSuccess`. Rows with
// several marks fix the precedence: `next: false` wins over a closed hospital, and a grabbed slot
// over the log-off text. A mark such as LOCKEDUSER counts only in a reply that failed, for which
// `0` is enough.
it.each<[string, object, string[], state: string, shown?: string]>([
  ['a good reply with a marked record', { success: true, data: { type: 'LOCKEDUSER' } }, PASSED, HOME],
  ['"false" as text', { success: 'false', next: false }, PASSED, HOME],
  ['a plain refusal', { success: false, message: 'no' }, PASSED, HOME],
  [
    'the end of the road before a closed hospital',
    { success: false, next: false, message: 'stop', data: { type: 'CLOSEHOS', message: 'closed' } },
    KEPT,
    HOME,
    'stop',
  ],
  [
    'a closed hospital',
    { success: false, data: { type: 'CLOSEHOS', message: 'closed' } },
    FAILED,
    'hospital_selector',
    'closed',
  ],
  ['a locked user', { success: 0, data: { type: 'LOCKEDUSER', message: 'locked' } }, KEPT, 'login', 'locked'],
  [
    'a forced upgrade',
    { success: false, data: { type: 'VERSIONUP', message: 'https://h.test/' } },
    KEPT,
    'upgrade',
  ],
  [
    'an upgrade of groups on the home tab',
    { success: false, resultCode: '0000503', data: { type: 'SC_VERSIONUP' } },
    PASSED,
    HOME,
  ],
  [
    'a grabbed slot before a log-off',
    { success: false, resultCode: '0000502', message: 'off', data: rush },
    KEPT,
    HOME,
    '恭喜您抢号成功，请按时就医！',
  ],
  ['a log-off', { success: false, resultCode: '0000502', message: 'off' }, KEPT, HOME, 'off'],
])(
  'tells the caller of %s what is for them, and always that it is over',
  async (_, reply, heard, state, shown) => {
    const app = start(reply)
    expect(await app.ask()).toEqual(heard)
    expect(app.router.name).toBe(state)
    const { popup, toast } = app.get('Overlays')
    // A popup's text is taken before a toast's, so a row does not tell which of the two has shown
    // it.
    expect(popup?.spec.content ?? toast?.content).toBe(shown)
  },
)

describe('a closed hospital', () => {
  const closed = { success: false, data: { type: 'CLOSEHOS', message: 'closed' } }
  const choose = (app: ReturnType<typeof start>, id: string) =>
    app
      .get('CacheServiceBus')
      .getStorageCache()
      .set(STORAGE_CACHE.HOSPITAL_INFO, { ...noHospital(), id })

  // An id counts as a number, a text or the result of a function, under several spellings and
  // inside a record or JSON text; null names no hospital. With hospital 1 chosen, naming 2 leaves
  // the choice alone, while naming 1 or none clears it and opens the selector.
  it.each<[string, ConnectOptions['params'], left: string]>([
    ['none', { op: 'x' }, ''],
    ['the current one', { HOSPITAL_ID: 1, hospitalId: () => '1' }, ''],
    ['another one', { hospitalId: '2' }, '1'],
    ['another one in a record', { postdata: { HOSPITAL_ID: '2' } }, '1'],
    ['another one in a text', { postData: JSON.stringify([{ HOSPITAL_ID: 2 }]), hospitalID: null }, '1'],
  ])('is left if it is the current one, when a request names %s', async (_, params, left) => {
    const app = start(closed)
    choose(app, '1')
    expect(await app.ask({ params })).toEqual(FAILED)
    expect([app.get('Current').hospital.id, app.router.name, app.get('Overlays').toast?.content]).toEqual([
      left,
      left ? HOME : 'hospital_selector',
      'closed',
    ])
  })

  it('is not the one that was chosen while its answer was on its way', async () => {
    const app = start(closed)
    choose(app, '1')
    // Not awaited yet: the request leaves while hospital 1 is current, and the choice changes
    // before the reply is handled. The reply must be held against the hospital of the time of
    // asking.
    const asked = app.ask()
    choose(app, '2')
    await asked
    expect([app.get('Current').hospital.id, app.router.name]).toEqual(['2', HOME])
  })
})

// Both answers end the login and differ only in where they lead. Closing the popup without an
// answer, as `undefined`, leaves the user logged in.
it.each([
  [true, 'login', false],
  [false, HOME, false],
  [undefined, HOME, true],
])('a log-off that is answered with %s leads to %s', async (answer, state, isLoggedIn) => {
  const app = start({ success: false, resultCode: '0000502' })
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(MEMORY_CACHE.IS_LOGIN, true)
  await app.ask()
  app.get('Overlays').closePopup(answer)
  expect([app.router.name, memory.get(MEMORY_CACHE.IS_LOGIN)]).toEqual([state, isLoggedIn])
})

describe('an answer that the asking screen fails on', () => {
  const onSuccess = () => {
    throw new Error('no list')
  }
  // The `void` matters: vitest runs a function returned from `beforeEach` as a clean-up, and a
  // mock is a function.
  beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
  afterEach(() => void vi.restoreAllMocks())

  it('is no failure of what was asked for, and keeps nobody waiting', async () => {
    const app = start({ success: true, data: {} })
    // With `autoHideLoading: false` the spinner is left to the caller, whose callback has thrown,
    // so it must be removed all the same. `onError` stays silent, because the request itself
    // succeeded.
    expect(await app.ask({ onSuccess, showLoading: true, autoHideLoading: false })).toEqual(['settled'])
    expect(app.get('Overlays')).toMatchObject({
      spinner: null,
      toast: { content: '暂时无法显示结果，请稍后再查看' },
    })
    expect(console.error).toHaveBeenCalledWith(new Error('no list'))
  })

  it('has failed, too, where it holds no list', async () => {
    const app = start({ success: true, data: { a: 1 } })
    const onError = vi.fn()
    // Unlike the plain error above, the one that `listOf` throws for data without a list does
    // reach `onError`.
    await app.ask({ onSuccess: ({ data }) => void listOf(data as never), onError })
    expect(onError).toHaveBeenCalledExactlyOnceWith('RESPONSE_SYNTAX_ERROR')
  })

  it('is said to who has tapped a button', async () => {
    const app = start({ success: true, data: null })
    new Sending().start(() => void app.ask({ onSuccess, showLoading: true }))
    await app.pass()
    expect(app.get('Overlays').toast?.content).toBe('暂时无法显示结果，请稍后再查看')
  })

  it('leads to where the result of a booking can be seen', async () => {
    const app = start({ success: true, data: {} })
    // Given `seeResult`, the app moves to that screen and the toast points there instead of asking
    // the user to look again later.
    await app.ask({ onSuccess, seeResult: () => app.router.go('health->MAIN_TAB') })
    expect(app.router.name).toBe('health->MAIN_TAB')
    expect(app.get('Overlays').toast?.content).toBe('请在此查看办理结果')
  })

  it('ends the waiting of lists and records, which can then be loaded again', async () => {
    const app = start({ success: true, data: {} })
    const ask = () => void app.ask({ onSuccess })
    // The record is given no load call here, while the list needs one. Neither gets a callback
    // from this request, yet both must end as failed.
    const record = new LoadedRecord('everybody', ask)
    const list = new PagedRows('everybody', ask)
    list.load()
    await app.pass()
    expect(record.status).toMatchObject({ state: 'failed', retry: expect.any(Function) })
    expect(list).toMatchObject({ isLoading: false, problem: { state: 'failed' } })
  })
})

// Two equal requests are made, so 2 means that the answer was not kept and 1 that the second came
// from the cache. A time beside null data says nothing, but an empty list or a total of 0 does.
it.each<[string, unknown, asked: number]>([
  ['nothing', '', 2],
  ['null', null, 2],
  ['an empty record', {}, 2],
  ['a success without data', { success: true, time: '2026-01-01 08:00:00', data: null }, 2],
  ['a refusal', { success: 'false', data: [1] }, 2],
  ['an empty list', [], 1],
  ['a reply of another server', { code: 1 }, 1],
  ['a success with an empty list', { success: true, data: [] }, 1],
  ['a success with fields of its own', { success: true, total: 0 }, 1],
])('keeps only what says something for the next time: %s', async (_, answer, asked) => {
  const app = start(answer)
  await app.pass()
  const isAsked = ([url]: unknown[]) => /\/APP\/a\?/.test(String(url))
  const cache = { by: 'ONCE' } as const
  await app.ask({ cache })
  await app.ask({ cache })
  expect(app.server.mock.calls.filter(isAsked)).toHaveLength(asked)
  // Who asks once more wants the server to answer.
  askAfresh(() => void app.ask({ cache }))
  await app.pass()
  // Exactly one more than before, even for a kept answer: an empty list goes from 1 to 2.
  expect(app.server.mock.calls.filter(isAsked)).toHaveLength(asked + 1)
})

it('leaves nothing of a locked user, and leads home from the login', async () => {
  const app = start({ success: false, data: { type: 'LOCKEDUSER', message: 'locked' } })
  const caches = app.get('CacheServiceBus')
  const [memory, storage] = [caches.getMemoryCache(), caches.getStorageCache()]
  // Moves away from home first, so that `backToHome` is seen to lead home and not back to the
  // screen before the login.
  app.router.go('schedule')
  memory.set(MEMORY_CACHE.IS_LOGIN, true)
  memory.set(MEMORY_CACHE.CURRENT_USER_RECORD, { USER_ID: '1' })
  storage.set(STORAGE_CACHE.PWD, 'secret')
  await app.ask()
  expect(app.router.name).toBe('login')
  expect(memory.get(MEMORY_CACHE.IS_LOGIN)).toBe(false)
  expect(memory.get(MEMORY_CACHE.CURRENT_USER_RECORD)).toBeNull()
  expect(storage.get(STORAGE_CACHE.PWD)).toBe('')
  app.get('LoginService').backToHome()
  expect(app.router.name).toBe(HOME)
})
