/*
 * Shows a doctor their patients, followers and the patients' treatment records. The people come
 * from patientsOfDoctor, and nearly everything else about them is derived from their index in that
 * list, so the same patient gets the same figures in each request. Dates are counted back from
 * today and move with the calendar. The lists of patients and followers call actingDoctor before
 * they read any patient.
 */
import dayjs from 'dayjs'
import { operation } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { actingDoctor, HOSPITAL, nameOfDoctor, VIRTUAL } from '../world/doctor_accounts'
import { boardsOf, patientsOfDoctor, unreadIn } from '../world/message_board'

const DOCTORS = 'patientwords/action/PatientWordsActionC.jspx'

/**
 * Pages begin with 1: page 2 with limit 10 takes items 10 to 19. A page past the end is empty.
 */
const page = <T>(all: T[], { page = '1', limit = '10' }: Record<string, string | undefined>) =>
  all.slice((Number(page) - 1) * Number(limit), Number(page) * Number(limit))

/** How often somebody has registered with the doctor. */
const countOf = (index: number) => [3, 1, 2, 7, 1, 10, 4, 1][index % 8]

operation(DOCTORS, 'queryTreatMentPatientList', (call) => {
  const { DOCTOR_CODE, HOSPITAL_ID, VISIT_STATUS, REG_DATE_BEGIN = '', REG_DATE_END = '' } = call.params
  // Without an upper bound the count is unlimited; an empty lower bound becomes 0.
  const [least, most] = [Number(call.params.REG_COUNT_BEGIN), Number(call.params.REG_COUNT_END || Infinity)]
  actingDoctor(call, DOCTOR_CODE, HOSPITAL_ID)
  const words = boardsOf(call.userId, DOCTOR_CODE)
  // flatMap filters and maps in one go: a row is kept, an empty array vanishes. The index still
  // counts the patients left out, so a filter does not change the figures of the others.
  const rows = patientsOfDoctor(DOCTOR_CODE ?? '').flatMap((patient, index) => {
    // The patients of the demo accounts come today, and half of the others.
    const isToday = !patient.USER_VS_ID.startsWith('V') || index % 2 === 0
    // Patient 5, unless of a demo account, comes five days ago. The remainder keeps the dates
    // within the last eight days, and patient 9 lands on today again.
    const day = dayjs().subtract(isToday ? 0 : index % 9, 'day')
    // Earlier days count as seen without exception. Of today's patients only those at 0, 4, 8 and
    // so on are seen, so both values of VISIT_STATUS can occur on one day.
    const isSeen = day.isBefore(dayjs(), 'day') || index % 4 === 0
    const row = {
      ...patient,
      ...{ DOCTOR_CODE, DOCTOR_NAME: nameOfDoctor(HOSPITAL, DOCTOR_CODE), DEPT_CODE: `${HOSPITAL}01` },
      REG_DATE: day.format('YYYY-MM-DD'),
      CLINIC_DURATION: index % 4 < 2 ? '上午' : '下午',
      VISIT_STATUS: isSeen ? 2 : 1,
      READ_NUM: words
        .filter(({ USER_VS_ID }) => USER_VS_ID === patient.USER_VS_ID)
        .flatMap((word) => unreadIn(word, true)).length,
    }
    // Dates are compared as text, which works because YYYY-MM-DD sorts by time; both bounds are
    // included. An empty VISIT_STATUS lets both kinds through.
    const isWanted =
      row.REG_DATE >= REG_DATE_BEGIN &&
      row.REG_DATE <= REG_DATE_END &&
      (!VISIT_STATUS || VISIT_STATUS === String(row.VISIT_STATUS)) &&
      countOf(index) >= least &&
      countOf(index) <= most
    return isWanted ? row : []
  })
  return { rows }
})

operation(DOCTORS, 'queryDoctorFuns', (call) => {
  const { doctorCode, hospitalId } = call.params
  actingDoctor(call, doctorCode, hospitalId)
  const followers = patientsOfDoctor(doctorCode ?? '').map((patient, index) => ({
    ...patient,
    ...{ DOCTOR_NAME: nameOfDoctor(HOSPITAL, doctorCode), DEPT_CODE: `${HOSPITAL}01` },
    REGIST_NUMBER: countOf(index),
    HEAT: 98 - index * 3,
  }))
  // The page is cut after the figures are worked out, so HEAT goes on falling by 3 across pages
  // instead of starting again at 98.
  return { rows: page(followers, call.params) }
})

const line = (REPORT_ITEM_NAME: string, RESULT: string, UNITS: string, NORMAL_RANGE: string, flag = '') => ({
  ...{ REPORT_ITEM_NAME, RESULT, UNITS, NORMAL_RANGE },
  ABNORMAL_INDICATOR: flag,
})
const lipids = [
  line('总胆固醇', '5.9', 'mmol/L', '2.8-5.2', 'H'),
  line('甘油三酯', '1.4', 'mmol/L', '0.5-1.7'),
  line('低密度脂蛋白胆固醇', '3.6', 'mmol/L', '<3.4', 'H'),
  line('高密度脂蛋白胆固醇', '1.2', 'mmol/L', '>1.0'),
]

/**
 * Visits lie 24 days apart: index 0 is 3 days ago, index 1 is 27, so a rising index gives newest
 * first. The same index % 3 decides the diagnosis of 血脂异常 and the lipid results, which keeps the
 * two together.
 */
function visitOf(doctor: string, index: number) {
  const day = dayjs().subtract(index * 24 + 3, 'day')
  const date = day.format('YYYY-MM-DD')
  const where = { DEPT_NAME: '心血管内科', DOCTOR_NAME: doctor }
  return {
    ...{ VISIT_DATE: date, ...where, DIAGNOSIS: index % 3 ? '高血压 2 级' : '高血压 2 级，血脂异常' },
    REGIST_LIST: [{ CLINIC_DATE: date, CLINIC_DURATION: '上午', ...where }],
    // The hospital's own system puts the lines between quotation marks.
    LAB_LIST:
      index % 3 === 0
        ? [{ ITEM_NAME: '血脂四项', REQUESTED_DATE_TIME: date, LABDETAIL: `"${JSON.stringify(lipids)}"` }]
        : [],
    EXAM_LIST:
      index % 2 === 0
        ? [
            {
              ...{ EXAM_DATE_TIME: date, EXAM_CLASS: '心电图', EXAM_SUB_CLASS: '常规心电图' },
              IMPRESSION: '窦性心律，左心室高电压。',
            },
            {
              ...{ EXAM_DATE_TIME: date, EXAM_CLASS: '超声', EXAM_SUB_CLASS: '心脏彩超' },
              IMPRESSION: '左心房稍大，左心室收缩功能正常。',
            },
          ]
        : [],
  }
}

operation(DOCTORS, 'queryTreatmentRecords', (call) => {
  const { userVsId, limit } = call.params
  // The request names no doctor: it is the one of the account, and without one a virtual one.
  const doctor = ownAccount(call).record.DOCTOR_CODE || VIRTUAL
  const index = patientsOfDoctor(doctor).findIndex(({ USER_VS_ID }) => USER_VS_ID === userVsId)
  // An unknown patient has no visits, the first has 25, and the others have index % 4: patient 5
  // has one and patient 4 none.
  const total = index < 0 ? 0 : index ? index % 4 : 25
  const all = Array.from({ length: total }, (_, at) => visitOf(nameOfDoctor(HOSPITAL, doctor), at))
  // No page number is read: a larger limit returns a longer start of the same list, while total
  // tells how many there are.
  return { total, rows: all.slice(0, Number(limit)) }
})
