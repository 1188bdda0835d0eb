import { routes } from './entry'

export const MEDICINE_ORDER_ROUTER_TABLE = routes('medicine_order', {
  medicineOrder: { controller: 'MedicineOrderController', file: 'index', cache: false },
  orderDetail: { controller: 'OrderDetailController', file: 'views/order_detail' },
  logisticsDetail: { controller: 'LogisticsDetailController', file: 'views/logistics_detail' },
})
