/*
 * Pins down two independent results for each number: whether it can be a card's, and which bank
 * its first six digits name. The first row passes with 3+2+4+8+8+8+7 = 40; ending in 8 it makes 41
 * and fails, though the bank stays known.
 */
import { expect, it } from 'vitest'
import { getNameOfBank, isSameBank, luhmCheck } from './card_numbers'
import { bankBin } from './card_prefixes'

it.each([
  ['6228480000000007', true, '中国农业银行'],
  ['6228480000000008', false, '中国农业银行'],
  ['6217001234567890122', true, ''],
  ['621700123456789', false, ''],
  ['62170012345678901234', false, ''],
  ['1217001234567894', false, ''],
  ['622848000000000a', false, '中国农业银行'],
  ['62284', false, ''],
  ['6222110000000000', false, '中国工商银行'],
  ['6222150000000000', false, '中国工商银行.'],
  ['9988000000000000', false, '深圳发展银行'],
  ['1020330000000000', false, '广东发展银行'],
])('%s: can be a card is %s, of %j', (number, isCard, bank) => {
  expect([luhmCheck(number), getNameOfBank(number)]).toEqual([isCard, bank])
})

// The search needs ascending prefixes. Which of several equal ones it meets depends on the length
// of the list too, and with it the name found for 622211 or 622215.
it('the search finds what it looks for among entries in order', () => {
  expect(bankBin).toHaveLength(1064)
  expect(bankBin).toEqual([...bankBin].sort((one, other) => one - other))
  expect(isSameBank('中国工商银行.', '中国工商银行')).toBe(true)
})
