import dayjs from 'dayjs'
import { dayText } from '@/common/dates'
import { isCode } from '@/common/flags'
import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'
import type { DoctorRecord } from '@/modules/business/appointment/booking'

/** A visit that the hospital finds a day for. */
export interface VipOrderRecord extends DoctorRecord {
  /** Yuan, for the service. */
  AMOUNT?: Amount
  /** The days that were asked for, and the one that was found. */
  REG_DATE_START?: string
  REG_DATE_END?: string
  REG_DATE?: string
  STATUS?: Code
  STATUS_DESC?: string
  PATIENT_NAME?: string
  ID_NO?: string
  PHONE_NUMBER?: string
  USER_ID?: string
  USER_VS_ID?: string
}

const dayOf = (time?: string) => {
  const day = dayjs(time ?? null)
  return day.isValid() ? day.format('YYYY/MM/DD') : (time ?? '')
}

/** What the patient reads of an order. */
export const describeOrder = ({ REG_DATE_START, REG_DATE_END, REG_DATE, ...order }: VipOrderRecord) => ({
  start: dayOf(REG_DATE_START),
  end: dayOf(REG_DATE_END),
  day: dayOf(REG_DATE),
  status: order.STATUS_DESC || '待处理',
  isOver: isCode(order.STATUS, 3, -1),
})

/** The day that was found, else the days that were asked for. */
export function daysOf(order: VipOrderRecord) {
  const { start, end, day } = describeOrder(order)
  if (day || start === end) return dayText(day || start)
  return `${dayText(start)} - ${dayText(end)}`
}
