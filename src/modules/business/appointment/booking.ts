import { isCode } from '@/common/flags'
import { exact } from '@/common/money'
import type { Code, DeptRecord } from '@/common/records'
import { listIn } from '@/common/text'
import type { FoundSlot } from '../appoint/found_slot'
import type { RecordRef } from './booked_record'

export interface DoctorRecord extends DeptRecord {
  HOSPITAL_NAME?: string
  DOCTOR_CODE?: string
  DOCTOR_NAME?: string
  DOCTOR_TITLE?: string
  DOCTOR_SEX?: Code
  DOCTOR_DESC?: string | null
  DOCTOR_PIC_PATH?: string
  DOCTOR_CLINIC_TYPE?: string
  /** From 0 to 5. */
  DOCTOR_SCORE?: Code
  /** How many people follow the doctor. */
  CARE_COUNT?: Code
  /** What is to be known before the doctor's page opens. */
  DOCTOR_TIP?: string
  /** When the record was made: the day of the booking. */
  SERVER_TIME?: string
  /** Terms, for an appointment, for today and for a visit by video. */
  APPOINT_NOTIFICATION?: string
  REGISTER_NOTIFICATION?: string
  NETWORK_REGIST_NOTIFICATION?: string
  /** Absent: no VIP booking. */
  VIP_FEE?: Code
  VIP_APPOINT_TERM?: string
  LOC_INFO?: string
  /** Absent or null: the doctor page loads the doctor itself. */
  DOCTOR_SCHEDULE_LIST?: ScheduleRecord[] | null
  /** Those of the kind that the patient filtered by; absent: all. */
  DOCTOR_SCHEDULE_LIST_SHOW?: ScheduleRecord[]
  /** There are numbers for patients whom another hospital sends. */
  DOCTOR_SPECIAL_CLINIC?: boolean
  /** "doctor_patient_relation": the doctor page goes back to the home tab. */
  ROOT_NAME?: string
  /** Of a grabbed slot. */
  RUSH_ID?: string
}

/** A part of a day at which a doctor sees patients. */
export interface ScheduleRecord {
  /** "YYYY/MM/DD" */
  CLINIC_DATE?: string
  /** "上午", "白天", "全天", "昼夜" or "下午". */
  CLINIC_DURATION?: string
  /** "1" bookable, "2" off duty, "3" not yet bookable, "4" stopped, else full. */
  ISTIME?: Code
  /** Why it cannot be booked. */
  TIPS_MSG?: string
  /** "0" appointment for a later day, "1" same-day registration. */
  BUSSINESS_TYPE?: Code
  HIS_SCHEDULE_ID?: string
  IS_ONLINE_SCHEDULE?: Code
  CLINIC_TYPE?: string
  CLINIC_LABEL?: string
  CLINIC_POSITION?: string
  HOSPITAL_AREA?: string
  /** Numbers that are left. */
  APPOINT_COUNT?: Code
  REG_COUNT?: Code
  SPECIAL_APPT_COUNT?: Code
  SPECIAL_REG_COUNT?: Code
  SUM_FEE?: Code
  REG_FEE?: Code
  DIAG_FEE?: Code
  PHARMACY_FEE?: Code
  FEE_DETAIL?: string
  IS_SHOW_FEE_DETAIL?: Code
}

export interface FeeLine {
  feedesc: string
  fee: Code
}

/** One time to come, with the numbers that are left for it. */
export interface ClinicSourceRow {
  /** One or several, joined by ",". */
  HID?: Code
  HB_TIME?: string
  HB_NO?: string
  HB_TYPE?: string
  REGISTERED_FEE?: Code
  REMAIN_COUNT?: Code
  /** Also as a text that holds the list. */
  EXPENSE_DETAIL?: FeeLine[] | string | null
  DIAG_FEE?: Code
  PHARMACY_FEE?: Code
}

/** What is left of a schedule. */
export interface ClinicDetail {
  rows?: ClinicSourceRow[]
  /** For a card that has to be made. */
  ARCHIVE_FEE?: Code
  /** No card is asked for. */
  isHidden?: boolean
  /** "1": an appointment is paid when it is booked. */
  APPOINT_PAY_WAY?: Code
  /** Same-day registration: the patient chooses when to come. */
  timePeriodShow?: boolean
  /** "0" in a refusal: full. */
  ISTIME?: Code
}

/** A patient whom another hospital sends. */
interface Referral {
  REFERRAL_REG_ID?: string
  /** The level of the hospital that was chosen. */
  REFERRAL_DIRECTION?: string
  /** The hospital to go back to when nothing is booked. */
  HOSPITAL_ID_HISTORY?: string
}

/** A visit that doctors arranged among themselves. */
export interface Consultation {
  consultationFlag: 'MDT' | 'ORDINARY' | 'RPP'
  /** The number that was agreed on. */
  hid?: string
  reservationId?: Code
  consultPatientKeyId?: Code
  /** Of an unpaid booking that is paid now. */
  REG_ID?: string
  /** The patient whom it is about. */
  USER_VS_ID?: string
}

/** A booking in progress: each screen hands on what it got, with what was chosen there. */
export interface DeptChoice {
  SELECT_DEPTGROUPDATA: DeptRecord
  /** Absent: an ordinary booking. */
  referral?: Referral
  /** The day of the visit, "YYYY/MM/DD", when it was chosen first. */
  selDateStr?: string
}
export interface DoctorChoice extends DeptChoice {
  doctorInfo: DoctorRecord
}
export interface SlotChoice extends DoctorChoice {
  selSchedule: ScheduleRecord
  CLINIC_DETAIL: ClinicDetail
  /** The time that the patient chose, where there was a choice. */
  CLINIC_SOURCE?: ClinicSourceRow
  consultation?: Consultation
}

/** What a page that confirms a booking keeps with its entry of the history. */
export interface Confirming extends SlotChoice {
  /** Number of the visit card that the patient has chosen elsewhere. */
  CARD_NO?: string
  /** What came of it: nobody books twice by coming back. */
  RECORD?: RecordRef
  /** In place of all the rest: a number that the server found for the patient. */
  found?: FoundSlot
  /** How many screens back leads. */
  steps?: number
}

export const isNetworkDept = ({ IS_ONLINE }: DeptRecord) => isCode(IS_ONLINE, 1)
export const isSameDay = ({ BUSSINESS_TYPE }: ScheduleRecord) => isCode(BUSSINESS_TYPE, 1)
/** `IS_REFERRAL`, as the servers want it with every question. */
export const referralFlag = ({ referral }: Pick<DeptChoice, 'referral'>) => (referral ? 2 : 0)

type ScheduleState = 'bookable' | 'over' | 'early' | 'stopped' | 'full'
const scheduleStates: Partial<Record<string, ScheduleState>> = {
  1: 'bookable',
  2: 'over',
  3: 'early',
  4: 'stopped',
}
export const scheduleState = ({ ISTIME }: ScheduleRecord): ScheduleState =>
  scheduleStates[String(ISTIME)] ?? 'full'

/** The departments that the doctors of a joint one belong to: names by code. */
export function realDepartments({ HAS_REAL_DEPT, realDeptList }: DeptRecord): Record<string, string> {
  const list =
    isCode(HAS_REAL_DEPT, 1) && listIn<{ realDeptCode: string; realDeptName: string }>(realDeptList)
  return Object.fromEntries(
    (list || []).map(({ realDeptCode, realDeptName }) => [realDeptCode, realDeptName]).reverse(),
  )
}

/** What is booked: the time that was chosen, else the first. Some doctors give no numbers. */
export function slotOf({ CLINIC_SOURCE, CLINIC_DETAIL, selSchedule, consultation }: SlotChoice) {
  const whole: ClinicSourceRow = { HID: '', HB_TIME: selSchedule.CLINIC_DURATION }
  const rows = CLINIC_DETAIL.rows ?? []
  const hid = consultation?.hid
  if (!hid) return CLINIC_SOURCE ?? rows[0] ?? whole
  const agreed =
    rows.find(({ HID }) =>
      String(HID ?? '')
        .split(',')
        .includes(String(hid)),
    ) ?? whole
  return { ...agreed, HID: hid }
}

/** Yuan, before a card or a case-book is added: the slot's own fees hold before those of its schedule. */
export function feesOf(booking: SlotChoice) {
  const [slot, schedule] = [slotOf(booking), booking.selSchedule]
  const either = (own?: Code, general?: Code) => (exact(own)?.eq(0) === false ? own : general)
  const SUM_FEE = either(slot.REGISTERED_FEE, schedule.SUM_FEE) ?? ''
  const DIAG_FEE = either(slot.DIAG_FEE, schedule.DIAG_FEE) ?? ''
  const PHARMACY_FEE = either(slot.PHARMACY_FEE, schedule.PHARMACY_FEE) ?? ''
  const rest = exact(SUM_FEE)
    ?.minus(exact(DIAG_FEE) ?? 0)
    .minus(exact(PHARMACY_FEE) ?? 0)
  return { SUM_FEE, REG_FEE: rest?.toFixed(2) ?? '', DIAG_FEE, PHARMACY_FEE }
}

/** What the fee consists of, but for what everybody pays: that has a line of its own on the page. */
export function feeLinesOf(booking: SlotChoice): FeeLine[] {
  const { EXPENSE_DETAIL } = slotOf(booking)
  const all = listIn<FeeLine>(EXPENSE_DETAIL) ?? []
  const lines = all[0]?.feedesc === '挂号费' ? all.slice(1) : all
  // A text that begins with the card's fee means that everybody pays it.
  const isShared = typeof EXPENSE_DETAIL === 'string' && lines === all
  return lines[0]?.feedesc === '建档费' && !isShared ? lines.slice(1) : lines
}

declare module '@/screen_framework/states' {
  interface Opened {
    doctor_info: DoctorChoice & {
      /** 1 consultation, 2 network clinic, else the schedule. */
      activeTab?: number
      /** Days, "YYYY/MM/DD": the page opens on the first week that has one. */
      selectDate?: string[]
      /** Followed for the current patient, by whoever scanned the doctor's code. */
      isFollowed?: boolean
      /** What a guest tapped before the login. */
      wish?: 'follow'
      /** Told of each change how many more follow the doctor: 1 or -1. */
      onCare?: (change: number) => void
    }
    doctor_action: Pick<DoctorChoice, 'doctorInfo'>
    appointment_register: SlotChoice
    appoint_confirm: Confirming
    regist_confirm: Confirming
  }
}
