import { plugins } from '@/screen_framework/plugins'
import { VumoEnv } from '@/vumo_framework/VumoEnv'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the screens ask of the messaging service on a phone. */
export class IMUtilService {
  constructor(private readonly env: VumoEnv) {}

  isDeviceAvailable() {
    const { IS_IN_DEVICE, PLATFORM } = this.env
    return !!IS_IN_DEVICE && !!plugins().NeteaseIMPlugin && ['android', 'ios'].includes(PLATFORM)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    IMUtilService: IMUtilService
  }
}

VumoModule()
  .group('vumo.helvaran.imUtil.service')
  .type('service')
  .name('IMUtilService')
  .params(['VumoEnv'])
  .action((...services) => new IMUtilService(...services))
  .build()
