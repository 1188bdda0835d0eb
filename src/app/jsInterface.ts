import { injector } from '@/screen_framework/injector'
import { DeploymentConfig } from './DeploymentConfig'
import type { StatusBarMessage } from './services/StatusBarPushService'
import '@/app/BootstrapService'
import '@/modules/business/login/LoginService'
import '@/app/services/StatusBarPushService'

/** What the native shell calls, by the global name `jsInterface`. */
export const jsInterface = {
  clickStatusBarPushMessage(message?: StatusBarMessage) {
    injector.get('StatusBarPushService').clickStatusBarMessage(message)
  },
  onCallFromBX(command: string) {
    injector.get('BootstrapService').onCallFromBX(command)
  },
  /** In a network without the older addresses the shell knows the server's newer one. */
  currentNetworkType({ networkType, ipv6Address }: { networkType?: string; ipv6Address?: string }) {
    if (networkType === 'ipv6' && ipv6Address)
      DeploymentConfig.SERVER_URL_REGISTRY.default = `${ipv6Address}APP/`
  },
  onConnectStateListener(state: number) {
    injector.get('LoginService').onDisconnect(state)
  },
}

Object.assign(globalThis, { jsInterface })
