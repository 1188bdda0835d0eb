import { isCode, isOn } from '@/common/flags'
import { exact } from '@/common/money'
import type { Code } from '@/common/records'
import { textsOf } from '@/common/text'
import { type ConsultPrices, priceFor } from '@/modules/business/consultation/consult_price'
import type { ConsultDoctor, ConsultKind } from '../DoctorConsultationService'

/** For everybody, for patients whom the doctor knows, paused, at other times. */
export const [OPEN, KNOWN, PAUSED, LATER] = [1, 5, 2, 3]

export interface Offer {
  state?: Code
  /** What it costs, or why it cannot be had. */
  text: string
  /** What everybody else pays. */
  original?: string
  isFull: boolean
  /** It can be ordered. */
  isOpen: boolean
}

export const pricesOf = (doctor: ConsultDoctor, kind: ConsultKind): ConsultPrices => ({
  free: isCode(doctor[`${kind}IsFree`], 1),
  beforeConsultAmount: doctor[`${kind}Price`],
  afterConsultAmount: doctor[`${kind}PreferentialPrice`],
})

/** What one way to ask a doctor costs a patient; `isKnown`: one who comes again. */
export function offerOf(doctor: ConsultDoctor, kind: ConsultKind, isKnown: boolean): Offer {
  const text = textsOf('doctor_info')
  const state = doctor[`${kind}State`]
  const isFull = isOn(doctor[`${kind}IsFull`])
  const closed = (reason: string) => ({ state, text: reason, isFull, isOpen: false })
  if (isCode(state, PAUSED)) return closed(text('pauseConsult', '暂停咨询'))
  if (!isCode(state, OPEN, KNOWN)) {
    const isSomeday = kind !== 'im' && isCode(state, LATER, 4)
    return closed(isSomeday ? text('notOnSchedule', '暂未开诊') : text('notOpen', '暂未开通'))
  }

  const prices = pricesOf(doctor, kind)
  const payAmount = priceFor({ ...prices, isRegular: isKnown })
  const own = exact(prices.afterConsultAmount)
  const hours = kind === 'im' ? Number(doctor.imAutoFinishTime) / 3600 : 0
  const cost = hours > 0 ? `${payAmount}元(${hours}小时)` : payAmount + text('unit1', '元/次')
  const regular = exact(prices.beforeConsultAmount)
  const hasOriginal = isKnown && own && regular && !regular.eq(0) && !regular.eq(own)
  return {
    state,
    text: isFull ? text('ifFull', '已约满') : payAmount === 0 ? text('freeConsult', '免费义诊') : cost,
    original: hasOriginal
      ? `${text('oriPrice', '原价：')}${prices.beforeConsultAmount}` + text('unit2', '元')
      : undefined,
    isFull,
    isOpen: !isFull,
  }
}
