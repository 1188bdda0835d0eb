import type { AppScope } from '@/vumo_framework/AppScope'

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

/** The states that the tab bar offers, in order; a fixed hospital has no health tab. */
export function tabStates({ ROLE_CODE, isHospitalFixed }: AppScope): readonly TabState[] {
  if (Number(ROLE_CODE) === DOCTOR_ROLE) return DOCTOR_TABS
  return PATIENT_TABS.filter((state) => !isHospitalFixed || state !== 'health->MAIN_TAB')
}
