import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { HomeService } from '../home/HomeService'
import { HealthService } from './HealthService'

/** The health-information site. */
export class HealthConsultationListController extends Scope {
  constructor(
    private readonly health: HealthService,
    home: HomeService,
  ) {
    super()
    if (!health.HEALTH_URL) home.getNetParams((...values) => (health.HEALTH_URL = values[11]))
  }

  get openUrl() {
    const { HEALTH_URL } = this.health
    return HEALTH_URL && `${HEALTH_URL}appHealthInfo/`
  }
}

VumoModule()
  .group('vumo.helvaran.health.consultation.list.controller')
  .type('controller')
  .name('HealthConsultationListController')
  .params(['HealthService', 'HomeService'])
  .action((...services) => new HealthConsultationListController(...services))
  .build()
