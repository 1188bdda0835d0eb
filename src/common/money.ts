export type Amount = number | string | null | undefined

/** Whole cents, so that sums and comparisons are exact; NaN when there is no amount. */
export function toCents(amount: Amount): number {
  const text = String(amount ?? '').replace(/[¥￥,\s]/g, '')
  // Moving the point in the text keeps 1.005 from becoming 1.00499.
  return text === '' ? NaN : Math.round(Number(/e/i.test(text) ? Number(text) * 100 : `${text}e2`))
}

export const sumOf = (amounts: Amount[]) =>
  amounts.reduce<number>((sum, amount) => sum + (toCents(amount) || 0), 0) / 100

/** "¥12.50"; empty when there is no amount, so that an unknown price does not read as free. */
export function money(amount: Amount): string {
  const cents = toCents(amount)
  if (!Number.isFinite(cents)) return ''
  return `${cents < 0 ? '-' : ''}¥${(Math.abs(cents) / 100).toFixed(2)}`
}
