import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { answerNow } from '@/screen_framework/answers'
import { injector } from '@/screen_framework/injector'
import { isMessagingBrowser } from './messaging_browser'
import { plugins } from '@/screen_framework/plugins'
import '@/app/CacheServiceBus'

export const isWebAddress = (address: unknown): address is string =>
  typeof address === 'string' && /^https?:\/\/[^/]/i.test(address)

/** A link as people and servers write it; what is no web address stays as it is. */
export function toWebAddress(link: unknown = '') {
  const text = String(link).trim()
  const isLink = typeof link === 'string' && !/^(\/|[a-z][a-z\d+.-]*:(?!\d))/i.test(text)
  return isLink && text ? `http://${text}` : text
}

/** How partners are told where their page is opened from. */
export const whereFrom = () => (isMessagingBrowser() ? 'WEIXIN' : plugins().device ? 'APP' : 'WEB')

interface OutsideOptions {
  /** Title above a framed page. */
  title?: string
  /** The state to be shown when the in-app window closes; the present one unless given. */
  returnTo?: string
  /** Shows the page in a screen of the caller's instead of the general one. */
  frame?: (address: string) => unknown
  /** Another user has given the address: its page cannot lead the app elsewhere. */
  isOfUser?: boolean
}

/**
 * Leads to a page that is not the app's own: in a window of its own on iOS, in place of the app inside the
 * messaging app's browser, else framed. Anything but a web address is ignored: false.
 */
export function openOutside(
  address: unknown,
  { title = '', returnTo, frame, isOfUser }: OutsideOptions = {},
) {
  if (!isWebAddress(address)) return false
  if (answerNow().hasLeft) return true
  const router = injector.get('Router')
  const { device, inAppBrowser } = plugins()
  if (device?.platform === 'iOS' && inAppBrowser) {
    const memory = injector.get('CacheServiceBus').getMemoryCache()
    memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_VIEW_ROUTER, returnTo ?? router.name)
    inAppBrowser.open(address)
  } else if (isMessagingBrowser()) {
    location.assign(address)
  } else if (frame) {
    frame(address)
  } else if (isOfUser && new URL(address).origin !== location.origin) {
    router.go('patient_group_web', { webUrl: address })
  } else {
    router.go('homeWeb', { ADV_DATA: { ADV_LOCAL: address, ADV_NAME: title } })
  }
  return true
}
