import { isCode } from '@/common/flags'
import { mask } from '@/common/mask'
import type { Code, CustomPatient } from '@/common/records'
import { parsed, textsOf } from '@/common/text'
import type { ReportRecord } from './reports'
import { BY_CARD, BY_ID, BY_INPATIENT_NUMBER, BY_PHONE, type ReportOffer } from './report_tips'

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

interface PatientNumber {
  NUMBER_NO?: string
  NUMBER_NAME?: string
  PATIENT_ID?: string
  IS_SELECTED?: Code
}
/** A kind of report that the hospital has; `STATUS` 1: it can be looked up. */
export interface ReportItem {
  REPORT_ITEM_NAME?: string
  STATUS?: Code
}

export const reportsIn = (reply: HospitalReports | null) =>
  parsed<{ rows?: ReportRecord[] }>(reply?.REPORT_INFO)?.rows ?? []
export const numbersIn = (reply: HospitalReports | null) => parsed<PatientNumber[]>(reply?.NUMBER_INFO) ?? []
export const itemsIn = (reply: HospitalReports | null) =>
  parsed<ReportItem[]>(parsed<{ REPORT_PROJECT?: string }>(reply?.REPORT_PROJECT)?.REPORT_PROJECT) ?? []

/** By which number the reports were found, as it may be shown. */
export function numberShown({ QUERY_TYPE }: HospitalReports, selected: string, patient: CustomPatient) {
  const text = textsOf('index_hosp')
  if (isCode(QUERY_TYPE, ...BY_CARD)) return { label: text('cardNum', '就诊卡号：'), number: selected }
  if (isCode(QUERY_TYPE, BY_ID))
    return { label: text('idNum', '身份证：'), number: mask(patient.ID_NO, { stars: 8 }) }
  if (isCode(QUERY_TYPE, BY_PHONE))
    return { label: text('phoneNum', '手机号：'), number: mask(patient.PHONE, { stars: 8 }) }
  if (isCode(QUERY_TYPE, BY_INPATIENT_NUMBER))
    return { label: text('hospitalNum', '住院号：'), number: selected }
  return { label: text('cantSupportReport', '暂不支持住院报告单查询'), number: '' }
}

/** Enough names to know what it is about; the page behind has all. */
const LONGEST_NOTICE = 5

/** What the hospital does not let be looked up; empty when it lets everything. */
export function notOpened(reply: HospitalReports, isInpatient: boolean) {
  const items = itemsIn(reply)
  if (items.length) {
    let names = ''
    for (const { REPORT_ITEM_NAME = '', STATUS } of items)
      if (isCode(STATUS, 0) && names.length < LONGEST_NOTICE) names += (names && '、') + REPORT_ITEM_NAME
    return names
  }
  const text = textsOf('index_hosp')
  const noExams = isCode(reply.EXAM_STATUS, 0)
  const noTests = isCode(reply.LAB_STATUS, 0)
  if (noExams && noTests)
    return isInpatient
      ? text('notOpenHosReport', '暂未开通住院检查检验单功能')
      : text('notOpenReport', '暂未开通门诊检查检验单功能')
  if (noExams)
    return isInpatient
      ? text('notOpenHospitalReport', '暂未开通住院检查单功能')
      : text('notOpenClinicReport', '暂未开通门诊检查单功能')
  if (noTests)
    return isInpatient
      ? text('notOpenHosTestReport', '暂未开通住院检验单功能')
      : text('notOpenTestReport', '暂未开通门诊检验单功能')
  return ''
}

/** The notice, and its end that stands apart. */
export function noticeParts(reply: HospitalReports | null): [string, string] {
  const { MESSAGE = '', CLICK_MESSAGE } = reply ?? {}
  if (!MESSAGE || !CLICK_MESSAGE) return [MESSAGE ?? '', '']
  return [MESSAGE.slice(0, Math.max(0, MESSAGE.lastIndexOf(CLICK_MESSAGE))), CLICK_MESSAGE]
}
