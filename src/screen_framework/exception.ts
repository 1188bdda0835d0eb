/** Takes every error that nobody caught: the page goes on, the monitoring agent hears of it. */
export function handleError(error: unknown) {
  console.error(error)
  const { oculark } = globalThis as { oculark?: { handleError(error: unknown): void } }
  oculark?.handleError(error)
}

/** For steps that others must not wait for: a failure is reported and ends only the step. */
export function attempt(action: () => void) {
  try {
    action()
  } catch (error) {
    handleError(error)
  }
}
