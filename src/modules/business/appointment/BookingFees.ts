import type { PreferentialInfo } from '@/modules/business/appoint/BookingConfirmService'
import { isCode } from '@/common/flags'
import { exact, money } from '@/common/money'
import type { Code } from '@/common/records'
import { Live } from '@/screen_framework/scope'
import { type FeeLine, feeLinesOf, feesOf, type SlotChoice } from './booking'
import type { CardChoice } from './CardChoice'

const [REGISTRATION, CARD, CASEBOOK] = ['挂号费', '建档费', '病历本']

const isPrice = (fee?: Code) => /^(0|[1-9]\d*)(\.\d{1,2})?$/.test(String(fee ?? '')) && !exact(fee)?.eq(0)

/** The total for this patient, when it is another one. */
const specialIn = ({ AMOUNT_TYPE, HAS_SPECIAL_AMOUNT }: PreferentialInfo) =>
  isCode(AMOUNT_TYPE, 1) && exact(HAS_SPECIAL_AMOUNT) ? String(HAS_SPECIAL_AMOUNT) : null

/** What a booking costs with the card that is chosen, worked out anew whenever something changes. */
export class BookingFees extends Live {
  /** The price of this patient may be another one. */
  page: PreferentialInfo = {}
  /** The same for who takes a card that costs nothing, where the server was asked about one with its fee. */
  pageWithoutCard: PreferentialInfo | null = null
  /** Yuan; empty: none is offered. */
  casebookFee = ''
  hasCasebook = false

  constructor(
    private readonly booking: SlotChoice,
    private readonly cards: CardChoice,
  ) {
    super()
  }

  /** The total to ask about: with the fee of the card that the hospital chose, never of one that was picked. */
  get asked(): Code {
    const { own, cardPrice, cards } = this
    return cardPrice && cards.wasCharged ? cardPrice.plus(exact(own.SUM_FEE) ?? 0).toFixed(2) : own.SUM_FEE
  }

  offerCasebook(fee: Code | undefined, isOffered: boolean) {
    this.casebookFee = isOffered && isPrice(fee) ? exact(fee)!.toFixed(2) : ''
    this.hasCasebook &&= !!this.casebookFee
  }

  /** The fees of the number itself. */
  get own() {
    return feesOf(this.booking)
  }
  /** What the hospital takes for making a card, unless the number's own fees name it. */
  private get cardPrice() {
    const fee = exact(this.booking.CLINIC_DETAIL.ARCHIVE_FEE)
    return feeLinesOf(this.booking)[0]?.feedesc !== CARD && fee?.gt(0) ? fee : null
  }
  private get cardFee() {
    return this.cards.isCharged ? this.cardPrice : null
  }
  /** The patient has a price of their own. */
  get hasSpecial() {
    return specialIn(this.page) !== null
  }

  /** Yuan, without the case-book; empty when the hospital names no price. */
  get total() {
    const { page, pageWithoutCard, cardFee, cards } = this
    const special = specialIn((!cardFee && pageWithoutCard) || page)
    const fee = special ?? String(this.own.SUM_FEE)
    const isAdded = cardFee && !(special !== null && cards.wasCharged)
    return isAdded ? cardFee.plus(exact(fee) ?? 0).toFixed(2) : fee
  }
  /** What is sent and paid. */
  get due() {
    const { total, casebookFee, hasCasebook } = this
    return hasCasebook && casebookFee ? (exact(total) ?? exact(0)!).plus(casebookFee).toFixed(2) : total
  }
  get isFree() {
    return !!exact(this.total)?.eq(0)
  }

  private get registration(): FeeLine {
    return { feedesc: REGISTRATION, fee: this.own.SUM_FEE }
  }
  private get all(): FeeLine[] {
    const lines = feeLinesOf(this.booking)
    if (!this.cardFee) return lines
    const card = { feedesc: CARD, fee: this.cardFee.toFixed(2) }
    return lines.length ? [card, ...lines] : [this.registration, card]
  }
  /** What stands under the total; a single line is its name. */
  get lines() {
    return this.all.length > 1 ? this.all : []
  }
  get name() {
    const { REG_FEE_REPLACE } = this.page
    const [only, ...more] = this.all
    if (REG_FEE_REPLACE) return `${REG_FEE_REPLACE}：`
    if (more.length) return '支付费用：'
    return only && only.feedesc !== CARD ? `${only.feedesc}：` : '挂号费用：'
  }

  /** For the hospital's books. */
  get expenses(): FeeLine[] {
    const { all, casebookFee } = this
    if (!this.hasCasebook || !casebookFee) return all
    return [...(all.length ? all : [this.registration]), { feedesc: CASEBOOK, fee: casebookFee }]
  }

  /** What the registration fee consists of; empty when that is not known. */
  get parts() {
    const { REG_FEE, PHARMACY_FEE, DIAG_FEE } = this.own
    const parts = { [REGISTRATION]: REG_FEE, 药事费: PHARMACY_FEE, 诊疗费: DIAG_FEE }
    return Object.entries(parts)
      .filter(([, fee]) => exact(fee))
      .map(([name, fee]) => `${name}：${money(fee)}`)
      .join('<br>')
  }
}
