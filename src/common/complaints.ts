import type { InjectionKey } from 'vue'

/** A row of a form that can say what is wrong with its value. */
export interface Complainant {
  readonly label: string
  complain(text: string): void
}

/** The rows of the form around them. */
export const formRows: InjectionKey<Set<Complainant>> = Symbol('form rows')

/** The row that a complaint speaks of: the one with the longest of the names in it. */
export function rowNamedIn(text: string, rows: Iterable<Complainant>): Complainant | undefined {
  return [...rows]
    .filter(({ label }) => label && text.includes(label))
    .sort((a, b) => b.label.length - a.label.length)[0]
}
