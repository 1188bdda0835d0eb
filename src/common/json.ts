const HOLDS_LIST = /^\s*\[\s*(?:[{"\]]|null)/
const NEEDS_READING = /[[,]\s*null\s*[,\]]|"\s*\[\s*(?:[{\\\]]|null)/

/** What people write stays as they wrote it, also a "[]"; so does each text of a list. */
const IS_WRITTEN =
  /^\d+$|(?:text|value|append|content|comment|remark|suggest|desc|description|history|answer|opinion|reason|name|address)$/i

/** Missing numbers keep their place, and so do missing lists. */
const isOfRecords = (list: unknown[]) => list.every((row) => typeof row === 'object' && !Array.isArray(row))

/** Within a record that is sent back, the list is a text again, as its server knows it; elsewhere it is a list. */
const asItCame = <T extends object>(list: T, field: string): T =>
  Object.defineProperty(list, 'toJSON', {
    value: (at: string) => (at && at === field ? JSON.stringify(list) : list),
  })

function readLists(field: string, value: unknown): unknown {
  if (typeof value === 'string' && HOLDS_LIST.test(value) && !IS_WRITTEN.test(field)) {
    try {
      return asItCame(readJson(value) as unknown[], field)
    } catch {
      // A text that only begins like a list.
    }
  }
  return Array.isArray(value) && isOfRecords(value) ? value.filter((row) => row !== null) : value
}

/** What a server has written. Its lists are lists, though some servers write them as JSON text or leave gaps in them. */
export const readJson = (text: string): unknown =>
  JSON.parse(text, NEEDS_READING.test(text) ? readLists : undefined)
