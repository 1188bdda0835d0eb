/*
 * Decides which departments of a hospital can be booked, and which doctors with which plans stand
 * in each. A department code is first looked up among the rows that the hospital shows, and the
 * row found then selects where its doctors come from. The showcase hospital has four departments
 * more, recognised by object identity, so their rows must be passed on uncopied.
 */
import { type Case, casePlans, cases } from './booking_cases'
import * as small from './clinic_doctors'
import { type Doctor, doctorsOf, teamOf } from './departments'
import { scheduleDepartmentsOf, withPlans } from './schedules'
import type { Plan } from './sessions'
import { spellingOf } from './spelling'

/** The hospital whose departments show more than one would have at once. */
export const SHOWCASE = '2101'
/**
 * The code is the hospital's id followed by the kind: 91 gives "210191".
 */
const special = (kind: number, DEPT_NAME: string, more = {}) => ({
  DEPT_CODE: `${SHOWCASE}${kind}`,
  DEPT_NAME,
  SENIOR_CODE: '0',
  DISPLAY_ORDER: kind,
  FULL_UPPER_SPELL: spellingOf(DEPT_NAME),
  IS_KEY: '0',
  IS_ONLINE: 0,
  DEPT_DIC: '',
  ...more,
})
export const CASES = special(91, '预约演示门诊')
export const LARGE = special(92, '全院联合门诊')
/** Sees its patients by video. */
export const NETWORK = special(94, '网络门诊', { IS_ONLINE: 1 })
/** The doctors of a joint department belong to others. */
const members = [1, 2].map((kind) => {
  // Runs while the module loads and takes code and name from the first doctor, so both departments
  // need at least one.
  const [{ DEPT_CODE, DEPT_NAME }] = doctorsOf(SHOWCASE, `${SHOWCASE}0${kind}`)
  return { realDeptCode: DEPT_CODE, realDeptName: DEPT_NAME }
})
/**
 * The list travels as text, with its own name and "=" in front of the JSON.
 */
export const JOINT = special(93, '胸痛中心', {
  IS_INVENTED_DEPT: 1,
  HAS_REAL_DEPT: 1,
  realDeptList: `realDeptList=${JSON.stringify(members)}`,
})

/** As the app lists them: by letter, or in groups. */
export function bookingDepartmentsOf(hospitalId: string) {
  // A hospital with clinic rows shows just those; schedules are asked only when there are none.
  const clinic = small.departmentsOf(hospitalId)
  if (clinic.rows.length) return clinic
  const { isGroupDept, rows } = scheduleDepartmentsOf(hospitalId)
  return { isGroupDept, rows: hospitalId === SHOWCASE ? [...rows, CASES, LARGE, JOINT, NETWORK] : rows }
}

export function departmentOf(hospitalId: string, deptCode?: string) {
  // A row is either a department or a group with `children`; both end up in one flat list.
  const all = bookingDepartmentsOf(hospitalId).rows.flatMap((row) => ('children' in row ? row.children : row))
  return all.find(({ DEPT_CODE }) => DEPT_CODE === deptCode)
}

/** What is said before the doctors of a department are shown. */
export const tipsOf = (hospitalId: string) => [
  { DEPT_CODE: `${hospitalId}12`, RELEASE_MSG: '儿科只接诊14周岁以下的患者。' },
]

export interface BookableDoctor extends Pick<
  Doctor,
  'DEPT_CODE' | 'DEPT_NAME' | 'DOCTOR_CODE' | 'DOCTOR_NAME' | 'DOCTOR_SEX' | 'DOCTOR_TITLE' | 'DOCTOR_DESC'
> {
  plans: Plan[]
  case?: Case
}

const titles = ['主任医师', '副主任医师', '主治医师', '主治医师']
/**
 * The four titles take turns, which makes 75 doctors of each.
 */
const largeTeam = Array.from({ length: 300 }, (_, index) => titles[index % titles.length])

export function bookableDoctorsOf(hospitalId: string, deptCode?: string): BookableDoctor[] {
  const department = departmentOf(hospitalId, deptCode)
  if (!department) return []
  // Doctors and cases are paired by index, so there must be as many titles as cases. A case
  // without plans of its own gets `casePlans`.
  if (department === CASES)
    return teamOf(CASES, Array<string>(cases.length).fill('主治医师'), '').map((doctor, index) => ({
      ...doctor,
      DOCTOR_DESC: `演示：${cases[index].about}`,
      plans: cases[index].plans ?? casePlans,
      case: cases[index],
    }))
  if (department === LARGE) return withPlans(teamOf(LARGE, largeTeam, '常见病、多发病的诊治'))
  if (department === NETWORK) return withPlans(teamOf(NETWORK, titles.slice(0, 2), '慢性病的复诊与开药'))
  // Calls itself with the codes of the members, which lead to ordinary departments, so it ends
  // there. At most three doctors come from each, six in all.
  if (department === JOINT)
    return members.flatMap(({ realDeptCode }) => bookableDoctorsOf(hospitalId, realDeptCode).slice(0, 3))
  const { DEPT_CODE, DEPT_NAME } = department
  if (small.departmentsOf(hospitalId).rows.length) return small.doctorsOf(DEPT_CODE, DEPT_NAME)
  return withPlans(doctorsOf(hospitalId, DEPT_CODE))
}

/** By the department that the doctor is looked for in. */
export const doctorOf = (hospitalId: string, deptCode?: string, doctorCode?: string) =>
  bookableDoctorsOf(hospitalId, deptCode).find(({ DOCTOR_CODE }) => DOCTOR_CODE === doctorCode)
