export type BehaviorEntry =
  { time: number; operate: 'click'; anchorId: unknown } | { time: number; operate: 'enter'; route: string }

const KEY = 'behaviorRecord'
/** A request that outlives the page may hold 64 KB, and the device's store belongs to the page. */
export const LIMIT = 500

/** The entries that the device keeps until the back end has them. */
export function keptTrail(): BehaviorEntry[] {
  try {
    const list = JSON.parse(localStorage.getItem(KEY) || 'null')
    return Array.isArray(list) ? list : []
  } catch {
    return []
  }
}

function keep(trail: BehaviorEntry[]) {
  try {
    if (trail.length) localStorage.setItem(KEY, JSON.stringify(trail.slice(-LIMIT)))
    else localStorage.removeItem(KEY)
  } catch {
    // A full store: the entries are still in memory.
  }
}

export const keepAlso = (entry: BehaviorEntry) => keep([...keptTrail(), entry])

export function forget(posted: BehaviorEntry[]) {
  const texts = new Set(posted.map((entry) => JSON.stringify(entry)))
  keep(keptTrail().filter((entry) => !texts.has(JSON.stringify(entry))))
}
