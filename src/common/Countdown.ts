import { Live } from '@/screen_framework/scope'

const CODE_WAIT = 120

/** The answer to a request for a verification code. */
export interface CodeReply {
  /** "007": a code is on its way already, and `secondsRange` says how long to wait for it. */
  SECURITY_CODE?: string
  secondsRange?: string | number
}

const UNITS: Record<string, number> = { h: 3600, m: 60, s: 1 }

/**
 * "4:05", and "1:04:05" from an hour on; or as a pattern says, such as "mm分ss秒". Its first unit holds all that is above
 * it, doubled letters have two digits.
 */
export function clockText(seconds: number, pattern = seconds < 3600 ? 'm:ss' : 'h:mm:ss') {
  let rest = Math.floor(seconds)
  return pattern.replace(/h+|m+|s+/g, (letters) => {
    const unit = UNITS[letters[0]]
    const count = Math.floor(rest / unit)
    rest %= unit
    return String(count).padStart(letters.length, '0')
  })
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

/** A countdown for each row of a list; the next list takes the place of the one before. */
export class Countdowns extends Live {
  private all: Countdown[] = []

  /** `onEnd` runs when the first of them is over. */
  start(seconds: (number | undefined)[], onEnd: () => void) {
    this.stop()
    let isOver = false
    const end = () => {
      if (!isOver) onEnd()
      isOver = true
    }
    this.all = seconds.map((left) => {
      const countdown = new Countdown()
      if (left && left > 0) countdown.start(left, end)
      return countdown
    })
  }
  stop() {
    for (const countdown of this.all.splice(0)) countdown.stop()
  }
  /** Seconds left for the row at `index`. */
  left(index: number) {
    return this.all[index]?.left ?? 0
  }
}
