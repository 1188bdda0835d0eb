import { routes } from './entry'

export const PREPAID_ROUTER_TABLE = routes('my_wallet/perpaid', {
  perpaid: { controller: 'PerpaidController', file: 'index' },
  perpaid_pay_info: 'PerpaidPayInfoController',
  perpaid_record: 'PerpaidRecordController',
})
