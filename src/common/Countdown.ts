import { Live } from '@/screen_framework/scope'

/** Seconds until something may be asked for again: by the clock, which goes on while the phone sleeps. */
export class Countdown extends Live {
  /** -1: it may. */
  second = -1
  private timer?: ReturnType<typeof setInterval>

  get isRunning() {
    return this.second >= 0
  }

  start(seconds: number) {
    this.stop()
    this.second = seconds
    const end = Date.now() + seconds * 1000
    this.timer = setInterval(() => {
      this.second = Math.round((end - Date.now()) / 1000)
      if (this.second < 0) this.stop()
    }, 1000)
  }

  stop() {
    clearInterval(this.timer)
    this.second = -1
  }
}
