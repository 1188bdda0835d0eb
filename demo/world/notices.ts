/*
 * Works out the pop-up notices of a patient at the moment of asking, from their bills, bookings
 * and reports. Only the IDs of deleted notices are kept. Since an ID is made of the patient and
 * the record, the same matter gets the same ID on every call, and deleteNotice can hide it for
 * later calls of noticesOf.
 */
import dayjs from 'dayjs'
import { store } from '../core/operations'
import type { DemoPatient } from './accounts'
import { billsOf } from './bills'
import { bookings, stateOf } from './bookings'
import { reportsOf } from './reports'
import { serverTime } from './time'

/** A short message that pops up over the home screen; some count down. */
interface Notice {
  MESSAGE_ID: string
  MESSAGE_TYPE: string
  MESSAGE_DESCRIPTION: string
  CREATE_DATE: string
  COUNTDOWN_FLAG: '0' | '1'
  COUNT_DOWN: number
  URL: string
  URL_PARAMETER: string
}

const HALF_HOUR = 1800
const deleted = store(() => new Set<string>())

/**
 * Dated ten minutes before the call, so the date moves along with each request. Fields in more
 * override the defaults, such as the countdown of a bill.
 */
const notice = (
  id: string,
  MESSAGE_TYPE: string,
  MESSAGE_DESCRIPTION: string,
  link: object,
  more: Partial<Notice> = {},
): Notice => ({
  MESSAGE_ID: id,
  MESSAGE_TYPE,
  MESSAGE_DESCRIPTION,
  CREATE_DATE: serverTime(Date.now() - 600_000),
  COUNTDOWN_FLAG: '0',
  COUNT_DOWN: 0,
  URL: '',
  URL_PARAMETER: JSON.stringify(link),
  ...more,
})

/** Reminds a patient of what is theirs: a bill, a visit tomorrow, a report. */
export function noticesOf(person: DemoPatient) {
  const { USER_VS_ID } = person
  // Starts again each half hour, so that there is always something to see.
  const COUNT_DOWN = HALF_HOUR - (Math.floor(Date.now() / 1000) % HALF_HOUR)
  // Must have the same format as the date of a booking, as the two are compared as text.
  const tomorrow = dayjs().add(1, 'day').format('YYYY/MM/DD')
  const due = billsOf(person).find(({ ACCOUNT_FLAG }) => !ACCOUNT_FLAG)
  const visit = bookings.value.find(
    (one) => one.USER_VS_ID === USER_VS_ID && one.date === tomorrow && stateOf(one) === 'booked',
  )
  const report = reportsOf(person).find(({ lines }) => lines)
  // A matter that was not found leaves undefined, which the filter drops along with deleted
  // notices. Deletion is checked only after the picks, so a deleted bill notice does not make room
  // for the next unpaid bill.
  return [
    due &&
      notice(
        `${USER_VS_ID}-${due.REC_MASTER_ID}`,
        '3',
        '您有一笔门诊费用待支付，请在 <span></span> 内完成缴费，逾期需重新开单。',
        { HOSPITAL_ID: due.HOSPITAL_ID, CLINIC_NO: due.SERIAL_NO },
        { COUNTDOWN_FLAG: '1', COUNT_DOWN },
      ),
    visit &&
      notice(
        `${USER_VS_ID}-${visit.REG_ID}`,
        '1',
        `您预约了明天${visit.duration}${visit.DEPT_NAME}的门诊，请提前 30 分钟到院取号。`,
        { HOSPITAL_ID: visit.HOSPITAL_ID, REG_ID: visit.REG_ID },
      ),
    report &&
      notice(
        `${USER_VS_ID}-${report.EXAM_ID}`,
        '4',
        `您的${report.EXAM_SUB_CLASS}检验报告已出具，点击查看。`,
        { HOSPITAL_ID: report.HOSPITAL_ID },
        { URL: 'VUMH.view.report.LabInfo' },
      ),
  ].filter((one): one is Notice => !!one && !deleted.value.has(one.MESSAGE_ID))
}

/**
 * Deleting the same ID twice changes nothing, as the IDs are in a set.
 */
export const deleteNotice = (id: string) => void deleted.value.add(id)
