/*
 * Lists the account's medicine orders and starts what can be done with one: open, pay, follow the
 * parcel, read the supplier's rules. Each action runs through the same Sending, asks the service
 * first, and moves on only in the callback that receives the answer.
 */
import { leaveScreen, onBack } from '@/common/navigation'
import { PagedRows } from '@/common/PagedRows'
import { Sending } from '@/common/Sending'
import { textsOf } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { PayOrder } from '../payment/pay_order'
import type { MedicineOrder, Supplier } from './medicine_orders'
import { MedicineOrderService } from './MedicineOrderService'

/** The account's orders of medicine. */
export class MedicineOrderController extends Scope {
  /**
   * The service fills the page's answer itself; the controller adds nothing to it.
   */
  readonly orders = new PagedRows<MedicineOrder>('account', (page, answer) =>
    this.service.getOrderInfo(page, answer),
  )
  /**
   * Shared by all four actions, so they are not independent of one another.
   */
  readonly sending = new Sending()
  /** Whose rules are shown. */
  supplier: Supplier | null = null

  constructor(
    private readonly router: Router,
    private readonly service: MedicineOrderService,
    private readonly message: VumoMessageService,
  ) {
    super()
    // What has been paid is not paid again.
    onBack(() => (router.behind === 'payOrder' ? void router.go('center->MAIN_TAB') : leaveScreen()))
  }

  /**
   * The detail screen gets the order as just fetched, not the row of the list, which may be older.
   */
  open(order: MedicineOrder) {
    const show = (latest: MedicineOrder) => this.router.go('orderDetail', { order: latest })
    this.sending.start(() => this.service.getLatestOrderInfo(order, show))
  }
  /**
   * The service gets two ways on: one opens the payment screen with the pay data, the other loads
   * the list again.
   */
  pay(order: MedicineOrder) {
    const open = (payData: PayOrder) => this.router.go('payOrder', { payData })
    this.sending.start(() => this.service.toPay(order, open, () => this.orders.load()))
  }
  openLogistics(order: MedicineOrder) {
    // Spreads into a new object, so the row in the list stays without the parcel's data.
    const show = (logisticsInfo: MedicineOrder['logisticsInfo']) =>
      this.router.go('logisticsDetail', { order: { ...order, logisticsInfo } })
    this.sending.start(() => this.service.getLogisticsInfo(order, show))
  }
  openSupplier(order: MedicineOrder) {
    const show = (supplier: Supplier) => {
      // Set before the dialog opens, because its template has this controller as scope.
      this.supplier = supplier
      this.message.dialog({
        title: order.MERCHANT_NAME,
        template: 'modules/business/medicine_order/views/supplier_info',
        scope: this,
        buttons: [
          {
            text: textsOf('commonText')('ensureMsg', '确定'),
            isMain: true,
            click: () => this.message.closePopup(),
          },
        ],
      })
    }
    this.sending.start(() => this.service.getSupplierInfo(order, show))
  }
}

// The names in params must keep the order of the constructor's arguments.
VumoModule()
  .group('vumo.helvaran.medicine_order.controller')
  .type('controller')
  .name('MedicineOrderController')
  .params(['Router', 'MedicineOrderService', 'VumoMessageService'])
  .action((...services) => new MedicineOrderController(...services))
  .build()
