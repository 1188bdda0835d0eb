import { markRaw } from 'vue'

/** What a state fills: a screen template and the model behind it. */
export interface ViewRecord {
  templateUrl: string
  controller?: string
}

export interface RouteEntry {
  url: string
  /** false, also as text: the screen is built anew on every entry. */
  cache?: false | 'false'
  /** Parameters that travel beside the address, with their defaults. */
  params?: Record<string, unknown>
  /**
   * Entering it does something, even without a record: "login" logs in or off, or asks whom a link has brought; "send"
   * pays or sends.
   */
  acts?: Deed
  views: Record<string, ViewRecord>
}
export type Deed = 'login' | 'send'

/** State name to entry; a dot in a name makes a child state. */
export type RouteTable = Record<string, RouteEntry>

/** The names of the app's states, taken from its route tables. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface StateNames {}
export type StateName = keyof StateNames & string

/** State name to the record that it is opened with; each feature adds its own states. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Opened {}
/** Every state can be opened with a way back of its own; who opened it may be gone by then. */
interface WayBack {
  onBack?: () => void
}
export type RecordOf<N> = (N extends keyof Opened ? Opened[N] : unknown) & WayBack

export interface State {
  name: string
  parent: State | null
  /** The top-level state whose screen holds this one's. */
  root: State
  address: string
  cached: boolean
  /** After a reload of the page it is not opened by itself. */
  acts?: Deed
  params: Record<string, unknown>
  /** Every view to be filled while this state is current, by "name@state" or "main_view". */
  views: Record<string, StateView>
}

export interface StateView extends ViewRecord {
  /** The state that asked for it: its name comes with the view's events. */
  state: string
}

export const MAIN_VIEW = 'main_view'

export class StateRegistry {
  private readonly states = new Map<string, State>()
  private readonly byAddress = new Map<string, State>()
  private readonly known = new Set<RouteTable>()
  /** Gives all tables once they have come: the start does without most of them. */
  later?: () => RouteTable[] | null

  /** A table that is known already, say from the start, may come again. */
  register(tables: RouteTable[]) {
    for (const table of tables) {
      if (this.known.has(table)) continue
      this.known.add(table)
      for (const [name, entry] of Object.entries(table)) this.add(name, entry)
    }
  }

  /** False while states may still come. */
  get isComplete() {
    const tables = this.later?.()
    if (tables) {
      this.later = undefined
      this.register(tables)
    }
    return !this.later
  }

  get(name: string) {
    return this.states.get(name) ?? (this.isComplete ? this.states.get(name) : undefined)
  }

  get all() {
    return [...this.states.values()]
  }

  /** Browsers write some characters of a state's address escaped. */
  atAddress(path: string) {
    const address = decodeLeniently(path)
    return this.byAddress.get(address) ?? (this.isComplete ? this.byAddress.get(address) : undefined)
  }

  private add(name: string, entry: RouteEntry) {
    if (this.states.has(name)) throw new Error(`State ${name} is registered twice`)
    const parent = this.states.get(name.slice(0, Math.max(name.lastIndexOf('.'), 0))) ?? null
    const own = Object.entries(entry.views).map(([target, view]) => [
      target === MAIN_VIEW || target.includes('@') || !parent ? target : `${target}@${parent.name}`,
      { ...view, state: name },
    ])
    const state = markRaw({
      name,
      parent,
      address: (parent?.address ?? '') + entry.url,
      cached: String(entry.cache) !== 'false' && (parent?.cached ?? true),
      params: entry.params ?? {},
      acts: entry.acts ?? parent?.acts,
      views: { ...parent?.views, ...Object.fromEntries(own) },
    } as State)
    state.root = parent?.root ?? state
    this.states.set(name, state)
    // Two states may share an address: the first one answers it, the other is entered by name.
    if (!this.byAddress.has(state.address)) this.byAddress.set(state.address, state)
  }
}

export function decodeLeniently(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
