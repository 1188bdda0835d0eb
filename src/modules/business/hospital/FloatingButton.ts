import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import '@/app/CacheServiceBus'

interface Place {
  top: number
  left: number
}

const HEADER = 44
const TAB_BAR = 56
/** A shaking finger moves nothing. */
const SLOP = 6
/** On a wide window the app stands in its middle. */
const FRAME_WIDTH = 768

/** A button over the screen, which the user drags out of the way; it comes to rest at an edge. */
export class FloatingButton extends Live {
  left = 0
  top = 0
  isDragged = false
  private pressed: { x: number; y: number } | null = null
  private restingTop = 0

  constructor(
    /** Where the device keeps its place. */
    private readonly key: string,
    private readonly size: { width: number; height: number },
    private readonly startSide: 'left' | 'right' | 'always right',
  ) {
    super()
    this.restore()
  }

  get side() {
    return this.left > 0 ? 'right' : 'left'
  }

  /** Takes the place it was left at; the window may have another size by now. */
  restore() {
    const start = { top: this.restingTop, left: this.startSide === 'left' ? 0 : 1 }
    const place = this.store.get<Place>(this.key) ?? start
    this.top = Number(place.top) || 0
    this.settle(place.left > 0)
  }

  /** Where it hides nothing: it stays there until the user moves it. */
  restAt(top: number) {
    this.restingTop = top
    if (!this.pressed) this.restore()
  }

  press({ clientX: x, clientY: y }: PointerEvent) {
    this.pressed = { x, y }
  }

  drag({ clientX: x, clientY: y }: PointerEvent) {
    if (!this.pressed) return
    this.isDragged ||= Math.hypot(x - this.pressed.x, y - this.pressed.y) > SLOP
    if (!this.isDragged) return
    this.top = y - 20
    if (this.startSide === 'always right') return
    this.left = x - Math.max(0, (innerWidth - FRAME_WIDTH) / 2) - this.size.width / 2
  }

  leave() {
    this.pressed = null
    if (!this.isDragged) return
    this.settle(this.left > this.frameWidth / 2)
    this.store.set(this.key, { top: this.top, left: this.left } satisfies Place)
    // The tap that ends the drag is still to come.
    setTimeout(() => (this.isDragged = false))
  }

  private settle(isRight: boolean) {
    this.left = isRight || this.startSide === 'always right' ? this.frameWidth - this.size.width : 0
    this.top = Math.max(HEADER, Math.min(this.top, innerHeight - TAB_BAR - this.size.height))
  }
  private get frameWidth() {
    return Math.min(innerWidth, FRAME_WIDTH)
  }
  private get store() {
    return injector.get('CacheServiceBus').getStorageCache()
  }
}
