import type { CardInfo, CustomPatient } from './records'

/** The patient's visit cards, each marked with whose it is; a text that holds no list means none. */
export function cardsOf({ DETIAL_LIST, USER_VS_ID }: CustomPatient): CardInfo[] {
  try {
    const cards: unknown = JSON.parse(DETIAL_LIST || 'null')
    return Array.isArray(cards) ? cards.map((card: CardInfo) => ({ ...card, USER_VS_ID })) : []
  } catch {
    return []
  }
}

/**
 * The card that the app uses for a patient: the default one, else the first. Of entries for the same hospital
 * number the one that knows the ID number stands for the first.
 */
export function cardInUse(cards: CardInfo[]): CardInfo {
  const isTwin = (card: CardInfo, first: CardInfo) => !first.ID_NO && card.PATIENT_ID === first.PATIENT_ID
  const first = () => cards.reduce((holder, card) => (isTwin(card, holder) ? card : holder), cards[0])
  return cards.find((card) => String(card.IS_DEFAULT) === '1') ?? first() ?? {}
}
