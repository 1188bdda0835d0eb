import { isCode } from '@/common/flags'
import type { CardInfo } from '@/common/records'
import { textsOf } from '@/common/text'
import { injector } from '@/screen_framework/injector'
import { Live } from '@/screen_framework/scope'
import {
  type AppointCardList,
  mayMakeCard,
  mayTypeNumber,
  type NewCard,
  preselectedCard,
} from './booking_cards'

/** Stands for the card that the hospital makes with the booking. */
const NEW_CARD = '-1'

const isElectronic = ({ CARD_TYPE }: CardInfo) => isCode(CARD_TYPE, 0)

/** With which visit card a patient books: the hospital's choice, one that was picked, or a number that was typed. */
export class CardChoice extends Live {
  list: AppointCardList = {}
  /** Until the list has come nobody can say what there is to choose. */
  isKnown = false
  private card: CardInfo | null = null
  private isPicked = false
  private typed: string | null = null
  private details: NewCard | null = null
  /** The card that the hospital chose costs something, whichever was picked since. */
  wasCharged = false

  /** `wanted`: the number of a card that was chosen elsewhere. What the patient has chosen here stays. */
  take(list: AppointCardList, wanted = this.isPicked ? this.card?.CARD_NO : undefined) {
    this.list = list
    this.isKnown = true
    const card = wanted && this.choices.find(({ CARD_NO }) => CARD_NO === wanted)
    if (card) return this.pick(card)
    if (this.typed && mayTypeNumber(list)) return
    this.typed = null
    this.isPicked = false
    this.card = preselectedCard(list) ?? null
    this.wasCharged = this.isCharged
  }

  /** The patient's cards, or a new one for who has none. */
  get choices(): CardInfo[] {
    const { rows = [] } = this.list
    if (!mayMakeCard(this.list)) return rows
    const text = textsOf('appoint_confirm')
    const CARD_NAME = text('newCardHint', '没有卡，由医院办理')
    return [{ CARD_NO: NEW_CARD, CARD_SHOW: text('newCard', '申请新卡'), CARD_NAME, CARD_TYPE: 0 }]
  }
  get mayAdd() {
    return mayMakeCard(this.list) || isCode(this.list.SUPPORT_PHYSICALCARD, 1)
  }
  get mayType() {
    return mayTypeNumber(this.list)
  }

  pick(card: CardInfo) {
    if (card.CARD_NO !== this.card?.CARD_NO) this.details = null
    Object.assign(this, { card, isPicked: true, typed: null })
  }

  /** As it is shown, and typed. */
  get number() {
    return this.typed ?? (this.card?.CARD_SHOW || this.card?.CARD_NO || '')
  }
  set number(typed: string) {
    Object.assign(this, { typed, card: null, isPicked: false, details: null })
  }

  /** What is booked with; a card that is still to be made has no number. */
  get chosen(): CardInfo & { CARD_NO: string; PATIENT_ID: string } {
    const number = this.typed?.trim() ?? ''
    const isTyped = ({ CARD_SHOW, CARD_NO }: CardInfo) => !!number && [CARD_SHOW, CARD_NO].includes(number)
    const card = this.card ?? this.list.rows?.find(isTyped)
    if (!card) return { CARD_NO: number, PATIENT_ID: '', CARD_TYPE: '' }
    if (this.isNew) return { CARD_NO: '', PATIENT_ID: '', CARD_TYPE: '' }
    return { ...card, CARD_NO: card.CARD_NO ?? '', PATIENT_ID: card.PATIENT_ID ?? '' }
  }

  get isNew() {
    return this.card?.CARD_NO === NEW_CARD
  }
  /** Goes along with a new card only. */
  get newCard(): NewCard {
    return this.details ?? { password: '', address: '' }
  }

  /** An electronic card costs something where the hospital takes a fee for making cards. */
  get isCharged() {
    const { card, isPicked } = this
    return !!card && isElectronic(card) && (isPicked || isCode(card.IS_DEFAULT, 1))
  }

  /** Asks what the hospital wants to know for a new card; false when there is nothing to ask. */
  askForDetails(needAddress: boolean, onReady: () => void) {
    const needPassword = isCode(this.list.REMOTE_BUILD_CARD, 'input')
    if (!this.isNew || this.details || !(needPassword || needAddress)) return false
    injector.get('Router').go('create_card_info', {
      needPassword,
      needAddress,
      onReady: (details) => {
        this.details = details
        onReady()
      },
    })
    return true
  }
}
