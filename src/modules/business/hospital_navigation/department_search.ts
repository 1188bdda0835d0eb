import type { PlacedDepartment } from './HospitalNavigationService'

/** Letters that pinyin syllables begin with; others can only be part of a spelling. */
const INITIALS = /^([bpmfdtnlgkhjqxrzcsyw]+|e)$/
/** Words that begin so find nothing. */
const NO_BEGINNING = /^[aoiuv]/

/** The departments that match what was typed, the best ones first. */
export function searchDepartments(departments: PlacedDepartment[], typed: string): PlacedDepartment[] {
  if (!typed || NO_BEGINNING.test(typed)) return []
  const words = typed.toUpperCase()
  const last = words.length - 1
  /** How many letters before the last one it holds in the same place. */
  const rankIn = (text?: string | null) => {
    const known = (text ?? '').toUpperCase()
    if (!known.includes(words)) return null
    return known[last] === words[last] ? last : -1
  }
  const initialsOf = ({ HOSPITAL_FLOOR_DEPT_SZM }: PlacedDepartment) =>
    (HOSPITAL_FLOOR_DEPT_SZM ?? '').toLowerCase().replace(/_/g, ' ')

  return departments
    .map((department) => {
      const { HOSPITAL_FLOOR_DEPT, HOSPITAL_FLOOR_DEPT_PINYIN, HOSPITAL_FLOOR_DEPT_SZM } = department
      const spellings = INITIALS.test(typed)
        ? [HOSPITAL_FLOOR_DEPT_SZM]
        : [HOSPITAL_FLOOR_DEPT_SZM, HOSPITAL_FLOOR_DEPT_PINYIN, HOSPITAL_FLOOR_DEPT]
      const ranks = spellings.map(rankIn).filter((rank): rank is number => rank !== null)
      return { department, initials: initialsOf(department), ranks }
    })
    .filter(({ ranks }) => ranks.length)
    .sort(
      (a, b) =>
        Math.max(...b.ranks) - Math.max(...a.ranks) ||
        (a.initials < b.initials ? -1 : Number(a.initials > b.initials)),
    )
    .map(({ department }) => department)
}
