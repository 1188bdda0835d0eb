import dayjs from 'dayjs'
import { pinyin } from 'pinyin-pro'
import { type Department, departmentsOf, doctorsOf } from './departments'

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
const featured = ['心血管内科', '骨科', '眼科']
const online = ['皮肤科', '内分泌科']
/** Nobody of it has published a schedule. */
const WITHOUT_DOCTORS = '康复医学科'

const departmentRow = (department: Department, index: number) => ({
  ...department,
  DISPLAY_ORDER: index + 1,
  FULL_UPPER_SPELL: pinyin(department.DEPT_NAME, { toneType: 'none', type: 'array' }).join('').toUpperCase(),
  IS_KEY: featured.includes(department.DEPT_NAME) ? '1' : '0',
  IS_ONLINE: online.includes(department.DEPT_NAME) ? 1 : 0,
  DEPT_DIC: featured.includes(department.DEPT_NAME)
    ? `${department.DEPT_NAME}为本院特色科室，设有普通门诊、专家门诊和专病门诊。<br>初诊患者请携带既往病历与检查报告，提前三十分钟到诊区签到。`
    : '',
})

export function scheduleDepartmentsOf(hospitalId: string) {
  const rows = departmentsOf(hospitalId).map(departmentRow)
  if (hospitalId !== GROUPED) return { isGroupDept: 0, rows }
  const groupOf = ({ SENIOR_CODE }: Department) => groups[SENIOR_CODE] ?? '其他科室'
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

/** Days from today and the time of day, for one doctor after the other. */
const clinics: [day: number, duration: string][][] = [
  [
    [0, '上午'],
    [0, '下午'],
    [2, '上午'],
    [7, '上午'],
    [9, '下午'],
    [16, '全天'],
  ],
  [
    [3, '昼夜'],
    [1, '下午'],
    [5, '白天'],
  ],
  [[1, '上午']],
  [],
]

export const scheduleDoctorsOf = (hospitalId: string, deptCode: string) =>
  doctorsOf(hospitalId, deptCode)
    .filter(({ DEPT_NAME }) => DEPT_NAME !== WITHOUT_DOCTORS)
    .map((doctor, index) => ({
      ...doctor,
      DOCTOR_SCHEDULE_LIST: clinics[index % clinics.length].map(([day, CLINIC_DURATION]) => ({
        CLINIC_DATE: dayjs().add(day, 'day').format('YYYY/MM/DD'),
        CLINIC_DURATION,
      })),
    }))
