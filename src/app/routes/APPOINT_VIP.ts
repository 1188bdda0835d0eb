import { routes } from './entry'

export const APPOINT_VIP = routes('appointVip', {
  vip_confirm_appoint: 'VipConfirmAppointController',
  vip_appoint_record: 'VipAppointRecordController',
  vip_appoint_rule: 'VipAppointRuleController',
  vip_appoint_detail: 'VipAppointDetailController',
})
