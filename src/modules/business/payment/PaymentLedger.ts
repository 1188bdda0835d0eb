import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { Code } from '@/common/records'
import { attempt } from '@/screen_framework/exception'
import { VumoModule } from '@/vumo_framework/VumoModule'

/** A payment that was begun: what became of it only the server knows. */
export interface BegunTrade {
  /** The order's own number, or that of the patient's share beside the insurance. */
  tradeNo: string
  payType: Code
}

export type End = 'paid' | 'dropped'

interface Entry {
  trades: BegunTrade[]
  end?: End
  time: number
}
type Entries = Record<string, Entry>

const KEY = CACHE_CONSTANTS.STORAGE_CACHE.PAYMENTS_BEGUN
const KEPT_FOR = 7 * 24 * 3600_000

/**
 * What happened to orders here. The device keeps it: phones may end the app while another one takes the money, and the
 * history may lead forward to an order that is over.
 */
export class PaymentLedger {
  private entries: Entries

  constructor(private readonly caches: CacheServiceBus) {
    this.entries = caches.getStorageCache().get<Entries>(KEY) ?? {}
  }

  begunFor(order = '') {
    return this.entries[order]?.trades ?? []
  }

  begin(order = '', trade: BegunTrade) {
    const others = this.begunFor(order).filter(({ tradeNo }) => tradeNo !== trade.tradeNo)
    this.write({ ...this.entries, [order]: { trades: [...others, trade], time: Date.now() } })
  }

  endOf(order = ''): End | null {
    return this.entries[order]?.end ?? null
  }

  /** The order is paid or gone. */
  end(order = '', end: End) {
    this.write({ ...this.entries, [order]: { trades: [], end, time: Date.now() } })
  }

  private write(entries: Entries) {
    const fresh = Object.entries(entries).filter(([, { time }]) => Date.now() - time < KEPT_FOR)
    this.entries = Object.fromEntries(fresh.filter(([order]) => order))
    // A full store must not stop a payment.
    attempt(() => this.caches.getStorageCache().set(KEY, this.entries))
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    PaymentLedger: PaymentLedger
  }
}

VumoModule()
  .group('vumo.helvaran.payOrder.ledger')
  .type('service')
  .name('PaymentLedger')
  .params(['CacheServiceBus'])
  .action((caches) => new PaymentLedger(caches))
  .build()
