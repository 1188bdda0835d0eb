import type { InjectionKey } from 'vue'
import { tabStates } from '@/app/tabs'
import { injector } from '@/screen_framework/injector'
import { bridge, hasHost } from '@/vumo_framework/bridge'

/** What every back arrow does: with no view behind, the host app closes its web view, a browser shows the home tab. */
export function leaveScreen() {
  const router = injector.get('Router')
  if (router.behind) router.back()
  else if (hasHost()) bridge.closeWebview({})
  else router.go(tabStates(injector.get('AppScope'))[0])
}

/** The way out of a page that is no screen of its own, such as a modal. */
export const leaveKey: InjectionKey<() => void> = Symbol('leave')
