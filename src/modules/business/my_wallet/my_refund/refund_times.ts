import dayjs from 'dayjs'
import { isCode } from '@/common/flags'
import type { Amount } from '@/common/money'
import type { Code } from '@/common/records'

/** One refund by the number of its payment. */
export interface RefundProgressRecord {
  MODEL_CODE?: string
  RETURN_BALANCE?: Amount
  // How far each side is with it.
  ACCOUNT_FLAG?: Code
  TRADE_STATUS?: Code
  PAY_STATUS?: Code
  RETURN_STATUS?: Code
  LEADERSHIP_AUDIT?: Code
  /** When it was asked for, agreed to and sent. */
  CREATE_TIME?: string
  TRADE_TIME?: string
  TRANS_TIME?: string
  ERROR_MESSAGE?: string
  HOSPITAL_ID?: Code
}

const isEarlier = (time?: string, than?: string) => !!time && !!than && dayjs(time).isBefore(dayjs(than))

/** The servers' clocks differ: a refund is never asked for after it was made. */
export function withTimesInOrder(record: RefundProgressRecord): RefundProgressRecord {
  const { ACCOUNT_FLAG, TRADE_STATUS, PAY_STATUS, RETURN_STATUS, LEADERSHIP_AUDIT } = record
  const { TRADE_TIME, TRANS_TIME } = record
  const isTraded = isCode(ACCOUNT_FLAG, 3) || isCode(TRADE_STATUS, 4, 6) || isCode(PAY_STATUS, 5)
  const isSent =
    isCode(ACCOUNT_FLAG, 5) ||
    isCode(RETURN_STATUS, 2) ||
    (isCode(RETURN_STATUS, 0) && isCode(LEADERSHIP_AUDIT, 3))
  let { CREATE_TIME } = record
  if (isTraded && isEarlier(TRADE_TIME, CREATE_TIME)) CREATE_TIME = TRADE_TIME
  if (isSent && isEarlier(TRANS_TIME, TRADE_TIME)) CREATE_TIME = TRANS_TIME
  return { ...record, CREATE_TIME }
}

/** By when a stage should be over: what comes in after 14:00 is dealt with the next noon. 3: the time itself. */
export function getDealingTime(time: string | undefined, kind: 0 | 1 | 2 | 3) {
  if (!time) return undefined
  const since = dayjs(time)
  const at = (day: dayjs.Dayjs, hour: number, minute: number) => day.hour(hour).minute(minute).second(0)
  const due =
    kind === 3
      ? since
      : since.hour() >= 14
        ? at(since.add(1, 'day'), 12, kind === 1 ? 30 : 0)
        : at(since, 18, kind === 0 ? 0 : 30)
  return due.format('YYYY/MM/DD HH:mm:ss')
}
