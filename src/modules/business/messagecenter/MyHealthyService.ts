import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The user's page at an outside health service. */
export class MyHealthyService extends Live {
  /** The state that its button leads to. */
  jumpRouter = ''
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyHealthyService: MyHealthyService
  }
}

VumoModule()
  .group('vumo.helvaran.messagecenter.my_healthy.service')
  .type('service')
  .name('MyHealthyService')
  .action(() => new MyHealthyService())
  .build()
