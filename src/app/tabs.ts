const PATIENT_TABS = [
  'home->MAIN_TAB',
  'health->MAIN_TAB',
  'message->MAIN_TAB',
  'zerede->MAIN_TAB.medicalGuide',
  'center->MAIN_TAB',
] as const
const DOCTOR_TABS = ['doctorHome->MAIN_TAB', 'doctorCenter->MAIN_TAB'] as const

export type TabState = (typeof PATIENT_TABS)[number] | (typeof DOCTOR_TABS)[number]

export const DOCTOR_ROLE = 3
/** A launch address has fixed the hospital: there is no health tab. */
export const FIXED_HOSPITAL_ROLE = '5'

/** The states that the tab bar offers, in order, to whoever uses the app in this role. */
export function tabStates(role: string | number | null): readonly TabState[] {
  if (Number(role) === DOCTOR_ROLE) return DOCTOR_TABS
  return PATIENT_TABS.filter((state) => String(role) !== FIXED_HOSPITAL_ROLE || state !== 'health->MAIN_TAB')
}
