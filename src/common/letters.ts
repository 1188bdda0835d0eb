import { loadLate } from '@/screen_framework/late_code'

export interface LetterGroup<T> {
  /** One capital letter; "#" for names that begin with none. */
  group: string
  items: T[]
}

/** Records by the first letter of their spelling, letters in order, records as they came. */
export function groupByLetter<T>(
  records: T[],
  spellingOf: (record: T) => string | null | undefined,
): LetterGroup<T>[] {
  const groups = new Map<string, T[]>()
  for (const record of records) {
    const letter = (spellingOf(record) ?? '').trim().charAt(0).toUpperCase()
    const group = /[A-Z]/.test(letter) ? letter : '#'
    groups.set(group, [...(groups.get(group) ?? []), record])
  }
  const place = (group: string) => (group === '#' ? 'ZZ' : group)
  return [...groups]
    .map(([group, items]) => ({ group, items }))
    .sort((a, b) => (place(a.group) < place(b.group) ? -1 : 1))
}

/** Capital pinyin without blanks, for names that come without it; the dictionary loads with the first use. */
export async function spell(names: string[]): Promise<string[]> {
  const { pinyin } = await loadLate(() => import('pinyin-pro'))
  return names.map((name) => pinyin(name, { toneType: 'none', type: 'array' }).join('').toUpperCase())
}
