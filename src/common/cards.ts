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
