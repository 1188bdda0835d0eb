import { VumoModule } from '@/vumo_framework/VumoModule'
import { HealthConsultationListController } from './HealthConsultationListController'

// An article; without one, the list to choose from.
VumoModule()
  .group('vumo.helvaran.health.consultation.detail.controller')
  .type('controller')
  .name('HealthConsultationDetailController')
  .params(['HealthService', 'HomeService'])
  .action((health, home) => {
    const code = health.HEALTH_DETAIL_CODE
    const path = code ? `detail-${encodeURIComponent(code)}` : ''
    return new HealthConsultationListController(health, home, path)
  })
  .build()
