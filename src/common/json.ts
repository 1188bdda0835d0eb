const HOLDS_LIST = /^\s*\[\s*(?:[{"\]]|null)/
const NEEDS_READING = /[[,]\s*null\s*[,\]]|"\s*\[\s*(?:[{\\\]]|null)/

/** Missing numbers keep their place. */
const isOfRecords = (list: unknown[]) => list.every((row) => typeof row === 'object')

function readLists(_: string, value: unknown): unknown {
  if (typeof value === 'string' && HOLDS_LIST.test(value)) {
    try {
      return readJson(value)
    } catch {
      // A text that only begins like a list.
    }
  }
  return Array.isArray(value) && isOfRecords(value) ? value.filter((row) => row !== null) : value
}

/** What a server has written. Its lists are lists, though some servers write them as JSON text or leave gaps in them. */
export const readJson = (text: string): unknown =>
  JSON.parse(text, NEEDS_READING.test(text) ? readLists : undefined)
