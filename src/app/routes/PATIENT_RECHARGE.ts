import { routes } from './entry'

export const PATIENT_RECHARGE = routes('patient_recharge', {
  wallet_card_recharge: { controller: 'patientRechargeController', file: 'index', url: '/patient_recharge' },
  recharge_records: 'RechargeRecordsController',
})
