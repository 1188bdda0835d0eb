import { routes } from './entry'

export const CLINIC_PAYMENT_ROUTER = {
  ...routes('my_wallet/clinic_payment', {
    clinicPayment: { controller: 'ClinicPaymentController', file: 'index' },
    clinic_payment_revise: 'ClinicPaymentReviseController',
    clinicPaid: { controller: 'ClinicPaidController', file: 'views/clinic_paid' },
    paid_record: { controller: 'PaidRecordController', file: 'views/delay_views/paid_record' },
    clinic_payment_query: 'ClinicPaymentQueryController',
    clinic_paid_query: 'ClinicPaidQueryController',
    clinic_paid_message: 'ClinicPaidMessageController',
  }),
  ...routes('my_wallet/clinic_payment_hos', {
    clinic_payment_hos: {
      controller: 'ClinicPaymentReviseHosController',
      file: 'views/clinic_payment_revise_hos',
    },
    clinicPaidHos: {
      controller: 'ClinicPaidHosController',
      file: 'views/clinic_paid_hos',
      url: '/clinicPaid',
    },
  }),
}
