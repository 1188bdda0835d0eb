import type { DemoCard, DemoPatient } from './accounts'
import { type BookableDoctor, departmentOf } from './booking_doctors'
import { feesOf } from './booking_rows'
import type { Session } from './sessions'

/** Who sees whom and when: the same for every booking, however it was made. */
export const visitOf = (
  HOSPITAL_ID: string,
  doctor: BookableDoctor,
  { isToday, CLINIC_DATE, CLINIC_DURATION }: Pick<Session, 'isToday' | 'CLINIC_DATE' | 'CLINIC_DURATION'>,
  person: DemoPatient,
  card?: DemoCard,
) => ({
  TYPE: isToday ? ('1' as const) : ('0' as const),
  HOSPITAL_ID,
  DEPT_CODE: doctor.DEPT_CODE,
  DEPT_NAME: doctor.DEPT_NAME,
  IS_ONLINE: String(departmentOf(HOSPITAL_ID, doctor.DEPT_CODE)?.IS_ONLINE ?? 0),
  DOCTOR_CODE: doctor.DOCTOR_CODE,
  DOCTOR_NAME: doctor.DOCTOR_NAME,
  date: CLINIC_DATE,
  duration: CLINIC_DURATION,
  USER_ID: person.USER_ID ?? '',
  USER_VS_ID: person.USER_VS_ID,
  PATIENT_NAME: person.OFTEN_NAME ?? '',
  ID_NO: person.ID_NO ?? '',
  PHONE_NUMBER: person.PHONE ?? '',
  PATIENT_ID: card?.PATIENT_ID ?? '',
  CARD_NO: card?.CARD_NO ?? '',
  CARD_TYPE: String(card?.CARD_TYPE ?? ''),
  fees: feesOf(doctor).lines,
})
