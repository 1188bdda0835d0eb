import { late } from '@/common/late'
import type { UrlInfoParams } from '@/common/records'
import { login } from '@/modules/business/login/late_login'
import type { IMEventService } from '@/modules/business/patients_group/im/IMEventService'
import { attempt } from '@/screen_framework/exception'
import { DeploymentConfig } from './DeploymentConfig'
import { isOpening } from './frame_notice'
import { launch } from './late_launch'
import type { StatusBarMessage } from './services/StatusBarPushService'

const pushes = late('StatusBarPushService', () => import('./services/StatusBarPushService'))
const messages = late('IMEventService', () => import('@/modules/business/patients_group/im/IMEventService'))
const channels = late('WebUrlParamsService', () => import('@/modules/business/launch/WebUrlParamsService'))
const openIds = late('HelvWXService', () => import('@/modules/business/launch/HelvWXService'))
const cardBank = late('VarnelLoginService', () => import('@/modules/business/launch/VarnelLoginService'))

const MESSAGE_EVENTS = [
  'receiveMsg',
  'receiveSession',
  'sendMsgDone',
  'revokeListener',
  'messageReceiptsListener',
  'onLoginPortsChange',
  'onSyncDone',
  'onError',
  'receiveTeam',
  'receiveSysNotice',
  'receiveBroadcastMsg',
  'receiveFileMessage',
  'receiveGroupNoticeMessage',
  'notifyForNewTeamMsgDone',
  'updateNickInTeamDone',
] as const
type MessageEvents = Pick<IMEventService, (typeof MESSAGE_EVENTS)[number]>

/** What the phone's messaging plugin reports. */
const messageEvents = Object.fromEntries(
  MESSAGE_EVENTS.map((name) => [
    name,
    (...told: unknown[]) =>
      messages((service) => attempt(() => (service[name] as (...told: unknown[]) => void)(...told))),
  ]),
) as MessageEvents

/** What the native shell calls, by the global name `jsInterface`. */
export const jsInterface = {
  clickStatusBarPushMessage(message?: StatusBarMessage) {
    isOpening.value = true
    pushes((service) => {
      isOpening.value = false
      service.clickStatusBarMessage(message)
    })
  },
  onCallFromBX(command: string) {
    launch((service) => service.onCallFromBX(command))
  },
  /** In a network without the older addresses the shell knows the server's newer one. */
  currentNetworkType({ networkType, ipv6Address }: { networkType?: string; ipv6Address?: string }) {
    if (networkType === 'ipv6' && ipv6Address)
      DeploymentConfig.SERVER_URL_REGISTRY.default = `${ipv6Address}APP/`
  },
  onConnectStateListener(state: number) {
    login((service) => service.onDisconnect(state))
  },
  ...messageEvents,
}

/** What the page that hosts the app may ask of it. */
const hostInterface = {
  setCacheValue: (params: UrlInfoParams) => channels((service) => service.setCacheValue(params)),
  getWxCode: () => channels((service) => service.getWxCode()),
  loginForWX: (params: UrlInfoParams) => openIds((service) => service.loginForWX(params)),
}

/** The card bank's app hands over its user. */
const setUserData = (text: string) => cardBank((service) => service.setUserData(text))

/** Lets others call the app, and answers what `index.html` has kept of their calls until now. */
export function openToOthers() {
  Object.assign(window, { jsInterface, hostInterface, setUserData })
  const calls = window.earlyCalls ?? []
  window.earlyCalls = undefined
  for (const [path, argument] of calls) attempt(() => functionAt(path)(argument))
}

function functionAt(path: string) {
  const names = path.split('.')
  const name = names.pop()!
  const owner = names.reduce<Record<string, unknown>>(
    (at, key) => at[key] as typeof at,
    window as unknown as Record<string, unknown>,
  )
  return (argument: unknown) => (owner[name] as (argument: unknown) => void)(argument)
}

declare global {
  interface Window {
    /** Who was called with what before the app stood; gone once it does. */
    earlyCalls?: [path: string, argument: unknown][]
  }
}
