import { HttpServiceBus } from '@/app/HttpServiceBus'
import { Current } from '@/common/Current'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { BookingTurns } from './BookingTurns'
import { kindOf } from './order_kinds'
import { isShare, PaymentLedger } from './PaymentLedger'
import { PayOrderService } from './PayOrderService'

/** A till tells the hospital a moment after the patient has paid there, and a start has questions of its own. */
const MOMENT = 3000

/** Payments that were begun before the app was started anew: no screen waits for them any more. */
export class LoosePayments {
  constructor(
    private readonly http: HttpServiceBus,
    private readonly ledger: PaymentLedger,
    private readonly service: PayOrderService,
    private readonly turns: BookingTurns,
    private readonly current: Current,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
  ) {}

  /** Finds out once what became of those of the account that has logged in; where a tab still pays, that one does. */
  async follow() {
    const isTheirs = this.current.mark('user')
    await new Promise((resolve) => setTimeout(resolve, MOMENT))
    const places = new Set<string>()
    for (const { order, isUnreported, ...trade } of this.ledger.loose) {
      if (!isTheirs()) return
      if (await this.turns.isAtTill(trade.names)) continue
      const { tradeNo } = trade
      if (!isUnreported) {
        const status = await new Promise((resolve) =>
          this.http.inBackground(() => resolve(this.service.tradeStatus(order, trade))),
        )
        if (!isTheirs()) return
        // A screen, or another tab, may have been quicker.
        if (status !== 'paid' || this.ledger.wasPaidBy(tradeNo)) continue
        // Whoever orders the same again has to find it; the hospital's own orders and shares are known by their numbers.
        if (isShare(order, tradeNo) || kindOf(order).isHospitals) this.ledger.end(order, 'paid', tradeNo)
        else this.ledger.noteTold(tradeNo)
        this.tell(places.add(kindOf(order).records))
      }
      if (isShare(order, tradeNo) && (await this.service.updateStatus(order, tradeNo, true)))
        this.ledger.noteReport(tradeNo)
    }
  }

  private tell(places: Set<string>) {
    const content = this.i18n.get('payOrder.cameLater', '您之前的付款已到账，可在{{places}}中查看', {
      places: [...places].join('、'),
    })
    this.message.broadcast({ content })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    LoosePayments: LoosePayments
  }
}

VumoModule()
  .group('vumo.helvaran.payOrder.loose')
  .type('service')
  .name('LoosePayments')
  .params([
    'HttpServiceBus',
    'PaymentLedger',
    'PayOrderService',
    'BookingTurns',
    'Current',
    'VumoMessageService',
    'VumoI18nService',
  ])
  .action((...services) => new LoosePayments(...services))
  .build()
