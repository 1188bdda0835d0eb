import { plugins, type OnDone, type OnFail } from '@/screen_framework/plugins'
import { VumoModule } from '../VumoModule'

export class VumoScanService {
  /** Reads a bar or QR code with the camera and gives its text. */
  scan(onSuccess: OnDone<string>, onFail: OnFail) {
    plugins().scanning?.scann(onSuccess, onFail)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    VumoScanService: VumoScanService
  }
}

VumoModule()
  .group('vumo.framework.service.scanning')
  .type('service')
  .name('VumoScanService')
  .action(() => new VumoScanService())
  .build()
