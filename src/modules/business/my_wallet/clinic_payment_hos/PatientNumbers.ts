import { cardsBeforeVirtual } from '@/common/cards'
import type { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import type { CardInfo } from '@/common/records'
import { Live } from '@/screen_framework/scope'

/** Card, phone and visit by which a hospital finds the bills of a patient; they end with that patient. */
export class PatientNumbers extends Live {
  cards: CardInfo[] = []
  /** The one by which bills were asked for, else the default one. */
  card: CardInfo | null = null
  phoneNumber = ''
  clinicNo = ''

  constructor(private readonly current: Current) {
    super()
    this.forget()
  }

  forget() {
    this.cards = []
    this.card = null
    this.clinicNo = ''
    this.phoneNumber = this.current.patient.PHONE ?? ''
  }

  /** The hospital's list, and the number of the card that was asked by: it need not be one of them. */
  show({ cards = [], askedCard }: { cards?: CardInfo[]; askedCard?: string }) {
    this.cards = cardsBeforeVirtual(cards)
    if (askedCard)
      this.card = cards.find(({ CARD_NO }) => isCode(CARD_NO, askedCard)) ?? { CARD_NO: askedCard }
    else this.card = this.cards.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1)) ?? null
  }

  /** A phone number that was emptied stays the one before. */
  type(phone: string, clinicNo: string) {
    this.phoneNumber = phone.trim() || this.phoneNumber
    this.clinicNo = clinicNo.trim()
  }

  /** What the card's row says when there is none. */
  get hint(): 'add' | 'choose' {
    return this.cards.length ? 'choose' : 'add'
  }
  get isHealthCard() {
    return this.card?.CARD_NAME === '电子健康卡'
  }
}
