/*
 * Runs the monitoring agent against a demo back end and checks what arrives there: errors, clicks,
 * page views and the trail of routes. Every test starts from an empty store, a fixed clock and a
 * configuration that switches the agent on. Agents put themselves on the window and listen to page
 * events, so the tests provoke them from outside and let fake time pass before looking at
 * `arrivals`. The last group uses everything at once under one trouble after another, and demands
 * only that no error escapes.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { installDemo } from '@demo/core/in_process'
import { operation, setFault } from '@demo/core/operations'
import { arrivals } from '@demo/operations/monitor'
import { aesEncrypt } from '@/vumo_framework/cipher'
import { FrontEndMonitor } from './FrontEndMonitor'

/**
 * Exactly 32 word characters, as the check of application codes requires.
 */
const APP = '7f3c9a2e5b8d1f4a6c0e9b2d5f8a1c3e'

let undo: (() => void)[]
let requests: ReturnType<typeof vi.fn<typeof fetch>>

beforeEach(() => {
  // The limits on repeats and the delayed posts hang on time, so the clock moves only when a test
  // moves it.
  vi.useFakeTimers({ now: 1_700_000_000_000 })
  undo = [installDemo()]
  // Wraps the fetch that is in place once the demo is installed: requests are recorded and still
  // answered.
  requests = vi.fn(globalThis.fetch)
  globalThis.fetch = requests
  // The default; a test that needs other settings calls this again before it starts an agent.
  configure({ active: '1' })
  // Agents live as long as their page, so the tests have to end them.
  for (const target of [window, document] as EventTarget[]) {
    const add = target.addEventListener.bind(target)
    vi.spyOn(target, 'addEventListener').mockImplementation((type, listener) => {
      add(type, listener)
      undo.push(() => target.removeEventListener(type, listener))
    })
  }
})

afterEach(() => {
  undo.forEach((step) => step())
  vi.restoreAllMocks()
  vi.useRealTimers()
  // A trail left in the store would be posted by the first agent of the next test.
  localStorage.clear()
  document.body.innerHTML = ''
  history.replaceState(null, '', '/')
})

/**
 * Only `active` travels as a field of its own. All other settings go as one JSON text, which the
 * agent has to parse.
 */
function configure({ active, ...params }: Record<string, unknown>) {
  operation('config/qureyConfig.next', '', () => ({ active, configParams: JSON.stringify(params) }))
}
/**
 * The asynchronous form also lets promises run between timers, which a request and its reply need.
 */
const settle = (time = 1) => vi.advanceTimersByTimeAsync(time)
/**
 * Returns after 300 ms, when the configuration has had time to arrive. Tests about the moments
 * before that construct the agent themselves.
 */
async function start(appId = APP) {
  new FrontEndMonitor(appId, '2.4.70')
  await settle(300)
  return { oculark: window.oculark!, trailo: window.trailo! }
}
/** What arrived of one kind, oldest first. */
const arrived = (kind: string) =>
  arrivals.value
    .filter((one) => one.kind === kind)
    .map((one) => one.topic)
    .reverse()
const messages = () => arrived('错误').map((topic) => topic.msg)
/**
 * One inner list per post, so the expected values show how the records were batched. Clicks are
 * named by their anchor, routes by their path.
 */
const records = (kind: string) =>
  arrived(kind).map(({ record }) =>
    (record as Record<string, unknown>[]).map((one) => one.anchorId ?? one.route),
  )
const keptRoutes = () =>
  JSON.parse(localStorage.getItem('behaviorRecord') ?? '[]').map((one: { route: string }) => one.route)
const uncaught = (error: unknown, message = `Uncaught ${error}`) =>
  window.dispatchEvent(new ErrorEvent('error', { message, error, lineno: 7, colno: 9 }))

describe('errors', () => {
  it('reports each way an error can come', async () => {
    const { oculark } = await start()
    uncaught(new RangeError('a'))
    oculark.handleError(new TypeError('b'))
    oculark.customError('c')
    // Carries no error object and must leave no report: the list below has to have exactly three
    // entries.
    uncaught(null, 'Script error.')
    await settle()
    expect(arrived('错误')).toMatchObject([
      { msg: 'a', type: 'RangeError', rowNum: 7, colNum: 9, appId: APP, appVersion: '2.4.70', prodEnv: '0' },
      { msg: 'b', type: 'TypeError', rowNum: 0 },
      { msg: 'c', type: 'CustomError' },
    ])
    // The caller comes first, not the agent.
    expect(String(arrived('错误')[2].stack).split('\n')[1]).toContain('FrontEndMonitor.test.ts')
  })

  it('drops a message that repeats within 3 s', async () => {
    const { oculark } = await start()
    // Only the message just before counts. Of A, A, B, A the second A is dropped, while the last
    // one passes because B came between.
    for (const message of ['A', 'A', 'B', 'A']) oculark.handleError(new Error(message))
    await settle(2000)
    // Still within 3 s of the last reported A, so it is dropped. It does not start the time anew,
    // as the A one second later goes through.
    oculark.handleError(new Error('A'))
    await settle(1000)
    oculark.handleError(new Error('A'))
    await settle()
    expect(messages()).toEqual(['A', 'B', 'A', 'A'])
  })

  it('reports before the configuration has come, and nothing once it switches the agent off', async () => {
    configure({ active: '0' })
    // Not awaited, so the configuration is still on its way when the first error comes.
    new FrontEndMonitor(APP)
    window.oculark!.handleError(new Error('early'))
    await settle()
    window.oculark!.handleError(new Error('late'))
    uncaught(new Error('later'))
    await settle()
    expect(messages()).toEqual(['early'])
  })

  it('adds the last 20 console lines and the asked-for values, but no secrets', async () => {
    vi.spyOn(console, 'log').mockImplementation(() => {})
    history.replaceState(null, '', '/?openid=SECRET&a=1')
    const keep = (key: string, value: unknown) =>
      localStorage.setItem(key, JSON.stringify({ value, timestamp: 1 }))
    keep('_app1', aesEncrypt('13812345678'))
    keep('_app2', aesEncrypt('SECRET'))
    keep('yxLoginInfo', { yxToken: 'SECRET' })
    keep('hospitalInfo', { id: '1001' })
    // Here `active` is a number, elsewhere a text; both have to switch the agent on.
    configure({
      active: 1,
      console: '1',
      phoneKey: '_app1.value',
      storageKey: ['_app1', '_app2', 'yxLoginInfo', 'hospitalInfo'],
      windowKey: ['localStorage', 'localStorage._app2', 'big', 'none.at.all'],
    })
    // The wrapping adds 11 characters to the 1000, which takes the JSON text past the limit of
    // 1000.
    Object.assign(window, { big: { text: 'x'.repeat(1000) } })
    const { oculark } = await start()
    for (let i = 1; i <= 21; i++) console.log('line', i)
    oculark.handleError(new Error('a'))
    await settle()
    const [topic] = arrived('错误')
    const lines = JSON.parse(topic.console as string)
    expect([lines.length, lines[0]]).toEqual([20, { type: 'console', level: 'log', message: 'line 2' }])
    expect(topic.phoneNumber).toBe('13812345678')
    expect(topic.currentUrl).toContain('?openid=***&a=1')
    expect(JSON.parse(topic.storage as string)).toEqual([
      { key: 'hospitalInfo', value: '{"value":{"id":"1001"},"timestamp":1}' },
    ])
    // Skips the entry for the whole `localStorage`; its content is covered by the search for
    // secrets below. The path to `_app2` has no entry at all.
    expect(JSON.parse(topic.windowParam as string).slice(1)).toEqual([
      { key: 'big', value: '该属性值过长' },
      { key: 'none.at.all', value: null },
    ])
    expect(JSON.stringify(topic)).not.toContain('SECRET')
    // The encrypted form must not leave the page either.
    expect(JSON.stringify(topic)).not.toContain(aesEncrypt('SECRET'))
  })

  // The first key holds a genuine encrypted number, so it is the key itself that is refused. The
  // second holds a login name, which does not look like a phone number.
  it.each(['_app2.value', 'name'])('sends no phone number from %s', async (phoneKey) => {
    localStorage.setItem('_app2', JSON.stringify({ value: aesEncrypt('13812345678') }))
    localStorage.setItem('name', 'zhang_san_1')
    configure({ active: '1', phoneKey })
    const { oculark } = await start()
    oculark.handleError(new Error('a'))
    await settle()
    expect(arrived('错误')[0].phoneNumber).toBeNull()
  })
})

describe('clicks and the trail', () => {
  const click = async (selector: string) => {
    document
      .querySelector(selector)!
      .dispatchEvent(new MouseEvent('click', { bubbles: true, composed: true }))
    await settle(150)
  }

  it('counts clicks on marked elements, five at a time or at once', async () => {
    document.body.innerHTML = `<p _vumo_id="a"><b>a</b></p><i>-</i><p _vumo_id="now" _vumo_delay="false">b</p>`
    const { trailo } = await start()
    await click('b')
    await click('b') // too soon after the last one
    await click('i')
    // One click has been counted by now, but it waits for a fuller batch.
    expect(records('点击')).toEqual([])
    // Marked as not to be delayed, this click goes out at once and takes the waiting one along.
    await click('[_vumo_id=now]')
    for (const id of [1, 2, 3, 4, 5]) trailo.customRecord({ id, delay: true })
    // Not a record, so it must neither fail nor appear in a batch.
    trailo.customRecord('text' as never)
    await settle()
    expect(records('点击')).toEqual([
      ['a', 'now'],
      [1, 2, 3, 4, 5],
    ])
    // The records were made just before the clock moved on by 1 ms.
    expect(arrived('点击')[1].record).toContainEqual({ anchorId: 5, time: Date.now() - 1 })
  })

  it('posts what is left when the page closes, without holding it up', async () => {
    const { trailo } = await start()
    trailo.routeRecord('/home')
    trailo.customRecord({ id: 'a', delay: true })
    window.dispatchEvent(new Event('beforeunload'))
    // Both events come when a page closes; what is left may be posted only once.
    window.dispatchEvent(new Event('pagehide'))
    await settle()
    expect(records('点击')).toEqual([['a']])
    // The custom record appears twice on purpose: as a click and as a step of the trail.
    expect(records('行为')).toEqual([['/home', 'a']])
    // With `keepalive` the browser finishes a request even after its page has gone.
    expect(requests.mock.calls.slice(-2).map(([, init]) => init?.keepalive)).toEqual([true, true])
    expect(localStorage.getItem('behaviorRecord')).toBeNull()
  })

  it('keeps the trail on the device until the back end has it', async () => {
    setFault('behavior/record.next', 'fail')
    const first = await start()
    first.trailo.routeRecord('/first')
    window.dispatchEvent(new Event('pagehide'))
    await settle()
    expect(keptRoutes()).toEqual(['/first'])

    // This start finds the kept trail but cannot deliver it. It has to stay, and stay single.
    await start()
    expect(keptRoutes()).toEqual(['/first'])

    setFault('behavior/record.next', null)
    new FrontEndMonitor(APP)
    // The synchronous form runs timers but no promises, so the old trail is under way and
    // unanswered when the next route is recorded. Only what was posted may then leave the store.
    vi.advanceTimersByTime(1)
    window.trailo!.routeRecord('/meanwhile')
    await settle()
    expect(records('行为')).toEqual([['/first']])
    expect(keptRoutes()).toEqual(['/meanwhile'])
  })

  it('leaves the trail of an agent that is switched off for the next start', async () => {
    configure({ active: '0' })
    const { trailo } = await start()
    trailo.routeRecord('/home')
    window.dispatchEvent(new Event('pagehide'))
    await settle()
    expect(records('行为')).toEqual([])
    // Switched off means not posted; the route is still kept on the device.
    expect(keptRoutes()).toEqual(['/home'])
  })

  it('posts a long trail before the device would drop its beginning', async () => {
    const { trailo } = await start()
    // All in one go, with no time for a post in between. The first 500 go out together and the
    // last one stays behind.
    for (let i = 0; i < 501; i++) trailo.routeRecord(`/${i}`)
    await settle()
    expect(records('行为').map((routes) => [routes.length, routes[0]])).toEqual([[500, '/0']])
    expect(keptRoutes()).toEqual(['/500'])
  })

  it('does not fill the store of a page whose back end is gone', async () => {
    setFault('*', 'fail')
    const { trailo } = await start()
    for (let i = 0; i < 600; i++) trailo.routeRecord(`/${i}`)
    // Of the 600 routes none can be delivered, so the oldest 100 make room for the newest.
    expect(keptRoutes()).toHaveLength(500)
    expect(keptRoutes()[499]).toBe('/599')
  })
})

describe('starting', () => {
  it('records the page view with the launch parameter', async () => {
    // The value ends at the hyphen, which is not among the accepted characters, and "%20" is
    // passed on as it stands.
    history.replaceState(null, '', '/?aps=ab%20c.d-e#/home')
    await start()
    expect(requests.mock.calls[1][0]).toMatch(
      new RegExp(`pvCounter/record.next\\?appId=${APP}&aps=ab%20c.d$`),
    )
  })

  it('asks for no configuration with a bad application code', async () => {
    const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
    await start('7f3c-9a2e')
    // The page view is still recorded; it is the only request made.
    expect(requests.mock.calls.map(([url]) => url)).toEqual([
      expect.stringContaining('record.next?appId=7f3c-9a2e'),
    ])
    expect(complaint).toHaveBeenCalledWith('前端监控初始化失败，appId不合法')
  })
})

describe('a page in trouble', () => {
  // Touches each entry point once, partly with values that resist conversion: an object without a
  // prototype cannot become a string, and a symbol cannot be joined to one.
  const useAll = async () => {
    document.body.innerHTML = '<p _vumo_id="a"></p>'
    const { oculark, trailo } = await start()
    oculark.handleError(new Error('a'))
    oculark.handleError(Object.create(null))
    oculark.customError(Symbol('a') as never)
    uncaught(new Error('b'))
    document.querySelector('p')!.click()
    trailo.routeRecord('/home')
    trailo.customRecord({ id: 'a', delay: false })
    console.log(Object.create(null))
    window.dispatchEvent(new Event('pagehide'))
    // Long enough for delayed work to run, so that an error thrown in it would surface within the
    // test.
    await settle(5000)
  }
  const throws = () => {
    throw new Error('trouble')
  }

  // An error that escapes, be it in a timer or a promise, fails the test run.
  it.each<[string, () => void]>([
    ['no network', () => requests.mockImplementation(throws)],
    ['no back end', () => setFault('*', 'fail')],
    ['a back end that never answers', () => setFault('*', 'hang')],
    ['rubbish as reply', () => setFault('*', 'rubbish')],
    ['no configuration', () => operation('config/qureyConfig.next', '', () => null)],
    [
      'rubbish as configuration',
      () =>
        configure({ active: '1', console: '1', phoneKey: 7, storageKey: 'x', windowKey: [null, {}, '..'] }),
    ],
    ['a full store', () => vi.spyOn(Storage.prototype, 'setItem').mockImplementation(throws)],
    ['a closed store', () => vi.spyOn(Storage.prototype, 'getItem').mockImplementation(throws)],
    ['a throwing console', () => vi.spyOn(console, 'error').mockImplementation(throws)],
  ])('%s', async (_, trouble) => {
    // Silenced before the trouble is set, as one of the cases puts a throwing console in place of
    // this one.
    vi.spyOn(console, 'error').mockImplementation(() => {})
    vi.spyOn(console, 'log').mockImplementation(() => {})
    // Set before an agent exists, so that starting has to survive it too.
    trouble()
    await expect(useAll()).resolves.toBeUndefined()
  })
})
