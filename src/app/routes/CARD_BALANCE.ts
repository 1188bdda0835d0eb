import { routes } from './entry'

export const CARD_BALANCE = routes('my_wallet/card_balance', {
  card_balance: { controller: 'CardBalanceController', file: 'index' },
})
