import { routes } from './entry'

export const TIERED_MEDICAL_TABLE = routes('tiered_medical', {
  tiered_medical: { controller: 'TieredMedicalController', file: 'index' },
  referral_detail: 'ReferralDetailController',
})
