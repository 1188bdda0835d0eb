import { isDataBlank } from '@/common/identity'
import type { HospitalRow } from '@/common/records'

/** The group that a hospital is a branch of; 0 or nothing: none. */
const groupOf = ({ GENERAL_HOSPITALS_ID: id }: HospitalRow) => (isDataBlank(id) ? null : String(id))

export const isBranch = (row: HospitalRow) => groupOf(row) !== null

export const branchesOf = (group: HospitalRow, rows: HospitalRow[]) =>
  rows.filter((row) => isBranch(row) && groupOf(row) === groupOf(group))

/** One row for all branches of a group, at the first one's place, with the group's name and picture. */
export function foldBranches(rows: HospitalRow[]): HospitalRow[] {
  return rows.flatMap((row) => {
    if (!isBranch(row)) return [row]
    const branches = branchesOf(row, rows)
    if (branches[0] !== row) return []
    const isOnline = branches.some(({ IS_ONLINE }) => Number(IS_ONLINE) === 1)
    return [
      {
        ...row,
        HOSPITAL_NAME: row.GENERAL_HOSPITAL_NAME || row.HOSPITAL_NAME,
        LOGO_PHOTO: isDataBlank(row.GENERAL_LOGO_PHOTO) ? row.LOGO_PHOTO : row.GENERAL_LOGO_PHOTO,
        IS_ONLINE: isOnline ? 1 : row.IS_ONLINE,
      },
    ]
  })
}
