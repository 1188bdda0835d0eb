import type { UrlInfoParams } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Makes the hospital that the launch address names the current one. */
export class WXByHalstedService {
  getWXHospitalInfro(launch: UrlInfoParams) {}
  queryCurrentHospital(launch: UrlInfoParams) {}
  updateUI() {}
  selectHosAfter() {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    WXByHalstedService: WXByHalstedService
  }
}

VumoModule()
  .group('vumo.helvaran.wxbyhalsted.service')
  .type('service')
  .name('WXByHalstedService')
  .action(() => new WXByHalstedService())
  .build()
