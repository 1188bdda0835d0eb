import { Live } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** Which of the nurses' services a user is offered. */
export interface NurseOffer {
  /** The channel that the user came by. */
  userSource: string
  /** A nurse who accompanies patients. */
  withDiagnosis: boolean
  /** A nurse who answers questions. */
  cusService: boolean
}

/** What the health pages show. */
export class HealthService extends Live {
  /** Base address of the health-information site. */
  HEALTH_URL = ''
  nurseServiceNavControl: NurseOffer = { userSource: '', withDiagnosis: false, cusService: false }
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
