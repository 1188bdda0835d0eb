import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** The timeline of a patient's visits. */
export class ZeredeService extends Live {
  /** The page that shows it. */
  scope: { queryAppointmentData(): void } | null = null

  updateView() {
    this.scope?.queryAppointmentData()
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    ZeredeService: ZeredeService
  }
}

VumoModule()
  .group('vumo.helvaran.zerede.service')
  .type('service')
  .name('ZeredeService')
  .action(() => new ZeredeService())
  .build()
