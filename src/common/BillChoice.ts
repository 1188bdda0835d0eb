import Big from 'big.js'
import { now } from '@/common/dates'
import { reactive } from 'vue'
import { Live } from '@/screen_framework/scope'
import { isCode } from './flags'
import { type Amount, exact } from './money'
import type { Code } from './records'

/** Which of its bills a hospital lets a patient pay together. */
export interface BillGroup<Bill> {
  /** "0" one bill at a time, "1" any bills of one day, "2" whole days. */
  CHOOSE_MODEL?: Code
  /** Decimals that the total is rounded to; negative ones round to tens, hundreds and so on. */
  TOTAL_ROUND?: Code
  PAYMENT_INFO?: Bill[]
}

interface Options<Bill> {
  amountOf(bill: Bill): Amount
  /** "2026/12/24"; left out where bills of different days go together. */
  dayOf?(bill: Bill): string | undefined
  /** Asks whether what is chosen of another day may be given up. */
  ask(goOn: () => void): void
}

/** The bills that a patient has chosen to pay, and what they come to. */
export class BillChoice<Bill extends object> extends Live {
  chosen: Bill[] = []
  private group: BillGroup<Bill> = {}

  constructor(private readonly options: Options<Bill>) {
    super()
  }

  /** Shows a group, or none. A hospital that wants whole days paid begins with today's. */
  show(group: BillGroup<Bill> = {}) {
    this.group = group
    const today = this.options.dayOf ? now().format('YYYY/MM/DD') : ''
    this.chosen = isCode(group.CHOOSE_MODEL, 2) ? this.billsOf(today) : []
  }

  isChosen(bill: Bill) {
    return this.chosen.includes(bill)
  }

  tap(tapped: Bill) {
    const bill = reactive(tapped) as Bill
    if (isCode(this.group.CHOOSE_MODEL, 0)) return void (this.chosen = [bill])
    const day = this.dayOf(bill)
    const isWholeDay = isCode(this.group.CHOOSE_MODEL, 2)
    const added = isWholeDay ? this.billsOf(day) : [bill]
    if (this.isChosen(bill)) this.chosen = this.chosen.filter((other) => !added.includes(other))
    else if (this.chosen.every((other) => this.dayOf(other) === day))
      this.chosen = isWholeDay ? added : [...this.chosen, bill]
    else this.options.ask(() => (this.chosen = added))
  }

  /** The exact sum, rounded as the hospital wants it. */
  get total() {
    return this.sum.round(Number(this.group.TOTAL_ROUND ?? 2), Big.roundHalfUp)
  }
  /** The total is not what the bills add up to: say so. */
  get isRounded() {
    return !this.total.eq(this.sum)
  }

  private get sum() {
    return this.chosen.reduce((sum, bill) => sum.plus(exact(this.options.amountOf(bill)) ?? 0), new Big(0))
  }
  private dayOf(bill: Bill) {
    return this.options.dayOf?.(bill) ?? ''
  }
  private billsOf(day: string) {
    return (this.group.PAYMENT_INFO ?? []).filter((bill) => this.dayOf(bill) === day)
  }
}
