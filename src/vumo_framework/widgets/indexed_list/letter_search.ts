export interface IndexedRow {
  text: string
  /** The text in letters. */
  pinyin?: string | null
}
export interface IndexedGroup<Row extends IndexedRow> {
  /** A capital letter. */
  group: string
  items: readonly Row[]
}

/** The typed letters occur in the pinyin in this order, or the text holds what was typed. */
function matches({ text, pinyin }: IndexedRow, typed: string) {
  let place = -1
  const spelling = (pinyin ?? '').toLowerCase()
  const isSpelled = [...typed.toLowerCase()].every(
    (character) => (place = spelling.indexOf(character, place + 1)) >= 0,
  )
  return isSpelled || text.includes(typed)
}

/** The rows that match, in their groups; groups without one are left out. */
export function searchGroups<Row extends IndexedRow>(
  groups: readonly IndexedGroup<Row>[],
  typed: string,
): IndexedGroup<Row>[] {
  return groups
    .map(({ group, items }) => ({ group, items: items.filter((row) => matches(row, typed)) }))
    .filter(({ items }) => items.length)
}
