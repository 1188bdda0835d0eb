import { routes } from './entry'

export const PRECISION_MARKET_ROUTER_TABLE = routes('precisionMarketing', {
  precisionMarketing: { controller: 'PrecisionMarketingController', file: 'index' },
})
