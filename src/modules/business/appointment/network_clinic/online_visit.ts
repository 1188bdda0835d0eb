import { isCode } from '@/common/flags'
import type { ProgressStep } from '@/common/ProgressSteps.vue'
import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'
import { textsOf, withLines } from '@/common/text'
import type { ListedRecord } from '../AppointmentRegistListService'

/** The screen of a visit by video, and that of medicine or examinations from afar. */
export type OnlineState = 'video_interrogation' | 'purchase_medince'
export const onlineStateIn = (state?: string): OnlineState | undefined =>
  state === 'video_interrogation' || state === 'purchase_medince' ? state : undefined

/** A visit in a doctor's network clinic. */
export interface OnlineClinicRecord extends ListedRecord {
  /** "0" by video, "1" medicine or examinations. */
  ONLINE_BUSINESS_TYPE?: Code
  /** How it stands, in lists. */
  ONLINE_BUSINESS_STATUS?: Code
  /** The same in the record itself, and its text. */
  BUSINESS_STATUS?: Code
  BUSINESS_STATUS_DESC?: string
  SUGGEST_FLAG?: Code | boolean
  COMMENT_FLAG?: Code | boolean
  CONTACT_DOCTOR_FLAG?: Code | boolean
  DOCTOR_PHOTO?: string
}

export interface OnlineClinicDetail extends OnlineClinicRecord {
  HOSPIAL_PHOTO?: string
  DOCTOR_SEX?: Code
  CLINIC_TYPE?: string
  CLINIC_LABEL?: string
  APPLY_TIME?: string
  TIPS_MESSAGE?: string
  PROMPT_MESSAGE?: string
  DOCTOR_REMINDER?: string
  /** What the patient wrote, as `sentText` made it. */
  CONDITION_DESCRIPTION?: string
  DRUG_LIST?: string
  DRUG_LIST_PICTURE?: string[] | string | null
  EXAM_TEST_ITEMS?: string
  EXAM_TEST_ITEMS_PICTURE?: string[] | string | null
  DRUG_DELIVERY_INFO?: { NAME?: string; PHONE?: string; ADDRESS?: string } | null
  COMMENT_BUTTON_NAME?: string
  CANCEL_FLAG?: Code | boolean
  /** 0: given up as an appointment, else as a registration. */
  CANCEL_ACTION?: Code
  VIEW_CHAT_LOG_FLAG?: Code | boolean
  SERVICE_TYPE?: Code
  /** The doctor has not been told of the application. */
  NEED_SEND_IM?: Code | boolean
  scUserId?: string
  doctorYxUser?: string
  doctorPhoto?: string
}

/** What those who ask for ratings learn of a visit: not the pictures that the patient sent to the doctor. */
export const ratedVisit = <V extends OnlineClinicRecord>(visit: V) => ({
  ...visit,
  DOCTOR_PIC_PATH: visit.DOCTOR_PHOTO,
  DRUG_LIST_PICTURE: '',
  EXAM_TEST_ITEMS_PICTURE: '',
})

export const stateOfVisit = ({ ONLINE_BUSINESS_TYPE }: OnlineClinicRecord): OnlineState =>
  isCode(ONLINE_BUSINESS_TYPE, 0) ? 'video_interrogation' : 'purchase_medince'

/** Its steps, and the number of the current one: one more than there are when all is done. */
export function progressOf(state: OnlineState, status?: Code): { steps: ProgressStep[]; now: number } {
  // -2 failed, -1 not paid yet, 0 to be applied for, 1 and 7 with the doctor, 2 done, 3 timed out, 4 and 5 given up.
  const text = textsOf(state)
  const registration = { name: text('stepRegist', '网络挂号') }
  if (state === 'video_interrogation') {
    const last = isCode(status, 3)
      ? { name: text('stepExpired', '超时未处理'), isFailed: true }
      : isCode(status, 5)
        ? { name: text('stepCancelled', '取消问诊'), isFailed: true }
        : { name: text('stepDone', '问诊完成') }
    const now = status === undefined || isCode(status, -1, -2) ? 1 : isCode(status, 1) ? 2 : 4
    return { steps: [registration, { name: text('stepWaiting', '等待接诊') }, last], now }
  }
  const isFailed = isCode(status, 3)
  const last = isFailed ? text('stepExpired', '超时未响应') : text('stepDone', '订单完成')
  const steps = [
    registration,
    { name: text('stepApply', '申请填单') },
    { name: text('stepDoctor', '医生响应'), isFailed },
    { name: last, isFailed },
  ]
  const now = status === undefined ? 1 : isCode(status, 1, 7) ? 3 : isCode(status, 2, 3) ? 5 : 2
  return { steps, now }
}

export const kindName = (visit: OnlineClinicRecord) =>
  stateOfVisit(visit) === 'video_interrogation'
    ? textsOf('video_interrogation')('title', '视频问诊')
    : textsOf('purchase_medince')('title', '购药开单')
/** Most servers say it themselves. */
export function statusName(visit: OnlineClinicDetail) {
  const { ONLINE_BUSINESS_STATUS, BUSINESS_STATUS: status = ONLINE_BUSINESS_STATUS } = visit
  const said = visit.STATUS_DESC || visit.BUSINESS_STATUS_DESC
  if (said) return said
  const state = stateOfVisit(visit)
  const text = textsOf(state)
  if (isCode(status, -2)) return text('failed', '挂号失败')
  if (state === 'purchase_medince' && isCode(status, 4)) return text('unused', '订单未使用')
  const { steps, now } = progressOf(state, status)
  return steps[isCode(status, -1) ? 0 : Math.min(now, steps.length) - 1].name
}

const isAppointment = ({ TYPE }: OnlineClinicRecord) => isCode(TYPE, 0)
const bookingCode = (record: OnlineClinicRecord) =>
  isAppointment(record) ? record.APPOINT_TYPE : record.REGIST_TYPE
const isLost = (record: OnlineClinicRecord) => isCode(bookingCode(record), 2, isAppointment(record) ? 4 : 5)

/** The colour of a visit's status: red where it came to nothing, grey once it is over. */
export function visitTone(record: OnlineClinicDetail): Tone {
  const { BUSINESS_STATUS, ONLINE_BUSINESS_STATUS: status = BUSINESS_STATUS } = record
  const isBooked = isCode(bookingCode(record), 1)
  if (isLost(record) || (isBooked && isCode(status, -2, ...(isAppointment(record) ? [6] : []))))
    return 'danger'
  // Given up, or nobody answered in time.
  if (isCode(status, 3, 4, 5)) return 'plain'
  return isCode(status, -1, 0, 1, 7) ? 'warning' : 'success'
}

/** A text as it is sent: `<br>` for each line end, `&nbsp;` for each gap. */
export const sentText = (text: string) => text.trim().replace(/\r?\n/g, '<br>').replace(/\s/g, '&nbsp;')
/** The text behind what was sent so; other markup in it was written by the patient and shows as words. */
export const writtenText = (text?: string | null) => withLines(text ?? '').replace(/&nbsp;/g, ' ')
