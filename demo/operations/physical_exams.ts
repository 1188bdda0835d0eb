/*
 * Serves the physical examination reports of the patient whom a request concerns. The sample rows
 * come from first and are held by store, and examsOf narrows them to one patient for the handlers,
 * which then pick by hospital, by page or by report number. Deleting replaces the held list, so
 * later queries no longer find the record.
 */
import dayjs from 'dayjs'
import type { PhysicalExam } from '../../src/modules/business/medical/physical_exams'
import { operation, Refusal, store } from '../core/operations'
import { accountByPhone, type DemoPatient } from '../world/accounts'
import { departmentsOf } from '../world/departments'
import { personOf } from '../world/patients'

const EXAMS = 'report/action/PhysicalExamActionC.jspx'

interface DemoExam extends PhysicalExam {
  USER_VS_ID: string
}

function first(): DemoExam[] {
  // Relies on the order of the sample account's patients: the user first, the mother second.
  const [self, mother] = accountByPhone('13800138000')!.patients
  // Picks a department by its position, so the hospital must have more than `at` of them;
  // otherwise destructuring would throw.
  const dept = (HOSPITAL_ID: string, at: number, SKIP_TYPE: string) => {
    const { DEPT_CODE, DEPT_NAME } = departmentsOf(HOSPITAL_ID)[at]
    return { SKIP_TYPE, SKIP_DEPT_CODE: DEPT_CODE, SKIP_DEPT_NAME: DEPT_NAME, HOSPITAL_ID }
  }
  // Ids are made of hospital and year, so each pair may be used once. The date lies `year` years
  // and 40 days back, and whatever is in more replaces the defaults, as with the mother's empty
  // STATEMENT and DEPTS.
  const exam = (
    person: DemoPatient,
    HOSPITAL_ID: string,
    year: number,
    more: PhysicalExam = {},
  ): DemoExam => ({
    C_ID: `T${HOSPITAL_ID}${year}`,
    USER_VS_ID: person.USER_VS_ID,
    EXAM_REPORT_ID: `TJ${HOSPITAL_ID}${year}`,
    HOSPITAL_ID,
    PATIENT_NAME: person.OFTEN_NAME,
    SEX: person.SEX,
    EXAM_DATE: dayjs().subtract(year, 'year').subtract(40, 'day').format('YYYY-MM-DD'),
    EXAM_NAME: '年度健康体检',
    STATEMENT: '血压偏高，体重超重。建议低盐饮食，每周运动三次以上，三个月后复查血压。',
    SECTIONS: [
      {
        SECTION_NAME: '一般检查',
        LINES: [
          {
            REPORT_ITEM_NAME: '收缩压',
            RESULT: '146',
            UNITS: 'mmHg',
            NORMAL_RANGE: '90-139',
            ABNORMAL_INDICATOR: 'H',
          },
          { REPORT_ITEM_NAME: '舒张压', RESULT: '84', UNITS: 'mmHg', NORMAL_RANGE: '60-89' },
          {
            REPORT_ITEM_NAME: '体重指数',
            RESULT: '25.6',
            UNITS: 'kg/m²',
            NORMAL_RANGE: '18.5-23.9',
            ABNORMAL_INDICATOR: 'H',
          },
        ],
      },
      { SECTION_NAME: '内科', RESULT: '心律齐，未闻及杂音。\n双肺呼吸音清。' },
      { SECTION_NAME: '腹部彩超', RESULT: '肝、胆、胰、脾、双肾未见明显异常。' },
    ],
    DEPTS: [dept(HOSPITAL_ID, 0, '1')],
    ...more,
  })
  // Odd years go to 2201 and even ones to 2101, which leaves 2101 with year 1 free for the mother.
  // The user gets seven exams, more than one page of the default five.
  return [
    exam(self, '2101', 0, { DEPTS: [dept('2101', 0, '1'), dept('2201', 1, '1')] }),
    ...[1, 2, 3, 4, 5, 6].map((year) => exam(self, year % 2 ? '2201' : '2101', year)),
    exam(mother, '2101', 1, { STATEMENT: '', DEPTS: [] }),
  ]
}
const exams = store(first)

/**
 * Returns the held objects themselves, which the deletion relies on.
 */
export const examsOf = (person: DemoPatient) =>
  exams.value.filter(({ USER_VS_ID }) => USER_VS_ID === person.USER_VS_ID)

operation(
  EXAMS,
  'queryPhysicalExamInfo',
  (call) => {
    const { EXAM_ID, hospitalID } = call.params
    const rows = examsOf(personOf(call)).filter(
      (one) => one.HOSPITAL_ID === hospitalID && (!EXAM_ID || one.EXAM_REPORT_ID === EXAM_ID),
    )
    return { total: rows.length, rows }
  },
  { login: true },
)
operation(
  EXAMS,
  'queryPhysicalExamInCloud',
  (call) => {
    const { page = '1', row = '5' } = call.params
    const all = examsOf(personOf(call))
    // Pages count from 1: page 2 with 5 rows starts at index 5, and slice cuts the last page
    // short, so seven exams leave two for it.
    const start = (Number(page) - 1) * Number(row)
    return { rows: all.slice(start, start + Number(row)) }
  },
  { login: true },
)
operation(
  EXAMS,
  'deletePhysicalExamRecord',
  (call) => {
    const { HOSPITAL_ID, PHYSICAL_NO } = call.params
    const found = examsOf(personOf(call)).find(
      (one) => one.HOSPITAL_ID === HOSPITAL_ID && one.EXAM_REPORT_ID === PHYSICAL_NO,
    )
    if (!found) throw new Refusal('没有找到该体检记录')
    // Filters the whole list rather than the patient's part, so that the exams of others stay. The
    // record is recognised by identity.
    exams.value = exams.value.filter((one) => one !== found)
  },
  { login: true },
)
