import { routes } from './entry'

export const PRICE_ROUTER_TABLE = routes('price', {
  price: { controller: 'PriceController', file: 'index' },
  price_medical_detail: 'PriceMedicalDetailController',
})
