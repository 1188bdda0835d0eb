import { nextTick, type Component } from 'vue'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { NoBrowserHistory } from './browser_history'
import { Injector, registerGroup } from './injector'
import { Router, type ScreenLoader, type ViewEvent } from './router'
import { Scope } from './scope'
import type { RouteTable } from './states'

class Screen extends Scope {
  typed = ''
}

const plain = (name: string, more = {}) => ({
  [name]: { url: `/${name}`, views: { main_view: { templateUrl: name, controller: 'Screen' } }, ...more },
})
const table: RouteTable = {
  ...plain('home->MAIN_TAB'),
  ...plain('center->MAIN_TAB'),
  ...plain('list'),
  ...plain('detail'),
  ...plain('chooser'),
  ...plain('fresh', { cache: 'false' }),
  ...plain('parent'),
  'parent.one': { url: '/one', views: { inner: { templateUrl: 'one', controller: 'Screen' } } },
  'parent.two': { url: '/two', views: { inner: { templateUrl: 'two', controller: 'Screen' } } },
  ...plain('posts', { params: { actions: null } }),
}

let router: Router
let events: string[]
let load: ScreenLoader
/** The states that the start does without, once they have come, and who waits for them. */
let later: RouteTable[] | null
let waiting: (() => void)[]

beforeEach(() => {
  waiting = []
  registerGroup('test', [], [{ type: 'controller', name: 'Screen', params: [], action: () => new Screen() }])
  load = ({ templateUrl }) => ({ name: templateUrl }) as Component
  router = new Router({
    injector: new Injector(),
    rootScope: new Screen(),
    load: (view) => load(view),
    loadStates: (done) => waiting.push(done),
    history: new NoBrowserHistory(),
    isTab: (state) => state.includes('MAIN_TAB'),
    home: 'home->MAIN_TAB',
  })
  router.states.register([table])
  events = []
  router.onView(({ name, state, direction }: ViewEvent) => events.push(`${name} ${state} ${direction}`))
  router.start()
})

const screen = () => router.shown!.scope as Screen
const history = () => router.entries.slice(0, router.index + 1).map((entry) => entry.state.name)

const built = () => new Promise((done) => setTimeout(done))
async function go(...change: Parameters<Router['goTo']>) {
  const isDone = router.goTo(...change)
  await built()
  return isDone
}
async function back(n?: number) {
  const isDone = router.back(n)
  await built()
  return isDone
}

it.each([
  ['the last one that was asked for', 'late', 'late'],
  ['but not over a screen that was entered meanwhile', 'list', 'list'],
])('enters a state that has not come yet once it is there: %s', async (_case, next, shown) => {
  later = null
  router.states.later = () => later
  router.goToAddress('/later')
  await go(next)
  expect(router.name).toBe(next === 'late' ? 'home->MAIN_TAB' : 'list')
  later = [plain('late'), plain('later')]
  for (const done of waiting) done()
  await built()
  expect(history()).toEqual(['home->MAIN_TAB', shown])
})

describe('view history', () => {
  it('builds a screen anew on the way forward and shows it as it was left on the way back', async () => {
    await go('list')
    screen().typed = 'kept'
    await go('detail', { id: 1 })
    screen().typed = 'first order'
    await go('detail', { id: 2 })
    expect(screen().typed).toBe('')
    await back(2)
    expect(screen().typed).toBe('kept')
    expect([router.behind, router.present, router.ahead]).toEqual(['home->MAIN_TAB', 'list', 'detail'])
    await go('detail', { id: 1 })
    expect(screen().typed).toBe('')
  })

  it('hands each screen its record, after going back and when it is built anew', async () => {
    const opened = () => router.opened('detail' as never)
    await go('detail', { dept: '心血管内科' })
    const first = opened()
    await go('detail', { dept: '骨科' })
    expect([opened(), first]).toEqual([{ dept: '骨科' }, { dept: '心血管内科' }])
    for (let i = 0; i < 11; i++) await go('list', { i })
    await back(12)
    expect(opened()).toEqual({ dept: '心血管内科' })
    expect(router.opened('list' as never)).toEqual({})

    // Naming the state behind leads back to it with what it had; another record opens another screen.
    await go('chooser')
    await go('detail')
    expect([opened(), history().length]).toEqual([{ dept: '心血管内科' }, 2])
    await go('chooser')
    await go('detail', { dept: '儿科' })
    expect(history()).toEqual(['home->MAIN_TAB', 'detail', 'chooser', 'detail'])
  })

  it('brings a choice to the screen that asked for it', async () => {
    await go('detail', { dept: '骨科', card: '1' })
    screen().typed = 'kept'
    const record = router.opened('detail' as never)
    await go('list')
    await go('chooser')
    router.returnTo('detail' as never, { card: '2' } as never)
    await built()
    expect([screen().typed, record, history().length]).toEqual(['kept', { dept: '骨科', card: '2' }, 2])
    expect(events).toContain('BEFORE_ENTER detail back')
  })

  it('forgets what its screens were opened with when somebody logs off, unless a screen does it', async () => {
    await go('list', { patient: '李桂兰' })
    router.forgetHistory({ keepsRecord: true })
    await go('list', undefined, { reload: true })
    expect(router.opened('list' as never)).toEqual({ patient: '李桂兰' })
    router.forgetHistory()
    await go('list')
    expect(router.opened('list' as never)).toEqual({})
  })

  it('keeps a record over the defaults of its state when the screen is built anew', async () => {
    await go('posts', { actions: 3 })
    await go('posts', undefined, { reload: true })
    expect(router.opened('posts' as never)).toEqual({ actions: 3 })
  })

  it('shows nobody the screen of the person before, not even by entering a part of it', async () => {
    await go('parent', { patient: '李桂兰' })
    const before = screen()
    router.forgetHistory()
    await go('parent.one')
    expect([screen() === before, router.opened('parent' as never)]).toEqual([false, {}])
  })

  it('leaves only the home tab behind a tab page', async () => {
    await go('list')
    await go('detail')
    await go('center->MAIN_TAB')
    expect(history()).toEqual(['home->MAIN_TAB', 'center->MAIN_TAB'])
    await go('list')
    await go('detail')
    await go('home->MAIN_TAB')
    expect(history()).toEqual(['home->MAIN_TAB'])
  })

  it('takes entering the state right behind for going back', async () => {
    await go('list')
    const list = screen()
    await go('detail')
    await go('list')
    expect(screen()).toBe(list)
    expect(history()).toEqual(['home->MAIN_TAB', 'list'])
  })

  it('keeps tab pages and does not pile them up', async () => {
    screen().typed = 'kept'
    await go('center->MAIN_TAB')
    expect(router.direction).toBe('swap')
    await go('home->MAIN_TAB')
    expect(screen().typed).toBe('kept')
    expect(history()).toEqual(['home->MAIN_TAB'])
  })

  it('keeps at most ten views and builds a dropped one again, which then loads as at first', async () => {
    screen().typed = 'lost'
    for (let i = 0; i < 12; i++) await go('detail', { i })
    expect(router.views).toHaveLength(10)
    await back(99)
    expect(router.name).toBe('home->MAIN_TAB')
    expect(screen().typed).toBe('')
    expect(events).toContain('BEFORE_ENTER home->MAIN_TAB none')
    expect(router.back()).toBe(false)
  })

  it('forgets what was shown, the present screen too once it is left or entered again', async () => {
    const type = () => (screen().typed = 'private')
    type()
    await go('list')
    type()
    router.forgetHistory()
    expect([screen().typed, router.behind]).toEqual(['private', null])
    await go('list')
    const seen = [screen().typed]
    type()
    router.forgetHistory()
    await go('detail')
    await back()
    seen.push(screen().typed)
    await go('home->MAIN_TAB')
    seen.push(screen().typed)
    expect(seen).toEqual(['', '', ''])
    expect(history()).toEqual(['home->MAIN_TAB'])
  })

  it('builds a screen without cache anew even on the way back', async () => {
    await go('fresh')
    screen().typed = 'old'
    await go('detail')
    await back()
    expect(screen().typed).toBe('')
  })

  it('lets a chooser drop out before its caller goes on, and never leaves the user on it', async () => {
    await go('list')
    await go('chooser')
    router.makeBehindCurrent()
    router.goTo('detail')
    expect(history()).toEqual(['home->MAIN_TAB', 'list', 'detail'])

    await go('chooser')
    const closeQuestions = vi.fn()
    router.onChangeStart(closeQuestions)
    router.makeBehindCurrent()
    await new Promise((done) => setTimeout(done, 5))
    expect(router.name).toBe('detail')
    expect(closeQuestions).not.toHaveBeenCalled()
  })

  it('lets a chooser drop out that was the first screen of all', async () => {
    router.makeBehindCurrent()
    router.goTo('list')
    expect(history()).toEqual(['list'])
  })

  it('relabels an entry, which then opens its new state', async () => {
    await go('list')
    await go('detail')
    router.relabel(-1, 'chooser' as never)
    await back()
    expect([router.name, router.shown!.root.name]).toEqual(['chooser', 'chooser'])
    router.relabel(0, 'parent.one' as never)
    expect(router.name).toBe('chooser')
    await go('parent.one')
    expect([router.name, router.shown!.root.name]).toEqual(['parent.one', 'parent'])
    expect(history()).toEqual(['home->MAIN_TAB', 'parent.one'])
  })
})

describe('a change of state', () => {
  it('stays where it was when it is stopped, also when another state is entered inside the event', async () => {
    await go('list')
    router.onChangeStart((event) => {
      if (event.toState !== 'detail') return
      event.preventDefault()
      router.goTo('chooser')
    })
    expect(router.goTo('detail')).toBe(false)
    expect(history()).toEqual(['home->MAIN_TAB', 'list', 'chooser'])
    await back()
    expect(router.name).toBe('list')
  })

  it('goes on when a listener fails', async () => {
    const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
    const fail = () => {
      throw new Error('a screen of its own')
    }
    router.onChangeStart(fail)
    router.onView(fail)
    const heard = vi.fn()
    router.onView(heard)
    expect(await go('list')).toBe(true)
    expect(router.shown!.slots.main_view.status).toBe('ready')
    expect(heard).toHaveBeenCalled()
    await nextTick()
    expect(complaint).toHaveBeenCalled()
    complaint.mockRestore()
  })

  it('tells both screens in order', async () => {
    await nextTick()
    events = []
    await go('list')
    await nextTick()
    await back()
    await nextTick()
    expect(events).toEqual([
      'LEAVE home->MAIN_TAB forward',
      'AFTER_LEAVE home->MAIN_TAB forward',
      'LOADED list forward',
      'BEFORE_ENTER list forward',
      'ENTER list forward',
      'AFTER_ENTER list forward',
      'LEAVE list back',
      'AFTER_LEAVE list back',
      'UNLOADED list none',
      'BEFORE_ENTER home->MAIN_TAB back',
      'ENTER home->MAIN_TAB back',
      'AFTER_ENTER home->MAIN_TAB back',
    ])
  })

  it('replaces only the inner view when a child state is entered from its sibling', async () => {
    await go('parent.one')
    const parent = screen()
    const inner = router.shown!.slots['inner@parent'].scope!
    expect(inner.$parent).toBe(parent)
    await go('parent.two')
    expect(screen()).toBe(parent)
    expect(inner.$destroyed).toBe(true)
    expect([router.address, ...history()]).toEqual(['/parent/two', 'home->MAIN_TAB', 'parent.two'])
  })

  it('enters a screen once that fills its own inner view', async () => {
    const own = { templateUrl: 'own', controller: 'Screen' }
    router.states.register([{ whole: { url: '/whole', views: { main_view: own, 'inner@whole': own } } }])
    await go('whole')
    expect(events.filter((event) => event === 'BEFORE_ENTER whole forward')).toHaveLength(1)
  })

  it('does not enter a screen whose code comes after the user has left', async () => {
    let arrive = () => {}
    const at = load
    load = (view) =>
      view.templateUrl === 'detail'
        ? new Promise((done) => (arrive = () => done({ name: 'detail' })))
        : at(view)
    events = []
    router.goTo('detail')
    router.back()
    arrive()
    await new Promise((done) => setTimeout(done))
    expect(events.filter((event) => event.startsWith('BEFORE_ENTER detail'))).toEqual([])
    expect(router.name).toBe('home->MAIN_TAB')

    // Who comes back to it enters it for the first time.
    router.goTo('detail')
    router.goTo('list')
    arrive()
    await back()
    arrive()
    await built()
    expect(events).toContain('BEFORE_ENTER detail none')
  })

  it('leaves the other screens alone when the model of one fails', async () => {
    const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
    const views = { main_view: { templateUrl: 'broken', controller: 'Broken' } }
    router.states.register([{ broken: { url: '/broken', views } }])
    await go('broken')
    expect(router.shown!.slots.main_view.status).toBe('failed')
    await go('list')
    expect(router.shown!.slots.main_view.status).toBe('ready')
    expect(complaint).toHaveBeenCalledOnce()
    complaint.mockRestore()
  })
})

describe('addresses', () => {
  it.each([
    ['/home-%3EMAIN_TAB', 'home->MAIN_TAB'],
    ['/parent/two?x=1', 'parent.two'],
    ['/%E0%A4%A', 'home->MAIN_TAB'],
    ['', 'home->MAIN_TAB'],
  ])('%s leads to %s', async (path, state) => {
    await go('list')
    router.goToAddress(path)
    expect(router.name).toBe(state)
  })
})
