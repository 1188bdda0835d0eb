/**
 * An ID, phone or card number as it may be shown: its first 3 and last 4 characters, with one star for each
 * hidden character unless `stars` says how many. A number beginning "XNSF" stands for a patient without one.
 */
export function mask(number: string | number | null | undefined, stars?: number): string {
  const text = String(number ?? '').trim()
  if (text.startsWith('XNSF')) return ''
  const hidden = text.length - 7
  return hidden > 0 ? text.slice(0, 3) + '*'.repeat(stars ?? hidden) + text.slice(-4) : text
}
