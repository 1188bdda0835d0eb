import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { awaitRequests } from '@/common/requests'
import { answerNow, dealWith } from '@/screen_framework/answers'
import type { Router } from '@/screen_framework/router'
import { Live } from '@/screen_framework/scope'
import { VumoI18nService } from '@/vumo_framework/VumoI18nService'
import { VumoMessageService } from '@/vumo_framework/VumoMessageService'
import { VumoModule } from '@/vumo_framework/VumoModule'
import type { Matter } from './order_kinds'
import { patientOf, type PayOrder } from './pay_order'
import { type BegunTrade, hospitalOf, isSameMatter, namesOf, PaymentLedger } from './PaymentLedger'
import { PayOrderService, type TradeStatus } from './PayOrderService'

import type {} from '../appointment/booked_record'

export type Deed = 'pay' | 'cancel' | 'convert' | 'delete'

/** Browsers need a moment until a tab is known to have let go. */
const LETTING_GO = 1000

interface Turn {
  names: string[]
  deed: Deed
  end: Promise<unknown>
  /** Ends the waiting for another app or page. */
  comeBack?: () => void
}

/**
 * One thing at a time happens to a booking, whichever screens do it: it is paid, settled, cancelled, converted or
 * deleted. Orders of anything else have turns of their own.
 */
export class BookingTurns extends Live {
  private turns: Turn[] = []

  constructor(
    private readonly ledger: PaymentLedger,
    private readonly service: PayOrderService,
    private readonly message: VumoMessageService,
    private readonly i18n: VumoI18nService,
    private readonly router: Router,
  ) {
    super()
  }

  /** What is being done to it now, for the button that spins. */
  deedOn(matter: Matter): Deed | undefined {
    return this.turnOf(matter)?.deed
  }

  /**
   * `send` pays, converts or gives up a booking, or deletes its record: unless something else is being done to it, and
   * only when no payment that was begun has come or may still come. Lasts until the answers are dealt with. `onChanged`:
   * the screen shows the booking as it no longer is.
   */
  async start(deed: Deed, booking: Matter & { PAY_STATUS?: Code }, send: () => void, onChanged?: () => void) {
    const screen = this.router.shown
    await this.take(deed, booking, async () => {
      const begun = this.ledger.begunFor(booking)
      // An appointment's own fee says nothing of the registration that it is to become.
      const isOfFee = !(deed === 'convert' && begun.some(({ order }) => order?.kind === 'conversion'))
      const isPaid = isOfFee && !isCode(booking.PAY_STATUS ?? '', '', 0)
      // The server has found it paid: the next order is one for something else.
      if (isPaid) for (const { tradeNo } of begun) this.ledger.end(booking, 'paid', tradeNo)
      else if (begun.length && deed !== 'delete') {
        const { status, trade } = await this.ask(booking)
        if (status === 'open')
          return this.tell('unclearBefore', '之前的支付结果正在确认中，暂不能再次支付或取消，请稍后再试')
        if (trade) {
          this.ledger.end(booking, 'paid', trade.tradeNo)
          if (this.router.shown === screen) this.showPaid(booking, onChanged)
          return
        }
      }
      const hasLeft = this.router.shown !== screen
      // Whoever has left does not want to pay now.
      if (hasLeft && ['pay', 'convert'].includes(deed)) return
      await new Promise<void>((resolve) => {
        const ask = () => dealWith({ ...answerNow(), hasLeft }, send)
        if (!awaitRequests(ask, resolve, { isMute: true })) resolve()
      })
    })
  }

  private showPaid({ REG_ID, C_REG_ID, ...booking }: Matter, onChanged?: () => void) {
    this.tell('paidBefore', '这个预约已经支付成功')
    if (this.router.name === 'appointment_result') return onChanged?.()
    const RECORD = { HOSPITAL_ID: hospitalOf(booking), REG_ID: REG_ID ?? C_REG_ID }
    this.router.go('appointment_result', { RECORD })
  }

  /** Runs `work` alone; false when it may not. `waits`: until the other thing is over, in place of saying so. */
  async take(
    deed: Deed,
    matter: Matter,
    work: () => Promise<unknown> | void,
    { comeBack, waits }: Pick<Turn, 'comeBack'> & { waits?: boolean } = {},
  ) {
    for (let other = this.turnOf(matter); other; other = this.turnOf(matter)) {
      if (!other.comeBack && !waits) {
        if (other.deed !== deed) this.tell('busy', '这个预约正在处理，请稍候')
        return false
      }
      other.comeBack?.()
      await other.end
    }
    let release = () => {}
    const end = new Promise<void>((resolve) => (release = resolve))
    const turn: Turn = { names: namesOf(matter), deed, end, comeBack }
    this.turns = [...this.turns, turn]
    try {
      await work()
    } finally {
      this.turns = this.turns.filter((one) => one.end !== end)
      release()
    }
    return true
  }

  /** Runs `pay` unless another tab has the patient at a till for the same thing: nobody knows yet what comes of that. */
  async payInOneTab(matter: Matter, pay: () => Promise<void>) {
    const names = namesOf(matter)
    if (await this.runIfFree(names, pay)) return
    await new Promise((resolve) => setTimeout(resolve, LETTING_GO))
    if (await this.runIfFree(names, pay)) return
    this.tell('otherTab', '另一个页面正在支付这笔费用，请在那里完成或离开支付')
  }

  /** Some tab has the patient at a till for what goes by these names. */
  async isAtTill(names: string[]) {
    return !(await this.runIfFree(names, async () => {}))
  }

  /** False, and nothing is done, while that is so. */
  private async runIfFree(names: string[], work: () => Promise<void>) {
    const locks = navigator.locks as LockManager | undefined
    const ifAvailable = true
    let running: Promise<void> | undefined
    const run = () => (running ??= work())
    const hold = async ([name, ...others]: string[]): Promise<boolean> => {
      if (name && locks)
        return locks.request(`pay/${name}`, { ifAvailable }, async (lock) => !!lock && hold(others))
      await run()
      return true
    }
    try {
      return await hold([...names].sort())
    } catch {
      // Where nothing can be locked the work is still done, once, and its errors are its own.
      await run()
      return true
    }
  }

  /** What the server says of the payments begun so far; the first one that has come ends the matter. */
  async ask(matter: Matter, others: BegunTrade[] = []): Promise<{ status: TradeStatus; trade?: BegunTrade }> {
    let isUnclear = false
    const owners = { hospitalID: hospitalOf(matter) ?? '', patient: matter.patient ?? patientOf(matter) }
    for (const trade of [...this.ledger.begunFor(matter), ...others]) {
      const status = await this.service.tradeStatus(owners, trade)
      if (status === 'paid') return { status, trade }
      isUnclear ||= status === 'open'
    }
    return { status: isUnclear ? 'open' : 'unpaid' }
  }

  /** Whether another top-up of the same card or stay has come by now, or may still come. */
  async askAlike(order: PayOrder): Promise<TradeStatus> {
    let found: TradeStatus = 'unpaid'
    for (const trade of this.ledger.alike(order)) {
      const status = await this.service.tradeStatus(order, trade)
      if (status === 'paid') this.ledger.noteTold(trade.tradeNo)
      if (status === 'open' || found === 'unpaid') found = status
    }
    return found
  }

  private turnOf(matter: Matter) {
    const names = namesOf(matter)
    return this.turns.find((turn) => isSameMatter(turn.names, names))
  }
  private tell(key: string, text: string) {
    this.message.broadcast({ content: this.i18n.get(`payOrder.${key}`, text) })
  }
}

declare module '@/screen_framework/injector' {
  interface Injectables {
    BookingTurns: BookingTurns
  }
}

VumoModule()
  .group('vumo.helvaran.payOrder.turns')
  .type('service')
  .name('BookingTurns')
  .params(['PaymentLedger', 'PayOrderService', 'VumoMessageService', 'VumoI18nService', 'Router'])
  .action((...services) => new BookingTurns(...services))
  .build()
