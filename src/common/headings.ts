export interface Headed<Row> {
  heading: string
  rows: Row[]
}

/** Rows under headings, in the order in which these first appear; each row stands under exactly one. */
export function underHeadings<Row>(
  rows: readonly Row[],
  headingOf: (row: Row) => string | null | undefined,
): Headed<Row>[] {
  const groups = new Map<string, Headed<Row>>()
  for (const row of rows) {
    const heading = headingOf(row) ?? ''
    const group = groups.get(heading) ?? { heading, rows: [] }
    group.rows.push(row)
    groups.set(heading, group)
  }
  return [...groups.values()]
}
