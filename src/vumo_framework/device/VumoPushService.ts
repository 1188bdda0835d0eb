import { plugins } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoPushService {
  isRegistered() {
    return plugins().push?.registered ?? false
  }
  getUserId() {
    return plugins().push?.userid ?? null
  }
  getAppId() {
    return plugins().push?.appid ?? null
  }
  getChannelId() {
    return plugins().push?.channelid ?? null
  }

  init(argument?: unknown) {
    return plugins().push?.init(argument)
  }
  success(argument?: unknown) {
    return plugins().push?.successFn(argument)
  }
  message(argument?: unknown) {
    return plugins().push?.message(argument)
  }
  fail(argument?: unknown) {
    return plugins().push?.failureFn(argument)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoPushService: VumoPushService
  }
}

VumoModule()
  .group('vumo.framework.service.push')
  .type('service')
  .name('VumoPushService')
  .action(() => new VumoPushService())
  .build()
