import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'

interface Settings {
  /** Where the device keeps its place. */
  key: string
  width: number
  top: number
  /** Where it lies at first. */
  side: 'left' | 'right' | 'always right'
}

interface Place {
  top: number
  left: number
}

/** Room for the header above and the tab bar below. */
const HIGHEST = 44
const LOWEST = 90
/** A shaking finger moves nothing. */
const SLOP = 6
/** On a wide window the app stands in its middle. */
const FRAME_WIDTH = 768

/** A button over the screen, which the user drags out of the way; it comes to rest at an edge. */
export class FloatingButton extends Live {
  left = 0
  top = 0
  isDragged = false
  private start: { x: number; y: number } | null = null

  constructor(private readonly settings: Settings) {
    super()
    this.restore()
  }

  get side() {
    return this.left > 0 ? 'right' : 'left'
  }

  /** Takes the place it was left at; the window may have another size by now. */
  restore() {
    const { key, top, side } = this.settings
    const { top: storedTop, left } = this.store.get<Place>(key) ?? { top, left: side === 'left' ? 0 : 1 }
    this.top = Number(storedTop) || 0
    this.settle(left > 0)
  }

  press({ clientX: x, clientY: y }: PointerEvent) {
    this.start = { x, y }
  }

  drag({ clientX: x, clientY: y }: PointerEvent) {
    if (!this.start) return
    this.isDragged ||= Math.hypot(x - this.start.x, y - this.start.y) > SLOP
    if (!this.isDragged) return
    this.top = y - 20
    if (this.settings.side === 'always right') return
    this.left = x - Math.max(0, (innerWidth - FRAME_WIDTH) / 2) - this.settings.width / 2
  }

  leave() {
    this.start = null
    if (!this.isDragged) return
    this.settle(this.left > this.frameWidth / 2)
    this.store.set(this.settings.key, { top: this.top, left: this.left } satisfies Place)
    // The tap that ends the drag is still to come.
    setTimeout(() => (this.isDragged = false))
  }

  private settle(isRight: boolean) {
    this.left = isRight || this.settings.side === 'always right' ? this.frameWidth - this.settings.width : 0
    this.top = Math.max(HIGHEST, Math.min(this.top, innerHeight - LOWEST))
  }
  private get frameWidth() {
    return Math.min(innerWidth, FRAME_WIDTH)
  }
  private get store() {
    return injector.get('CacheServiceBus').getStorageCache()
  }
}
