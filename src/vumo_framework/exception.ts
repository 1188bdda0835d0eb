/** Takes every error that nobody caught: the page goes on, the monitoring agent hears of it. */
export function handleError(error: unknown) {
  console.error(error)
  const { oculark } = globalThis as { oculark?: { handleError(error: unknown): void } }
  oculark?.handleError(error)
}
