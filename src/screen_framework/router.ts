import { markRaw, nextTick, type Component, type DirectiveBinding } from 'vue'
import type { BrowserHistory } from './browser_history'
import { attempt, handleError } from './exception'
import type { Injector } from './injector'
import { Live, Scope } from './scope'
import { MAIN_VIEW, StateRegistry, type State, type StateView, type ViewRecord } from './states'

export type Params = Record<string, unknown>
export type ViewEventName =
  'LOADED' | 'BEFORE_ENTER' | 'ENTER' | 'AFTER_ENTER' | 'LEAVE' | 'AFTER_LEAVE' | 'UNLOADED'
/** "swap": from tab to tab; "none": the first view of all. */
export type Direction = 'forward' | 'back' | 'swap' | 'none'

export interface ViewEvent {
  name: ViewEventName
  /** The state whose view it is: of a nested view the child state. */
  state: string
  direction: Direction
  view: View
}

export class ChangeEvent {
  defaultPrevented = false
  constructor(
    readonly toState: string,
    readonly toParams: Params,
    readonly fromState: string | null,
    readonly fromParams: Params,
    readonly targetScope: Scope | null,
  ) {}
  preventDefault() {
    this.defaultPrevented = true
  }
}

/** A part of a screen with its own template and model. */
export interface Slot {
  view: StateView
  status: 'loading' | 'ready' | 'failed' | 'missing'
  template: Component | null
  scope: Scope | null
}

let viewCount = 0

/** A built screen; it may be kept while another one is shown. */
export class View extends Live {
  readonly id = ++viewCount
  slots: Record<string, Slot> = {}
  lastShown = 0
  /** Built anew when it is entered again. */
  isOutdated = false
  /** Event handlers that the screen registered, by state and event. */
  readonly handlers = markRaw(new Map<string, unknown>())
  /** The one it was last shown in: its own or a child of that. */
  state: State
  constructor(readonly root: State) {
    super()
    this.state = root
  }

  get scope(): Scope | null {
    return this.slots[MAIN_VIEW]?.scope ?? null
  }
}

export interface Entry {
  id: string
  state: State
  params: Params
  view: View | null
}

/** Finds the code of a screen: at once when it has been loaded before, null when there is none. */
export type ScreenLoader = (view: ViewRecord) => Component | Promise<Component> | null

export interface RouterSettings {
  injector: Injector
  rootScope: Scope
  load: ScreenLoader
  history: BrowserHistory
  isTab: (state: string) => boolean
  /** Entered for an address that no state has. */
  home: string
}

export interface GoOptions {
  /** Builds the screen anew even when it is kept or shown. */
  reload?: boolean
  animate?: boolean
}

const KEPT_VIEWS = 10

export class Router extends Live {
  readonly states = markRaw(new StateRegistry())
  entries: Entry[] = []
  index = -1
  /** The screen on show. */
  shown: View | null = null
  current: State | null = null
  params: Params = {}
  direction: Direction = 'none'
  animated = false
  /** Path of the first state, unless one was entered before `start`. */
  startPath = ''

  private skipAnimation = false
  private visit = 0
  private visits = 0
  private readonly session = Date.now().toString(36)
  private building: View | null = null
  private readonly tabs = markRaw(new Map<string, View>())
  private readonly built = markRaw(new Set<View>())
  private readonly changeStart = markRaw(new Set<(event: ChangeEvent) => void>())
  private readonly changeDone = markRaw(new Set<(state: string) => void>())
  private readonly viewEvents = markRaw(new Set<(event: ViewEvent) => void>())
  /** Asked when the user presses the browser's back button; true keeps the screen. */
  onUserBack: () => boolean = () => false

  constructor(private readonly settings: RouterSettings) {
    super()
    markRaw(settings)
    this.startPath = settings.history.path
  }

  get name() {
    return this.current?.name ?? ''
  }
  get address() {
    return this.current?.address ?? ''
  }
  /** The state names of the history: what lies behind the present screen, the present one, what was left by going back. */
  get behind() {
    return this.entries[this.index - 1]?.state.name ?? null
  }
  get present() {
    return this.entries[this.index]?.state.name ?? null
  }
  get ahead() {
    return this.entries[this.index + 1]?.state.name ?? null
  }
  /** The view whose screen is being built, else the one on show: it owns handlers registered now. */
  get owner() {
    return this.building ?? this.shown
  }

  onChangeStart(listener: (event: ChangeEvent) => void) {
    this.changeStart.add(listener)
  }
  onChangeDone(listener: (state: string) => void) {
    this.changeDone.add(listener)
  }
  onView(listener: (event: ViewEvent) => void) {
    this.viewEvents.add(listener)
  }

  start() {
    this.settings.history.onMove((...move) => this.userMoved(...move))
    if (this.index < 0) this.goToAddress(this.startPath)
  }

  goToAddress(path: string) {
    const state = this.states.atAddress(path.split('?')[0])
    this.go(state?.name ?? this.settings.home)
    if (this.index < 0) this.go(this.settings.home)
  }

  /** Enters a state; false when it was stopped or there is no such state. */
  go(name: string, params: Params = {}, { reload = false, animate = true }: GoOptions = {}): boolean {
    const state = this.states.get(name)
    if (!state) {
      handleError(new Error(`There is no state ${name}`))
      return false
    }
    if (!animate) this.skipAnimation = true
    if (this.shown?.isOutdated && this.current === state) reload = true
    const wanted = markRaw({ ...state.params, ...params })
    const present = this.entries[this.index]
    const isAsked = (entry?: Entry) => entry?.state.name === name && sameParams(entry.params, wanted)

    if (this.left) {
      if (isAsked(present)) return this.change(present, 'back', reload)
    } else {
      if (isAsked(present) && this.current === state && !reload) return true
      const isInPlace = reload || state !== state.root || this.current !== state
      // The same screen: only its inner view changes, or it is built anew.
      if (present?.state.root === state.root && isInPlace)
        return this.change({ ...present, state, params: wanted }, 'forward', reload)
    }

    const swap = this.isTab(this.name) && this.isTab(name)
    let earlier = this.index - 1
    if (swap)
      while (earlier > 0 && !isAsked(this.entries[earlier]) && this.isTab(this.entries[earlier].state.name))
        earlier--
    if (!this.left && isAsked(this.entries[earlier])) {
      return this.change(this.entries[earlier], swap ? 'swap' : 'back', reload)
    }
    const id = `${this.session}-${++this.visits}`
    const direction = swap ? 'swap' : this.current ? 'forward' : 'none'
    return this.change({ id, state, params: wanted, view: null }, direction, reload)
  }

  /** Goes back n views, never past the first; false when there is none behind. */
  back(n = 1): boolean {
    const target = Math.max(0, this.index - (this.left ? n - 1 : n))
    if (this.index < 0 || (target === this.index && !this.left)) return false
    return this.change(this.entries[target], 'back')
  }

  /** Makes a view behind the current one: the present screen drops out of the history, and those between. */
  makeBehindCurrent(steps = 1) {
    if (this.left) return
    const first = Math.max(0, this.index + 1 - steps)
    this.entries.splice(first)
    this.index = first - 1
    // Whoever calls this goes on to another state as a rule; else nobody may stay on a screen that is done.
    setTimeout(() => {
      if (!this.left) return
      const behind = this.entries[this.index]
      // Not a change that the user made: a question that has come up meanwhile stays open.
      if (behind) this.show(behind, 'back', false)
      else this.go(this.settings.home)
    })
  }

  /** Gives an entry of the history another state, shown when it is entered: 0 is the present one, -1 the one behind. */
  relabel(offset: number, name: string, params: Params = {}) {
    const entry = this.entries[this.index + offset]
    const state = this.states.get(name)
    if (entry && state) Object.assign(entry, { state, params: markRaw({ ...state.params, ...params }) })
  }

  clearKept() {
    for (const entry of this.entries) if (entry.view !== this.shown) entry.view = null
    this.tabs.clear()
    this.dropUnused()
  }

  /** Nothing that was shown so far comes back, nor does the present screen once it is left. */
  forgetHistory() {
    this.entries = this.entries.slice(this.index, this.index + 1)
    this.index = this.entries.length - 1
    if (this.shown) this.shown.isOutdated = true
    this.clearKept()
    this.followAddress()
  }

  nextWithoutAnimation() {
    this.skipAnimation = true
  }

  /** Builds the present screen once more, after its code could not be loaded. */
  retry() {
    if (this.index >= 0) this.show(this.entries[this.index], 'none', true)
  }

  private isTab(name: string) {
    return this.settings.isTab(name)
  }

  /** The shown screen has dropped out of the history and waits to be replaced. */
  private get left() {
    return !!this.shown && this.entries[this.index]?.view !== this.shown
  }

  private change(entry: Entry, direction: Direction, reload = false): boolean {
    const event = new ChangeEvent(
      entry.state.name,
      entry.params,
      this.current?.name ?? null,
      this.params,
      this.shown?.scope ?? this.settings.rootScope,
    )
    tell(this.changeStart, event)
    if (event.defaultPrevented) {
      this.followAddress()
      return false
    }
    const at = this.entries.findIndex((known) => known.id === entry.id)
    if (at >= 0) {
      this.index = at
      Object.assign(this.entries[at], { state: entry.state, params: entry.params })
    } else {
      this.entries.splice(this.index + 1, Infinity, entry)
      this.index++
    }
    this.show(this.entries[this.index], direction, reload)
    return true
  }

  private show(entry: Entry, direction: Direction, reload: boolean) {
    const visit = ++this.visit
    const old = this.shown
    const { root } = entry.state
    const kept = entry.view?.root === root ? entry.view : this.tabs.get(root.name)
    const view = kept && !reload ? kept : new View(root)
    // A screen that was dropped meanwhile has to load like one that is entered for the first time.
    const entered = direction === 'back' && view !== kept && root.cached ? 'none' : direction
    entry.view = view
    if (this.isTab(root.name)) this.tabs.set(root.name, view)
    this.built.add(view)
    Object.assign(view, { state: entry.state, lastShown: visit })
    Object.assign(this, {
      shown: view,
      current: entry.state,
      params: entry.params,
      direction,
      animated: !this.skipAnimation && (direction === 'forward' || direction === 'back'),
    })
    this.skipAnimation = false
    this.followAddress()

    const replaced = this.prepare(view, entry.state)
    const entering = slotsOf(view).filter((slot) => old !== view || slot.status === 'loading')
    this.whenLoaded(view, () => {
      if (visit !== this.visit) return
      this.build(view)
      this.enter(view, entering, entered, visit)
    })
    if (old && old !== view) this.emit(old, readySlotsOf(old), ['LEAVE', 'AFTER_LEAVE'], direction)
    this.emit(view, replaced, ['LEAVE', 'AFTER_LEAVE'], direction)
    this.unload(view, replaced)
    if (old && old !== view && (old.isOutdated || !old.root.cached)) this.forget(old)
    this.dropUnused()
    if (visit === this.visit) tell(this.changeDone, entry.state.name)
  }

  /** Sets up the slots that the state asks for and gives back those that it replaces. */
  private prepare(view: View, state: State): Slot[] {
    const replaced: Slot[] = []
    for (const [key, wanted] of Object.entries(state.views)) {
      const old = view.slots[key]
      if (old && old.view.state === wanted.state && old.status !== 'failed') continue
      if (old?.scope) replaced.push(old)
      view.slots[key] = { view: wanted, status: 'loading', template: null, scope: null }
    }
    return replaced
  }

  private whenLoaded(view: View, then: () => void) {
    const waiting = slotsOf(view).flatMap((slot) => {
      if (slot.status !== 'loading' || slot.template) return []
      const found = this.settings.load(slot.view)
      if (!found) slot.status = 'missing'
      if (found instanceof Promise) {
        return found.then(
          (template) => void (slot.template = markRaw(template)),
          (error) => {
            slot.status = 'failed'
            handleError(error)
          },
        )
      }
      if (found) slot.template = markRaw(found)
      return []
    })
    if (waiting.length) void Promise.all(waiting).then(then)
    else then()
  }

  private build(view: View) {
    for (const [key, slot] of Object.entries(view.slots)) {
      if (slot.status !== 'loading') continue
      const outer = this.building
      this.building = view
      try {
        const parent = (key === MAIN_VIEW ? null : view.scope) ?? this.settings.rootScope
        if (slot.view.controller)
          slot.scope = this.settings.injector.createController(slot.view.controller, parent)
        slot.status = 'ready'
        this.emit(view, [slot], ['LOADED'], 'forward')
      } catch (error) {
        slot.status = 'failed'
        handleError(error)
      } finally {
        this.building = outer
      }
    }
  }

  private enter(view: View, slots: Slot[], direction: Direction, visit: number) {
    const ready = slots.filter((slot) => slot.status === 'ready')
    this.emit(view, ready, ['BEFORE_ENTER'], direction)
    // The page stands when the later events come.
    void nextTick(() => {
      if (visit === this.visit) this.emit(view, ready, ['ENTER', 'AFTER_ENTER'], direction)
    })
  }

  /** A state that fills several parts of the screen has each event once. */
  private emit(view: View, slots: Slot[], names: ViewEventName[], direction: Direction) {
    const states = new Set(slots.map((slot) => slot.view.state))
    for (const name of names)
      for (const state of states) tell(this.viewEvents, { name, state, direction, view })
  }

  private unload(view: View, slots: Slot[]) {
    this.emit(
      view,
      slots.filter((slot) => slot.scope),
      ['UNLOADED'],
      'none',
    )
    for (const slot of slots) slot.scope?.$destroy()
  }

  private forget(view: View) {
    for (const entry of this.entries) if (entry.view === view) entry.view = null
    for (const [name, tab] of this.tabs) if (tab === view) this.tabs.delete(name)
  }

  /** Ends the views that nothing leads back to, and the longest unseen ones beyond the limit. */
  private dropUnused() {
    const kept = new Set<View>(this.tabs.values())
    this.entries.forEach((entry, at) => {
      if (at > this.index) entry.view = null
      if (entry.view) kept.add(entry.view)
    })
    if (this.shown) kept.add(this.shown)
    const oldest = [...kept].filter((view) => view !== this.shown).sort((a, b) => a.lastShown - b.lastShown)
    for (const view of oldest.slice(0, Math.max(0, kept.size - KEPT_VIEWS))) {
      this.forget(view)
      kept.delete(view)
    }
    for (const view of [...this.built]) {
      if (kept.has(view)) continue
      this.built.delete(view)
      this.unload(view, slotsOf(view))
    }
  }

  /** Every screen that stands in the page: the shown one and the kept ones. */
  get views(): View[] {
    return [
      ...new Set([...this.entries.map((entry) => entry.view), ...this.tabs.values(), this.shown]),
    ].filter((view): view is View => !!view)
  }

  /** The state of the screen that a component belongs to; another screen may be on show. */
  stateAround(part: DirectiveBinding['instance']) {
    for (let at = part; at; at = at.$parent) {
      const { view } = at.$props as { view?: unknown }
      if (view instanceof View) return view.state.name
    }
    return this.name
  }

  private followAddress() {
    const stops = this.entries.slice(0, this.index + 1)
    // A browser may refuse to change the address, say after too many changes; the screens do not need it.
    attempt(() =>
      this.settings.history.follow(stops.map(({ id, state }) => ({ id, address: state.address }))),
    )
  }

  private userMoved(id: string | undefined, path: string, isBefore: boolean) {
    const state = this.states.atAddress(path.split('?')[0]) ?? this.states.get(this.settings.home)!
    if (id && isBefore) {
      // Shown before the page was loaded again: only its address is known.
      this.entries.unshift({ id, state, params: markRaw({ ...state.params }), view: null })
      this.index++
    }
    const at = this.entries.findIndex((entry) => entry.id === id)
    if (at >= 0 && at < this.index && this.onUserBack()) return this.followAddress()
    if (at >= 0) return void this.change(this.entries[at], at < this.index ? 'back' : 'forward')
    this.go(state.name)
    this.followAddress()
  }
}

/** A listener that fails keeps nobody else from hearing. */
function tell<T>(listeners: Iterable<(data: T) => void>, data: T) {
  for (const listener of listeners) attempt(() => listener(data))
}

const slotsOf = (view: View) => Object.values(view.slots)
const readySlotsOf = (view: View) => slotsOf(view).filter((slot) => slot.status === 'ready')

const sameParams = (a: Params, b: Params) =>
  [...new Set([...Object.keys(a), ...Object.keys(b)])].every((key) => a[key] === b[key])
