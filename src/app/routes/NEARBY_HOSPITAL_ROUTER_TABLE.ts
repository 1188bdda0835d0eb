import { routes } from './entry'

export const NEARBY_HOSPITAL_ROUTER_TABLE = routes('nearby_hospital', {
  nearby_hospital: { controller: 'NearbyHospitalController', file: 'index' },
})
