import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

const kit = () => (plugins().device?.platform === 'iOS' ? undefined : plugins().TyRtc)

/** Video calls, on Android only. */
export class VumoTyrtcService {
  login(onOk: OnDone, onFail: OnFail, account: unknown) {
    kit()?.login(onOk, onFail, account)
  }
  logout(onOk: OnDone, onFail: OnFail) {
    kit()?.logout(onOk, onFail, [])
  }
  video(onOk: OnDone, onFail: OnFail, call: unknown) {
    kit()?.video(onOk, onFail, call)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoTyrtcService: VumoTyrtcService
  }
}

VumoModule()
  .group('vumo.framework.service.tyrtc')
  .type('service')
  .name('VumoTyrtcService')
  .action(() => new VumoTyrtcService())
  .build()
