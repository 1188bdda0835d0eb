import { mask } from '@/common/mask'
import type { Code } from '@/common/records'
import { type Mark, markAs, type ResultLine } from '../report_multiple/lab_lines'

export interface PersonalInformation {
  NAME?: string
  ID_NO?: string
  PHONE?: string
  /** 2 female. */
  PATIENT_SEX?: Code
  BIRTH_DATE?: string
  IMAGE_PATH?: string
  SHEN_FEN?: string
  RESIDENCE?: string
}

export type HealthInformation = Partial<
  Record<'DIS_NAMES' | 'FW' | 'IS_OPS' | 'IS_BLOOD' | 'EXPOSED_DES' | 'ALLERGY_DES', string | null>
>

export interface Visit {
  ORGANIZATION_CODE?: string
  /** "1": a stay. */
  IS_IN_HOSPITAL?: Code
  /** The visit's number there. */
  NUMBER?: string
  ORGANIZATION_NAME?: string
  DEPT_NAME?: string
  DIAGNOSIS?: string
  VISIT_DATE?: string
  LEAVE_DATE?: string
}
export interface Treatments {
  DIAG_CLINIC?: Visit[] | null
  DIAG_HOSPITAL?: Visit[] | null
}

export interface ArchiveReport {
  REPORT_NO?: string
  REPORT_NAME?: string
  TEST_DATE?: string
  /** "0" a lab test, else an examination. */
  IS_EXAMINATION?: Code
  NUMBER?: string
  IS_IN_HOSPITAL?: Code
  ORGANIZATION_CODE?: string
}
export interface Advice {
  ADVICE_NAME?: string
  USAGE?: string
  START_DATE?: string
  DOCTOR_NAME?: string
}
export interface VisitDetail {
  DETAIL_CHECK_LIST?: ArchiveReport[] | null
  DETAIL_ADVICE_LIST?: Advice[] | null
  /** How many prescriptions there are. */
  RECIPENUM?: Code
  DOCTOR_NAME?: string
  COMPLAINT?: string
}

export interface ArchivePrescription {
  PRESCRIPTION_NO?: string
  PRESCRIPTION_DATE?: string
  DOCTOR_NAME?: string
  DRUGS?: { DRUG_NAME?: string; SPEC?: string; AMOUNT?: Code; UNITS?: string; USAGE?: string }[]
}

/** A result; "1" stands for normal, another flag for the opposite. */
export interface ArchiveLine {
  IS_EXAMINATION?: Code
  /** Of a lab test. */
  TEST_RESULTS_EXCEPTION_ID?: Code | null
  ITEM_NAME?: string
  RESULT?: string
  UNITS?: string
  NORMAL_RANGE?: string
  /** Of an examination. */
  ABNORMAL_ID?: Code | null
  FINDINGS?: string
  CONCLUSION?: string
}

export const isLabTest = ({ IS_EXAMINATION }: { IS_EXAMINATION?: Code }) => String(IS_EXAMINATION) === '0'

/** Some lines don't say of which kind they are. */
const flagOf = ({ IS_EXAMINATION, TEST_RESULTS_EXCEPTION_ID, ABNORMAL_ID }: ArchiveLine) =>
  String(
    (isLabTest({ IS_EXAMINATION })
      ? TEST_RESULTS_EXCEPTION_ID
      : (ABNORMAL_ID ?? TEST_RESULTS_EXCEPTION_ID)) ?? '',
  )
/** A line without a flag has none: nobody has judged it. */
export function markOf(line: ArchiveLine): Mark | undefined {
  const flag = flagOf(line)
  return flag ? markAs(flag === '1' ? 'normal' : 'abnormal') : undefined
}

/** As a lab report shows it. */
export function resultLineOf(line: ArchiveLine): ResultLine {
  const { ITEM_NAME, RESULT, UNITS, NORMAL_RANGE } = line
  const mark = markOf(line)
  return {
    ...{ REPORT_ITEM_NAME: ITEM_NAME, RESULT, UNITS, NORMAL_RANGE, mark },
    isOpen: mark?.tone !== 'normal',
  }
}

/** A number as an archive shows it: of a short one nothing is left. */
export function hidden(number?: string) {
  const masked = mask(number)
  return masked && masked === number?.trim() ? '*'.repeat(masked.length) : masked
}
