import { injector } from '@/screen_framework/injector'
import type { Opened } from '@/screen_framework/states'
import '@/common/Current'
import '@/vumo_framework/FilterChainInvoker'
import type {} from '../booking'

/**
 * Who is not logged in does that first and is back on the same screen then: with `wish`, by which the screen goes on,
 * else they tap again.
 */
export function asUser(token: string, action: () => void, wish?: Opened['doctor_info']['wish']) {
  if (injector.get('Current').isLoggedIn) return action()
  const router = injector.get('Router')
  const { name } = router
  injector.get('FilterChainInvoker').invokeChain({
    id: 'USER_LOGIN_FILTER',
    token,
    onFinash: () => void (wish ? router.returnTo('doctor_info', { wish }) : router.goTo(name)),
  })
}
