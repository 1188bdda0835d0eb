import { isSameId } from '@/common/flags'
import { isDataBlank } from '@/common/identity'
import type { UrlInfoParams } from '@/common/records'
import { attempt } from '@/screen_framework/exception'
import { aesDecrypt, aesEncrypt } from '@/vumo_framework/cipher'
import { parseUrlParams } from '@/vumo_framework/VumoUtilsService'
import { pathIn, type PathRecord, withoutParams, withoutValues } from './launch_params'
import { CACHE_CONSTANTS, OF_PAGE } from './CACHE_CONSTANTS'
import {
  cleanAddress,
  DECLINED,
  forgetPersonOfPage,
  forgetLaunchAddress,
  isInSandbox,
  isLinkDeclined,
  isLinkUsedUp,
  keepValues,
  KEPT_ADDRESS,
  noteLoaded,
  OF_NOBODY,
  putBackValues,
  USED_UP,
} from './launch_link'

/** Who comes by the telephone-appointment channel. */
export type TelUserInfo = PathRecord<'telappoint'>
/** Who comes back from an insurance page. */
export type InsuranceUserInfo = PathRecord<'insuranceToAPP'> & { URL_SOURCE: 'insurance' }

/** What the address that opened the page says. */
interface LaunchAddress {
  /** The query before the "#", as it stands there. */
  params: UrlInfoParams
  /** The query of the app's own address, after the "#". */
  appParams: UrlInfoParams
  telephone?: TelUserInfo
  insurance?: InsuranceUserInfo
}

/** The hospital that the page was at, and whatever else the link replaces. */
const BEFORE_LINK = 'beforeLink'
const { TEL_USER_INFO, INSURANCE_USER_INFO } = CACHE_CONSTANTS.STORAGE_CACHE

const pageOf = (address: string) => address.split('#')[0]

/**
 * The address that opened the app. What logs in leaves the address bar, from where people pass it on and the browser
 * remembers it.
 */
export function takeLaunchAddress() {
  if (isInSandbox()) return pageOf(location.href).split('?')[0]
  if (history.state) cleanAddress()
  addEventListener('popstate', cleanAddress, { capture: true })
  const address = location.href
  const shown = withoutValues('secret', address)
  noteLoaded(address)
  // With the first screen the history says where the app stands: only an address that was opened anew says nothing.
  if (shown !== address || !history.state) {
    forgetPersonOfPage()
    const { telephone, insurance } = readLaunchAddress(address)
    const channels = [telephone ? TEL_USER_INFO : [], insurance ? INSURANCE_USER_INFO : []].flat()
    keepValues(BEFORE_LINK, [...OF_PAGE, ...channels])
    if (isLinkUsedUp())
      for (const key of [KEPT_ADDRESS, USED_UP, OF_NOBODY, DECLINED]) sessionStorage.removeItem(key)
  }
  if (shown === address) {
    const kept = aesDecrypt(sessionStorage.getItem(KEPT_ADDRESS) ?? '')
    return pageOf(withoutValues('secret', kept)) === pageOf(address) ? pageOf(kept) + location.hash : address
  }
  attempt(() => {
    sessionStorage.setItem(KEPT_ADDRESS, aesEncrypt(address))
    history.replaceState(history.state, '', shown)
  })
  return address
}

/** Somebody has logged in or off by hand: a reload must not let the link undo it. */
export const useUpLink = (openId?: string | null) =>
  sessionStorage.setItem(USED_UP, openId ? aesEncrypt(openId) : '')
/** The link was for somebody else: from the next start on the page is where it was before, and nothing is left of them. */
export function declineLink() {
  // Not even the open id: a login would tie it to the account.
  useUpLink()
  forgetLaunchAddress()
  sessionStorage.setItem(DECLINED, '1')
  putBackValues(BEFORE_LINK)
}
/** The open id of a link that is used up. */
export const keptOpenId = () => aesDecrypt(sessionStorage.getItem(USED_UP) ?? '')

/** Screens that log in or off before they lead on. */
export const ENTRIES = ['qrcode_skip_controller', 'message_skip_controller']

/** What a used-up link still says: of its channel and its hospital, and to its own user what the message was about. */
export function withoutLogin({ params, appParams }: LaunchAddress, userId: unknown): LaunchAddress {
  if (isLinkDeclined()) {
    const { userSource, PublicServiceType } = params
    return { params: { wx_forward: 'home', userSource, PublicServiceType }, appParams: {} }
  }
  if (isMessageLink(params) && isSameId(params.userId, userId)) return { params, appParams }
  const { wx_forward = '', wxPublicService, riskUrl } = params
  const left = withoutParams('login', params)
  if (wxPublicService || riskUrl || ENTRIES.includes(wx_forward)) left.wx_forward = 'home'
  return { params: left, appParams: withoutParams('login', appParams) }
}

/** The query before the "#", its values as they stand there. */
export const launchQuery = (address: string): UrlInfoParams =>
  parseUrlParams(/^[^?#]*\?([^#]*)#/.exec(address)?.[1])

export function readLaunchAddress(address: string): LaunchAddress {
  const [, appQuery] = /#[^?]*\?(.*)$/.exec(address) ?? []
  const isForward = address.includes('wx_forward')
  const telephone = pathIn('telappoint', address)
  const insurance = pathIn('insuranceToAPP', address)
  return {
    params: launchQuery(address),
    appParams: Object.fromEntries(new URLSearchParams(appQuery)),
    telephone: isForward || !telephone.TEL_USER_ID ? undefined : telephone,
    insurance: isForward || !insurance.USERVS_ID ? undefined : { ...insurance, URL_SOURCE: 'insurance' },
  }
}

/** Links spell the parameter in two ways. */
export const hospitalOf = ({ hospitalId, hospitalID }: UrlInfoParams) =>
  isDataBlank(hospitalId) ? hospitalID : hospitalId

/** A message of the public account: of the platform for its patients, or of a hospital for its own. */
export function isMessageLink(launch: UrlInfoParams) {
  const hospital = hospitalOf(launch)
  const { wx_forward, openId, userId, userVsId, patientType } = launch
  return (
    ![hospital, wx_forward, openId, userId, userVsId].some(isDataBlank) &&
    patientType === (hospital === '1001' ? '0' : '1') &&
    launch.userSource === '0' &&
    launch.PublicServiceType === '020000' &&
    launch.wxPublicService === '1'
  )
}

/** The report link of a text message: "1" for a user who logs in, "2" for one who registers. */
export function reportLinkKind(launch: UrlInfoParams): 1 | 2 | null {
  const { isShortMessageUrl, userId, userVsId, name } = launch
  if (isDataBlank(hospitalOf(launch))) return null
  if (isShortMessageUrl === '1' && !isDataBlank(userId) && !isDataBlank(userVsId)) return 1
  return isShortMessageUrl === '2' && !isDataBlank(name) ? 2 : null
}

/** A link cannot hold the signs of an address as they are. */
export const unescapeAddress = (text: string) =>
  [
    ['@@', '#'],
    ['$@$', '?'],
    ['!@!', '='],
    ['*@*', '&'],
  ].reduce((address, [escaped, sign]) => address.split(escaped).join(sign), text)

/** Insurance pages get the user's name and ID number: only known ones may be opened with them. */
export function isInsurancePage(address: string, hosts: string[]) {
  const url = parseAddress(address)
  const origins = hosts.map((host) => parseAddress(host.includes('://') ? host : `https://${host}`)?.origin)
  return !!url && /^https?:$/.test(url.protocol) && origins.includes(url.origin)
}

/** The server's base address at another host, or as it was when the build does not know that host. */
export function serverBaseAt(address: string | undefined, base: string, hosts: string[]) {
  const old = parseAddress(base)
  const url = old && parseAddress(/^https?:/.test(address ?? '') ? address! : `${old.protocol}//${address}`)
  if (!address || !old || !url) return base
  const hasPort = /:\d*(\/|$)/.test(address.replace(/^https?:/, ''))
  const port = hasPort ? url.port : old.port
  const host = url.hostname + (port && `:${port}`)
  return hosts.includes(host) ? `${url.protocol}//${host}${old.pathname}` : base
}

function parseAddress(text: string) {
  try {
    return new URL(text)
  } catch {
    return null
  }
}
