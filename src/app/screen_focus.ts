import { nextTick, watch } from 'vue'
import { injector } from '@/screen_framework/injector'
import type { View } from '@/screen_framework/router'
import { MAIN_VIEW } from '@/screen_framework/states'

/** What can be tapped; more than what takes the focus by itself. */
const CONTROLS = 'button, a, [role=button], [role=radio], [tabindex]'

/** Goes to `wanted`, else to the title; a page may have chosen a field of its own already. */
export function focusIn(page: HTMLElement, wanted?: HTMLElement | null) {
  const { activeElement } = document
  if (page !== activeElement && page.contains(activeElement)) return
  const target = wanted?.isConnected ? wanted : (page.querySelector<HTMLElement>('h1') ?? page)
  if (!target.matches(CONTROLS)) target.tabIndex = -1
  target.focus({ preventScroll: true })
}

/**
 * Keyboards and screen readers go along with the screens: forward to the title of the new one, back to what was tapped.
 * Returns what has to hear of each tap.
 */
export function followScreens() {
  const router = injector.get('Router')
  const overlays = injector.get('Overlays')
  const tapped = new WeakMap<View, HTMLElement>()

  watch(
    () => [router.shown, router.shown?.slots[MAIN_VIEW]?.status] as const,
    async ([view, status], [before]) => {
      if (!view || !before || status === 'loading' || overlays.coversPage) return
      if (router.direction !== 'forward' && router.direction !== 'back') return
      await nextTick()
      if (view !== router.shown) return
      const screen = document.querySelector<HTMLElement>(`[data-view="${view.id}"]`)
      if (screen) focusIn(screen, router.direction === 'back' ? tapped.get(view) : null)
    },
  )

  // Some browsers give no focus to a button that is tapped.
  return (target: Element) => {
    const control = target.closest<HTMLElement>(CONTROLS)
    if (control && router.shown) tapped.set(router.shown, control)
  }
}
