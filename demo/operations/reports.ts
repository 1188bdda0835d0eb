/*
 * Lists a patient's examination reports, opens their details and pictures, and keeps the settings
 * that decide what is listed. Everything about a single report goes through ownReports, which
 * limits it to the account's patients. queryReportData is the centre: it reads the proofs,
 * daily-query choices and inpatient numbers that the other handlers and its own earlier calls
 * stored. For the hospital in CAREFUL, a code must be sent and then confirmed before it returns
 * any rows.
 */
import { type Call, operation, Refusal, reply } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { commonParams, hospitalOf } from '../world/hospitals'
import { sendCode, useCode } from '../world/messages'
import { cardsAt, personOf } from '../world/patients'
import {
  addedNumbers,
  dailyQueries,
  findOldReport,
  OLD_CARD,
  picturesOf,
  provedPatients,
  reportRow,
  reports,
  reportsOf,
} from '../world/reports'

const EXAMS = 'report/action/ExamActionC.jspx'
/** Shows reports only after a code. */
const CAREFUL = '2202'

/** Nobody gets to see the reports of somebody else's patients, whatever is asked for. */
function ownReports(call: Call) {
  const ids = ownAccount(call).patients.map(({ USER_VS_ID }) => USER_VS_ID)
  return reports.value.filter(({ USER_VS_ID }) => ids.includes(USER_VS_ID))
}
function reportOf(call: Call, id?: string) {
  // A report of another account gets the same refusal as one that does not exist.
  const found = ownReports(call).find(({ EXAM_ID }) => EXAM_ID === id)
  if (!found) throw new Refusal('没有找到该报告')
  return found
}

/** All of them for who asks for no page. */
const page = <T>(all: T[], { page: number = '1', rowLimit = String(all.length) }: Call['params']) =>
  all.slice((Number(number) - 1) * Number(rowLimit), Number(number) * Number(rowLimit))

/**
 * The hospital's own settings override the common ones; a name found in neither counts as 0.
 */
const paramOf = (hospitalId: string | undefined, name: string) =>
  ({ ...commonParams, ...hospitalOf(hospitalId)?.params })[name] ?? 0

/** What a patient has to do first, or that there is something to say about an empty list. */
function messageFor({ FLAG }: { FLAG?: unknown }, hasRows: boolean) {
  // FLAG may be a number or text, hence String(). Only the value 1 lets rows through without a
  // message; the others send their prefix even when there are rows.
  if (String(FLAG) === '1') return hasRows ? '' : 'DONE|'
  return String(FLAG) === '0' ? 'REALNAMEING|' : 'REALNAME|'
}

operation(
  EXAMS,
  'getAllReportRecord',
  (call) => {
    const person = personOf(call)
    const QUERY_TYPE = paramOf(call.params.HOSPITAL_ID, 'checkType')
    // Kept whole until the rows are built, so that a page past the end does not bring up the
    // message for an empty list.
    const found = reportsOf(person)
    return reply({
      message: messageFor(person, !!found.length),
      data: { rows: page(found, call.params).map(reportRow) },
      ...{ QUERY_TYPE, EXAM_STATUS: 1, LAB_STATUS: 1, IS_SHOW_REPORT_MESSAGE_CHECK: 0 },
    })
  },
  { login: true },
)
operation(EXAMS, 'getTerminalReport', (call) => {
  if (call.params.INPUT_CARD_NO === OLD_CARD) findOldReport(personOf(call))
})

operation(
  EXAMS,
  'queryReportData',
  (call) => {
    const { HOSPITAL_ID = '', REPORT_SOURCE = '0', KEY_NO, IS_AGREE_HV_QUERY } = call.params
    const person = personOf(call)
    // Shared by dailyQueries and addedNumbers. addInpatienNumber builds the same text, so the two
    // formats must change together.
    const key = `${HOSPITAL_ID} ${person.USER_VS_ID}`
    const QUERY_TYPE = Number(
      paramOf(HOSPITAL_ID, REPORT_SOURCE === '1' ? 'inHospitalCheckType' : 'checkType'),
    )
    // Stands before any choice is stored or report read, so an unproved patient changes nothing
    // and gets no data.
    if (HOSPITAL_ID === CAREFUL && !provedPatients.value.has(person.USER_VS_ID))
      return { IS_SHOW_REPORT_MESSAGE_CHECK: 1, QUERY_TYPE, EXAM_STATUS: 1, LAB_STATUS: 1 }

    // Only '1' and '0' change the choice; a request without the parameter leaves it as it was.
    if (IS_AGREE_HV_QUERY === '1') dailyQueries.value.add(key)
    if (IS_AGREE_HV_QUERY === '0') dailyQueries.value.delete(key)
    // Type 6 offers the inpatient numbers added by hand, type 1 the patient's cards, and other
    // types no numbers at all.
    const numbers =
      QUERY_TYPE === 6
        ? (addedNumbers.value.get(key) ?? []).map((number) => ({ NUMBER_NO: number, NUMBER_NAME: '住院号' }))
        : QUERY_TYPE === 1
          ? cardsAt(person, HOSPITAL_ID).map((card) => ({
              NUMBER_NO: card.CARD_NO,
              NUMBER_NAME: card.CARD_NAME,
            }))
          : []
    // An unknown or missing KEY_NO falls back to the first number; with no numbers this is
    // undefined.
    const selected = numbers.find(({ NUMBER_NO }) => NUMBER_NO === KEY_NO) ?? numbers[0]
    // Another card holds nothing: all reports were made with the first one.
    const isFound = !numbers.length ? QUERY_TYPE !== 6 : selected === numbers[0]
    // Without numbers, type 6 finds nothing until an inpatient number has been added, whereas the
    // other types find the reports by patient alone.
    const found = reportsOf(person).filter(
      (one) => isFound && one.HOSPITAL_ID === HOSPITAL_ID && String(one.source) === REPORT_SOURCE,
    )
    // Several fields are JSON text inside the reply, and REPORT_PROJECT is encoded twice, so its
    // reader has to parse twice.
    return reply({
      message: messageFor(person, !!found.length),
      data: {
        ...{ QUERY_TYPE, EXAM_STATUS: 1, LAB_STATUS: 1, IS_SHOW_REPORT_MESSAGE_CHECK: 0 },
        IS_AGREE_XIAOLAN_SHOW: 1,
        IS_AGREE_HV_QUERY: dailyQueries.value.has(key) ? 1 : 0,
        IS_CHECK_PASS: String(person.FLAG) === '1' ? 1 : 0,
        JOB_SYN_COUNT: 1,
        LAST_SEND_TIME: '',
        MESSAGE: String(person.FLAG) === '1' ? '' : '完成实名认证后，才能开启自动查询。',
        CLICK_MESSAGE: '',
        NUMBER_INFO: JSON.stringify(
          numbers.map((one) => ({
            ...one,
            PATIENT_ID: `P${one.NUMBER_NO}`,
            IS_SELECTED: one === selected ? '1' : '0',
          })),
        ),
        REPORT_INFO: JSON.stringify({ total: found.length, rows: page(found, call.params).map(reportRow) }),
        REPORT_PROJECT: JSON.stringify({
          REPORT_PROJECT: JSON.stringify(
            ['检验', 'CT', '彩超', 'X线', '病理', '内镜'].map((REPORT_ITEM_NAME, at) => ({
              REPORT_ITEM_NAME,
              STATUS: at < 4 ? 1 : 0,
            })),
          ),
        }),
      },
    })
  },
  { login: true },
)

const consult = { IS_OPEN_REPORT_CONSULT: 1, SENIOR_ID: '1', SENIOR_NAME: '内科' }

operation(
  EXAMS,
  'getLabDetailRecord',
  (call) => {
    const found = reportOf(call, call.params.EXAM_ID)
    // A report with an address is answered as a single picture row, even if it has lines.
    const rows = found.address ? [{ PHOTO_URL: found.address }] : (found.lines ?? [])
    return reply({ data: { total: rows.length, rows }, ...consult })
  },
  { login: true },
)
operation(
  EXAMS,
  'queryExamPicture',
  (call) => {
    const { PATIENT_ID, EXAM_NO, EXAM_DATE_TIME } = call.params
    // Without EXAM_NO the report date has to match instead. No match gives an empty list here, not
    // a refusal.
    const found = ownReports(call).find(
      (one) =>
        one.PATIENT_ID === PATIENT_ID &&
        (EXAM_NO ? one.LAB_TEST_NO === EXAM_NO : one.REPORT_DATE === EXAM_DATE_TIME),
    )
    return reply({ data: { rows: found ? picturesOf(found) : [] }, ...consult })
  },
  { login: true },
)
operation(
  EXAMS,
  'delReportItem',
  (call) => {
    const found = reportOf(call, call.params.REPORT_ID)
    // Compares by identity with the report just found, so exactly that one is removed.
    reports.value = reports.value.filter((one) => one !== found)
  },
  { login: true },
)
operation(
  EXAMS,
  'addInpatienNumber',
  (call) => {
    const { postdata = '{}', HOSPITAL_ID } = call.params
    const { INP_NO, USER_VS_ID } = JSON.parse(postdata)
    // Up to two capitals and then at least six digits: ZY123456 passes, 12345 does not. A missing
    // number fails as well.
    if (!/^[A-Z]{0,2}\d{6,}$/.test(INP_NO)) throw new Refusal('没有找到该住院号，请核对住院证')
    const key = `${HOSPITAL_ID} ${USER_VS_ID}`
    // Puts the newest number first and drops repeats: adding B to [A, B] gives [B, A]. The first
    // place counts, as queryReportData selects it by default and finds reports only under it.
    addedNumbers.value.set(key, [...new Set([INP_NO, ...(addedNumbers.value.get(key) ?? [])])])
  },
  { login: true },
)

operation(
  EXAMS,
  'checkPatientInfoAndSendMsg',
  (call) => {
    const { PHONE, USER_VS_ID } = personOf(call)
    // A result code of its own sets a missing phone number apart from a failed code check, which
    // answers 0013602.
    if (!PHONE) throw new Refusal('请先补全就诊者的手机号', { resultCode: '0013601' })
    sendCode(PHONE)
    // The caller sends this back as MSG_ID, which checkMsgAndMsdId compares with the patient.
    return USER_VS_ID
  },
  { login: true },
)
operation(
  EXAMS,
  'checkMsgAndMsdId',
  (call) => {
    const { MSG_ID = '', CHECK_CODE } = call.params
    const person = personOf(call)
    try {
      useCode(person.PHONE, CHECK_CODE)
    } catch (error) {
      // Keeps the message of the failed check and adds the result code.
      throw new Refusal((error as Error).message, { resultCode: '0013602' })
    }
    // Only now can queryReportData show this patient's reports at the CAREFUL hospital.
    if (MSG_ID === person.USER_VS_ID) provedPatients.value.add(MSG_ID)
  },
  { login: true },
)
