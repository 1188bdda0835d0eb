import { routes } from './entry'

export const INPATIENT_PAYMENT_ROUTER = {
  ...routes('my_wallet/inpatient_payment', {
    inpatient_payment_query: { controller: 'InpatientPaymentQueryController', cache: false },
    inpatient_payment_record: 'InpatientPaymentRecordController',
    inpatient_payment_detail: 'InpatientPaymentDetailController',
    inpatient_paid_record: 'InpatientPaidRecordController',
    inpatient_paid_detail: 'InpatientPaidDetailController',
    zerede_inpatient_payment: 'ZeredeInpatientPaymentController',
  }),
  ...routes(
    { feature: 'my_wallet/inpatient_payment', templates: 'views/general' },
    {
      inpatient_general: 'InpatientGeneralController',
      inpatient_general_query: 'InpatientGeneralQueryController',
    },
  ),
}
