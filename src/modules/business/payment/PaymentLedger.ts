import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { CacheServiceBus } from '@/app/CacheServiceBus'
import { Current } from '@/common/Current'
import { isSameId } from '@/common/flags'
import { Kept } from '@/common/Kept'
import type { Code } from '@/common/records'
import { Md5UtilService } from '@/modules/business/login/Md5UtilService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import { kindOf, type Matter } from './order_kinds'
import type { PayOrder } from './pay_order'

/** A payment that was begun: what became of it only the server knows. */
export interface BegunTrade {
  /** The order's own number, or that of the patient's share beside the insurance. */
  tradeNo: string
  payType: Code
  /** The order that it was begun for, where that is known: the same bills may have another one by now. */
  orderNo?: string
}

export type End = 'paid' | 'dropped'

/** Enough of an order to ask about it when nobody has it open any more. */
export type OrderTrace = Pick<PayOrder, 'kind' | 'hospitalID' | 'patient' | 'TRADE_NO' | 'SERIAL_NO'>

/** Something is still to be done about it, whatever screen it was begun on. */
export interface LooseTrade extends BegunTrade {
  names: string[]
  order: OrderTrace
  /** It has come, and the insurance has not heard of it. */
  isUnreported?: boolean
}

/**
 * Stands under the number that the server knows it by; a booking that was given up stands under its own ids. It outlives
 * the log-off, so it names nobody.
 */
interface Entry extends Partial<LooseTrade> {
  /** What it pays for. */
  names: string[]
  /** Who has begun it. */
  account?: Code
  isSurcharge?: boolean
  /** The card or stay that it tops up, as a digest. */
  purse?: string
  /** It has come, and the patient was told; it has no end yet, so that who orders the same again finds it. */
  isTold?: boolean
  /** What the server has said of it; until then the money may still come. */
  end?: End
  time: number
}

/** Earlier builds kept the payments for one thing together: what was unclear then must not be paid twice now. */
function divide(entries: Record<string, Entry & { trades?: BegunTrade[] }>) {
  for (const [key, { trades, names = [key], time }] of Object.entries(entries)) {
    if (trades) delete entries[key]
    for (const trade of trades ?? []) entries[trade.tradeNo] = { ...trade, names, time }
  }
}

export const hospitalOf = ({ hospitalID, HOSPITAL_ID }: Matter) => hospitalID ?? HOSPITAL_ID

/** By its ids, or by the order's number where that is all there is. */
export function namesOf(matter: Matter) {
  const { kind = 'appointment', TRADE_NO } = matter
  const at = hospitalOf(matter) ?? ''
  const ids = kindOf({ kind }).ids?.(matter) ?? []
  const names = ids.flatMap((id) => (id ? `${at}/${id}` : []))
  return [...new Set(names.length ? names : TRADE_NO ? [TRADE_NO] : [])]
}
export const isSameMatter = (names: string[], others: string[]) => names.some((name) => others.includes(name))

/** What is paid on top of a booking's fee says nothing about the fee. */
const isSurcharge = ({ kind }: Matter) => kind === 'surcharge'

/** What the insurance leaves of a bill to the patient is paid by a number of its own. */
export const isShare = ({ kind, TRADE_NO }: Matter, tradeNo?: string) =>
  kind === 'bill' && tradeNo !== TRADE_NO

/**
 * Which payments were begun, and what the server has said became of them and of their orders. The device keeps it: phones
 * may end the app while another one takes the money, and the history may lead forward to an order that is over.
 */
export class PaymentLedger {
  private readonly kept: Kept<Entry>

  constructor(
    caches: CacheServiceBus,
    private readonly current: Current,
    private readonly md5: Md5UtilService,
  ) {
    this.kept = new Kept(caches, CACHE_CONSTANTS.STORAGE_CACHE.PAYMENTS_BEGUN, 7)
    if (Object.values(this.kept.all).some((entry) => 'trades' in entry)) this.kept.change(divide)
  }

  begin(matter: Matter, { tradeNo, payType }: BegunTrade) {
    const { kind = 'appointment', patient, TRADE_NO, SERIAL_NO } = matter
    const { USER_VS_ID } = patient ?? matter
    const hospitalID = hospitalOf(matter) ?? ''
    const purse = this.purseOf(matter)
    this.kept.change((entries) => {
      // Whoever tops up again was asked about what has come before.
      for (const entry of Object.values(entries))
        if (purse && entry.purse === purse && entry.isTold) entry.end = 'paid'
      entries[tradeNo] = {
        ...{ tradeNo, payType, orderNo: TRADE_NO },
        order: { kind, hospitalID, patient: { USER_VS_ID }, TRADE_NO, SERIAL_NO },
        account: this.current.user.USER_ID,
        names: namesOf(matter),
        isSurcharge: isSurcharge(matter),
        purse,
        time: Date.now(),
      }
    })
  }

  private get begun() {
    return Object.values(this.kept.all).filter(
      (entry): entry is Entry & BegunTrade => !!entry.tradeNo && !entry.end,
    )
  }
  /** Payments that may still come, or that came while nobody had their order open. */
  begunFor(matter: Matter): (BegunTrade & Partial<LooseTrade>)[] {
    const names = [...namesOf(matter), ...(matter.TRADE_NO ? [matter.TRADE_NO] : [])]
    return this.begun.filter(
      (entry) => isSameMatter(entry.names, names) && !!entry.isSurcharge === isSurcharge(matter),
    )
  }
  /** Of other orders that top up the same card or stay. */
  alike(order: Matter): BegunTrade[] {
    const purse = this.purseOf(order)
    return this.begun.filter((entry) => purse && entry.purse === purse && entry.orderNo !== order.TRADE_NO)
  }

  /** Those of the account that nobody has seen the end of. */
  get loose(): LooseTrade[] {
    const { USER_ID } = this.current.user
    return Object.values(this.kept.all).filter(
      (entry): entry is Entry & LooseTrade =>
        !!entry.order &&
        !entry.isTold &&
        (!entry.end || !!entry.isUnreported) &&
        isSameId(entry.account, USER_ID),
    )
  }

  private purseOf({ kind, CARD_NO, rechargedCard, INPATIENT_NO, ...matter }: Matter) {
    const purse = kind && kindOf({ kind }).topsUp
    const number = purse === 'stay' ? INPATIENT_NO : (rechargedCard?.CARD_NO ?? CARD_NO)
    return purse && this.md5.md5([this.current.user.USER_ID, hospitalOf(matter), purse, number].join('|'))
  }

  /** What the server has said of the order, or of what it pays for, which another tab may have paid by its own order. */
  endOf(matter: Matter): End | null {
    const { all } = this.kept
    const end = namesOf(matter)
      .map((name) => all[name]?.end)
      .find(Boolean)
    const isOfFee = end === 'paid' && isSurcharge(matter)
    return all[matter.TRADE_NO ?? '']?.end ?? (isOfFee ? null : end) ?? null
  }
  wasPaidBy(tradeNo: string) {
    const { end, isTold } = this.kept.all[tradeNo] ?? {}
    return end === 'paid' || !!isTold
  }

  /** The server says that the order is paid, by that payment, or gone; without an order it is the booking. */
  end(matter: Matter, end: End, tradeNo = matter.TRADE_NO) {
    const others = this.begunFor(matter).map((trade) => trade.tradeNo)
    const numbers = [matter.TRADE_NO, tradeNo].flatMap((number) => number ?? [])
    this.kept.change((entries) => {
      const trade = entries[tradeNo ?? '']
      const { names } = trade ?? { names: namesOf(matter) }
      const isWhole = !numbers.length || (end === 'paid' && !isSurcharge(matter))
      for (const other of others) delete entries[other]
      for (const name of [...numbers, ...(isWhole ? names : [])])
        entries[name] = { names, end, time: Date.now() }
      if (end === 'paid' && trade?.order && isShare(trade.order, tradeNo))
        entries[tradeNo!] = { ...trade, end, isUnreported: true, time: Date.now() }
    })
  }
  noteTold(tradeNo: string) {
    this.kept.change((entries) => {
      if (entries[tradeNo]) Object.assign(entries[tradeNo], { isTold: true, time: Date.now() })
    })
  }
  /** A settlement has failed: what it was for can be paid again, by the same number too. */
  forget(tradeNo = '') {
    this.kept.change((entries) => void delete entries[tradeNo])
  }
  /** The insurance has heard that the share is paid. */
  noteReport(tradeNo: string) {
    this.kept.change((entries) => {
      const { names, end, time } = entries[tradeNo] ?? {}
      if (names && end && time) entries[tradeNo] = { names, end, time }
    })
  }
  /**
   * The server has made an order, or offers it still: only what was paid by this very number is over. A share that the
   * insurance has not heard of counts as begun again: it is found and reported before anything else is paid.
   */
  reopen(order: Matter) {
    const { TRADE_NO = '' } = order
    const names = namesOf(order)
    const { all } = this.kept
    const unreported = Object.values(all).filter(
      (entry) => entry.isUnreported && isSameMatter(entry.names, names),
    )
    const ended = names.filter((name) => name !== TRADE_NO && all[name]?.end)
    if (all[TRADE_NO]?.end === 'dropped' || unreported.length) ended.push(TRADE_NO)
    if (!ended.length) return
    this.kept.change((entries) => {
      for (const name of ended) delete entries[name]
      for (const { tradeNo = '', ...entry } of unreported)
        entries[tradeNo] = { ...entry, tradeNo, end: undefined, isUnreported: undefined }
    })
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
  .params(['CacheServiceBus', 'Current', 'Md5UtilService'])
  .action((...services) => new PaymentLedger(...services))
  .build()
