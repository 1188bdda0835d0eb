/** Stands in for a store of the device; it forgets with the page. */
class PageStore {
  [key: string]: unknown

  getItem(key: string) {
    return Object.hasOwn(this, key) ? this[key] : null
  }
  setItem(key: string, value: unknown) {
    this[key] = String(value)
  }
  removeItem(key: string) {
    delete this[key]
  }
  clear() {
    for (const key of Object.keys(this)) delete this[key]
  }
}

/** About what one run of the app writes. */
const ROOM = ' '.repeat(50_000)

// Pages in a frame of another site may be refused their stores, and these may be full: the app works all the same.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  let kept = {}
  try {
    kept = { ...window[name] }
    window[name].setItem('room', ROOM)
    window[name].removeItem('room')
  } catch {
    Object.defineProperty(window, name, { value: Object.assign(new PageStore(), kept) })
  }
}
