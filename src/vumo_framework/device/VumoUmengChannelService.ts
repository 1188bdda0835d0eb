import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoUmengChannelService {
  /** Gives the name of the shop or page that the app was installed from. */
  getChannel(onSuccess: OnDone<string>, onFail: OnFail, options?: unknown) {
    plugins().umengChannel?.getUMengChannel(onSuccess, onFail, options)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoUmengChannelService: VumoUmengChannelService
  }
}

VumoModule()
  .group('vumo.framework.service.umengchannel')
  .type('service')
  .name('VumoUmengChannelService')
  .action(() => new VumoUmengChannelService())
  .build()
