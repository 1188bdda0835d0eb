import { toRaw } from 'vue'
import { attempt } from '@/screen_framework/exception'
import type { View } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'

/** Requests that somebody waits for together. */
interface Wait {
  open: number
  hasAsked: boolean
  /** The user asks once more: an answer that was kept will not do. */
  isFresh: boolean
  /** Nobody sees from the end alone that nothing came of it, as with a button. */
  isMute: boolean
  /** No screen waits for it. */
  isBackground: boolean
  onEnd: () => void
}
/** Who waits for the requests that leave now. */
let current: Wait | null = null

function during(wait: Wait | null, action: () => void) {
  const outer = current
  current = wait
  try {
    action()
  } finally {
    current = outer
  }
}

function close(wait: Wait) {
  if (!--wait.open && wait.hasAsked) wait.onEnd()
}

/** Runs `ask` and tells when its requests are over, with those that their answers led to; false when there are none. */
export function awaitRequests(
  ask: () => void,
  onEnd: () => void,
  { isFresh = !!current?.isFresh, isMute = false, isBackground = false } = {},
) {
  const wait = { open: 1, hasAsked: false, isFresh, isMute, isBackground, onEnd }
  during(wait, ask)
  close(wait)
  return wait.hasAsked
}

let isExplained = false

/** For whoever says itself what became of its requests when no answer comes. */
export function explaining<T>(ask: () => T): T {
  const outer = isExplained
  isExplained = true
  try {
    return ask()
  } finally {
    isExplained = outer
  }
}

/** For a user who asks once more: no answer comes from the cache. */
export const askAfresh = (ask: () => void) => awaitRequests(ask, () => {}, { isFresh: true, isMute: true })

/** Asks in a while: whoever waits now goes on waiting for it. */
export function askLater(ask: () => void, milliseconds: number) {
  const request = openRequest(null)
  setTimeout(() => {
    request.run(ask)
    request.close(false)
  }, milliseconds)
}

/** What is asked for now, the user asks for once more, and wants to hear when nothing comes of it. */
export const isAskedAfresh = () => !!current?.isFresh

/**
 * For what nobody waits for: its requests leave one after the other. A browser holds few connections to a server, and
 * while that hangs they must not all be taken when the patient taps.
 */
export class BackgroundRequests {
  private readonly waiting: (() => void)[] = []
  private isBusy = false

  readonly add = (ask: () => void) => {
    this.waiting.push(ask)
    if (!this.isBusy) this.next()
  }
  private next() {
    const ask = this.waiting.shift()
    this.isBusy = !!ask
    const hasAsked =
      ask &&
      awaitRequests(
        () => attempt(ask),
        () => this.next(),
        { isFresh: false, isBackground: true },
      )
    if (ask && !hasAsked) this.next()
  }
}

/** What has become of the requests of a screen. */
class ScreenRequests extends Live {
  open = 0
  /** An answer did not get through to the screen. */
  isLost = false
  /** How many places of the screen show that they wait. */
  spinners = 0
}
const ofScreens = new WeakMap<View, ScreenRequests>()

export function requestsOf(view: View) {
  const key = toRaw(view)
  const known = ofScreens.get(key) ?? new ScreenRequests()
  ofScreens.set(key, known)
  return known
}

/** For the transport: a request that leaves for the screen of `view`. */
export function openRequest(view: View | null) {
  const wait = current
  const screen = wait?.isBackground ? null : view && requestsOf(view)
  if (wait) {
    wait.open++
    wait.hasAsked = true
  }
  if (screen) screen.open++
  return {
    isAwaited: !!wait && !wait.isMute,
    isExplained,
    isMute: !!wait?.isMute,
    isFresh: !!wait?.isFresh,
    /** Runs a step of dealing with the answer; what fails in it is reported and holds nobody up. */
    run: (step: () => void) => during(wait, () => attempt(step)),
    close(isLost: boolean) {
      if (screen) {
        screen.open--
        screen.isLost ||= isLost
      }
      if (wait) close(wait)
    },
  }
}

/** An answer has something else where a list should be: it can't be read, as one that is no JSON. */
export class NoList extends TypeError {}

/** The list of an answer, also where it may be absent; for whoever would not notice otherwise that it is none. */
export function listOf<T>(value: readonly T[] | null | undefined): T[] {
  const list: unknown = value || []
  if (Array.isArray(list)) return list
  throw new NoList('The answer holds no list')
}
