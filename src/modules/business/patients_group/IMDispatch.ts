import { VumoModule } from '@/vumo_framework/VumoModule'

/** Logs the messaging account in and out. */
export class IMDispatch {
  loginNIM(appkey: string, account: string, token: string) {}
  logOutNIM() {}
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    IMDispatch: IMDispatch
  }
}

VumoModule()
  .group('vumo.helvaran.patients_group.imdispatch.service')
  .type('service')
  .name('IMDispatch')
  .action(() => new IMDispatch())
  .build()
