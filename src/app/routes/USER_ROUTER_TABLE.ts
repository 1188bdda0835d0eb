import { routes } from './entry'

export const USER_ROUTER_TABLE = routes('login', {
  login: { controller: 'LoginController', file: 'index' },
  regist_user: { controller: 'RegistController', url: '/regist' },
  verify_name: 'VerifyNameController',
  find_password: 'FindPasswordController',
  q_agreement: { controller: 'AgreementController', url: '/agreement' },
  account_authentication: 'AccountAuthenticationController',
  change_phone: { controller: 'ChangePhoneController', url: '/chang_phone' },
})
