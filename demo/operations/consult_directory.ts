/*
 * Lists doctors who can be consulted online, with search, filters and short lists of the best
 * rated doctors and first hospitals. The requests for doctors start from all, which builds fresh
 * rows from the departments of the open hospitals, then filter, sort or cut them. Since the arrays
 * are new each time, sorting them in place affects no other request.
 */
import { type Call, operation } from '../core/operations'
import { bookableDoctorsOf } from '../world/booking_doctors'
import { doctorRow } from '../world/booking_rows'
import { consultationsOf } from '../world/consultations'
import { departmentsOf, sexOf } from '../world/departments'
import { followedBy } from '../world/followed_doctors'
import { EXPERIENCE_HOSPITAL, hospitals } from '../world/hospitals'
import { ownAccount } from '../world/accounts'

const CONSULT = 'third:pay_consult/'
const PAGE = 10
/** Of each department. */
const CONSULTING = 2

/**
 * Worked out once on loading, so a hospital whose status changes later stays in or out of the
 * list.
 */
const open = hospitals.filter(({ row }) => row.STATUS === '1' && row.HOSPITAL_ID !== EXPERIENCE_HOSPITAL)
/**
 * Takes the first two bookable doctors of each department. The department's SENIOR_CODE travels
 * beside the row as kind, because the filter uses it but the client does not get it.
 */
const all = () =>
  open.flatMap(({ row: { HOSPITAL_ID } }) =>
    departmentsOf(HOSPITAL_ID).flatMap(({ DEPT_CODE, SENIOR_CODE }) =>
      bookableDoctorsOf(HOSPITAL_ID, DEPT_CODE)
        .slice(0, CONSULTING)
        .map((doctor) => ({ doctor, kind: SENIOR_CODE, row: consultRow(HOSPITAL_ID, doctor) })),
    ),
  )

/** A doctor as the consultation server describes them. */
export function consultRow(hospitalId: string, doctor: Parameters<typeof doctorRow>[1]) {
  const { HOSPITAL_NAME, DOCTOR_SCORE } = doctorRow(hospitalId, doctor)
  // The score becomes a number so that sorting can subtract. The description holds a literal
  // backslash-r-backslash-n, not a real line break.
  return {
    hospitalId,
    hospital: HOSPITAL_NAME,
    deptCode: doctor.DEPT_CODE,
    dept: doctor.DEPT_NAME,
    doctorCode: doctor.DOCTOR_CODE,
    name: doctor.DOCTOR_NAME,
    title: doctor.DOCTOR_TITLE,
    sex: sexOf(doctor),
    photo: '',
    description: `${doctor.DOCTOR_DESC}。\\r\\n每周出诊，24小时内回复咨询。`,
    score: Number(DOCTOR_SCORE),
    isOnline: 0,
  }
}

operation(`${CONSULT}doctor/query/v2`, '', (call) => {
  const { hospitalId, deptCode, doctorType, sortType, page = '0' } = call.params
  // Null means no restriction, while an empty set means that the user knows no doctor and the list
  // comes out empty.
  const known = knownTo(call, doctorType)
  const found = all()
    .filter(({ kind, row }) => {
      // A missing, blank, zero or non-numeric deptCode stands for all departments.
      const isKind = !Number(deptCode) || kind === deptCode
      return isKind && (!hospitalId || row.hospitalId === hospitalId) && (!known || known.has(row.doctorCode))
    })
    .map(({ row }) => row)
  if (sortType === '1') found.sort((a, b) => b.score - a.score)
  const isWhole = !Number(deptCode) && !hospitalId && !known
  const first = Number(page) * PAGE
  // Pages count from zero, so page 2 gives rows 20 to 29. Only the unfiltered list is paged; a
  // narrowed one comes back whole whatever the page.
  return { pageSize: PAGE, doctorList: isWhole ? found.slice(first, first + PAGE) : found }
})

/** The codes of the doctors whom the user follows or has asked. */
function knownTo(call: Call, type?: string) {
  if (type !== 'CONSULT' && type !== 'CARE') return null
  const doctorsOf = (person: string) =>
    type === 'CARE'
      ? followedBy(person).map(({ doctorCode }) => doctorCode)
      : consultationsOf(person).map(({ doctor }) => doctor.DOCTOR_CODE)
  // Joins the doctors of all patients on the account, and the set removes repeats.
  return new Set(ownAccount(call).patients.flatMap(({ USER_VS_ID }) => doctorsOf(USER_VS_ID)))
}

// An empty search text matches each doctor, because a string always includes the empty string.
operation(`${CONSULT}doctor/list/search`, '', ({ params: { searchText = '', hospitalId } }) => ({
  doctorList: all()
    .map(({ row }) => row)
    .filter((row) => !hospitalId || row.hospitalId === hospitalId)
    .filter(({ name, dept, hospital, description }) =>
      [name, dept, hospital, description].some((text) => text?.includes(searchText)),
    ),
}))

operation(`${CONSULT}getFirstActiveDoctors`, '', () => ({
  doctorList: all()
    .map(({ row }) => row)
    .sort((a, b) => b.score - a.score)
    .slice(0, 3),
}))

operation(`${CONSULT}getFirstConsultHospitals`, '', () => ({
  hospitalList: open.slice(0, 3).map(({ row }) => ({
    hospitalId: row.HOSPITAL_ID,
    hospitalName: row.HOSPITAL_NAME,
    hospitalLevel: row.HOSPITAL_LEVEL,
  })),
}))
