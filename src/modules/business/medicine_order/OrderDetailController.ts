import { Sending } from '@/common/Sending'
import { parsed } from '@/common/text'
import type { Router } from '@/screen_framework/router'
import { Scope } from '@/screen_framework/scope'
import { VumoListenerRegister } from '@/vumo_framework/VumoListenerRegister'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { VumoViewService } from '@/vumo_framework/VumoViewService'
import { AddressmanageService, type AddressModel } from '../address_manage/AddressmanageService'
import type { PayOrder } from '../payment/pay_order'
import { type Delivery, getStatusCode, isAwaitingParcel, type MedicineOrder } from './medicine_orders'
import { MedicineOrderService } from './MedicineOrderService'

declare module '@/screen_framework/states' {
  interface Opened {
    orderDetail: { order: MedicineOrder }
  }
}

/** One order of medicine: what it is, where it goes, and what is left to pay. */
export class OrderDetailController extends Scope {
  /** Nothing after a reload. */
  order?: MedicineOrder
  readonly sending = new Sending()

  constructor(
    private readonly router: Router,
    private readonly service: MedicineOrderService,
    private readonly addresses: AddressmanageService,
    private readonly views: VumoViewService,
    listeners: VumoListenerRegister,
  ) {
    super()
    this.order = router.opened('orderDetail').order
    listeners.regist({
      when: 'BEFORE_ENTER',
      direction: 'back',
      // The address may have been changed, or the order been paid.
      action: () => this.isUnpaid && this.sending.start(() => this.loadLatest()),
    })
  }

  private loadLatest() {
    this.service.getLatestOrderInfo(this.order!, (latest) => (this.order = latest))
  }

  get delivery() {
    return parsed<Delivery>(this.order?.DELIVERY_INFO) ?? {}
  }
  get isUnpaid() {
    return getStatusCode(this.order?.ORDER_STATUS) === 'WAIT_PAY'
  }

  get mayHaveParcel() {
    return !isAwaitingParcel(this.order?.ORDER_STATUS)
  }

  openLogistics() {
    if (this.mayHaveParcel) this.router.go('logisticsDetail', { order: this.order! })
  }
  pay() {
    const { order } = this
    if (!order || !this.isUnpaid) return
    const open = (payData: PayOrder) => this.router.go('payOrder', { payData })
    this.sending.start(() => this.service.toPay(order, open, () => this.loadLatest()))
  }
  editAddress() {
    const { order, router } = this
    if (!order?.ADDRESS_ID || !this.isUnpaid) return
    const edit = (editAddressModel: AddressModel) =>
      router.go('edit_address', { editAddressModel, onSaved: () => router.back() })
    this.sending.start(() => this.addresses.queryAddressInfoById(order.ADDRESS_ID!, edit))
  }
  showRange() {
    this.views.openModalFromUrl({
      url: 'modules/business/appoint/views/send_address',
      scope: this,
      animation: 'scale-in',
    })
  }
}

VumoModule()
  .group('vumo.helvaran.medicine_order.order_detail.controller')
  .type('controller')
  .name('OrderDetailController')
  .params([
    'Router',
    'MedicineOrderService',
    'AddressmanageService',
    'VumoViewService',
    'VumoListenerRegister',
  ])
  .action((...services) => new OrderDetailController(...services))
  .build()
