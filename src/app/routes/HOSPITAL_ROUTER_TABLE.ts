import { routes } from './entry'

export const HOSPITAL_ROUTER_TABLE = routes('hospital', {
  'home->MAIN_TAB': { controller: 'HospitalController', file: 'index' },
  hospital_selector: 'HospitalSelectorController',
  hospital_detail: 'HospitalDetailController',
  hospital_web: 'HospitalWebController',
  hospital_introduce: 'HospitalIntroduceController',
  clinic_introduce: 'ClinicIntroduceController',
})
