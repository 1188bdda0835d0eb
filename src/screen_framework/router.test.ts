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
  ...plain('unbuilt'),
}

let router: Router
let events: string[]
let load: ScreenLoader

beforeEach(() => {
  registerGroup('test', [], [{ type: 'controller', name: 'Screen', params: [], action: () => new Screen() }])
  load = ({ templateUrl }) => (templateUrl === 'unbuilt' ? null : ({ name: templateUrl } as Component))
  router = new Router({
    injector: new Injector(),
    rootScope: new Screen(),
    load: (view) => load(view),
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

describe('view history', () => {
  it('builds a screen anew on the way forward and shows it as it was left on the way back', () => {
    router.go('list')
    screen().typed = 'kept'
    router.go('detail', { id: 1 })
    screen().typed = 'first order'
    router.go('detail', { id: 2 })
    expect(screen().typed).toBe('')
    router.back(2)
    expect(screen().typed).toBe('kept')
    expect([router.behind, router.present, router.ahead]).toEqual(['home->MAIN_TAB', 'list', 'detail'])
    router.go('detail', { id: 1 })
    expect(screen().typed).toBe('')
  })

  it('takes entering the state right behind for going back', () => {
    router.go('list')
    const list = screen()
    router.go('detail')
    router.go('list')
    expect(screen()).toBe(list)
    expect(history()).toEqual(['home->MAIN_TAB', 'list'])
  })

  it('keeps tab pages and does not pile them up', () => {
    screen().typed = 'kept'
    router.go('center->MAIN_TAB')
    expect(router.direction).toBe('swap')
    router.go('home->MAIN_TAB')
    expect(screen().typed).toBe('kept')
    expect(history()).toEqual(['home->MAIN_TAB'])
  })

  it('keeps at most ten views and builds a dropped one again, which then loads as at first', () => {
    screen().typed = 'lost'
    for (let i = 0; i < 12; i++) router.go('detail', { i })
    expect(router.views).toHaveLength(10)
    router.back(99)
    expect(router.name).toBe('home->MAIN_TAB')
    expect(screen().typed).toBe('')
    expect(events).toContain('BEFORE_ENTER home->MAIN_TAB none')
    expect(router.back()).toBe(false)
  })

  it('forgets what was shown, the present screen too once it is left or entered again', () => {
    const type = () => (screen().typed = 'private')
    type()
    router.go('list')
    type()
    router.forgetHistory()
    expect([screen().typed, router.behind]).toEqual(['private', null])
    router.go('list')
    const seen = [screen().typed]
    type()
    router.forgetHistory()
    router.go('detail')
    router.back()
    seen.push(screen().typed)
    router.go('home->MAIN_TAB')
    seen.push(screen().typed)
    expect(seen).toEqual(['', '', ''])
    expect(history()).toEqual(['list', 'home->MAIN_TAB'])
  })

  it('builds a screen without cache anew even on the way back', () => {
    router.go('fresh')
    screen().typed = 'old'
    router.go('detail')
    router.back()
    expect(screen().typed).toBe('')
  })

  it('lets a chooser drop out before its caller goes on, and never leaves the user on it', async () => {
    router.go('list')
    router.go('chooser')
    router.makeBehindCurrent()
    router.go('detail')
    expect(history()).toEqual(['home->MAIN_TAB', 'list', 'detail'])

    router.go('chooser')
    const closeQuestions = vi.fn()
    router.onChangeStart(closeQuestions)
    router.makeBehindCurrent()
    await new Promise((done) => setTimeout(done, 5))
    expect(router.name).toBe('detail')
    expect(closeQuestions).not.toHaveBeenCalled()
  })

  it('lets a chooser drop out that was the first screen of all', () => {
    router.makeBehindCurrent()
    router.go('list')
    expect(history()).toEqual(['list'])
  })

  it('relabels an entry, which then opens its new state', () => {
    router.go('list')
    router.go('detail')
    router.relabel(-1, 'chooser')
    router.back()
    expect([router.name, router.shown!.root.name]).toEqual(['chooser', 'chooser'])
    router.relabel(0, 'parent.one')
    expect(router.name).toBe('chooser')
    router.go('parent.one')
    expect([router.name, router.shown!.root.name]).toEqual(['parent.one', 'parent'])
    expect(history()).toEqual(['home->MAIN_TAB', 'parent.one'])
  })
})

describe('a change of state', () => {
  it('stays where it was when it is stopped, also when another state is entered inside the event', () => {
    router.go('list')
    router.onChangeStart((event) => {
      if (event.toState !== 'detail') return
      event.preventDefault()
      router.go('chooser')
    })
    expect(router.go('detail')).toBe(false)
    expect(history()).toEqual(['home->MAIN_TAB', 'list', 'chooser'])
    router.back()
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
    expect(router.go('list')).toBe(true)
    expect(router.shown!.slots.main_view.status).toBe('ready')
    expect(heard).toHaveBeenCalled()
    await nextTick()
    expect(complaint).toHaveBeenCalled()
    complaint.mockRestore()
  })

  it('tells both screens in order', async () => {
    await nextTick()
    events = []
    router.go('list')
    await nextTick()
    router.back()
    await nextTick()
    expect(events).toEqual([
      'LOADED list forward',
      'BEFORE_ENTER list forward',
      'LEAVE home->MAIN_TAB forward',
      'AFTER_LEAVE home->MAIN_TAB forward',
      'ENTER list forward',
      'AFTER_ENTER list forward',
      'BEFORE_ENTER home->MAIN_TAB back',
      'LEAVE list back',
      'AFTER_LEAVE list back',
      'UNLOADED list none',
      'ENTER home->MAIN_TAB back',
      'AFTER_ENTER home->MAIN_TAB back',
    ])
  })

  it('replaces only the inner view when a child state is entered from its sibling', () => {
    router.go('parent.one')
    const parent = screen()
    const inner = router.shown!.slots['inner@parent'].scope!
    expect(inner.$parent).toBe(parent)
    router.go('parent.two')
    expect(screen()).toBe(parent)
    expect(inner.$destroyed).toBe(true)
    expect([router.address, ...history()]).toEqual(['/parent/two', 'home->MAIN_TAB', 'parent.two'])
  })

  it('enters a screen once that fills its own inner view', () => {
    const own = { templateUrl: 'own', controller: 'Screen' }
    router.states.register([{ whole: { url: '/whole', views: { main_view: own, 'inner@whole': own } } }])
    router.go('whole')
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
    router.go('detail')
    router.back()
    arrive()
    await new Promise((done) => setTimeout(done))
    expect(events.filter((event) => event.includes('detail'))).toEqual([])
    expect(router.name).toBe('home->MAIN_TAB')
  })

  it('leaves the other screens alone when the model of one fails', () => {
    const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
    const views = { main_view: { templateUrl: 'broken', controller: 'Broken' } }
    router.states.register([{ broken: { url: '/broken', views } }])
    router.go('broken')
    expect(router.shown!.slots.main_view.status).toBe('failed')
    router.go('list')
    expect(router.shown!.slots.main_view.status).toBe('ready')
    expect(complaint).toHaveBeenCalledOnce()
    complaint.mockRestore()
  })

  it('shows a state whose screen does not exist yet as missing', () => {
    router.go('unbuilt')
    expect(router.shown!.slots.main_view.status).toBe('missing')
  })
})

describe('addresses', () => {
  it.each([
    ['/home-%3EMAIN_TAB', 'home->MAIN_TAB'],
    ['/parent/two?x=1', 'parent.two'],
    ['/%E0%A4%A', 'home->MAIN_TAB'],
    ['', 'home->MAIN_TAB'],
  ])('%s leads to %s', (path, state) => {
    router.go('list')
    router.goToAddress(path)
    expect(router.name).toBe(state)
  })
})
