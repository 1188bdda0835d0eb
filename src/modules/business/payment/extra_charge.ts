import { parsed } from '@/common/text'

/** What an extra charge consists of, a line each; servers send texts, lists of them and lists of records. */
export function chargeLines(charge: unknown): string[] {
  if (charge === null || charge === undefined || charge === '') return []
  if (typeof charge === 'string' && /^[[{]/.test(charge)) return chargeLines(parsed(charge) ?? [])
  if (typeof charge !== 'object') return [String(charge)]
  if (Array.isArray(charge)) return charge.map((item) => chargeLines(item).join(' ')).filter(Boolean)
  return Object.values(charge).flatMap(chargeLines)
}
