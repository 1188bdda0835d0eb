import { routes } from './entry'

export const CENTER_ROUTER_TABLE = routes('center', {
  'center->MAIN_TAB': { controller: 'CenterController', file: 'index' },
  custom_patient: { controller: 'CustomPatientController', file: 'views/custom_patient/custom_patient' },
  comm_patient_detail: {
    controller: 'CommPatientDetailController',
    file: 'views/add_patient_info/comm_patient_detail',
    cache: false,
  },
  bindMSCard: { controller: 'BindMSCardController', file: 'views/update_user/bind_ms_card' },
  update_user: { controller: 'UpdateUserController', file: 'views/update_user/update_user', cache: false },
  set_up: { controller: 'SetUpController', file: 'views/set_up/set_up' },
  changeLanguage: { controller: 'ChangeLanguageController', file: 'views/change_language/change_language' },
  change_pwd: { controller: 'ChangePwdController', file: 'views/change_pwd/change_pwd' },
  jiankangdangan: { controller: 'WebUrlController', file: 'views/dravel_web_url' },
  role_view: { controller: 'RoleViewController', file: 'views/role_view/role_view', cache: false },
  administrator_login: {
    controller: 'AdministratorLogin',
    file: 'views/administrator_login/administrator_login',
  },
})
