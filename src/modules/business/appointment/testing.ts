import { accounts } from '@demo/world/accounts'
import { cases } from '@demo/world/booking_cases'
import { CASES, SHOWCASE } from '@demo/world/booking_doctors'
import { hospitalOf } from '@demo/world/hospitals'
import { patientRow } from '@demo/world/patients'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { OnSlots } from './AppointmentDoctorService'
import { type ClinicDetail, type DoctorRecord, isSameDay, type SlotChoice } from './booking'

const { MEMORY_CACHE } = CACHE_CONSTANTS

/** The app at a hospital of the demo, used by the first account for one of its patients. */
export async function startAtHospital(id = SHOWCASE, patient = 0) {
  const { HOSPITAL_NAME: name } = hospitalOf(id)!.row
  const app = startTestApp({ stored: { hospitalInfo: { id, name, is_home_appoint_enable: '1' } } })
  await app.pass()
  const [{ record, patients }] = accounts.value
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(MEMORY_CACHE.CURRENT_USER_RECORD, { ...record })
  memory.set(MEMORY_CACHE.IS_LOGIN, true)
  app.get('CustomPatientService').makeCurrent(patientRow(patients[patient], id), 'chosen')
  return app
}
type App = Awaited<ReturnType<typeof startAtHospital>>

/** A doctor by the place in the department's list. */
export async function doctorAt(
  app: App,
  deptCode: string,
  at: number,
  hospitalId = app.get('Current').hospital.id,
): Promise<DoctorRecord> {
  let found: DoctorRecord | undefined
  app
    .get('AppointmentDoctorService')
    .queryDoctorData(
      { hospitalId, deptCode, bussinessType: 2 },
      (_, { doctorListArr }) => (found = doctorListArr[at]),
    )
  await app.pass()
  return found!
}

/** The doctor of the demo who shows a case, by words of what `/demo/bookings` says of it. */
export const doctorOfCase = (app: App, words: string) =>
  doctorAt(
    app,
    CASES.DEPT_CODE,
    cases.findIndex(({ about }) => about.includes(words)),
    SHOWCASE,
  )

type When = 'paidNow' | 'paidThere' | 'today'

/** The numbers that the doctor's page would get for a day of that doctor: to be paid with the booking, at the window, or today's. */
export async function chooseDay(
  app: App,
  doctorInfo: DoctorRecord,
  when: When = 'paidNow',
): Promise<SlotChoice> {
  const { HOSPITAL_ID: hospitalId, DEPT_CODE, DEPT_NAME, DOCTOR_CODE: doctorCode } = doctorInfo
  const days = doctorInfo.DOCTOR_SCHEDULE_LIST!.filter((day) => isSameDay(day) === (when === 'today'))
  const selSchedule = days[when === 'paidThere' ? 1 : 0]
  const request = { hospitalId, deptCode: DEPT_CODE, doctorCode, schedule: selSchedule }
  let CLINIC_DETAIL: ClinicDetail = {}
  const keep: OnSlots = ({ data }) => (CLINIC_DETAIL = data ?? {})
  if (when === 'today') app.get('RegistConfirmService').queryClinicData(request, keep)
  else app.get('AppointmentDoctorService').queryAppointSource(request, keep)
  await app.pass()
  return { SELECT_DEPTGROUPDATA: { DEPT_CODE, DEPT_NAME }, doctorInfo, selSchedule, CLINIC_DETAIL }
}
