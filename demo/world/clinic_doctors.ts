/*
 * Builds the department lists of the clinics and the doctors of any department from fixed tables.
 * Department codes come from the position in the table, and doctor codes from the department code,
 * so reordering an entry changes the codes that others may hold.
 */
import type { Plan } from './sessions'
import { spellingOf } from './spelling'

/** A clinic's departments; in brackets where they stand in groups. */
const departments: Record<string, string[] | Record<string, string[]>> = {
  '2191': [
    '全科门诊',
    '儿童保健科',
    '中医科',
    '口腔科',
    '妇产科',
    '康复医学科',
    '精神心理科',
    '预防接种门诊',
  ],
  '2192': ['口腔科'],
  '2194': { 康复: ['康复医学科', '疼痛康复科'], 骨科: ['骨科'] },
  '2291': ['全科门诊', '儿科', '中医内科'],
  '2292': [],
}
const featured = ['中医科', '骨科']

const departmentRow = (HOSPITAL_ID: string, DEPT_NAME: string, index: number) => ({
  HOSPITAL_ID,
  DEPT_CODE: `${HOSPITAL_ID}${index + 1}`,
  DEPT_NAME,
  DISPLAY_ORDER: index + 1,
  FULL_UPPER_SPELL: spellingOf(DEPT_NAME),
  IS_KEY: featured.includes(DEPT_NAME) ? '1' : '0',
  IS_ONLINE: 0,
})

export function departmentsOf(hospitalId = '') {
  const known = departments[hospitalId] ?? []
  if (Array.isArray(known))
    return { isGroupDept: 0, rows: known.map((name, index) => departmentRow(hospitalId, name, index)) }
  // Each group starts ten numbers after the one before, which keeps codes apart while a group has
  // at most ten departments. At 2194 the first group gets 21941 and 21942, the second starts with
  // 219411.
  const rows = Object.entries(known).map(([DEPT_NAME, names], group) => ({
    DEPT_NAME,
    children: names.map((name, index) => departmentRow(hospitalId, name, group * 10 + index)),
  }))
  return { isGroupDept: 1, rows }
}

const people: [name: string, sex: 0 | 1, title: string, description: string, plans: Plan[]][] = [
  [
    '沈知夏',
    1,
    '主任医师',
    '从事临床工作三十年，擅长常见病、慢性病的长期管理。',
    [
      { day: 0, duration: '上午' },
      { day: 1, duration: '下午' },
      { day: 2, duration: '上午' },
    ],
  ],
  [
    '顾明远',
    0,
    '副主任医师',
    '擅长种植修复与复杂拔牙，态度温和，讲解耐心。',
    [
      { day: 15, duration: '上午' },
      { day: 16, duration: '下午' },
    ],
  ],
  ['叶一舟', 1, '主治医师', '', [{ day: 1, duration: '上午', isStopped: true }]],
]

/**
 * The same three people serve whatever department is asked for; only the codes differ, such as
 * 219111 for the first doctor of 21911. The department code is not looked up.
 */
export const doctorsOf = (DEPT_CODE: string, DEPT_NAME: string) =>
  people.map(([DOCTOR_NAME, DOCTOR_SEX, DOCTOR_TITLE, DOCTOR_DESC, plans], index) => ({
    DEPT_CODE,
    DEPT_NAME,
    DOCTOR_CODE: `${DEPT_CODE}${index + 1}`,
    DOCTOR_NAME,
    DOCTOR_SEX,
    DOCTOR_TITLE,
    DOCTOR_DESC,
    plans,
  }))
