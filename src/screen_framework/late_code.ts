type Instantiate = (this: object, ...args: unknown[]) => Promise<unknown>
const { System } = window as { System?: { constructor: { prototype: { instantiate: Instantiate } } } }

/** Scripts that did not arrive, to be asked for again. */
const lost = new Set<() => void>()
const askers = new Set<(error: unknown) => void>()
const PATIENCE = 30000

// A build's module loader never asks again for a script that once failed, and a phone is without a network
// every day. So it hears of no failure: the script is waited for, and who asked with `loadLate` is told.
if (System) {
  const loader = System.constructor.prototype
  const { instantiate } = loader
  loader.instantiate = function (...args) {
    return Promise.resolve(instantiate.apply(this, args)).catch((error) => {
      for (const tell of askers) tell(error)
      setTimeout(askAgain, PATIENCE)
      return new Promise((resolve) => lost.add(() => resolve(loader.instantiate.apply(this, args))))
    })
  }
}

/** For whoever wants to hear of every script that does not arrive. */
export const followLosses = (tell: () => void) => void askers.add(tell)

function askAgain() {
  for (const retry of lost) retry()
  lost.clear()
}
addEventListener('online', askAgain)

/** Loads code that somebody will need whenever it comes. */
export function loadSurely<T>(load: () => Promise<T>): Promise<T> {
  askAgain()
  return load()
}

/** Loads code that comes with its first use; fails when it does not arrive, and may be called again then. */
export function loadLate<T>(load: () => Promise<T>): Promise<T> {
  askAgain()
  let stop: (error: unknown) => void = () => {}
  const failure = new Promise<never>((_, reject) => askers.add((stop = reject)))
  const timer = setTimeout(() => stop(new Error('Code does not arrive')), PATIENCE)
  return Promise.race([load(), failure]).finally(() => {
    clearTimeout(timer)
    askers.delete(stop)
  })
}
