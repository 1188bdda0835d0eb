export interface Stop {
  id: string
  address: string
}

/** Keeps the browser's own history in step with the app's. */
export interface BrowserHistory {
  /** The path the page was opened with, without "#". */
  readonly path: string
  /** `stops` are the screens from the first to the present one. */
  follow(stops: Stop[]): void
  /** The user moved: `id` is absent when the address was typed or comes from before a reload. */
  onMove(listener: (id: string | undefined, path: string) => void): void
}

/** For tests and pages without a usable address bar. */
export class NoBrowserHistory implements BrowserHistory {
  constructor(readonly path = '') {}
  follow() {}
  onMove() {}
}

/**
 * Going back in a browser takes effect later, so the steps towards the wanted stops are made one by one,
 * each from where the browser then stands.
 */
export class PageHistory implements BrowserHistory {
  private stack: Stop[] = []
  private position = -1
  private wanted: Stop[] = []
  private listener: (id: string | undefined, path: string) => void = () => {}
  private arrived: (() => void) | null = null

  constructor() {
    addEventListener('popstate', (event) => this.moved(event.state?.id))
  }

  get path() {
    return location.hash.replace(/^#/, '')
  }

  onMove(listener: (id: string | undefined, path: string) => void) {
    this.listener = listener
  }

  follow(stops: Stop[]) {
    this.wanted = stops
    this.step()
  }

  private step() {
    if (this.arrived || !this.wanted.length) return
    let shared = 0
    while (shared <= this.position && this.stack[shared].id === this.wanted[shared]?.id) shared++
    const target = Math.min(shared, this.wanted.length - 1)
    if (this.position > target) return this.travel(target)
    for (let at = Math.max(this.position, 0); at < this.wanted.length; at++) this.write(at, this.wanted[at])
  }

  private write(at: number, { id, address }: Stop) {
    const old = this.stack[at]
    if (at === this.position && old.id === id && old.address === address) return
    if (at > this.position && this.position >= 0) history.pushState({ id }, '', `#${address}`)
    else history.replaceState({ id }, '', `#${address}`)
    this.stack.splice(at, at > this.position ? Infinity : 1, { id, address })
    this.position = at
  }

  private travel(target: number) {
    const arrived = () => {
      clearTimeout(giveUp)
      this.arrived = null
      this.position = target
      this.step()
    }
    // A browser that refuses to move says nothing.
    const giveUp = setTimeout(arrived, 1000)
    this.arrived = arrived
    history.go(target - this.position)
  }

  private moved(id?: string) {
    if (this.arrived) return this.arrived()
    const known = this.stack.findIndex((stop) => stop.id === id)
    if (known >= 0) {
      this.position = known
    } else {
      // A typed address follows the present one; what lies around a stop of an earlier page load is unknown.
      const place = id ? 0 : this.position + 1
      this.stack.splice(place, Infinity, { id: id ?? '', address: this.path })
      this.position = place
    }
    this.listener(id, this.path)
  }
}
