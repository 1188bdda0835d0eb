import { isCode, isOn } from '@/common/flags'
import { mask } from '@/common/mask'
import type { Code } from '@/common/records'
import { rowsIn } from '@/common/text'

/** Doctors of several fields, or of a hospital and a bigger one. */
export interface ConsultationNoteRecord extends NotePayment {
  /** Empty is "ORDINARY"; any other value than "MDT" is a pathologist's. */
  type?: string | null
  status?: string
  /** Milliseconds. */
  startDate?: number
  /** Who asked first, then who was asked. */
  doctorList?: { doctorDetail?: ConsultedSide }[]
  receiveHospitalName?: string
  patientSex?: string
  patientName?: string
  applyDto?: { reservationId?: Code; startTime?: number; variables?: { needPay?: Code } | null }
  reservationPayment?: { hid?: string } | null
  fileList?: MaterialFile[]
}
/** What a pathologist far away says of a sample. */
interface PathologyNoteRecord extends NotePayment {
  type?: string | null
  /** "00600020" awaited, "00600060" made, "00600080" cancelled. */
  consultationState?: string
  payStatus?: Code
  /** Milliseconds. */
  subTime?: number
}
interface NotePayment {
  consultPatientKeyId?: Code
  deptName?: string
  deptCodeXian?: string
  hospitalIdXian?: string
  HOSPITAL_ID?: string
  /** How the booking behind it stands. */
  appointType?: Code
  payNavigation?: string | null
  /** Of the booking behind it, if there is one. */
  REG_ID?: string
  /** 2 paid, 4 being paid back, 5 paid back. */
  PAY_STATUS?: Code
  HANDLE_MESSAGE?: string
  /** Seconds left to pay. */
  REMAIN_TIME?: Code
  CONSULTATION_FEE_TIPS?: string
  PATIENT_ID?: string
  USER_ID?: string
  MARK_DESC?: string
  MARK_DETAIL?: string
  AMOUNT?: Code
  CARD_NO?: string
  CARD_TYPE?: Code
}
interface ConsultedSide {
  hospitalName?: string
  deptName?: string
  hospitalCodeXian?: string
  deptCodeXian?: string
  doctorCodeXian?: string
}
/** A picture that the doctors get. */
export interface MaterialFile {
  /** "PATIENT": the patient's own. */
  source?: string
  url?: string
  /** "EXAMINATION" and the like. */
  fileType?: string
}
export type NoteRecord = ConsultationNoteRecord & PathologyNoteRecord

/** What the one button of a record does. */
type NoteAction = 'pay' | 'open booking' | 'book' | 'upload' | 'report'
interface NoteState {
  statusText: string
  btn?: string
  action?: NoteAction
  /** Its time to pay runs out. */
  isCounting?: boolean
}

export const isPathology = ({ type }: NoteRecord) => !!type && type !== 'MDT' && type !== 'ORDINARY'
/** Of an ID number the 11 characters from the fourth on are hidden, also of an old one with 15. */
export const maskedId = (number?: string | null) =>
  mask(number, { end: Math.max(0, String(number ?? '').trim().length - 14) })
export const ownFiles = (files?: MaterialFile[]) => (files ?? []).filter(({ source }) => source === 'PATIENT')
/** The doctors who were asked; some records know only those who asked. */
export const consultedSide = ({ doctorList }: NoteRecord) => rowsIn(doctorList)[1]?.doctorDetail

const say = (statusText: string, btn?: string, action?: NoteAction): NoteState => ({
  statusText,
  btn,
  action,
})
const failed = say('支付失败', '重新支付', 'book')
const waiting = { ...say('待支付', '继续支付', 'pay'), isCounting: true }
const unpaid = say('待支付', '确认支付', 'book')
const inBooking = say('待支付', '继续支付', 'open booking')

function unpaidState(record: NoteRecord): NoteState {
  const { appointType, payNavigation, REG_ID, doctorList } = record
  switch (payNavigation) {
    case 'continuePay':
      return isCode(appointType, 7) ? waiting : isCode(appointType, 0) ? inBooking : failed
    case 'immediatePay':
      return needsPayment(record) ? unpaid : say(rowsIn(doctorList).length > 1 ? '待会诊' : '待支付')
    case 'rePay':
      return failed
    case 'cancel':
      return say('已取消')
  }
  if (!REG_ID) return unpaid
  return say(isCode(appointType, 1, 8) ? '已支付' : isCode(appointType, 2) ? '支付失败' : '待支付')
}
function needsPayment({ type, applyDto }: NoteRecord) {
  if (type && type !== 'ORDINARY') return true
  const variables = applyDto?.variables
  if (variables === null) return true
  const needPay = variables?.needPay
  return needPay !== undefined && needPay !== null && !isCode(needPay, 0)
}

function mdtState(record: NoteRecord): NoteState {
  switch (record.status) {
    case 'toBePaid':
      return unpaidState(record)
    case 'applyInitiatePassed':
    case 'scheduled':
    case 'awaiting':
      return say('待会诊', record.fileList?.length ? '完善资料' : '上传资料', 'upload')
    case 'ongoing':
      return say('会诊中')
    case 'finished':
      return say('会诊结束', '会诊报告', 'report')
    case 'cancelled':
      return say('已取消')
    default:
      return say('')
  }
}

function pathologyState({ consultationState, payStatus, appointType, payNavigation }: NoteRecord): NoteState {
  if (consultationState === '00600060') return say('已诊断')
  if (consultationState === '00600080') return say('已取消')
  if (consultationState !== '00600020' || isCode(payStatus, 2)) return say('待诊断')
  if (isCode(appointType, 7)) return waiting
  if (isCode(appointType, 0)) return inBooking
  if (isCode(appointType, 1, 8)) return say('已支付')
  if (isCode(appointType, 2)) return payNavigation === 'rePay' ? failed : say('支付失败')
  return unpaid
}

/** `isOver`: its time to pay has run out since it was loaded. */
export function stateOf(record: NoteRecord, isOver = false): NoteState {
  const { appointType, payNavigation, PAY_STATUS, REMAIN_TIME } = record
  const isSample = record.consultationState !== undefined
  if (isCode(appointType, 4) && (isSample || !payNavigation)) return say('取消失败')
  if (isCode(appointType, 11)) return say('取消中')
  if (isCode(appointType, 3)) return isOn(PAY_STATUS) ? say('已取消') : say('已取消', '重新支付', 'book')
  const state = isSample ? pathologyState(record) : mdtState(record)
  return state.isCounting && (isOver || !(Number(REMAIN_TIME) > 0)) ? failed : state
}

/** What became of the money. */
export function payText({ PAY_STATUS, appointType, HANDLE_MESSAGE }: NoteRecord) {
  if (isCode(PAY_STATUS, 2)) return '已支付'
  if (isCode(PAY_STATUS, 4)) return '退费中'
  if (isCode(PAY_STATUS, 5)) return '已退费'
  return isCode(appointType, 2) && HANDLE_MESSAGE?.includes('超时未付费') ? '超时未支付' : ''
}
