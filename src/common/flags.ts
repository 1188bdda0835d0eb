import type { Code } from './records'

/** Codes come as numbers or texts; true when `value` is one of `codes`. What is absent or empty is no code. */
export const isCode = (value: unknown, ...codes: Code[]) =>
  codes.some((code) => String(code) === String(value ?? '').trim())

/** Ids come as numbers or texts, too; two that are absent are the same. */
export const isSameId = (id: unknown, other: unknown) => String(id ?? '') === String(other ?? '')

/** Switches: absent, empty, 0, "0" and "false" are off, everything else is on. */
export const isOn = (flag: unknown) => !['', '0', 'false'].includes(String(flag ?? ''))
