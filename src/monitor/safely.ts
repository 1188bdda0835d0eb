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
