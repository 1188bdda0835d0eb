/*
 * Tries out PageHistory against a simulated browser whose steps back wait until a test lets them
 * happen. `go` only notes a target; `catchUp` moves there and calls the popstate listener, so time
 * or a typed address can come in between. Before each test the page follows four stops, which
 * leaves the browser at number 3.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { PageHistory, type Stop } from './browser_history'

/** A browser that moves only when it gets round to it. */
class Browser {
  entries: { state: unknown; hash: string }[] = [{ state: null, hash: '' }]
  at = 0
  listener = (_event: { state: unknown }) => {}
  private asked: number[] = []

  get state() {
    return this.entries[this.at].state
  }
  get hash() {
    return this.entries[this.at].hash
  }
  /**
   * A typed address makes an entry with a null state, by which PageHistory tells it from its own
   * stops.
   */
  set hash(hash: string) {
    this.pushState(null, '', hash)
    this.tell()
  }
  pushState(state: unknown, _: string, hash: string) {
    this.entries.splice(++this.at, Infinity, { state, hash })
  }
  replaceState(state: unknown, _: string, hash: string) {
    this.entries[this.at] = { state, hash }
  }
  /**
   * The target is fixed when asked for: from 3, `go(-3)` means 0, even if a typed address adds
   * entry 4 before `catchUp`.
   */
  go(steps: number) {
    this.asked.push(this.at + steps)
  }
  catchUp() {
    for (let target = this.asked.shift(); target !== undefined; target = this.asked.shift()) {
      this.at = target
      this.tell()
    }
  }
  tell(more = {}) {
    this.listener({ state: this.state, ...more })
  }
}

const [home, list, detail, part] = ['home', 'list', 'detail', 'part'].map((id): Stop => ({
  id,
  address: `/${id}`,
}))
let browser: Browser
let page: PageHistory
const moves = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  browser = new Browser()
  // These globals must stand before PageHistory is built, which reads `history.state` and
  // subscribes at once.
  vi.stubGlobal('history', browser)
  vi.stubGlobal('location', browser)
  vi.stubGlobal(
    'addEventListener',
    (_: string, listener: Browser['listener']) => (browser.listener = listener),
  )
  page = new PageHistory()
  moves.mockReset()
  page.onMove(moves)
  page.follow([home, list, detail, part])
})

const hashes = () => browser.entries.slice(0, browser.at + 1).map(({ hash }) => hash)

it('a browser that is slow to go back is not taken for the user', () => {
  page.follow([home, list])
  // Less than the 10 seconds after which PageHistory takes the move as made without hearing of it.
  vi.advanceTimersByTime(5000)
  browser.catchUp()
  expect(moves).not.toHaveBeenCalled()
  expect(hashes()).toEqual(['#/home', '#/list'])
})

it('an address that is typed while the browser goes back is opened', () => {
  page.follow([home])
  // The way back to 0 is still under way, so this only changes what is wanted; on arrival "typed"
  // is pushed as number 1.
  moves.mockImplementationOnce(() => page.follow([home, { id: 'typed', address: '/typed' }]))
  browser.hash = '#/typed'
  browser.catchUp()
  expect(moves.mock.calls).toEqual([[undefined, '/typed', false, false]])
  expect(hashes()).toEqual(['#/home', '#/typed'])
})

it.each([
  ['tells so', 'Android', { hasUAVisualTransition: true }, true],
  ['did not', 'iPhone', { hasUAVisualTransition: false }, false],
  ['is an iPhone that says nothing', 'iPhone', {}, true],
  ['is another one that says nothing', 'Android', {}, false],
])('the way to a screen was drawn by a browser that %s', (_, userAgent, event, expected) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  // Moved without `go`, so PageHistory is not travelling and takes the step from 3 to 2 for the
  // user's.
  browser.at--
  browser.tell(event)
  expect(moves.mock.calls).toEqual([['detail', '/detail', false, expected]])
})
