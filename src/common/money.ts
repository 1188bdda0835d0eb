import Big from 'big.js'

export type Amount = number | string | null | undefined

/** For exact sums; null when there is no amount. */
export function exact(amount: Amount): Big | null {
  try {
    return new Big(String(amount ?? '').replace(/[¥￥,\s]/g, ''))
  } catch {
    return null
  }
}

export const sumOf = (amounts: Amount[]) =>
  amounts.reduce((sum, amount) => sum.plus(exact(amount) ?? 0), new Big(0)).toNumber()

interface MoneyOptions {
  /** "" where the amount's row or field has the sign. */
  sign?: string
  decimals?: number
}

/** "¥12.50", halves rounded up; empty when there is no amount, so that an unknown price does not read as free. */
export function money(amount: Amount, { sign = '¥', decimals = 2 }: MoneyOptions = {}): string {
  const value = exact(amount)?.round(decimals, Big.roundHalfUp)
  return value ? `${value.lt(0) ? '-' : ''}${sign}${value.abs().toFixed(decimals)}` : ''
}

/** What somebody has typed to pay in: yuan with at most two decimals, above zero. */
export const isAmount = (amount: string) => /^(\d|[1-9]\d+)(\.\d{1,2})?$/.test(amount) && Number(amount) > 0
