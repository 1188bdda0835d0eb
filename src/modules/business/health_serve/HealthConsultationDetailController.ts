import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HealthService } from './HealthService'

/** An article of the health-information site. */
export class HealthConsultationDetailController extends Scope {
  readonly openUrl: string

  constructor({ HEALTH_URL, HEALTH_DETAIL_CODE }: HealthService) {
    super()
    const isKnown = HEALTH_URL && HEALTH_DETAIL_CODE
    this.openUrl = isKnown
      ? `${HEALTH_URL}appHealthInfo/detail-${encodeURIComponent(HEALTH_DETAIL_CODE)}`
      : ''
  }
}

VumoModule()
  .group('vumo.helvaran.health.consultation.detail.controller')
  .type('controller')
  .name('HealthConsultationDetailController')
  .params(['HealthService'])
  .action((health) => new HealthConsultationDetailController(health))
  .build()
