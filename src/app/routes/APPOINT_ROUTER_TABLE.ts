import { routes } from './entry'

export const APPOINT_ROUTER_TABLE = routes('appoint', {
  appoint_confirm: 'AppointConfirmController',
  binding12320: 'Binding12320Controller',
})
