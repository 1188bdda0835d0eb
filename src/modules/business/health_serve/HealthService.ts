import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** What the health pages show. */
export class HealthService extends Live {
  /** Base address of the health-information site. */
  HEALTH_URL = ''
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    HealthService: HealthService
  }
}

VumoModule()
  .group('vumo.helvaran.health.serve.service')
  .type('service')
  .name('HealthService')
  .action(() => new HealthService())
  .build()
