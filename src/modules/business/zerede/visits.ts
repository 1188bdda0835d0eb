import Booking from '~icons/lucide/calendar-check'
import Bill from '~icons/lucide/receipt-text'
import Report from '~icons/lucide/clipboard-list'
import Stay from '~icons/lucide/bed'
import Online from '~icons/lucide/video'
import Other from '~icons/lucide/file-text'
import type { CacheServiceBus } from '@/app/CacheServiceBus'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import type { RecordCodes } from '../appointment/booked_record'

/** One entry of a patient's history, at whichever hospital. */
export interface VisitTreeRecord extends RecordCodes {
  REG_ID?: string
  PATIENT_ID?: string
  /** The bill, for what was or is to be paid. */
  UNION_ID?: string
  /** "LAB" or the kind of another report. */
  REPORT_FLAG?: string
  HOSPITAL_ID?: string
  HOSPITAL_NAME?: string
  /** "YYYY-MM-DD", perhaps with the time. */
  REG_DATE?: string
  /** The server lets it be deleted. */
  DELETE_ABLE?: boolean
  /** "0" a visit by video, "1" medicine that was asked for online. */
  ONLINE_BUSINESS_TYPE?: Code
  DEPT_NAME?: string
  DOCTOR_NAME?: string
  /** What a report is about. */
  ITEM_NAME?: string
  ACCOUNT_SUM?: Amount
  STATUS_DESC?: string
}

/** Codes of what is neither a booking nor a report. */
const kinds: Partial<Record<string, 'bill' | 'paid' | 'stay' | 'past' | 'deposit' | 'examination'>> = {
  3: 'bill',
  4: 'paid',
  5: 'stay',
  6: 'past',
  7: 'deposit',
  8: 'examination',
}

/** A code of 0 says something, too. */
const isGiven = (code?: Code) => (code ?? '') !== ''
const isOnline = ({ ONLINE_BUSINESS_TYPE }: VisitTreeRecord) => isGiven(ONLINE_BUSINESS_TYPE)

export function kindOf(record: VisitTreeRecord) {
  const { REPORT_FLAG, APPOINT_TYPE, REGIST_TYPE, TYPE } = record
  if (REPORT_FLAG) return 'report'
  if (isOnline(record) || isGiven(APPOINT_TYPE) || isGiven(REGIST_TYPE)) return 'booking'
  return kinds[String(TYPE)] ?? 'other'
}

const looks = {
  booking: [Booking, '门诊'],
  report: [Report, '报告'],
  bill: [Bill, '待缴费'],
  paid: [Bill, '已缴费'],
  stay: [Stay, '住院中'],
  past: [Stay, '住院'],
  deposit: [Stay, '住院预交金'],
  examination: [Report, '体检'],
  other: [Other, '就诊记录'],
} as const

/** The icon and the name of what it is. */
export function lookOf(record: VisitTreeRecord) {
  const [icon, name] = looks[kindOf(record)]
  return isOnline(record) ? { icon: Online, name: '网络门诊' } : { icon, name }
}

/** By which a hospital finds its own records of a patient. */
export interface VisitNumbers {
  PATIENT_CARD_NO: string
  HOSPITAL_CARD_NO: string
  BILL_CARD_NO: string
}
export const noNumbers = (): VisitNumbers => ({
  PATIENT_CARD_NO: '',
  HOSPITAL_CARD_NO: '',
  BILL_CARD_NO: '',
})

const { INPUT_CARD_INFO } = CACHE_CONSTANTS.STORAGE_CACHE
type Kept = Partial<Record<string, Partial<Record<string, VisitNumbers>>>>

/** The numbers that were entered for a patient at a hospital. They stay on the device until the account logs off. */
export function numbersOf(caches: CacheServiceBus, hospitalId: string, userVsId = '') {
  const kept = caches.getStorageCache().get<Kept>(INPUT_CARD_INFO)?.[hospitalId]?.[userVsId]
  return kept && typeof kept === 'object' ? kept : undefined
}
export function keepNumbers(
  caches: CacheServiceBus,
  hospitalId: string,
  userVsId: string | undefined,
  numbers: VisitNumbers,
) {
  if (!userVsId) return
  const storage = caches.getStorageCache()
  const all = storage.get<Kept>(INPUT_CARD_INFO) ?? {}
  const own = { ...all[hospitalId], [userVsId]: { ...numbers } }
  storage.set(INPUT_CARD_INFO, { ...all, [hospitalId]: own })
}

/**
 * The digits with which the server answers: the first three say which numbers the hospital wants (card, stay, invoice),
 * the last three whether it has them.
 */
export const digitsOf = (resultCode?: string) => [...(resultCode ?? '')].slice(0, 7)
