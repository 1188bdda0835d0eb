import { cardsBeforeVirtual } from '@/common/cards'
import type { Current } from '@/common/Current'
import { isCode } from '@/common/flags'
import { followOwner } from '@/common/owner'
import type { CardInfo } from '@/common/records'
import { Live } from '@/screen_framework/scope'

interface Numbers {
  PHONE_NUMBER?: string
  CLINIC_NO?: string
}

/** Card, phone and visit by which a hospital finds the bills of a patient; they end with that patient. */
export class PatientNumbers extends Live {
  cards: CardInfo[] = []
  /** The one by which bills were asked for, else the default one. */
  card: CardInfo | null = null
  /** What stands in the fields. */
  phone = ''
  clinicNo = ''

  /** `asked`: those that the screen asks with. */
  constructor(
    private readonly current: Current,
    private readonly asked: Numbers,
  ) {
    super()
    this.fill()
    followOwner('person', {
      forget: () => {
        this.cards = []
        this.card = null
        this.fill()
      },
    })
  }

  private fill() {
    this.phone = this.asked.PHONE_NUMBER ?? this.current.patient.PHONE ?? ''
    this.clinicNo = this.asked.CLINIC_NO ?? ''
  }

  /** The hospital's list, and the number of the card that was asked by: it need not be one of them. */
  show({ cards = [], askedCard }: { cards?: CardInfo[]; askedCard?: string }) {
    this.cards = cardsBeforeVirtual(cards)
    if (askedCard)
      this.card = cards.find(({ CARD_NO }) => isCode(CARD_NO, askedCard)) ?? { CARD_NO: askedCard }
    else this.card = this.cards.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1)) ?? null
  }

  /** A phone number that was emptied stays the one before. */
  get typed(): Numbers {
    return { PHONE_NUMBER: this.phone.trim() || this.asked.PHONE_NUMBER, CLINIC_NO: this.clinicNo.trim() }
  }

  /** What the card's row says when there is none. */
  get hint(): 'add' | 'choose' {
    return this.cards.length ? 'choose' : 'add'
  }
  get isHealthCard() {
    return this.card?.CARD_NAME === '电子健康卡'
  }
}
