const DEVICE = Symbol('the store of the device')
/** What stands here otherwise than on the device, as that refused it. */
const REFUSED = Symbol('keys that the device did not take')

const ofPage = new Set<string>()
/** Other tabs change them for themselves and for the next start, not for this page. */
export const keepForPage = (keys: string[]) => keys.forEach((key) => ofPage.add(key))

/** A store of the device as the page sees it: what the device does not take lasts as long as the page. */
export class PageStore {
  [key: string]: unknown
  private readonly [DEVICE]?: Storage
  private readonly [REFUSED] = new Set<string>()

  constructor(device?: Storage) {
    quietly(() => Object.assign(this, device))
    this[DEVICE] = device
    addEventListener('storage', ({ key, storageArea }) => {
      if (storageArea !== device) return
      if (key !== null) return this.takeOver(key)
      for (const one of Object.keys(this)) this.takeOver(one)
    })
  }

  get length() {
    return Object.keys(this).length
  }
  key(index: number) {
    return Object.keys(this)[index] ?? null
  }
  getItem(key: string) {
    this.follow(key)
    return Object.hasOwn(this, key) ? this[key] : null
  }
  setItem(key: string, value: unknown) {
    const text = (this[key] = String(value))
    const isKept = this.tell(key, (device) => device.setItem(key, text))
    // The next start had better find nothing than what no longer holds.
    if (!isKept) quietly(() => this[DEVICE]?.removeItem(key))
  }
  removeItem(key: string) {
    delete this[key]
    this.tell(key, (device) => device.removeItem(key))
  }
  clear() {
    for (const key of Object.keys(this)) this.removeItem(key)
    quietly(() => this[DEVICE]?.clear())
  }

  private tell(key: string, action: (device: Storage) => void) {
    const isKept = quietly(() => this[DEVICE] && action(this[DEVICE]))
    if (isKept) this[REFUSED].delete(key)
    else this[REFUSED].add(key)
    return isKept
  }

  /** Another tab may have written since. */
  private follow(key: string) {
    const device = this[DEVICE]
    if (!device || ofPage.has(key) || this[REFUSED].has(key)) return
    quietly(() => {
      const text = device.getItem(key)
      if (text === null) delete this[key]
      else this[key] = text
    })
  }
  private takeOver(key: string) {
    this[REFUSED].delete(key)
    this.follow(key)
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
