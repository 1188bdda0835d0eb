import type { UrlInfoParams } from '@/common/records'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Logs a user in by the open id of the launch address. */
export class HelvWXService {
  loginForWX(launch: UrlInfoParams) {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HelvWXService: HelvWXService
  }
}

VumoModule()
  .group('vumo.helvaran.helvwx.service')
  .type('service')
  .name('HelvWXService')
  .action(() => new HelvWXService())
  .build()
