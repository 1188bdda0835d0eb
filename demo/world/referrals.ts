import { hospitalOf } from './hospitals'

/** Where each hospital sends its patients on. */
const partners: Record<string, string[]> = { 2101: ['2201', '2203', '2501'], 2201: ['2202', '2101'] }

export const partnersOf = (hospitalId = '') =>
  (partners[hospitalId] ?? []).map((id, index) => ({
    ...hospitalOf(id)!.row,
    REFERRA_LEVEL: String(index + 1),
  }))

/** Who sends patients to a hospital, with that level. */
export const senderOf = (hospitalId: string, level?: string) =>
  Object.keys(partners).find((id) =>
    partnersOf(id).some((row) => row.HOSPITAL_ID === hospitalId && row.REFERRA_LEVEL === level),
  )
