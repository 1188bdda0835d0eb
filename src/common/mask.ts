interface MaskOptions {
  /** How many characters stay at either end. */
  start?: number
  end?: number
  /** One for each hidden character unless this says how many. */
  stars?: number
}

/**
 * An ID, phone or card number as it may be shown; `{ start: 1, end: 0, stars: 1 }` for a name. A number beginning "XNSF"
 * stands for a patient without one.
 */
export function mask(
  number: string | number | null | undefined,
  { start = 3, end = 4, stars }: MaskOptions = {},
): string {
  const text = String(number ?? '').trim()
  if (text.startsWith('XNSF')) return ''
  const hidden = text.length - start - end
  return hidden > 0
    ? text.slice(0, start) + '*'.repeat(stars ?? hidden) + text.slice(text.length - end)
    : text
}
