import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoDeviceMsgService {
  /** Gives the verification code of the next incoming message. */
  getMessage(onSuccess: OnDone<string>, onFail: OnFail = () => {}) {
    plugins().smsReader?.getMessage(onSuccess, onFail)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoDeviceMsgService: VumoDeviceMsgService
  }
}

VumoModule()
  .group('vumo.framework.device.message')
  .type('service')
  .name('VumoDeviceMsgService')
  .action(() => new VumoDeviceMsgService())
  .build()
