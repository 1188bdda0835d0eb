import { routes } from './entry'

export const HOME_ROUTER_TABLE = routes('home', {
  seletAppointDate: { controller: 'SelectAppointDateController', file: 'views/selectAppointDate' },
  homeWeb: { controller: 'HomeWebController', file: 'views/home_web' },
  homeWebAdvNoTitle: { controller: 'homeWebAdvNoTitleController', file: 'views/home_web_adv_no_title' },
  homeHtml: { controller: 'HomeHtmlController', file: 'views/home_html' },
  homeWebNoTitle: { controller: 'homeWebNoTitleController', file: 'views/home_web_no_title' },
  insuranceWeb: { controller: 'InsuranceWebController', file: 'views/insurance_web' },
  service_satisfaction: 'ServiceSatisfactionController',
})
