import { isCode } from './flags'
import type { CardInfo, CustomPatient } from './records'
import { rowsIn } from './text'

/** The patient's visit cards, each marked with whose it is; a text that holds no list means none. */
export function cardsOf({ DETIAL_LIST, USER_VS_ID }: CustomPatient): CardInfo[] {
  return rowsIn<CardInfo>(DETIAL_LIST).map((card) => ({ ...card, USER_VS_ID }))
}

/** Of cards with the same hospital number the first that knows the ID number counts. */
export function oneCardPerNumber(cards: CardInfo[]) {
  const byNumber = new Map<string | undefined, CardInfo>()
  for (const card of cards) {
    if (!byNumber.get(card.PATIENT_ID)?.ID_NO) byNumber.set(card.PATIENT_ID, card)
  }
  return [...byNumber.values()]
}

/** The card that somebody has chosen for the patient. */
export const defaultCard = (cards: CardInfo[]): CardInfo =>
  cards.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1)) ?? {}

/** With a login, and after a card was added or chosen, the first one will do where none is the default. */
export const cardInUse = (cards: CardInfo[]): CardInfo =>
  cards.find(({ IS_DEFAULT }) => isCode(IS_DEFAULT, 1)) ?? oneCardPerNumber(cards)[0] ?? {}

export const isVirtual = ({ CARD_TYPE, CARD_NO }: CardInfo) =>
  isCode(CARD_TYPE, 0) && !!CARD_NO?.startsWith('Q')

/** The cards that can be topped up and billed: those before the first virtual one. */
export function cardsBeforeVirtual<Card extends CardInfo>(cards: readonly Card[]) {
  const end = cards.findIndex(isVirtual)
  return end < 0 ? [...cards] : cards.slice(0, end)
}
