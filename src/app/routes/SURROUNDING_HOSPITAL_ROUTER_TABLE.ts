import { routes } from './entry'

export const SURROUNDING_HOSPITAL_ROUTER_TABLE = routes('surrounding_hospital', {
  surrounding_hospital: { controller: 'SurroundingHospitalController', file: 'index' },
  detail_map: 'DetailMapController',
  homeClinic: { controller: 'HomeClinicController', file: 'views/home_clinic' },
})
