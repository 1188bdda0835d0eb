import { Live } from '@/screen_framework/scope'

const CODE_WAIT = 120

/** The answer to a request for a verification code. */
export interface CodeReply {
  /** "007": a code is on its way already, and `secondsRange` says how long to wait for it. */
  SECURITY_CODE?: string
  secondsRange?: string | number
}

/** "4:05", or "1:04:05" from an hour on. */
export function clockText(seconds: number) {
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60]
  if (!parts[0]) parts.shift()
  return parts.map((part, at) => (at ? String(part).padStart(2, '0') : part)).join(':')
}

/** Until when something must not be done again. It goes by the clock: a sleeping phone does not stop it. */
export class Countdown extends Live {
  /** Whole seconds. */
  left = 0
  /** Requests on their way. */
  private asking = 0
  private until = 0
  private timer: ReturnType<typeof setInterval> | undefined
  private onEnd?: () => void

  /** What is left, as a clock shows it. */
  get text() {
    return clockText(this.left)
  }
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

  /** `onEnd` runs when the time is over, not when it is stopped. */
  start(seconds: number, onEnd?: () => void) {
    this.stop()
    this.onEnd = onEnd
    this.until = Date.now() + seconds * 1000
    this.timer = setInterval(() => this.tick(), 1000)
    this.tick()
  }
  /** Until another code may be asked for. */
  startForCode(reply?: CodeReply | null) {
    this.start((reply?.SECURITY_CODE === '007' && Number(reply.secondsRange)) || CODE_WAIT)
  }
  stop() {
    clearInterval(this.timer)
    this.left = this.asking = 0
  }

  private tick() {
    this.left = Math.max(0, Math.ceil((this.until - Date.now()) / 1000))
    if (this.left) return
    this.stop()
    this.onEnd?.()
  }
}
