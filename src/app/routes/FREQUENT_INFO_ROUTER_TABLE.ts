import { routes } from './entry'

export const FREQUENT_INFO_ROUTER_TABLE = {
  ...routes('frequent_info', {
    frequent_info: { controller: 'FrequentInfoController', file: 'index' },
  }),
  ...routes(
    { feature: 'frequent_info', templates: 'views/patient_card' },
    {
      patient_card: 'PatientCardController',
      patient_card_add: 'PatientCardAddController',
      patient_card_city: 'PatientCardCityController',
      patient_card_hospital: 'PatientCardHospitalController',
      patient_card_type: 'PatientCardTypeController',
      patient_card_edit: 'PatientCardEditController',
      patient_card_select: { controller: 'PatientCardSelectController', cache: false },
    },
  ),
  ...routes('center', {
    my_qr_code: { controller: 'QrCodeController', file: 'views/update_user/qr_code' },
  }),
}
