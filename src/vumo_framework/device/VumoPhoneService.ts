import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoPhoneService {
  call(onSuccess: OnDone<void>, onFail: OnFail, number: string) {
    plugins().phonePlugin?.call(onSuccess, onFail, number)
  }
  /** Dials, in a browser too. */
  callOnly(number: string) {
    if (plugins().device)
      this.call(
        () => {},
        () => {},
        number,
      )
    else location.href = `tel:${number}`
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoPhoneService: VumoPhoneService
  }
}

VumoModule()
  .group('vumo.framework.device.phone')
  .type('service')
  .name('VumoPhoneService')
  .action(() => new VumoPhoneService())
  .build()
