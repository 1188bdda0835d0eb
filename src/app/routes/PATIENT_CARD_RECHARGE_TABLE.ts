import { routes } from './entry'

export const PATIENT_CARD_RECHARGE_TABLE = routes('patient_card_recharge', {
  patient_card_recharge: { controller: 'PatientCardRechargeController', file: 'index' },
  patient_card_records: { controller: 'PatientCardRecordsController', cache: false },
  card_recharge_confirm: 'CardRechargeConfirmController',
  patient_card_refund: 'PatientCardRefundController',
  card_refund: { controller: 'CardRefundController', file: 'views/delay_views/card_refund' },
})
