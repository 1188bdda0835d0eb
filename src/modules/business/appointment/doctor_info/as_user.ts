import { injector } from '@/screen_framework/injector'
import '@/common/Current'
import '@/vumo_framework/FilterChainInvoker'

/** Who is not logged in does that first, is back on the same screen then, and taps again. */
export function asUser(token: string, action: () => void) {
  if (injector.get('Current').isLoggedIn) return action()
  const router = injector.get('Router')
  const { name } = router
  injector
    .get('FilterChainInvoker')
    .invokeChain({ id: 'USER_LOGIN_FILTER', token, onFinash: () => void router.goTo(name) })
}
