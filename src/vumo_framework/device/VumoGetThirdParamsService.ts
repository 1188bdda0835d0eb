import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoGetThirdParamsService {
  /** Parameters that another app handed over; null where the shell knows of none. */
  getParams(onSuccess: OnDone, onFail: OnFail) {
    return plugins().thirdParams?.getParams(onSuccess, onFail) ?? null
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoGetThirdParamsService: VumoGetThirdParamsService
  }
}

VumoModule()
  .group('vumo.framework.service.third_params')
  .type('service')
  .name('VumoGetThirdParamsService')
  .action(() => new VumoGetThirdParamsService())
  .build()
