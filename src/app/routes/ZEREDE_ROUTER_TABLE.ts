import { routes } from './entry'

export const ZEREDE_ROUTER_TABLE = {
  ...routes('zerede', {
    'zerede->MAIN_TAB': { controller: 'ZeredeController', file: 'index', cache: false },
    change_setting: 'ChangeSettingController',
    careDoctors: { controller: 'MyCareDoctorsController', file: 'views/my_care_doctors' },
  }),
  ...routes(
    { feature: 'zerede', view: 'zeredeSubview' },
    {
      'zerede->MAIN_TAB.medicalGuide': { controller: 'MedicalGuideController', file: 'views/medical_guide' },
      'zerede->MAIN_TAB.inpatientBusiness': {
        controller: 'inpatientBusinessController',
        file: 'views/inpaitent_business',
      },
    },
  ),
}
