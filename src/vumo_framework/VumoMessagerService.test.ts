/*
 * Drives the transport with a stubbed `fetch` and fake timers, so that replies, cache ages and
 * timeouts are stepped by hand. `send` starts a request and hands back its callback spies;
 * `answerTo` also flushes it and returns the number in the reply. The default reply carries a
 * counter that starts again with every test: a repeated number means a stored reply, a higher one
 * means the server was asked. Message service and overlays are real, so spinner and toast are read
 * from `overlays`.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { Overlays } from '@/screen_framework/overlays'
import { VumoI18nService } from './VumoI18nService'
import { VumoMessageService } from './VumoMessageService'
import { VumoMessagerService, type CacheRule, type SendConfig } from './VumoMessagerService'
import { VumoUtilsService } from './VumoUtilsService'

const SERVER = 'https://h.test/APP/'
const server = vi.fn<typeof fetch>()
/**
 * Moves the fake clock and lets waiting promises run; with 0 it only settles what is due already.
 */
const pass = (time = 0) => vi.advanceTimersByTimeAsync(time)
let overlays: Overlays
let messager: VumoMessagerService

beforeEach(() => {
  vi.useFakeTimers()
  let count = 0
  server.mockReset()
  // A body can be read only once, so each call needs a Response of its own.
  server.mockImplementation(async () => new Response(JSON.stringify({ count: ++count })))
  vi.stubGlobal('fetch', server)
  overlays = new Overlays()
  const [utils, i18n] = [new VumoUtilsService(), new VumoI18nService()]
  messager = new VumoMessagerService(new VumoMessageService(overlays, i18n, utils, () => ({})), utils, i18n)
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const send = (config: Partial<SendConfig>) => {
  const [onSuccess, onError] = [vi.fn(), vi.fn()]
  // `config` comes last: a test that brings its own `onSuccess` replaces the spy returned here.
  messager.send({ url: SERVER, responseType: 'json', onSuccess, onError, ...config })
  return { onSuccess, onError }
}
const answerTo = async (config: Partial<SendConfig>) => {
  const { onSuccess } = send(config)
  await pass()
  return (onSuccess.mock.calls[0]?.[0] as { count: number }).count
}

it('sends names sorted, in the address or as a form', async () => {
  const params = { b: 'x y', a: () => 1 }
  // Each pair of slashes becomes one, so `b///c` ends as `b//c`; the pair after the scheme is
  // restored afterwards.
  send({ url: 'https://h.test//a//b///c', type: 'GET', params })
  // `onBefore` runs when the function in `params` has given its value but before the form is
  // encoded, so `code` still gets into the body.
  send({ params, onBefore: (request) => (request.data = { ...request.data, code: 7 }) })
  send({})
  await pass()
  expect(server.mock.calls.map(([url, init]) => [url, init?.body])).toEqual([
    ['https://h.test/a/b//c?a=1&b=x+y', undefined],
    [SERVER, 'a=1&b=x+y&code=7'],
    [SERVER, ''],
  ])
})

it('leaves no gap in a list of records, and every number in its place', async () => {
  // Nulls go from lists that also hold objects, at any depth. `values` holds numbers and keeps its
  // null, because 3 would otherwise move from index 2 to 1.
  server.mockResolvedValue(
    new Response('{"rows": [null, {"days": [ null , {"no": 1}]}], "values": [1, null, 3]}'),
  )
  const { onSuccess } = send({})
  await pass()
  expect(onSuccess).toHaveBeenCalledWith({ rows: [{ days: [{ no: 1 }] }], values: [1, null, 3] })
})

it('reads lists that came as JSON text; they go back as they came, and what people wrote stays', async () => {
  // Only `rows` and the `BILLS` inside it become lists. An empty list, a list of words, a text
  // that is itself in a list and brackets that are not JSON stay text.
  const sent = {
    rows: JSON.stringify([{ BILLS: '[{"no":1}]', REMARK: '[]' }]),
    WORDS_TEXT: '["头痛"]',
    images: ['[]'],
    note: '[{微笑}]',
  }
  server.mockImplementation(async () => new Response(JSON.stringify(sent)))
  // The first round is answered by the server, the second by the stored copy; the lists must
  // survive that copying too.
  for (let time = 0; time < 2; time++) {
    const { onSuccess } = send({ cache: { by: 'ONCE' } })
    await pass()
    const [reply] = onSuccess.mock.calls[0]
    expect(reply).toEqual({ ...sent, rows: [{ BILLS: [{ no: 1 }], REMARK: '[]' }] })
    expect(JSON.parse(JSON.stringify(reply))).toEqual(sent)
    expect(JSON.stringify(reply.rows)).toBe(sent.rows)
    // Under another name the list is written as an array, not as quoted text, while `BILLS` within
    // it turns into text again.
    expect(JSON.stringify({ answers: reply.rows })).toBe(`{"answers":${sent.rows}}`)
  }
  expect(server).toHaveBeenCalledOnce()
})

describe('stored replies', () => {
  const minute: CacheRule = { by: 'TIME', value: 60 }

  it('answer at once until they are too old', async () => {
    expect(await answerTo({ cache: minute })).toBe(1)
    await pass(59_000)
    const { onSuccess } = send({ cache: minute, showLoading: true })
    // Nothing is awaited before this check: a stored reply arrives inside `send` itself, before a
    // spinner could start.
    expect(onSuccess).toHaveBeenCalledWith({ count: 1 })
    expect(overlays.spinner).toBeNull()
    // Now 61 seconds since the reply was stored; the use at 59 seconds has not renewed its age.
    await pass(2_000)
    expect(await answerTo({ cache: minute })).toBe(2)
    expect(await answerTo({ cache: minute })).toBe(2)
  })

  it('answer so many times, or for ever', async () => {
    const twice: CacheRule = { by: 'HIT', value: 2 }
    const counts = []
    // The first call stores reply 1 with no hits, the next two use it up, and the fourth finds 2
    // hits and asks again. "ONCE" ignores the count and takes reply 2.
    for (const cache of [twice, twice, twice, twice, { by: 'ONCE' } as const])
      counts.push(await answerTo({ cache }))
    expect(counts).toEqual([1, 1, 1, 2, 2])
  })

  it('answer nobody else than the user who asked', async () => {
    let user = 'a'
    // The function is called on each `send` and its result is part of the cache key, so each user
    // has an entry of their own.
    const params = { USER_ID: () => user }
    expect(await answerTo({ cache: minute, params })).toBe(1)
    user = 'b'
    expect(await answerTo({ cache: minute, params })).toBe(2)
    user = 'a'
    expect(await answerTo({ cache: minute, params })).toBe(1)
  })

  it('are not spoilt by who gets them, and are stored only when they may be', async () => {
    send({ cache: minute, onSuccess: (reply) => ((reply as { count: number }).count = 99) })
    await pass()
    // This one gets a copy of the stored reply, the one before got the fresh data; spoiling either
    // must leave the entry at 1.
    send({ cache: minute, onSuccess: (reply) => ((reply as { count: number }).count = 99) })
    expect(await answerTo({ cache: minute })).toBe(1)
    const unwanted = { cache: minute, params: { a: 1 }, onBeforeCache: () => false }
    expect([await answerTo(unwanted), await answerTo(unwanted)]).toEqual([2, 3])
  })
})

describe('a request that fails', () => {
  // The last case never answers by itself; it rejects when the timeout aborts the signal.
  it.each([
    ['no network', () => Promise.reject(new TypeError('offline'))],
    ['an error of the server', async () => new Response('{}', { status: 500 })],
    [
      'no answer in time',
      (_: unknown, init?: RequestInit) =>
        new Promise<Response>((_resolve, reject) => init!.signal!.addEventListener('abort', reject)),
    ],
  ])('tells the user once the spinner has gone: %s', async (_, answer) => {
    server.mockImplementation(answer)
    const { onSuccess, onError } = send({ showLoading: true, timeout: 1000 })
    expect(overlays.spinner).toMatchObject({ hasMask: false })
    await pass(1000)
    expect(overlays.spinner).toBeNull()
    // The timeout struck at 1000 ms and is reported 500 ms after the spinner went. The other cases
    // reported at 500 ms, and their toast of 2000 ms is still up.
    await pass(500)
    expect(onError).toHaveBeenCalledExactlyOnceWith('NETWORK_ERROR')
    expect(onSuccess).not.toHaveBeenCalled()
    expect(overlays.toast?.content).toBe('加载失败，似乎网络出问题了！')
  })

  it('is one that brings no JSON', async () => {
    server.mockImplementation(async () => new Response('<html>'))
    const { onError } = send({ responseSyntaxCheck: true, showLoading: true })
    // No time needs to pass here: unlike a network failure, a syntax error is reported without the
    // 500 ms wait.
    await pass()
    expect(onError).toHaveBeenCalledExactlyOnceWith('RESPONSE_SYNTAX_ERROR')
    expect(overlays.spinner).toBeNull()
    expect(overlays.toast?.content).toBe('加载失败，似乎网络出问题了！')
  })
})
