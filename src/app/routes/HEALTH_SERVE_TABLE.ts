import { routes } from './entry'

export const HEALTH_SERVE_TABLE = routes('health_serve', {
  'health->MAIN_TAB': { controller: 'HealthController', file: 'index' },
  health_consultation_list: 'HealthConsultationListController',
  health_consultation_detail: 'HealthConsultationDetailController',
  health_manage: { controller: 'HealthManageHomeController', file: 'views/health_manage/manage_home' },
  health_nurse_service: 'HealthNurseServiceController',
})
