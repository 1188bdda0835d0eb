/*
 * Collects and shows evaluations of finished clinic visits and hospital stays. Both sources are
 * turned into one Visit shape, worked out anew for each request, while evaluations are kept in
 * said. The usual path goes from a visit to its doctors, each with a recordId of serial number and
 * doctor code, under which the evaluation is then saved. Someone invited by text message reaches
 * the visit with phone and code. Doctors' lists and averages mix saved evaluations with fixed
 * samples.
 */
import dayjs from 'dayjs'
import { operation, Refusal, reply, store } from '../core/operations'
import { accounts } from '../world/accounts'
import { bookings } from '../world/bookings'
import { doctorsOf } from '../world/departments'
import { hospitalOf } from '../world/hospitals'
import { FIXED_CODE, sendMessage } from '../world/messages'
import { inpatients } from '../world/stays'
import { isVisited } from '../world/surveys'

const ACTION = '/satisfaction/action/VNSatisfactionActionC.jspx'
const [CLINIC, WARD] = ['1', '2']

/**
 * The common shape for both sources: serialNo is the REG_ID of a booking or the INP_NO of a stay.
 * phone is empty for stays.
 */
interface Visit {
  serialNo: string
  hospitalId: string
  userVsId: string
  phone: string
  type: string
  deptName: string
  visitDate: string
  doctors: { code: string; name: string; dept: string }[]
}

/** Clinic visits and stays that are over. */
function visits(): Visit[] {
  const clinic = bookings.value.filter(isVisited).map((one) => ({
    ...{ serialNo: one.REG_ID, hospitalId: one.HOSPITAL_ID, userVsId: one.USER_VS_ID, type: CLINIC },
    ...{ phone: one.PHONE_NUMBER, deptName: one.DEPT_NAME, visitDate: one.date },
    doctors: [{ code: one.DOCTOR_CODE, name: one.DOCTOR_NAME, dept: one.DEPT_CODE }],
  }))
  // A stay without an end date is still going on and is left out, which is also what makes the
  // assertion on one.to below hold. The doctors are the first two of the hospital's department 01.
  const wards = inpatients.value.stays
    .filter(({ to }) => to)
    .map((one) => ({
      ...{ serialNo: one.INP_NO, hospitalId: one.HOSPITAL_ID, userVsId: one.USER_VS_ID, type: WARD },
      ...{ phone: '', deptName: one.DEPT_NAME, visitDate: one.to! },
      doctors: doctorsOf(one.HOSPITAL_ID, `${one.HOSPITAL_ID}01`)
        .slice(0, 2)
        .map(({ DOCTOR_CODE, DOCTOR_NAME, DEPT_CODE }) => ({
          ...{ code: DOCTOR_CODE, name: DOCTOR_NAME, dept: DEPT_CODE },
        })),
    }))
  return [...clinic, ...wards].sort((a, b) => b.visitDate.localeCompare(a.visitDate))
}
/**
 * Phone, userVsId and doctors stay behind; only what is picked here reaches the app.
 */
const visitRow = ({ serialNo, hospitalId, type, deptName, visitDate }: Visit) => ({
  ...{ serialNo, hospitalId, type, deptName, visitDate },
  hospitalName: hospitalOf(hospitalId)!.row.HOSPITAL_NAME,
})

interface Said {
  recordId: string
  doctorCode: string
  patientName: string
  scoreValue: string
  suggestValue: string
  suggestDate: string
}
/**
 * Newest first, and at most one entry for each recordId.
 */
const said = store<Said[]>(() => [])

/** Text messages that ask how a visit was. */
const invitations = store(() => {
  // Takes the last visited booking in stored order, so exactly one visit is invited.
  const [visit] = bookings.value.filter(isVisited).slice(-1)
  const code = '602318'
  sendMessage(
    visit.PHONE_NUMBER,
    `【岚禾医疗】您在${visit.DEPT_NAME}的就诊已结束。打开“短信评价”，输入手机号和验证码 ${code} 即可评价医生。`,
  )
  return [{ messageId: 'M1', phone: visit.PHONE_NUMBER, code, serialNo: visit.REG_ID }]
})

operation(ACTION, 'quickSugCodeAuth', ({ params: { phoneNumber, checkCode = '' } }) => {
  // The phone must fit the invitation, and the code may be its own or FIXED_CODE.
  const found = invitations.value.find(
    ({ phone, code }) => phone === phoneNumber && [code, FIXED_CODE].includes(checkCode),
  )
  if (!found) throw new Refusal('验证码错误')
  return { messageId: found.messageId, phoneNo: found.phone }
})
operation(ACTION, 'quickSugSearchRecord', ({ params }) => {
  // The messageId from quickSugCodeAuth counts only together with its phone number, so both have
  // to be sent again.
  const found = invitations.value.find(
    ({ messageId, phone }) => messageId === params.messageId && phone === params.phoneNumber,
  )
  if (!found) throw new Refusal('短信已失效')
  return visits()
    .filter(({ serialNo }) => serialNo === found.serialNo)
    .map(visitRow)
})

const contacts = store(() => new Map<string, { TREATMENT_CARD_NO?: string; PHONE_NUMBER?: string }>())

operation(ACTION, 'queryMedicalRecord', ({ params: { idNo, startTime = '', endTime = '' }, userId = '' }) => {
  // The same ID number can belong to patients of several accounts, so the visits of all of them
  // are gathered.
  const own = accounts.value.flatMap(({ patients }) => patients).filter((person) => person.ID_NO === idNo)
  const data = visits().filter(({ userVsId, visitDate }) => {
    // Slashes become dashes so that the day can be compared as text with startTime and endTime;
    // both bounds are included.
    const day = visitDate.replace(/\//g, '-')
    return own.some(({ USER_VS_ID }) => USER_VS_ID === userVsId) && day >= startTime && day <= endTime
  })
  // Without stored contacts the spread adds nothing and the answer holds only the visits.
  return reply({ data: data.map(visitRow), ...contacts.value.get(userId) })
})
operation(ACTION, 'addOrEditExtendPatientInfo', ({ params, userId = '' }) => {
  const { TREATMENT_CARD_NO, PHONE_NUMBER } = params
  // Replaces the whole entry: a field missing from the request is not kept from before.
  contacts.value.set(userId, { TREATMENT_CARD_NO, PHONE_NUMBER })
})

operation(ACTION, 'quickSugSearchRecordDetail', ({ params }) => {
  const visit = visits().find(({ serialNo }) => serialNo === params.serialNo)
  if (!visit) throw new Refusal('没有找到该就诊')
  return visit.doctors.map(({ code, name, dept }) => {
    const recordId = `${visit.serialNo}-${code}`
    // The space after the code is part of the value. others compares doctor codes exactly, so the
    // code saved with an evaluation and the one asked for later must agree in it.
    return {
      ...{ recordId, doctorCode: `${code} `, doctorName: name, deptCode: dept, deptName: visit.deptName },
      ...{ gradeCode: '1', gradeName: '主任医师', doctorImage: '' },
      isEvaluated: said.value.some((one) => one.recordId === recordId) ? 1 : 0,
    }
  })
})

/**
 * The row number is the score: 0 gives the first list, 1 the second. Any other score, or none,
 * gives an empty list.
 */
const reasons = [
  ['服务态度差', '讲解不清楚', '等候时间长', '看诊不仔细'],
  ['讲解不够清楚', '等候时间较长', '看诊时间短'],
]
operation(ACTION, 'getWebDisSatReasons', ({ params }) =>
  (reasons[Number(params.scoreValue)] ?? []).map((reasonName) => ({ reasonName })),
)

operation(ACTION, 'quickSugSaveMedicalRecordSuggest', ({ params }) => {
  const { recordId = '', doctorCode = '', scoreValue = '', suggestValue = '' } = params
  if (said.value.some((one) => one.recordId === recordId)) throw new Refusal('您已经评价过了')
  // The dash belongs to the prefix: without it serial R1 would also match the record R12-3.
  const visit = visits().find(({ serialNo }) => recordId.startsWith(`${serialNo}-`))
  const people = accounts.value.flatMap(({ patients }) => patients)
  // If no patient fits the visit, the name is left empty.
  const patientName = people.find(({ USER_VS_ID }) => USER_VS_ID === visit?.userVsId)?.OFTEN_NAME ?? ''
  const suggestDate = dayjs().format('YYYY-MM-DD')
  said.value.unshift({ recordId, doctorCode, patientName, scoreValue, suggestValue, suggestDate })
})
operation(ACTION, 'quickSugGetMedicalRecordSuggest', ({ params }) =>
  said.value.find(({ recordId }) => recordId === params.recordId),
)

const names = ['王芳', '李建国', '欧阳静', '赵敏', '孙伟', '周丽华', '吴磊']
/**
 * Saved evaluations come before the seven samples. The samples belong to every doctor, so the list
 * is never empty and the average below never divides by zero.
 */
const others = (doctorCode = '') => [
  ...said.value.filter((one) => one.doctorCode === doctorCode),
  ...names.map((patientName, index) => ({
    patientName,
    scoreValue: String(5 - (index % 3)),
    suggestValue: index % 2 ? '' : '讲解很耐心，看诊仔细。',
    suggestDate: dayjs()
      .subtract(index * 4 + 2, 'day')
      .format('YYYY-MM-DD'),
  })),
]
operation(ACTION, 'quickSugGetAllMedicalRecordSuggest', ({ params }) => {
  const all = others(params.doctorCode)
  // Pages begin with 0: page 1 with 5 rows starts at item 5 and returns two of the seven samples.
  const first = Number(params.page) * Number(params.rows)
  return { datas: all.slice(first, first + Number(params.rows)), total: all.length }
})
operation(ACTION, 'quickSugGetDoctorAvgScoreRecord', ({ params }) => {
  const all = others(params.doctorCode).map(({ scoreValue }) => Number(scoreValue))
  // With the samples alone the scores 5, 4, 3, 5, 4, 3, 5 add up to 29, and 29 / 7 gives the text
  // 4.1.
  return { avgScore: (all.reduce((sum, one) => sum + one, 0) / all.length).toFixed(1) }
})

/**
 * The order is the ranking: scores start at 4.9 and fall by a tenth for each place, independent of
 * what was saved.
 */
const best = ['2101', '2201', '2601']
operation(ACTION, 'getSatHosRankInfo', ({ params }) =>
  best.slice(0, Number(params.number)).map((id, index) => ({
    hospitalName: hospitalOf(id)?.row.HOSPITAL_NAME,
    avgScore: 4.9 - index / 10,
  })),
)
// Ranks the doctors of a single department in the order doctorsOf returns them; saved evaluations
// do not count.
operation(ACTION, 'getSatDocRankInfo', ({ params }) =>
  doctorsOf('2101', '210101')
    .slice(0, Number(params.number))
    .map(({ DOCTOR_NAME, DEPT_NAME, DOCTOR_TITLE }, index) => ({
      ...{ doctorName: DOCTOR_NAME, deptName: DEPT_NAME, gradeName: DOCTOR_TITLE },
      hospitalName: hospitalOf('2101')?.row.HOSPITAL_NAME,
      avgScore: 4.9 - index / 10,
    })),
)
