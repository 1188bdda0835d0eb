/*
 * Holds the order whose parcel is shown, as the router handed it over.
 */
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { MedicineOrder } from './medicine_orders'

declare module '@/screen_framework/states' {
  interface Opened {
    /**
     * The order list passes a copy of the order that already carries its logisticsInfo.
     */
    logisticsDetail: { order: MedicineOrder }
  }
}

/** Where the parcel of an order is. */
export class LogisticsDetailController extends Scope {
  readonly order?: MedicineOrder

  constructor(router: Router) {
    super()
    // Read once on opening, so later changes to the list do not reach this screen; without
    // parameters it stays undefined.
    this.order = router.opened('logisticsDetail').order
  }
}

VumoModule()
  .group('vumo.helvaran.medicine_order.logistics_detail.controller')
  .type('controller')
  .name('LogisticsDetailController')
  .params(['Router'])
  .action((...services) => new LogisticsDetailController(...services))
  .build()
