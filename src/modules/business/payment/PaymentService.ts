import { Current } from '@/common/Current'
import type { Router } from '@/screen_framework/router'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BookingTurns } from './BookingTurns'
import { InHousePayments } from './InHousePayments'
import { Payment, type Ends } from './Payment'
import { PaymentChannels } from './PaymentChannels'
import { PaymentLedger } from './PaymentLedger'
import { PayOrderService } from './PayOrderService'
import type { PayOrder } from './pay_order'

/** Starts payments, for every screen that takes money. */
export class PaymentService {
  constructor(
    readonly service: PayOrderService,
    readonly channels: PaymentChannels,
    readonly inHouse: InHousePayments,
    readonly ledger: PaymentLedger,
    readonly turns: BookingTurns,
    readonly current: Current,
    readonly message: VumoMessageService,
    readonly i18n: VumoI18nService,
    readonly router: Router,
  ) {}

  start(order: PayOrder, ends: Ends) {
    // What the server has handed out just now can be paid, whatever became of it before.
    if (!order.wasShown) this.ledger.reopen(order)
    order.wasShown = true
    return new Payment(this, order, ends)
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PaymentService: PaymentService
  }
}

VumoModule()
  .group('vumo.helvaran.payOrder.payment')
  .type('service')
  .name('PaymentService')
  .params([
    'PayOrderService',
    'PaymentChannels',
    'InHousePayments',
    'PaymentLedger',
    'BookingTurns',
    'Current',
    'VumoMessageService',
    'VumoI18nService',
    'Router',
  ])
  .action((...services) => new PaymentService(...services))
  .build()
