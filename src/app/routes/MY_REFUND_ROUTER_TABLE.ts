import { routes } from './entry'

export const MY_REFUND_ROUTER_TABLE = routes('my_wallet/my_refund', {
  my_refund: { controller: 'MyRefundController', file: 'index' },
  refund_apply: 'MyRefundApplyController',
  refund_detail: 'MyRefundDetailController',
  refund_history: 'MyRefundHistoryController',
  refund_detail_new: 'MyRefundDetailNewController',
  clinic_refund_apply: 'MyClinicRefundApplyController',
})
