import type { Code } from '@/common/records'
import type { ReportOffer } from './report_tips'

/** How reports of one hospital are asked for. */
export interface HospitalReportsQuery {
  /** 0 clinic, 1 inpatient. */
  REPORT_SOURCE: 0 | 1
  USER_VS_ID?: string
  /** The number that the hospital wants. */
  KEY_NO: string
  IS_REQUEST_T: 0 | 1
  IS_AGREE_HV_QUERY: Code
  CLINIC_NUM?: string
  INHOSPITAL_NUM?: string
}

/** What the hospital answers; lists and records come as JSON text. */
export interface HospitalReports extends ReportOffer {
  /** 1: the daily query can be offered, and is on. */
  IS_AGREE_XIAOLAN_SHOW?: Code
  IS_AGREE_HV_QUERY?: Code
  /** 1: it can be switched; else `MESSAGE` says why not. */
  IS_CHECK_PASS?: Code
  JOB_SYN_COUNT?: Code
  LAST_SEND_TIME?: string
  MESSAGE?: string
  /** The end of `MESSAGE`, shown apart. */
  CLICK_MESSAGE?: string
  NUMBER_INFO?: string
  REPORT_INFO?: string
  REPORT_PROJECT?: string
}
