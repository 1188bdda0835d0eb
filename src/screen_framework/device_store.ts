const DEVICE = Symbol('the store of the device')

/** A store of the device as the page sees it: what the device does not take lasts as long as the page. */
class PageStore {
  [key: string]: unknown
  private readonly [DEVICE]?: Storage

  constructor(device?: Storage) {
    quietly(() => Object.assign(this, device))
    this[DEVICE] = device
  }

  get length() {
    return Object.keys(this).length
  }
  key(index: number) {
    return Object.keys(this)[index] ?? null
  }
  getItem(key: string) {
    return Object.hasOwn(this, key) ? this[key] : null
  }
  setItem(key: string, value: unknown) {
    const text = (this[key] = String(value))
    const isKept = quietly(() => this[DEVICE]?.setItem(key, text))
    // The next start had better find nothing than what no longer holds.
    if (!isKept) quietly(() => this[DEVICE]?.removeItem(key))
  }
  removeItem(key: string) {
    delete this[key]
    quietly(() => this[DEVICE]?.removeItem(key))
  }
  clear() {
    for (const key of Object.keys(this)) delete this[key]
    quietly(() => this[DEVICE]?.clear())
  }
}

/** Some devices refuse whatever is asked of a store. */
function quietly(action: () => void) {
  try {
    action()
    return true
  } catch {
    return false
  }
}

function find(name: 'localStorage' | 'sessionStorage') {
  try {
    return window[name] ?? undefined
  } catch {
    return undefined
  }
}

// Pages in a frame of another site may be refused their stores, and these may be full: the app works all the same.
for (const name of ['localStorage', 'sessionStorage'] as const)
  Object.defineProperty(window, name, { value: new PageStore(find(name)) })
