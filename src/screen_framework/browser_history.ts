export interface Stop {
  id: string
  address: string
}

/** Keeps the browser's own history in step with the app's. */
export interface BrowserHistory {
  /** The path the page was opened with, without "#". */
  readonly path: string
  /** The number of the app's first stop: before 0 lie other pages. */
  readonly first: number
  /** `stops` are the screens from the first to the present one. */
  follow(stops: Stop[]): void
  onMove(listener: MoveListener): void
}

/**
 * The user moved. `id` is absent when the address was typed; `isBefore`: to a stop from before the page's load;
 * `isDrawn`: the browser has shown the way there, as with a swipe.
 */
type MoveListener = (id: string | undefined, path: string, isBefore: boolean, isDrawn: boolean) => void

/** Older iPhones don't say so, and nearly always somebody has swiped there. */
const isDrawn = ({ hasUAVisualTransition }: PopStateEvent) =>
  hasUAVisualTransition ?? /iPhone|iPad|iPod/.test(navigator.userAgent)

/** For tests and pages without a usable address bar. */
export class NoBrowserHistory implements BrowserHistory {
  readonly first = 0
  constructor(readonly path = '') {}
  follow() {}
  onMove() {}
}

/** What the browser keeps with each stop; it outlives the page. */
interface Place {
  id: string
  /** The stop's number in the browser's history. */
  at: number
}

/**
 * Going back in a browser takes effect later, so the steps towards the wanted stops are made one by one,
 * each from where the browser then stands.
 */
export class PageHistory implements BrowserHistory {
  /** Where the browser stands, and where the app's first stop lies. */
  private position = (history.state as Place | null)?.at ?? 0
  first = this.position
  /** By their numbers in the browser's history. */
  private readonly stops: Stop[] = []
  private wanted: Stop[] = []
  private travelling: { target: number; timer: ReturnType<typeof setTimeout> } | undefined
  private listener: MoveListener = () => {}

  constructor() {
    addEventListener('popstate', (event) => this.moved(event.state, isDrawn(event)))
  }

  get path() {
    return location.hash.replace(/^#/, '')
  }

  onMove(listener: MoveListener) {
    this.listener = listener
  }

  follow(stops: Stop[]) {
    this.wanted = stops
    this.step()
  }

  private step() {
    const { first, stops, wanted } = this
    if (this.travelling || !wanted.length) return
    const missing = wanted.findIndex(({ id }, index) => stops[first + index]?.id !== id)
    const next = first + (missing < 0 ? wanted.length : missing)
    // New stops are pushed, which drops those ahead; only the last one of all is exchanged in place.
    const isLast = next === this.position && next === stops.length - 1
    const from = missing === 0 || (missing > 0 && isLast) ? next : next - 1
    if (from !== this.position) return this.travel(from)
    this.write('replaceState', wanted[from - first])
    for (const stop of wanted.slice(from - first + 1)) this.write('pushState', stop)
  }

  private write(how: 'pushState' | 'replaceState', stop: Stop) {
    if (how === 'pushState') this.stops.length = ++this.position
    const old = this.stops[this.position]
    if (old?.id === stop.id && old.address === stop.address) return
    this.stops[this.position] = stop
    history[how]({ id: stop.id, at: this.position } satisfies Place, '', `#${stop.address}`)
  }

  private travel(target: number) {
    // A browser that refuses to move says nothing; one on a busy phone may move after seconds.
    this.travelling = { target, timer: setTimeout(() => this.arrive(target), 10_000) }
    history.go(target - this.position)
  }

  private rest() {
    clearTimeout(this.travelling?.timer)
    this.travelling = undefined
  }

  private arrive(position: number) {
    this.rest()
    this.position = position
    this.step()
  }

  /** A typed address follows the present one and has no place yet. */
  private moved(place: Place | null, isDrawn: boolean) {
    const at = place?.at ?? this.position + 1
    if (this.travelling && place) return this.arrive(at)
    const isBefore = at < this.first
    if (isBefore) this.first = at
    if (!place) this.stops.length = at
    if (!place || this.stops[at]?.id !== place.id)
      this.stops[at] = { id: place?.id ?? '', address: this.path }
    // What the app has asked for still comes when it lies behind; the way forward is cut off.
    if (this.travelling && this.travelling.target >= at) this.rest()
    this.position = at
    this.listener(place?.id, this.path, isBefore, isDrawn)
  }
}
