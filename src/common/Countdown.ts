import { Live } from '@/screen_framework/scope'

/** Until when something must not be done again. It goes by the clock: a sleeping phone does not stop it. */
export class Countdown extends Live {
  /** Whole seconds. */
  left = 0
  /** Requests on their way. */
  private asking = 0
  private until = 0
  private timer: ReturnType<typeof setInterval> | undefined

  get isLocked() {
    return this.asking > 0 || this.left > 0
  }

  /** Call it when the request leaves, and `release` when it is settled, whatever came of it. */
  lock() {
    this.asking++
  }
  release() {
    this.asking = Math.max(0, this.asking - 1)
  }

  start(seconds: number) {
    this.stop()
    this.until = Date.now() + seconds * 1000
    this.timer = setInterval(() => this.tick(), 1000)
    this.tick()
  }
  stop() {
    clearInterval(this.timer)
    this.left = this.asking = 0
  }

  private tick() {
    this.left = Math.max(0, Math.ceil((this.until - Date.now()) / 1000))
    if (!this.left) this.stop()
  }
}
