import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoNetworkService {
  getInfo(onSuccess: OnDone, onFail: OnFail) {
    plugins().networkPlugin?.getInfo(onSuccess, onFail)
  }
  isNetConnected() {
    return !['none', 'unknown'].includes(this.getNetType())
  }
  getNetType() {
    return plugins().networkPlugin?.type ?? 'none'
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoNetworkService: VumoNetworkService
  }
}

VumoModule()
  .group('vumo.framework.device.network')
  .type('service')
  .name('VumoNetworkService')
  .action(() => new VumoNetworkService())
  .build()
