import type { InjectionKey } from 'vue'
import { tabStates } from '@/app/tabs'
import { answerNow } from '@/screen_framework/answers'
import { injector } from '@/screen_framework/injector'
import type { View } from '@/screen_framework/router'
import { bridge, hasHost } from '@/vumo_framework/bridge'

/**
 * What every back arrow does: unless the screen was opened with `onBack` it goes back one screen. With none behind, the
 * host app closes its web view, a browser shows the home tab.
 */
export function leaveScreen() {
  if (answerNow().hasLeft) return
  const router = injector.get('Router')
  if (router.wayBack) router.wayBack()
  else if (router.behind) router.back()
  else if (hasHost()) bridge.closeWebview({})
  else router.go(tabStates(injector.get('AppScope'))[0])
}

/**
 * For services, whose requests lead to another screen: `action` runs only while the user is still on the screen of now.
 * Screens have `whileShown`.
 */
export function whileHere<A extends unknown[]>(action: (...values: A) => void) {
  const router = injector.get('Router')
  const here = () => router.entries[router.index]?.id
  const then = here()
  return (...values: A) => {
    // A gate has left its screen and may have nothing behind it yet.
    if (!then || here() === then) action(...values)
  }
}

const ARROW = 'back arrow'

/**
 * For the constructor of a screen: what its back arrow and the phone's back key do instead of going back one screen;
 * `byKey` where the key does something of its own.
 */
export function onBack(back: () => void, byKey = back) {
  injector.get('Router').owner?.handlers.set(ARROW, back)
  injector.get('VumoListenerRegister').regist({
    when: 'HARDWARE_BACK',
    action({ stopAction }) {
      stopAction()
      byKey()
    },
  })
}
export const arrowOf = (view: View | null) => view?.handlers.get(ARROW) as (() => void) | undefined

/** The way out of a page that is no screen of its own, such as a modal. */
export const leaveKey: InjectionKey<() => void> = Symbol('leave')
