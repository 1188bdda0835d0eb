import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import type { Code } from '@/common/records'
import { attempt } from '@/screen_framework/exception'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { kindOf, type Matter } from './order_kinds'

/** A payment that was begun: what became of it only the server knows. */
export interface BegunTrade {
  /** The order's own number, or that of the patient's share beside the insurance. */
  tradeNo: string
  payType: Code
  /** The order that it was begun for, where that is known: the same bills may have another one by now. */
  orderNo?: string
}

export type End = 'paid' | 'dropped'

interface Entry {
  names: string[]
  trades: (BegunTrade & { isSurcharge: boolean })[]
  /** How its orders ended, by their numbers. */
  ends: Partial<Record<string, End>>
  /** Payments that have come. */
  paid: string[]
  /** The booking was given up: none of its orders can be paid. */
  isCancelled?: boolean
  /** Of a top-up: the same can be paid in again by another order. */
  kind?: string
  time: number
}

const KEY = CACHE_CONSTANTS.STORAGE_CACHE.PAYMENTS_BEGUN
const KEPT_FOR = 7 * 24 * 3600_000

/** What earlier builds left on the device: a payment that was unclear then must not be made twice now. */
type KeptByOrder = Record<string, { trades: BegunTrade[]; end?: End; time: number }>
const fromOrders = (kept: KeptByOrder) =>
  Object.entries(kept).map(([order, { trades, end, time }]): Entry => ({
    names: [order],
    trades: trades.map((trade) => ({ ...trade, isSurcharge: false })),
    ends: end ? { [order]: end } : {},
    paid: [],
    time,
  }))

export const hospitalOf = ({ hospitalID, HOSPITAL_ID }: Matter) => hospitalID ?? HOSPITAL_ID

/** By its ids, or by the order's number where that is all there is. */
export function namesOf(matter: Matter) {
  const { kind = 'booking', TRADE_NO } = matter
  const at = hospitalOf(matter) ?? ''
  const ids = kindOf({ kind }).ids?.(matter) ?? []
  const names = ids.flatMap((id) => (id ? `${at}/${id}` : []))
  return [...new Set(names.length ? names : TRADE_NO ? [TRADE_NO] : [])]
}
export const isSameMatter = (names: string[], others: string[]) => names.some((name) => others.includes(name))

const topUpOf = ({ kind, ...matter }: Matter) =>
  kind && kindOf({ kind }).topsUp ? `${hospitalOf(matter) ?? ''}/${kind}` : undefined

/** What is paid on top of a booking's fee says nothing about the fee. */
const isSurcharge = ({ kind }: Matter) => kind === 'surcharge'

/**
 * What happened to bookings and orders here. The device keeps it: phones may end the app while another one takes the
 * money, and the history may lead forward to an order that is over.
 */
export class PaymentLedger {
  constructor(private readonly caches: CacheServiceBus) {}

  /** As they are by now: other tabs pay as well. */
  private get entries() {
    const kept = this.caches.getStorageCache().get<Entry[] | KeptByOrder>(KEY) ?? []
    return Array.isArray(kept) ? kept : fromOrders(kept)
  }

  /** Payments that may still come, for as long as nobody has found them paid. */
  begunFor(matter: Matter): BegunTrade[] {
    const trades = this.entriesOf(matter).flatMap((entry) => entry.trades)
    return trades.filter((trade) => trade.isSurcharge === isSurcharge(matter))
  }

  begin(matter: Matter, trade: BegunTrade) {
    this.write(matter, (entry) => {
      const others = entry.trades.filter(({ tradeNo }) => tradeNo !== trade.tradeNo)
      entry.trades = [...others, { ...trade, orderNo: matter.TRADE_NO, isSurcharge: isSurcharge(matter) }]
    })
  }

  /** Other top-ups of the kind whose payments may still come. */
  alike(matter: Matter): Matter[] {
    const kind = topUpOf(matter)
    const others = this.entries.filter(
      (entry) =>
        kind && entry.kind === kind && entry.trades.length && !isSameMatter(entry.names, namesOf(matter)),
    )
    return others.map(({ names: [TRADE_NO] }) => ({ TRADE_NO, hospitalID: hospitalOf(matter) }))
  }

  endOf(matter: Matter): End | null {
    const entries = this.entriesOf(matter)
    const ends = entries.flatMap((entry) => entry.ends[matter.TRADE_NO ?? ''] ?? [])
    return ends[0] ?? (entries.some(({ isCancelled }) => isCancelled) ? 'dropped' : null)
  }
  wasPaidBy(matter: Matter, tradeNo: string) {
    return this.entriesOf(matter).some(({ paid }) => paid.includes(tradeNo))
  }

  /** The order is paid, by that payment, or gone. */
  end(matter: Matter, end: End, tradeNo = matter.TRADE_NO) {
    this.write(matter, (entry) => {
      for (const order of [matter.TRADE_NO, tradeNo]) if (order) entry.ends[order] = end
      if (end === 'paid' && tradeNo) entry.paid.push(tradeNo)
      entry.trades = entry.trades.filter((trade) => trade.isSurcharge !== isSurcharge(matter))
    })
  }

  /** The whole booking was given up, or nobody knows: the orders made so far are not paid any more. */
  cancel(booking: Matter) {
    this.write(booking, (entry) => (entry.isCancelled = true))
  }
  /** It stands after all: the server has made an order for it. */
  reopen(booking: Matter) {
    if (this.entriesOf(booking).some(({ isCancelled }) => isCancelled))
      this.write(booking, (entry) => (entry.isCancelled = false))
  }

  private entriesOf(matter: Matter, entries = this.entries) {
    // Earlier builds knew a booking's order by its number alone.
    const names = [...namesOf(matter), ...(matter.TRADE_NO ? [matter.TRADE_NO] : [])]
    return entries.filter((entry) => isSameMatter(entry.names, names))
  }

  private write(matter: Matter, change: (entry: Entry) => unknown) {
    const names = namesOf(matter)
    if (!names.length) return
    const { entries } = this
    const known = this.entriesOf(matter, entries)
    // One id may have been met without the other.
    const entry: Entry = {
      names: [...new Set([...known.flatMap((one) => one.names), ...names])],
      trades: known.flatMap((one) => one.trades),
      ends: Object.assign({}, ...known.map((one) => one.ends)),
      paid: known.flatMap((one) => one.paid),
      isCancelled: known.some((one) => one.isCancelled),
      kind: topUpOf(matter) ?? known[0]?.kind,
      time: Date.now(),
    }
    change(entry)
    const others = entries.filter((one) => !known.includes(one) && Date.now() - one.time < KEPT_FOR)
    // A full store must not stop a payment.
    attempt(() => this.caches.getStorageCache().set(KEY, [...others, entry]))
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
