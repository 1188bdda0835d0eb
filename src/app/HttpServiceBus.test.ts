import { createHash } from 'node:crypto'
import { afterEach, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import type { ConnectOptions } from './HttpServiceBus'
import { startTestApp } from './testing'

const { MEMORY_CACHE } = CACHE_CONSTANTS

afterEach(() => vi.unstubAllGlobals())

/** The app with a server that gives one answer to everything. */
function start(answer: unknown = {}) {
  const app = startTestApp()
  const server = vi.fn<typeof fetch>(async () => new Response(JSON.stringify(answer)))
  vi.stubGlobal('fetch', server)
  app.get('CacheServiceBus').getMemoryCache().set(MEMORY_CACHE.TOKEN_4_FULL_CHECK, 'T')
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
const codeOf = (text: string) => md5(`${md5(text)}@@T`)

it('signs the very text of a request', async () => {
  const { ask, server } = start()
  await ask({ params: { op: 'x', name: 'a b@c', hospitalID: null }, paramsWiper: ['loc'] })
  await ask({ type: 'POST', params: { op: 'x', list: [{ a: '1 2' }] } })
  // The start of the app asks for things of its own.
  const own = server.mock.calls.filter(([url]) => /\/APP\/a(\?|$)/.test(String(url)))
  const [[address], [, post]] = own
  const [, query, code] = /\?(.*)&HV_CHECK_SUFFIX=(.*)$/.exec(String(address))!
  expect(query).toContain('name=a+b@c&op=x')
  expect(query).not.toMatch(/loc=|hospitalID=/)
  expect(code).toBe(codeOf(query))

  const { HV_CHECK_SUFFIX, ...form } = Object.fromEntries(new URLSearchParams(String(post?.body)))
  expect(form.list).toBe('[{"a":"1 2"}]')
  const names = Object.keys(form).sort()
  expect(HV_CHECK_SUFFIX).toBe(codeOf(names.map((name) => `${name}=${form[name]}`).join('&')))
})

const KEPT = ['settled']
const PASSED = ['success', 'settled']
const FAILED = ['error', 'settled']
const HOME = 'home->MAIN_TAB'
const rush = { type: 'RUSHSTATUS', rushData: { status: 3 } }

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
    expect(popup?.spec.content ?? toast?.content).toBe(shown)
  },
)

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
