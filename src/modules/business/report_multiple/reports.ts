import { isDataBlank } from '@/common/identity'
import { knownHospital } from '@/common/known_hospitals'
import type { Code } from '@/common/records'

/** A lab report (检验单), or an exam report (检查单): in full, as the lists bring it. */
export interface ReportRecord {
  /** "LAB"; anything else is an exam report. */
  REPORT_FLAG?: string
  /** The report's id, of lab reports too. */
  EXAM_ID?: Code
  EXAM_CLASS?: string
  /** Of a lab report the name of what was tested. */
  EXAM_SUB_CLASS?: string
  /** Number of the test or of the exam. */
  LAB_TEST_NO?: string
  REPORT_DATE?: string
  /** The patient's id at the report's hospital. */
  PATIENT_ID?: string
  EXAM_SOURCE?: Code
  PICTURE_STATUS?: Code
  /** 1 an address, 0 the pictures themselves. */
  PICTURE_SOURCE?: Code
  PHOTO_URL?: string
  HOSPITAL_ID?: Code
  IMPRESSION?: string
  RECOMMENDATION?: string
}

/** What is told of a lab report to show it. */
export interface ReportSelection {
  LAB_ID?: Code
  LAB_ITEM?: string
  /** The number to show, and the one to ask with. */
  LAB_TEST_NO?: string
  TEST_NO?: string
  PHOTO_URL?: string
  /** The day to show, and the one to ask with. */
  REPORT_DATE?: string
  REPORT_TIME?: string
  PATIENT_ID?: string
  LAB_SOURCE?: Code
  PICTURE_STATUS?: Code
  PICTURE_SOURCE?: Code
  HOS_ID?: Code
}

export const isLab = ({ REPORT_FLAG }: ReportRecord) => REPORT_FLAG === 'LAB'

export const selectionOf = (report: ReportRecord): ReportSelection => ({
  LAB_ID: report.EXAM_ID,
  LAB_ITEM: report.EXAM_SUB_CLASS,
  LAB_TEST_NO: report.LAB_TEST_NO,
  TEST_NO: report.LAB_TEST_NO,
  PHOTO_URL: report.PHOTO_URL,
  REPORT_DATE: report.REPORT_DATE,
  REPORT_TIME: report.REPORT_DATE,
  PATIENT_ID: report.PATIENT_ID,
  LAB_SOURCE: report.EXAM_SOURCE,
  PICTURE_STATUS: report.PICTURE_STATUS,
  PICTURE_SOURCE: report.PICTURE_SOURCE,
  HOS_ID: report.HOSPITAL_ID,
})

/** "CT/胸部平扫" */
export const examTitle = ({ EXAM_CLASS, EXAM_SUB_CLASS }: ReportRecord) =>
  [EXAM_CLASS ?? '', EXAM_SUB_CLASS].filter((part, at) => !at || part).join('/')

export const reportTitle = (report: ReportRecord) =>
  isLab(report) ? report.EXAM_SUB_CLASS || report.EXAM_CLASS || '' : examTitle(report)

/** Servers write "null" where there is no address. */
export const usableAddress = (address?: string | null) => (address && !isDataBlank(address) ? address : '')

export const hospitalName = (id?: Code) => (id ? (knownHospital(id)?.HOSPITAL_NAME ?? '') : '')
