import { plugins, type Device, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoDeviceInfoService {
  /** Answers later, as plugins do, and never in a browser. */
  getInfo(onSuccess: OnDone<Device>, _onFail?: OnFail) {
    const { device } = plugins()
    if (device) setTimeout(() => onSuccess(device))
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoDeviceInfoService: VumoDeviceInfoService
  }
}

VumoModule()
  .group('vumo.framework.device.deviceinfo')
  .type('service')
  .name('VumoDeviceInfoService')
  .action(() => new VumoDeviceInfoService())
  .build()
