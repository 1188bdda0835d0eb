/*
 * Shapes departments and doctors into the rows that a schedule shows. Departments come flat or, at
 * one hospital, nested in groups that groupOf derives from SENIOR_CODE. Doctors first receive
 * plans by their position in the team, and sessionsOf then turns those plans into dated sessions.
 */
import { allKinds, type Department, departmentsOf, type Doctor, doctorsOf } from './departments'
import { type Plan, sessionsOf } from './sessions'
import { spellingOf } from './spelling'

/** Has its departments in groups. */
const GROUPED = '2202'
const groups: Record<string, string> = {
  1: '内科',
  2: '外科',
  3: '外科',
  4: '妇产与儿童',
  5: '妇产与儿童',
  15: '妇产与儿童',
}
/**
 * Codes missing from the table fall into 其他科室, so a new department always has a group.
 */
const groupOf = ({ SENIOR_CODE }: Department) => groups[SENIOR_CODE] ?? '其他科室'

/** What kinds of departments there are anywhere, in groups. */
export function kindsOfDepartments() {
  // A Set keeps the order of first appearance, so the group ids below depend on the order of
  // allKinds.
  const names = [...new Set(allKinds.map(groupOf))]
  return names.map((SENIORDEPT_NAME, index) => ({
    SENIORDEPT_ID: String(index + 1),
    SENIORDEPT_NAME,
    JUNIOR_DEPT_LIST: allKinds
      .filter((kind) => groupOf(kind) === SENIORDEPT_NAME)
      .map(({ DEPT_CODE, DEPT_NAME }) => ({
        JUNIORDEPT_ID: DEPT_CODE,
        JUNIORDEPT_NAME: DEPT_NAME,
        DISPLAY_ORDER: Number(DEPT_CODE),
      })),
  }))
}
const featured = ['心血管内科', '骨科', '眼科']
const online = ['皮肤科', '内分泌科']
/** Nobody of it has published a schedule. */
const WITHOUT_DOCTORS = '康复医学科'

/**
 * The spread keeps SENIOR_CODE, which groupOf still needs when scheduleDepartmentsOf groups these
 * rows.
 */
const departmentRow = (department: Department, index: number) => ({
  ...department,
  DISPLAY_ORDER: index + 1,
  FULL_UPPER_SPELL: spellingOf(department.DEPT_NAME),
  IS_KEY: featured.includes(department.DEPT_NAME) ? '1' : '0',
  IS_ONLINE: online.includes(department.DEPT_NAME) ? 1 : 0,
  DEPT_DIC: featured.includes(department.DEPT_NAME)
    ? `${department.DEPT_NAME}为本院特色科室，设有普通门诊、专家门诊和专病门诊。<br>初诊患者请携带既往病历与检查报告，提前三十分钟到诊区签到。`
    : '',
})

/**
 * Callers must look at isGroupDept: with 1 the rows are groups coded G1, G2 and so on, and the
 * real departments are their children. Children keep the DISPLAY_ORDER they had in the whole
 * hospital, not one counted within the group.
 */
export function scheduleDepartmentsOf(hospitalId: string) {
  const rows = departmentsOf(hospitalId).map(departmentRow)
  if (hospitalId !== GROUPED) return { isGroupDept: 0, rows }
  const names = [...new Set(rows.map(groupOf))]
  return {
    isGroupDept: 1,
    rows: names.map((DEPT_NAME, index) => ({
      DEPT_CODE: `G${index + 1}`,
      DEPT_NAME,
      children: rows.filter((row) => groupOf(row) === DEPT_NAME),
    })),
  }
}

/** For one doctor of a department after the other. */
const plans: Plan[][] = [
  [
    { day: 0, duration: '上午' },
    { day: 0, duration: '下午' },
    { day: 2, duration: '上午', left: 3 },
    { day: 3, duration: '上午', left: 0 },
    { day: 7, duration: '上午' },
    { day: 9, duration: '下午', left: 12 },
    { day: 16, duration: '全天' },
  ],
  [
    { day: 0, duration: '昼夜', left: 48, times: 24 },
    { day: 1, duration: '下午' },
    { day: 3, duration: '昼夜', left: 24, times: 24 },
    { day: 5, duration: '白天', times: 1 },
  ],
  [
    { day: 1, duration: '上午', left: 1 },
    { day: 2, duration: '下午', isStopped: true },
  ],
  [],
]

/** The doctors of a department and when they see patients. */
export const withPlans = (team: Doctor[]) =>
  team
    .filter(({ DEPT_NAME }) => DEPT_NAME !== WITHOUT_DOCTORS)
    .map((doctor, index) => ({ ...doctor, plans: plans[index % plans.length] }))

/**
 * Takes the plans out of the row and puts dates in their place. Stopped sessions are dropped, so
 * the third doctor keeps one of two; full or finished ones stay. The fourth doctor has no plans
 * and remains with an empty list, and a fifth starts again with the first set.
 */
export const scheduleDoctorsOf = (hospitalId: string, deptCode: string) =>
  withPlans(doctorsOf(hospitalId, deptCode)).map(({ plans, ...doctor }) => ({
    ...doctor,
    DOCTOR_SCHEDULE_LIST: sessionsOf(doctor.DOCTOR_CODE, plans)
      .filter(({ ISTIME }) => ISTIME !== '4')
      .map(({ CLINIC_DATE, CLINIC_DURATION }) => ({ CLINIC_DATE, CLINIC_DURATION })),
  }))
