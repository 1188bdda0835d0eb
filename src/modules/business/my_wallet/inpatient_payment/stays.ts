import { isCode } from '@/common/flags'
import { type Amount, exact } from '@/common/money'
import type { Code } from '@/common/records'
import { parsed } from '@/common/text'

/** Which inpatient pages a hospital offers. */
export interface InpatientPermission {
  /** "1": the fees of the present stay. */
  INHOSPITAL_PERMISSION?: Code
  /** 1: they are found by the inpatient number. */
  INHOSPITA_QUERYTYPE?: Code
  /** 1: no input screen comes first. */
  SHOW_INPUT_VIEW?: Code
  /** "1": deposits. */
  PRECHARGE_PERMISSION?: Code
  /** 1: a deposit needs the inpatient number. */
  PRECHARGE_QUERYTYPE?: Code
  PREFEE_PERMISSION_TIP?: string
  BOTTOM_TIP?: string
  HOSPITAL_TIP?: string
  /** Given: earlier stays. */
  INHOSPITALHISTORY_PERMISSION?: unknown
  /** To begin with in the form for the inpatient number, and what stands above it. */
  INP_NO?: string
  TOP_TIP?: string
}

/** What one day in hospital has cost; it finds the items of that day. */
export interface FeeDay {
  VISIT_ID?: string
  BILLING_DATE_TIME?: string
  PATIENT_ID?: string
  INP_NO?: string
  HOSPITAL_ID?: string
  SHOULD_PAY_FEE?: Amount
  REAL_PAY_FEE?: Amount
}

export interface FeeItem {
  ITEM_CLASS?: string | null
  ITEM_NAME?: string
  AMOUNT?: Amount
  UNITS?: string
  SHOULD_PAY_FEE?: Amount
}

export interface Stay {
  INP_NO?: string
  PATIENT_NAME?: string
  HOSPITAL_ID?: string
  DEPT_NAME?: string
  BED_NO?: string
  ADMISSION_DATE?: string
  DISCHARGE_DATE?: string
  TOTAL_COSTS?: Amount
  PREPAYMENTS?: Amount
  BALANCE?: Amount
  RESULT_TIP?: string
  /** The inpatient number can be changed. */
  SHOW_INP?: unknown
  /** Details of the patient are missing. */
  SHOW_PERSION?: unknown
  /** The days of a stay that goes on. */
  ARRAYINFO?: FeeDay[]
  /** The items of one that is over, as JSON text. */
  DETAIL_DATA?: string | FeeItem[] | null
  /** By which it is deleted. */
  C_INPM_ID?: string
}

/** What the hospital says of a patient's present stay. */
export interface StayReply {
  /** How many were found. */
  TOTAL?: Code
  /** As JSON text. */
  INFO?: string | null
  /** "QUERYING": the hospital's own system is still being asked. */
  QUERY_PROGRESS?: string
  /** What to say then, and when nothing was found. */
  KIND_TIP?: string
  RESULT_TIP?: string
  /** 1: the inpatient number has to be known. */
  SHOW_INP_INPUT?: Code
  IS_SHOW_BALANCE?: Code
  /** 0 and 1: a deposit wants the inpatient number. */
  SHOW_INPUT_VIEW?: Code
  PRECHARGE_QUERYTYPE?: Code
  /** The inpatient number that the hospital has on record for deposits. */
  PRE_INP_NO?: string
  INP_NO?: string
  TOP_TIP?: string
}

export const isFound = ({ TOTAL }: Pick<StayReply, 'TOTAL'>) => Number(TOTAL) > 0
export const stayIn = ({ INFO }: StayReply) => parsed<Stay>(INFO)
/** The hospital has not answered yet. */
export const isAsking = (reply: StayReply) => !isFound(reply) && isCode(reply.QUERY_PROGRESS, 'QUERYING')

export const itemsOf = ({ DETAIL_DATA }: Stay) => parsed<FeeItem[]>(DETAIL_DATA) ?? []
export const sumOfItems = (items: FeeItem[]) =>
  items.reduce((sum, { SHOULD_PAY_FEE }) => sum.plus(exact(SHOULD_PAY_FEE) ?? 0), exact(0)!).toString()
/** Stays inside the rows of a server, which hold lists as texts. */
export const staysIn = (rows?: { PAYMENT_INFO?: string | null }[] | null) =>
  (rows ?? []).flatMap(({ PAYMENT_INFO }) => parsed<Stay[]>(PAYMENT_INFO) ?? [])
