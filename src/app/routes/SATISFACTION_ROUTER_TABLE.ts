import { routes } from './entry'

export const SATISFACTION_ROUTER_TABLE = {
  ...routes('satisfaction', {
    satisfaction: { controller: 'SatisfactionMainController', file: 'index' },
    satisfaction_clinic: 'SatisfactionClinicController',
    satisfaction_menu: {
      controller: 'SatisfactionMenuController',
      inner: {
        satisfaction_menu_view: {
          controller: 'SatisfactionDoctorController',
          file: 'views/satisfaction_doctor',
        },
      },
    },
    satisfaction_hospital_list: {
      controller: 'HospitalListController',
      file: 'views/hospital/satisfaction_list',
    },
    satisfaction_hospital_menu: {
      controller: 'HospitalMenuController',
      file: 'views/hospital/hospital_menu',
    },
  }),
  ...routes(
    { feature: 'satisfaction', view: 'satisfaction_menu_view' },
    {
      'satisfaction_menu.satisfaction_doctor': 'SatisfactionDoctorController',
      'satisfaction_menu.satisfaction_hospital': 'SatisfactionHospitalController',
    },
  ),
  ...routes(
    { feature: 'satisfaction', templates: 'views/hospital', view: 'satisfaction_hospital_menu_view' },
    {
      'satisfaction_hospital_menu.hospital_doctor': 'HospitalDoctorController',
      'satisfaction_hospital_menu.hospital_hospital': 'HospitalHospitalController',
    },
  ),
}
