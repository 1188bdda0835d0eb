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
  /** What the card's row says when there is none. */
  hint: 'add' | 'choose' = 'add'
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
        this.hint = 'add'
        this.fill()
      },
    })
  }

  private get knownPhone() {
    return this.asked.PHONE_NUMBER ?? this.current.patient.PHONE ?? ''
  }
  private fill() {
    this.phone = this.knownPhone
    this.clinicNo = this.asked.CLINIC_NO ?? ''
  }

  /** The hospital's list, and the number of the card that was asked by: it need not be one of them. */
  show({ cards: listed, askedCard }: { cards?: CardInfo[] | null; askedCard?: string }) {
    const cards = listed ?? []
    this.cards = cardsBeforeVirtual(cards)
    // Who has a virtual card as the default one has no other yet.
    const isVirtualUsed = isCode(cards[this.cards.length]?.IS_DEFAULT, 1)
    this.hint = this.cards.length && !isVirtualUsed ? 'choose' : 'add'
    if (askedCard)
      this.card = cards.find(({ CARD_NO }) => isCode(CARD_NO, askedCard)) ?? { CARD_NO: askedCard }
    else this.card = this.cards.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1)) ?? null
  }

  /** What was typed; where the phone number was emptied, the one before stands there again. */
  take(): Numbers {
    this.phone = this.phone.trim() || this.knownPhone
    return { PHONE_NUMBER: this.phone, CLINIC_NO: this.clinicNo.trim() }
  }
  get isHealthCard() {
    return this.card?.CARD_NAME === '电子健康卡'
  }
}
