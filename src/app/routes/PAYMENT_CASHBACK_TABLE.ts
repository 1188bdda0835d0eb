import { routes } from './entry'

export const PAYMENT_CASHBACK_TABLE = routes('my_wallet/payment_cashback', {
  cashBack: { controller: 'CashbackController', file: 'index' },
})
