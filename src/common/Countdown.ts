import { Live } from '@/screen_framework/scope'

/** Until when something must not be done again. It goes by the clock: a sleeping phone does not stop it. */
export class Countdown extends Live {
  /** Whole seconds. */
  left = 0
  /** The request is on its way. */
  isAsking = false
  private until = 0
  private timer: ReturnType<typeof setInterval> | undefined

  get isLocked() {
    return this.isAsking || this.left > 0
  }

  /** Call it when the request leaves, and `release` when it is settled, whatever came of it. */
  lock() {
    this.isAsking = true
  }
  release() {
    this.isAsking = false
  }

  start(seconds: number) {
    this.stop()
    this.until = Date.now() + seconds * 1000
    this.timer = setInterval(() => this.tick(), 1000)
    this.tick()
  }
  stop() {
    clearInterval(this.timer)
    this.left = 0
  }

  private tick() {
    this.left = Math.max(0, Math.ceil((this.until - Date.now()) / 1000))
    if (!this.left) this.stop()
  }
}
