/** For failures of the agent itself. The page may have replaced its console by one that throws. */
export function complain(...words: unknown[]) {
  try {
    console.error(...words)
  } catch {
    // Nobody left to tell.
  }
}

/** Runs a step of the agent; a failure ends in the console, never in the page. */
export function safely(complaint: string, step: () => void) {
  try {
    step()
  } catch (error) {
    complain(complaint, error)
  }
}

/** What can wait runs once the page has nothing else to do: its first screen comes first. */
export function whenQuiet(complaint: string, step: () => void) {
  const run = () => safely(complaint, step)
  if ('requestIdleCallback' in window) requestIdleCallback(run, { timeout: 2000 })
  else setTimeout(run)
}
