import { inject, onBeforeUnmount, watch } from 'vue'
import { injector } from '@/screen_framework/injector'
import type { Panel } from '@/screen_framework/overlays'
import { shownView } from '@/screen_framework/view_keys'

const FOCUSABLE = ['button', 'input', 'select', 'textarea', 'a[href]', '[tabindex="0"]'].join()

/**
 * Makes a popup of a screen one that the keyboard stays in and that Escape and the back key close.
 * The result goes on the popup as attributes.
 */
export function usePanel(isShown: () => boolean, close: () => void) {
  const overlays = injector.get('Overlays')
  const router = injector.get('Router')
  // A late reply may open it while another screen is shown. What is in no screen is in a modal.
  const own = inject(shownView, null)
  let opener: Element | null = null
  let panel: Panel | null = null

  function enter() {
    opener = document.activeElement
    panel = { view: own ?? router.shown, modal: own ? undefined : overlays.topModal(router.shown)?.id, close }
    overlays.panels.push(panel)
  }
  function leave() {
    if (!panel) return
    overlays.panels.splice(overlays.panels.indexOf(panel), 1)
    panel = null
    if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
  }
  watch(isShown, (shown) => (shown ? enter() : leave()), { immediate: true, flush: 'sync' })
  onBeforeUnmount(leave)

  function onKeydown(event: KeyboardEvent) {
    if (event.key === 'Escape') {
      event.stopPropagation()
      event.preventDefault()
      close()
    }
    if (event.key !== 'Tab') return
    const root = event.currentTarget as HTMLElement
    const controls = [...root.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
      (control) => control.tabIndex >= 0 && control.offsetParent && !control.matches(':disabled'),
    )
    const edges = [controls[0] ?? root, controls[controls.length - 1] ?? root]
    const [from, to] = event.shiftKey ? edges : edges.reverse()
    if (event.target !== from && !(event.shiftKey && event.target === root)) return
    event.preventDefault()
    to.focus()
  }
  return { tabindex: 0, 'aria-modal': true, onKeydown }
}
