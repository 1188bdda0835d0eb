import { VumoModule } from '@/vumo_framework/VumoModule'
import { HealthConsultationListController } from './HealthConsultationListController'

declare module '@/screen_framework/states' {
  interface Opened {
    health_consultation_detail: { code?: string }
  }
}

// An article; without one, the list to choose from.
VumoModule()
  .group('vumo.helvaran.health.consultation.detail.controller')
  .type('controller')
  .name('HealthConsultationDetailController')
  .params(['HomeService', 'Router'])
  .action((home, router) => {
    const { code } = router.opened('health_consultation_detail')
    const path = code ? `detail-${encodeURIComponent(code)}` : ''
    return new HealthConsultationListController(home, path)
  })
  .build()
