import { SHELL_EVENTS } from '@/screen_framework/plugins'

/** Runs `action` whenever somebody returns from another app, until the returned function is called. */
export function whenShownAgain(action: () => void) {
  const show = () => void (document.visibilityState === 'visible' && action())
  document.addEventListener('visibilitychange', show)
  document.addEventListener(SHELL_EVENTS.resume, show)
  // Browsers may show a page again that another one had replaced.
  window.addEventListener('pageshow', show)
  return () => {
    document.removeEventListener('visibilitychange', show)
    document.removeEventListener(SHELL_EVENTS.resume, show)
    window.removeEventListener('pageshow', show)
  }
}
