import { routes } from './entry'

export const CALL_FOR_HELP_ROUTER_TABLE = routes('call_for_help', {
  callAmbulance: 'CallAmbulanceController',
})
