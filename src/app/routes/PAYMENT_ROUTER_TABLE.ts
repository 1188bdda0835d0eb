import { routes } from './entry'

export const PAYMENT_ROUTER_TABLE = routes(
  { feature: 'payment', acts: 'send' },
  {
    payOrder: { controller: 'PayOrderController', file: 'views/pay_order' },
    payConfirm: { controller: 'PayConfirmController', file: 'views/pay_confirm' },
    payResult: { controller: 'PayResultController', file: 'views/pay_result' },
    webPay: { controller: 'WebPayController', file: 'views/web_pay' },
  },
)
