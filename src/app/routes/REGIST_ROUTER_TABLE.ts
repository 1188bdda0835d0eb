import { routes } from './entry'

export const REGIST_ROUTER_TABLE = routes('regist', {
  regist_confirm: 'RegistConfirmController',
})
