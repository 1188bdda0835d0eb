import { isCode } from '@/common/flags'
import { exact, money } from '@/common/money'
import type { Code } from '@/common/records'
import type { Tone } from '@/common/status'
import { textsOf } from '@/common/text'
import type { Opened } from '@/screen_framework/states'
import { addressesIn } from './doctor_post'
import { ORDER } from './order_states'

/** By text, by phone, by video. */
export const [TEXT, PHONE, VIDEO] = [1, 2, 3] as const

/** State of a payment that is being processed. */
const PAYING = 6

/** What the patient says of the doctor. */
export interface ConsultEvaluation {
  ITEM_SCORES?: RatedConsultItem[] | null
  SUGGEST_VALUE?: string | null
}
export interface RatedConsultItem {
  ITEM_NAME?: string
  SCORE_VALUE?: Code | null
}

/** A medicine that the doctor advises. */
interface MedicineAdvice {
  medicineName?: string
  spec?: string
  dosage?: string
  usage?: string
  /** Code of the dosing table. */
  frequency?: string
  days?: Code
}

/** A consultation that was ordered, as the server keeps it. */
export interface ConsultOrder {
  scConsultId: Code
  /** By which it is paid. */
  orderNo?: string
  consultType?: Code
  orderState?: Code
  orderStateDesc?: string
  payState?: Code
  payStateDesc?: string
  free?: boolean
  payAmount?: Code
  payDueDate?: string
  /** Why the doctor has refused, or when they are going to call. */
  remark?: string
  /** Seconds that are left to take it. */
  doctorDueTime?: Code
  orderCreateTime?: string
  hospitalId?: string
  hospitalName?: string
  deptCode?: string
  deptName?: string
  isOnline?: Code
  /** The doctor who was chosen. */
  doctorName?: string
  doctorTitle?: string
  doctorCode?: string
  doctorPhoto?: string
  /** 1: a woman. */
  doctorSex?: Code
  doctorYxUser?: string
  diseaseName?: string
  diseaseDescription?: string
  diseaseHistory?: string
  /** Addresses joined by ",". */
  diseaseImg?: string | null
  patientName?: string
  patientSex?: string
  /** It may read "null". */
  patientAge?: Code | null
  patientPhone?: string
  scUserVsId?: string
  /** 0 until the doctor is rated. */
  evaluationTime?: Code
  satisfyResult?: ConsultEvaluation | null
  smsList?: MedicineAdvice[] | null
  /** 1: another doctor may take it. */
  isShare?: Code
  /** -1: nobody else is asked; 0: nobody else has taken it yet; else who has. */
  shareScDoctorId?: Code
  /** The doctor who serves it. */
  shareDoctorName?: string
  shareDoctorTitle?: string
  shareDoctorCode?: string
  shareDoctorPhoto?: string
  shareDoctorSex?: Code
  /** Of the list alone. */
  doctorScore?: Code | null
  /** 1: the patient may delete it. */
  delFlag?: Code
}

/** What every screen of an order is opened with: it asks for the order itself. */
export interface OrderKey {
  consultOrderID?: Code
}

export const isBeingPaid = ({ orderState, payState }: ConsultOrder) =>
  isCode(orderState, ORDER.UNPAID) && isCode(payState, PAYING)
/** The time for rating has come. */
export const isOver = ({ orderState }: ConsultOrder) => isCode(orderState, ORDER.FINISHED, ORDER.TIME_UP)
export const isRated = ({ evaluationTime }: ConsultOrder) => Number(evaluationTime) > 0
export const isShared = ({ isShare }: ConsultOrder) => isCode(isShare, 1)
/** Another doctor than the chosen one has taken it. */
export const isPassedOn = (order: ConsultOrder) =>
  isShared(order) && !isCode(order.shareScDoctorId ?? '', '', -1, 0)

export const picturesIn = ({ diseaseImg }: ConsultOrder) => addressesIn(diseaseImg)
/** Some orders have a text instead of an age. */
export const ageOf = ({ patientAge }: ConsultOrder) =>
  ['', 'null', 'undefined'].includes(String(patientAge ?? '')) ? '' : String(patientAge)

export function kindName(type: unknown) {
  const text = textsOf('doctor_info')
  if (isCode(type, TEXT)) return text('consultIm', '图文咨询')
  if (isCode(type, PHONE)) return text('consultPhone', '电话咨询')
  return isCode(type, VIDEO) ? text('consultVideo', '视频咨询') : textsOf('consultation')('otherKind', '其他')
}

/** Whether there is something to do, or something went wrong. */
export function toneOf({ orderState }: ConsultOrder): Tone {
  if (isCode(orderState, ORDER.UNPAID, ORDER.WAITING)) return 'warning'
  if (isCode(orderState, ORDER.TAKEN)) return 'success'
  return isCode(orderState, ORDER.REJECTED) ? 'danger' : 'plain'
}

export const isFree = ({ free, payAmount }: Pick<ConsultOrder, 'free' | 'payAmount'>) =>
  !!free || !!exact(payAmount)?.eq(0)
/** What it costs the patient. */
export function costOf(order: Pick<ConsultOrder, 'free' | 'payAmount'>) {
  if (isFree(order)) return textsOf('consultation')('free', '免费咨询')
  const amount = money(order.payAmount, { sign: '' })
  return amount && amount + textsOf('consultation')('yuan', '元')
}

/** The way of an order from the form to the end; `isTaken`: a doctor has said yes. */
export function stepsOf(type: unknown, isTaken = false) {
  if (!isCode(type, TEXT, PHONE, VIDEO)) return []
  const text = textsOf('consultation')
  return [
    text('stepForm', '补充资料'),
    text('stepPay', '支付费用'),
    isTaken ? text('stepTaken', '医生接诊') : text('stepWait', '等待接诊'),
    ...(isCode(type, TEXT) ? [] : [text('stepCall', '医生回拨')]),
    text('stepDone', '咨询完成'),
  ]
}

/** Others are asked to take it, and nobody has yet. */
export const isSearching = (order: ConsultOrder) => isShared(order) && isCode(order.shareScDoctorId, 0)

/** The doctor who serves the order; `isChosen`: the one whom the patient chose, even when another one has taken it. */
export const doctorIn = (order: ConsultOrder, isChosen = false) =>
  !isChosen && isPassedOn(order)
    ? {
        name: order.shareDoctorName,
        title: order.shareDoctorTitle,
        code: order.shareDoctorCode,
        photo: order.shareDoctorPhoto,
        sex: order.shareDoctorSex,
      }
    : {
        name: order.doctorName,
        title: order.doctorTitle,
        code: order.doctorCode,
        photo: order.doctorPhoto,
        sex: order.doctorSex,
      }

/** The talk of a consultation. */
export function talkOf(order: ConsultOrder): Opened['personal_chat'] {
  const { patientName: visitName, diseaseName, diseaseDescription } = order
  const { name: userPetname, photo: userPhoto, sex } = doctorIn(order)
  return {
    receiverInfo: {
      ...{ userPetname, userPhoto, sex, visitName },
      yxUser: order.doctorYxUser,
      userRole: 2,
      scUserVsId: order.scUserVsId,
    },
    consultParam: {
      scMsgType: 5,
      scRecordId: order.scConsultId,
      consultType: order.consultType,
      visitName,
      sex: order.patientSex,
      age: ageOf(order),
      diseaseName,
      diseaseDesc: diseaseDescription,
    },
  }
}
