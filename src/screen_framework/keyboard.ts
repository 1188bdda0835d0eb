const CONTROLS = ['button', 'radio', 'checkbox', 'switch', 'tab', 'option'].map((role) => `[role=${role}]`)

/** Controls that are no buttons of the browser's own are pressed with Enter and the space bar too. */
export function pressByKey(event: KeyboardEvent) {
  const { target } = event
  if (event.defaultPrevented || (event.key !== 'Enter' && event.key !== ' ')) return
  if (!(target instanceof HTMLElement) || target instanceof HTMLButtonElement) return
  if (!target.matches(CONTROLS.join())) return
  event.preventDefault()
  target.click()
}
