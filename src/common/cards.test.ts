/*
 * Checks which card stands for a patient, from the JSON text in `DETIAL_LIST` to the chosen card,
 * and where virtual cards cut the list off.
 */
import { expect, test } from 'vitest'
import { cardInUse, cardsBeforeVirtual, cardsOf } from './cards'

/**
 * Card 3 replaces card 1 in the map but keeps its place before card 2, so '3' comes first.
 */
const twins = [
  { CARD_NO: '1', PATIENT_ID: 'p' },
  { CARD_NO: '2', PATIENT_ID: 'q', ID_NO: 'x' },
  { CARD_NO: '3', PATIENT_ID: 'p', ID_NO: 'x' },
]

test.each([
  ['the default card', [...twins, { CARD_NO: '4', IS_DEFAULT: '1' }], '4'],
  ['else the first, by its entry with an ID number', twins, '3'],
  ['else the first', [twins[1], twins[0]], '2'],
  ['nothing without cards', [], undefined],
  ['nothing when there is no list', null, undefined],
])('a patient uses %s', (_, list, cardNo) => {
  const card = cardInUse(cardsOf({ USER_VS_ID: 'v', DETIAL_LIST: JSON.stringify(list) }))
  expect(card.CARD_NO).toBe(cardNo)
  // Without a card the result is an empty object, which carries no `USER_VS_ID` either.
  expect(card.USER_VS_ID).toBe(cardNo && 'v')
})

test('a virtual card hides itself and those behind it', () => {
  const [plain, virtual] = [{ CARD_NO: '1' }, { CARD_TYPE: 0, CARD_NO: 'Q1' }]
  expect(cardsBeforeVirtual([plain, virtual, plain])).toEqual([plain])
  expect(cardsBeforeVirtual([plain, plain])).toHaveLength(2)
})
