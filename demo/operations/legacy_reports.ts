/*
 * Serves a person's examination and laboratory reports in the row formats of the older screens.
 * Each request finds the person, filters the reports of reportsOf and maps them to rows; the two
 * lists are also paged, the search by number is not.
 */
import { operation, Refusal, reply } from '../core/operations'
import { personOf } from '../world/patients'
import { type DemoReport, reportsOf } from '../world/reports'

const LABS = 'report/action/LabActionC.jspx'

/**
 * Pages count from 1 and arrive as text: number '2' with rows '10' gives slice(10, 20).
 */
const page = <T>(all: T[], number = '1', rows = '10') =>
  all.slice((Number(number) - 1) * Number(rows), Number(number) * Number(rows))

const labRow = (one: DemoReport) => ({
  REQUESTED_DATE_TIME: one.REPORT_DATE,
  ITEM_NAME: one.EXAM_SUB_CLASS,
  TEST_NO: one.LAB_TEST_NO,
  PHOTO_URL: one.address ?? '',
  LABDETAIL: JSON.stringify(one.lines ?? []),
})

operation(
  'report/action/ExamActionC.jspx',
  'queryDetailExam',
  (call) => {
    const person = personOf(call)
    // FLAG 2 is refused before any report is read.
    if (Number(person.FLAG) === 2) throw new Refusal('UNAUTHENTICATED|请先完成实名认证，再查询检查单。')
    const { hospitalID, page: number, rows } = call.params
    const found = reportsOf(person).filter(
      (one) => one.REPORT_FLAG !== 'LAB' && one.HOSPITAL_ID === hospitalID,
    )
    // The total counts all matches, not just the rows of this page.
    return {
      total: found.length,
      rows: page(found, number, rows).map(({ REPORT_DATE, scans, ...one }) => ({
        EXAM_DATE_TIME: REPORT_DATE,
        PICTURE_STATUS: scans ? 1 : 0,
        EXAM_CLASS: one.EXAM_CLASS,
        EXAM_SUB_CLASS: one.EXAM_SUB_CLASS,
        EXAM_SOURCE: one.EXAM_SOURCE,
        PATIENT_ID: one.PATIENT_ID,
        IMPRESSION: one.IMPRESSION,
      })),
    }
  },
  { login: true },
)
operation(
  LABS,
  'queryLabDetail',
  (call) => {
    const { hospitalID, page: number, rows } = call.params
    const found = reportsOf(personOf(call)).filter(
      (one) => one.REPORT_FLAG === 'LAB' && one.HOSPITAL_ID === hospitalID,
    )
    return { total: found.length, rows: page(found, number, rows).map(labRow) }
  },
  { login: true },
)
operation(
  LABS,
  'queryLabByTestNo',
  (call) => {
    // The number alone decides here, whatever the hospital.
    const found = reportsOf(personOf(call)).filter(({ LAB_TEST_NO }) => LAB_TEST_NO === call.params.TEST_NO)
    // Nothing found is still an ordinary reply, with a message and a total of 0.
    return reply({
      message: found.length ? '' : '没有找到该检验单号',
      data: { total: found.length, rows: found.map(labRow) },
    })
  },
  { login: true },
)
