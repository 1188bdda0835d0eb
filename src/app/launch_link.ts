import { isSameId } from '@/common/flags'
import type { Code } from '@/common/records'
import { LAUNCH_PATHS, withoutValues } from './launch_params'

/** Where the page keeps the address that opened it, for a reload. */
export const KEPT_ADDRESS = 'launchAddress'
/** Is there once somebody has logged in or off by hand; holds the open id, which logins go on sending. */
export const USED_UP = 'launchUsedUp'
/** Is there once somebody has logged off. */
export const OF_NOBODY = 'launchOfNobody'
/** Is there once the link has turned out to be for somebody else. */
export const DECLINED = 'launchDeclined'

/** The account and whom the page acts for. */
const PERSON = 'personOfPage'

/** The app itself shows this page in a frame, and both keep what belongs to the tab in one place. */
export const isFramedByApp = () => !!window.frameElement
/** A page of others that the app shows in a frame may have led it here: such an address is nobody's wish. */
export const isInSandbox = () => !!window.frameElement?.hasAttribute('sandbox')

/** A link, a partner or a message has opened the app: its address says more than the screen. */
export const isOpenedByLink = () =>
  !isInSandbox() &&
  (['?', ...Object.keys(LAUNCH_PATHS)].some((sign) => location.href.includes(sign)) ||
    !!sessionStorage.getItem(KEPT_ADDRESS))

/** They stay until an address is opened anew: the phone may load the page again at any time. */
export function notePerson(...ids: [userId?: Code, userVsId?: Code]) {
  if (!isFramedByApp()) sessionStorage.setItem(PERSON, JSON.stringify(ids))
}
export function personOfPage(userId?: Code): Code | undefined {
  if (isFramedByApp()) return undefined
  const [owner, userVsId] = JSON.parse(sessionStorage.getItem(PERSON) ?? '[]')
  return isSameId(owner, userId) ? userVsId : undefined
}
export function forgetPersonOfPage() {
  if (isFramedByApp()) return
  sessionStorage.removeItem(PERSON)
  isResumed = false
}
let isResumed = false
/** At each start, before anybody is current. */
export const resumePerson = () => void (isResumed = sessionStorage.getItem(PERSON) !== null)
/** The page was loaded anew after it had acted for somebody, whether or not they are current again by now. */
export const isPersonResumed = (userId?: Code) => isResumed && !!personOfPage(userId)

/** What the page knows of the device, for a later start of the same tab. */
export function keepValues(name: string, keys: string[]) {
  sessionStorage.setItem(name, JSON.stringify(keys.map((key) => [key, localStorage.getItem(key)])))
}
export function putBackValues(name: string) {
  const kept: [string, string | null][] = JSON.parse(sessionStorage.getItem(name) ?? '[]')
  for (const [key, value] of kept) {
    if (value === null) localStorage.removeItem(key)
    else localStorage.setItem(key, value)
  }
}

/** Until it is opened anew, the link logs nobody in or off any more. */
export const isLinkUsedUp = () => sessionStorage.getItem(USED_UP) !== null

/** It was for somebody else: its hospital and its screen don't count either. */
export const isLinkDeclined = () => sessionStorage.getItem(DECLINED) !== null

/** After a log-off nothing says any more whom the link was for. */
export function forgetLaunchAddress() {
  sessionStorage.removeItem(KEPT_ADDRESS)
  forgetPersonOfPage()
  if (!isLinkUsedUp()) sessionStorage.setItem(USED_UP, '')
  sessionStorage.setItem(OF_NOBODY, '1')
  cleanAddress()
}
/** It logs somebody in, or leads to that, and has not been used up yet. */
export const isLinkForLogin = () => !isLinkUsedUp() && withoutValues('login', location.href) !== location.href

/** Also after a reload or a step back: the browser's history still has the address as it was. */
export function cleanAddress() {
  if (!sessionStorage.getItem(OF_NOBODY)) return
  const clean = withoutValues('person', location.href)
  if (clean !== location.href) history.replaceState(history.state, '', clean)
}

let loadedWith = ''
export const noteLoaded = (address: string) => (loadedWith = address)

/**
 * The address for which the messaging app lets a page scan and choose pictures: on iPhones the one that the page was
 * loaded with, elsewhere the one in the address bar.
 */
export function signedAddress() {
  const isIPhone = /iPhone|iPad|iPod/.test(navigator.userAgent)
  return ((isIPhone && loadedWith) || location.href).split('#')[0]
}
