import { bankBin, bankName, ISSUED } from './card_prefixes'

/** Whether this can be a card's number, by its length, its beginning and its check digit. */
export function luhmCheck(number: string) {
  if (!/^\d{16,19}$/.test(number) || !ISSUED.split(',').includes(number.slice(0, 2))) return false
  const digits = [...number].reverse().map(Number)
  const sum = digits.reduce((total, digit, place) => {
    const value = place % 2 ? digit * 2 : digit
    return total + (value > 9 ? value - 9 : value)
  }, 0)
  return sum % 10 === 0
}

/** Of several equal entries the one that is found first counts: some prefixes have two names. */
function binarySearch(list: readonly number[], key: number) {
  let low = 0
  let high = list.length - 1
  while (low <= high) {
    const middle = Math.floor((low + high) / 2)
    if (list[middle] === key) return middle
    if (key < list[middle]) high = middle - 1
    else low = middle + 1
  }
  return -1
}

/** Whose card it is, as far as that is known. */
export const getNameOfBank = (number: string) =>
  /^\d{6}/.test(number) ? (bankName[binarySearch(bankBin, Number(number.slice(0, 6)))] ?? '') : ''

/** A product of the bank may follow its name, after a point. */
export const isSameBank = (name?: string, other?: string) => name?.split('.')[0] === other?.split('.')[0]

export const withoutBlanks = (text: string) => text.replace(/\s/g, '')
