type Change = (value: unknown) => unknown

const isText = (value: unknown): value is string => typeof value === 'string'
const isListOfRecords = (value: unknown): value is object[] =>
  Array.isArray(value) && value.every((row) => typeof row === 'object' && !Array.isArray(row))

function inText(text: string): unknown {
  try {
    return /^\s*[[{]/.test(text) ? JSON.parse(text) : undefined
  } catch {
    return undefined
  }
}

/** Servers write the same in many ways. */
const ways = {
  /** Empty fields and lists as null. */
  nulls: (value) => (value === '' || (Array.isArray(value) && !value.length) ? null : value),
  /** Nothing where a row should be. */
  gaps: (value) => (isListOfRecords(value) && value.length ? [null, ...value, null] : value),
  /** Lists as JSON text. */
  texts: (value) => (isListOfRecords(value) ? JSON.stringify(value) : value),
  /** What others write as JSON text, as it is. */
  records: (value) => (isText(value) ? (inText(value) ?? value) : value),
  /** Codes the other way round: "1" as 1, and 1 as "1". */
  codes: (value) =>
    isText(value) && /^\d$/.test(value)
      ? Number(value)
      : Number.isInteger(value) && Math.abs(Number(value)) < 10
        ? String(value)
        : value,
} satisfies Record<string, Change>

/** The innermost values change first, also within what travels as JSON text. */
function change(value: unknown, how: Change): unknown {
  const held = isText(value) ? inText(value) : undefined
  if (held !== undefined) {
    const changed = change(held, how)
    return how(isText(changed) ? changed : JSON.stringify(changed))
  }
  if (Array.isArray(value)) return how(value.map((part) => changePart(part, how)))
  if (!value || typeof value !== 'object') return how(value)
  return how(changeFields(value, how))
}
/** A list within a list has no name of its own: no server writes it as text. */
function changePart(part: unknown, how: Change) {
  const changed = change(part, how)
  return Array.isArray(part) && isText(changed) ? JSON.parse(changed) : changed
}
const changeFields = (record: object, how: Change) =>
  Object.fromEntries(Object.entries(record).map(([name, part]) => [name, change(part, how)]))

/** What every reply has in one way. */
const ENVELOPE = ['success', 'message', 'resultCode', 'next', 'alertType']

/** Its own pages, and the services for messages, maps and monitoring, are no servers of the platform. */
const OTHERS = /^(third:)?(demo|map)\/|\.next$/
/** The ways that every test has to stand. */
const EACH = ['nulls', 'gaps', 'texts', 'records', 'codes'] satisfies (keyof typeof ways)[]

const sumOf = (text: string) => [...text].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7)

/**
 * The answer of an operation as `DEMO_SHAPE` says: written in the ways that it names, or with "each" in one that the
 * operation always has, so that a test that fails does so again.
 */
export function shaped<T extends object>(operation: string, body: T): T | object {
  const wanted = process.env.DEMO_SHAPE
  if (!wanted || OTHERS.test(operation)) return body
  const names = wanted === 'each' ? [EACH[sumOf(operation) % EACH.length]] : wanted.split(',')
  const how: Change = (value) => names.reduce((one, name) => ways[name as keyof typeof ways](one), value)
  if (Array.isArray(body)) return body.map((row) => change(row, how))
  const told = Object.entries(body).filter(([name]) => ENVELOPE.includes(name))
  return { ...changeFields(body, how), ...Object.fromEntries(told) }
}
