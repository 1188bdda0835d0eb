import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The personal part of the health archive. */
export class MyPersonalInformationService extends Live {
  /** The tab that the archive opens on. */
  BACK_ID = ''
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    MyPersonalInformationService: MyPersonalInformationService
  }
}

VumoModule()
  .group('vumo.helvaran.health.archive.my.personal.information.service')
  .type('service')
  .name('MyPersonalInformationService')
  .action(() => new MyPersonalInformationService())
  .build()
