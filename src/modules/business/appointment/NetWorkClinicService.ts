import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Whose online clinic is shown. */
export class NetWorkClinicService extends Live {
  hospitalId?: string
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    NetWorkClinicService: NetWorkClinicService
  }
}

VumoModule()
  .group('vumo.helvaran.my.convenience.networkclinicDL.service')
  .type('service')
  .name('NetWorkClinicService')
  .action(() => new NetWorkClinicService())
  .build()
