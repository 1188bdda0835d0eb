import { routes } from './entry'

export const HEALTH_CARD_ROUTER_TABLE = routes('healthCard', {
  healthCard: { controller: 'HealthCardController', file: 'index' },
  supportHospital: 'SupportHospitalController',
  healthCardPay: 'HealthCardPayController',
  electronicHealthCard: 'ElectronicHealthCardController',
})
