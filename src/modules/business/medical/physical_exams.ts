import type { Code } from '@/common/records'
import type { LabLine } from '../report_multiple/lab_lines'

/** A department that the doctor of the examination recommends. */
export interface RecommendedDept {
  /** "1": to be booked, "2": to be registered with. */
  SKIP_TYPE?: Code
  SKIP_DEPT_CODE?: string
  SKIP_DEPT_NAME?: string
  HOSPITAL_ID?: Code
}

/** What one department has found. */
interface ExamSection {
  SECTION_NAME?: string
  RESULT?: string
  LINES?: LabLine[]
}

export interface PhysicalExam {
  /** The record's id in the cloud. */
  C_ID?: Code
  EXAM_REPORT_ID?: string
  HOSPITAL_ID?: Code
  PATIENT_NAME?: string
  SEX?: Code
  EXAM_DATE?: string
  EXAM_NAME?: string
  /** The conclusion of the doctor in charge. */
  STATEMENT?: string
  SECTIONS?: ExamSection[]
  DEPTS?: RecommendedDept[]
}
