import { markRaw, nextTick, toRaw, type Component, type DirectiveBinding } from 'vue'
import { answerNow } from './answers'
import type { BrowserHistory } from './browser_history'
import { attempt, handleError } from './exception'
import type { Injector } from './injector'
import { Live, Scope } from './scope'
import {
  MAIN_VIEW,
  StateRegistry,
  type RecordOf,
  type State,
  type StateName,
  type StateView,
  type ViewRecord,
} from './states'

export type Params = Record<string, unknown>
type ViewEventName =
  'LOADED' | 'BEFORE_ENTER' | 'ENTER' | 'AFTER_ENTER' | 'LEAVE' | 'AFTER_LEAVE' | 'UNLOADED'
/** "swap": from tab to tab; "none": the first view of all. */
type Direction = 'forward' | 'back' | 'swap' | 'none'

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
    /** The record that it is opened with. */
    readonly toParams: Params,
    readonly fromState: string | null,
    readonly fromParams: Params,
    readonly targetScope: Scope | null,
    /** Nobody asked for it: what has just come up on the screen stays open. */
    readonly isTidying = false,
  ) {}
  preventDefault() {
    this.defaultPrevented = true
  }
}

/** A part of a screen with its own template and model. */
export interface Slot {
  view: StateView
  status: 'loading' | 'ready' | 'failed'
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
  /** Its screen has had its first enter events. */
  wasEntered = false
  constructor(
    readonly root: State,
    /** What its state was opened with; it follows when the state is opened with something else. */
    readonly record: Params,
  ) {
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
  /** What the state was opened with: kept for as long as something leads back here. */
  record: Params
  view: View | null
}

/** Finds the code of a screen: at once when it has been loaded before, null when there is none. */
export type ScreenLoader = (view: ViewRecord) => Component | Promise<Component>

interface RouterSettings {
  injector: Injector
  rootScope: Scope
  load: ScreenLoader
  /** Brings the states that the start did without, and calls back once they are there. */
  loadStates?: (done: () => void) => void
  history: BrowserHistory
  isTab: (state: string) => boolean
  /** Entered for an address that no state has. */
  home: string
}

interface GoOptions {
  /** Builds the screen anew even when it is kept or shown. */
  reload?: boolean
  animate?: boolean
}

/** A record may be left out only where it has no field that must be there. */
type Opening<N> =
  Partial<RecordOf<N>> extends RecordOf<N>
    ? [record?: RecordOf<N>, options?: GoOptions]
    : [record: RecordOf<N>, options?: GoOptions]

const KEPT_VIEWS = 10

export class Router extends Live {
  readonly states = markRaw(new StateRegistry())
  entries: Entry[] = []
  index = -1
  /** The screen on show. */
  shown: View | null = null
  current: State | null = null
  direction: Direction = 'none'
  animated = false
  /** Path of the first state, unless one was entered before `start`. */
  startPath = ''
  /** What that state is opened with. */
  startRecord: Params = {}

  private isStarted = false
  private holds = 0
  private skipAnimation = false
  private visit = 0
  private visits = 0
  private wishes = 0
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
  /** The browser's back button leaves the page. */
  get isAtStart() {
    return this.settings.history.first + this.index <= 0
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
    this.settings.history.onMove((id, path, isBefore, isDrawn) => {
      this.skipAnimation = isDrawn
      this.userMoved(id, path, isBefore)
      // The screen may have stayed.
      this.skipAnimation = false
    })
    this.isStarted = true
    this.enterFirst()
  }
  private enterFirst() {
    if (this.isStarted && !this.holds && this.index < 0) this.goToAddress(this.startPath, this.startRecord)
  }

  /** What the first screen shows is still being found out: it comes with the call of what this returns. */
  holdStart(): () => void {
    this.holds++
    let isHeld = true
    return () => {
      if (isHeld) this.holds--
      isHeld = false
      this.enterFirst()
    }
  }

  goToAddress(path: string, record?: Params) {
    const state = this.states.atAddress(path.split('?')[0])
    if (!state && this.waitForStates(() => this.goToAddress(path, record))) return
    if (state) this.goTo(state.name, record)
    else this.goTo(this.settings.home)
    if (this.index < 0) this.goTo(this.settings.home)
  }

  /**
   * Enters a state with the record that its screen is to show. The record stays with the entry of the history: the
   * screen finds it there again after going back and after being built anew. The state right behind, named with the
   * same record or none, is gone back to.
   *
   * When this returns, history and address have changed and the present screen has been left. The new one is always
   * built and entered later: after the running code, and once its own code is there. False: the change was stopped.
   */
  go<N extends StateName>(name: N, ...opening: Opening<N>): boolean {
    return this.goTo(name, ...(opening as [Params?, GoOptions?]))
  }

  /** Goes back to the screen that asked for something and hands it over: these fields of its record are replaced. */
  returnTo<N extends StateName>(name: N, record?: Partial<RecordOf<N>>): boolean {
    for (let at = this.left ? this.index : this.index - 1; at >= 0; at--) {
      const entry = this.entries[at]
      if (entry.state.name === name)
        return this.change({ ...entry, record: { ...entry.record, ...record } }, 'back')
    }
    return this.goTo(name, record)
  }

  /** Where back leads from the screen on show, when whoever opened it has said so. */
  get wayBack() {
    return this.shown?.record.onBack as (() => void) | undefined
  }

  /**
   * What the screen now being built, else the one on show, was opened with; nothing for another state, after a reload
   * of the page and by address. Screens take it once, in their constructor: it follows when `returnTo` changes it.
   */
  opened<N extends StateName>(name: N): Partial<RecordOf<N>> {
    const { owner } = this
    const isThis = owner && (owner.state.name === name || owner.state.name.startsWith(`${name}.`))
    return (isThis ? owner.record : {}) as Partial<RecordOf<N>>
  }

  /** Like `go`, for names that come from a server, a push or an address; false also when there is no such state. */
  goTo(name: string, record?: Params, { reload = false, animate = true }: GoOptions = {}): boolean {
    const state = this.states.get(name)
    if (!state && this.waitForStates(() => this.goTo(name, record, { reload, animate }))) return true
    if (!state) {
      handleError(new Error(`There is no state ${name}`))
      return false
    }
    if (!animate) this.skipAnimation = true
    if (this.shown?.isOutdated && this.current === state) reload = true
    const wanted = { ...state.params, ...record }
    const present = this.entries[this.index]
    const isAsked = (entry?: Entry) =>
      entry?.state.name === name && (!hasFields(record) || sameRecord(entry.record, wanted))

    if (this.left) {
      if (isAsked(present)) return this.change(present, 'back', reload)
    } else {
      if (isAsked(present) && this.current === state && !reload) return true
      const isInPlace = reload || state !== state.root || this.current !== state
      // The same screen: only its inner view changes, or it is built anew.
      if (present?.state.root === state.root && isInPlace) {
        const isAnother = state === present.state && hasFields(record)
        const kept = isAnother ? {} : present.record
        const all = { ...state.params, ...kept, ...record }
        return this.change({ ...present, state, record: all }, 'forward', reload)
      }
    }

    const swap = this.isTab(this.name) && this.isTab(name)
    let earlier = this.index - 1
    if (swap)
      while (earlier > 0 && !isAsked(this.entries[earlier]) && this.isTab(this.entries[earlier].state.name))
        earlier--
    if (!this.left && isAsked(this.entries[earlier])) {
      return this.change(this.entries[earlier], swap ? 'swap' : 'back', reload)
    }
    const direction = swap ? 'swap' : this.current ? 'forward' : 'none'
    return this.change(this.newEntry(state, wanted), direction, reload)
  }

  /** What asks for a state that has not come yet is done once it has, unless another one is entered meanwhile. */
  private waitForStates(action: () => void) {
    const { loadStates } = this.settings
    if (this.states.isComplete || !loadStates) return false
    const wish = ++this.wishes
    loadStates(() => {
      if (wish === this.wishes) action()
    })
    return true
  }

  private newEntry(state: State, record: Params): Entry {
    return { id: `${this.session}-${++this.visits}`, state, record, view: null }
  }

  /** Goes back n views, never past the first; false when there is none behind. */
  back(n = 1): boolean {
    const target = Math.max(0, this.index - (this.left ? n - 1 : n))
    if (this.index < 0 || (target === this.index && !this.left)) return false
    return this.change(this.entries[target], 'back')
  }

  /** Makes a view behind the current one: the present screen drops out of the history, and those between. */
  makeBehindCurrent(steps = 1) {
    if (this.left || answerNow().hasLeft) return
    const first = Math.max(0, this.index + 1 - steps)
    this.entries.splice(first)
    this.index = first - 1
    // Whoever calls this goes on to another state as a rule; else nobody may stay on a screen that is done.
    setTimeout(() => {
      if (!this.left) return
      const behind = this.entries[this.index]
      // Not a change that the user made: a question that has come up meanwhile stays open.
      if (behind) return this.show(behind, 'back', false)
      const home = this.states.get(this.settings.home)!
      this.change(this.newEntry(home, { ...home.params }), 'forward', false, true)
    })
  }

  /** What back leads to where the present screen is the first. */
  putBehind<N extends StateName>(name: N) {
    const state = this.states.get(name)
    if (!state || this.index !== 0) return
    this.entries.unshift(this.newEntry(state, { ...state.params }))
    this.index++
  }

  /** Gives an entry of the history another state, shown when it is entered: 0 is the present one, -1 the one behind. */
  relabel<N extends StateName>(offset: number, name: N, record?: RecordOf<N>) {
    const entry = this.entries[this.index + offset]
    const state = this.states.get(name)
    if (entry && state) Object.assign(entry, { state, record: { ...state.params, ...record } })
  }

  clearKept() {
    for (const entry of this.entries) if (entry.view !== this.shown) entry.view = null
    this.tabs.clear()
    this.dropUnused()
  }

  /**
   * Nothing that was shown so far comes back, nor does the present screen once it is left. What it was opened with
   * goes too, unless the screen itself asks, to let somebody else in.
   */
  forgetHistory({ keepsRecord = false } = {}) {
    this.entries = this.entries.slice(this.index, this.index + 1)
    this.index = this.entries.length - 1
    if (!keepsRecord) for (const entry of this.entries) entry.record = { ...entry.state.params }
    if (this.shown) this.shown.isOutdated = true
    this.clearKept()
    this.followAddress()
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

  /** Tells later whether the user is still on the screen of now. */
  place() {
    const { shown } = this
    const here = () => this.entries[this.index]?.id
    const then = here()
    // Before the first screen there is none to be left, and a gate may have nothing behind it yet.
    return () => !then || here() === then || this.shown === shown
  }

  private change(entry: Entry, direction: Direction, reload = false, isTidying = false): boolean {
    if (answerNow().hasLeft) return false
    const event = new ChangeEvent(
      entry.state.name,
      entry.record,
      this.current?.name ?? null,
      this.shown?.record ?? {},
      this.shown?.scope ?? this.settings.rootScope,
      isTidying,
    )
    tell(this.changeStart, event)
    if (event.defaultPrevented) {
      this.followAddress()
      return false
    }
    this.wishes++
    const at = this.entries.findIndex((known) => known.id === entry.id)
    if (at >= 0) {
      this.index = at
      this.entries[at].state = entry.state
      replaceFields(this.entries[at].record, entry.record)
    } else {
      if (this.isTab(entry.state.name) && !this.isTab(this.name)) this.dropDownToHome(entry.state.name)
      this.entries.splice(this.index + 1, Infinity, entry)
      this.index++
    }
    this.show(this.entries[this.index], direction, reload)
    return true
  }

  /** Tab pages are where everything starts: nothing but the home tab lies behind them. */
  private dropDownToHome(tab: string) {
    const { home } = this.settings
    const at = tab === home ? -1 : this.entries.findIndex(({ state }) => state.name === home)
    this.index = Math.min(at, this.index)
  }

  private show(entry: Entry, direction: Direction, reload: boolean) {
    const visit = ++this.visit
    const old = this.shown
    const { root } = entry.state
    const kept = entry.view?.root === root ? entry.view : this.tabs.get(root.name)
    // One that has outlived its person is not shown again, whichever part of it is entered.
    const view = kept && !reload && !kept.isOutdated ? kept : new View(root, entry.record)
    if (view.record !== entry.record) {
      // A kept tab page that is entered without anything new shows what it showed.
      if (hasFields(entry.record)) replaceFields(view.record, entry.record)
      entry.record = view.record
    }
    entry.view = view
    if (this.isTab(root.name)) this.tabs.set(root.name, view)
    this.built.add(view)
    Object.assign(view, { state: entry.state, lastShown: visit })
    Object.assign(this, {
      shown: view,
      current: entry.state,
      direction,
      animated: !this.skipAnimation && (direction === 'forward' || direction === 'back'),
    })
    this.skipAnimation = false
    this.followAddress()

    const replaced = this.prepare(view, entry.state)
    const entering = slotsOf(view).filter((slot) => old !== view || slot.status === 'loading')
    if (old && old !== view) this.emit(old, readySlotsOf(old), ['LEAVE', 'AFTER_LEAVE'], direction)
    this.emit(view, replaced, ['LEAVE', 'AFTER_LEAVE'], direction)
    this.unload(view, replaced)
    if (old && old !== view && (old.isOutdated || !old.root.cached)) this.forget(old)
    this.dropUnused()
    if (visit !== this.visit) return
    tell(this.changeDone, entry.state.name)
    void this.load(view).then(() => {
      if (visit !== this.visit) return
      this.build(view)
      // A screen that was never entered has to load like any new one, also on the way back.
      this.enter(view, entering, direction === 'back' && !view.wasEntered ? 'none' : direction, visit)
    })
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

  private load(view: View) {
    const waiting = slotsOf(view).flatMap((slot) => {
      if (slot.status !== 'loading' || slot.template) return []
      const found = this.settings.load(slot.view)
      const fill = (template: Component) => (slot.template = markRaw(template))
      if (found instanceof Promise) {
        return found.then(fill, (error) => {
          slot.status = 'failed'
          handleError(error)
        })
      }
      fill(found)
      return []
    })
    return Promise.all(waiting)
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
    if (ready.length) view.wasEntered = true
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
    const known = this.states.atAddress(path.split('?')[0])
    if (!known && this.waitForStates(() => this.userMoved(id, path, isBefore))) return
    const state = known ?? this.states.get(this.settings.home)!
    if (id && isBefore) {
      // Shown before the page was loaded again: only its address is known.
      this.entries.unshift({ id, state, record: { ...state.params }, view: null })
      this.index++
    }
    const at = this.entries.findIndex((entry) => entry.id === id)
    if (at >= 0 && at < this.index && this.onUserBack()) return this.followAddress()
    if (at >= 0) return void this.change(this.entries[at], at < this.index ? 'back' : 'forward')
    this.goTo(state.name)
    this.followAddress()
  }
}

/** A listener that fails keeps nobody else from hearing. */
function tell<T>(listeners: Iterable<(data: T) => void>, data: T) {
  for (const listener of listeners) attempt(() => listener(data))
}

const slotsOf = (view: View) => Object.values(view.slots)
const readySlotsOf = (view: View) => slotsOf(view).filter((slot) => slot.status === 'ready')

const hasFields = (record?: object) => !!record && Object.keys(record).length > 0

const sameRecord = (a: Params, b: Params) =>
  [...new Set([...Object.keys(a), ...Object.keys(b)])].every((key) => toRaw(a[key]) === toRaw(b[key]))

function replaceFields(record: Params, wanted: Params) {
  const fields = { ...wanted }
  for (const key of Object.keys(record)) if (!(key in fields)) delete record[key]
  Object.assign(record, fields)
}
