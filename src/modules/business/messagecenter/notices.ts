import dayjs from 'dayjs'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { parsed, textsOf } from '@/common/text'

/** A notice as the servers list it and the device keeps it. */
export interface NoticeMessage {
  MESSAGE_ID: string
  /** 1 or absent: message centre, 2 patient groups. */
  MESSAGE_SOURCE?: number
  MESSAGE_TYPE: Code
  /** 0 unread, 1 read. */
  READ_FLAG: Code
  /** "1": leads to a screen. */
  URL_FLAG?: Code
  /** Which one; without it the `URL` inside `MESSAGE_PARAMETER` says so. */
  URL_NEW?: string
  /** The web page of a "url" notice. */
  URL?: string
  /** JSON text: a button below a page, or the order of a bill. */
  URL_PARAMETER?: string
  /** JSON text: the record for the screen, itself JSON text, and perhaps its name. */
  MESSAGE_PARAMETER?: string
  MESSAGE_TITLE?: string
  MESSAGE_DESCRIPTION?: string
  /** "YYYY-MM-DD HH:mm:ss" */
  CREATE_DATE?: string
  HOSPITAL_ID?: string
  USER_ID?: string
  USER_VS_ID?: Code
  /** A log-off has taken its texts; it is not shown until the server has sent them again. */
  isBare?: boolean
}

/** The notices on the device, newest first, and the date of the newest one for each patient and account. */
export interface NoticeStore {
  UNREAD_MESSAGE_DATA?: NoticeMessage[]
  READ_MESSAGE_DATA?: NoticeMessage[]
  WELCOME_MESSAGE_DATA?: NoticeMessage[]
  LAST_DATE?: Record<string, string | undefined>
  COMM_LAST_DATE?: Record<string, string | undefined>
  /** The same for what the patient groups send. */
  GROUP_LAST_DATE?: Record<string, string | undefined>
}

export { NOTICES } from './bare_notices'

/** What a notice hands to the screen that it leads to. */
export interface NoticeLink {
  key: string
  data: Record<string, unknown>
  parameter: { BUTTON_TEXT?: string; JUMP_ROUTER?: string; ORDER_NO?: string }
}

/** null for a notice that leads nowhere. */
export function linkOf(notice: NoticeMessage): NoticeLink | null {
  if (!isCode(notice.URL_FLAG, 1)) return null
  const { URL, URL_DATA } = parsed<{ URL?: string; URL_DATA?: unknown }>(notice.MESSAGE_PARAMETER) ?? {}
  return {
    key: notice.URL_NEW || URL || '',
    data: parsed(URL_DATA) ?? {},
    parameter: parsed(notice.URL_PARAMETER) ?? {},
  }
}

const LINK_TEXTS: Record<string, [key: string, chinese: string]> = {
  1: ['appointmentDetail', '预约挂号详情'],
  4: ['freeRegistDetail', '优惠活动返现详情'],
  5: ['queryCardDetail', '查卡结果详情'],
  6: ['payRemindDetail', '充值提醒详情'],
  8: ['refundHistory', '退款历史'],
  9: ['paymentDetail', '缴费详情'],
  20: ['couponsRecord', '优惠券详情'],
}

const GROUP_LINK_TEXTS: Record<string, [key: string, chinese: string]> = {
  1: ['checkDetail', '查看详情'],
  2: ['goToGroup', '进入该群'],
  3: ['quickTo', '快速前往'],
  4: ['quickTo', '快速前往'],
  5: ['checkDetail', '查看详情'],
  8: ['checkDetail', '查看详情'],
}

export function linkText({ URL_FLAG, MESSAGE_TYPE, MESSAGE_SOURCE }: NoticeMessage) {
  if (!isCode(URL_FLAG, 1)) return ''
  if (isCode(MESSAGE_SOURCE, 2)) {
    const words = GROUP_LINK_TEXTS[Number(MESSAGE_TYPE)]
    return words ? textsOf('patientsGroupMessage')(...words) : ''
  }
  if (isCode(MESSAGE_TYPE, 53)) return '会诊记录'
  return textsOf('messagecenter')(...(LINK_TEXTS[Number(MESSAGE_TYPE)] ?? ['checkDetail', '查看详情']))
}

/** When it was sent, to the minute. */
export function pushDate({ CREATE_DATE }: NoticeMessage) {
  const time = dayjs(CREATE_DATE ?? null)
  return time.isValid() ? time.format('YYYY-MM-DD HH:mm') : (CREATE_DATE ?? '')
}
