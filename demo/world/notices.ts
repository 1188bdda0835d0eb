import { store } from '../core/operations'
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

export function noticesOf(userVsId: string) {
  // Starts again each half hour, so that there is always something to see.
  const COUNT_DOWN = HALF_HOUR - (Math.floor(Date.now() / 1000) % HALF_HOUR)
  const hospital = { HOSPITAL_ID: '2101' }
  return [
    notice(
      `${userVsId}-1`,
      '3',
      '您有一笔门诊费用待支付，请在 <span></span> 内完成缴费，逾期需重新开单。',
      { ...hospital, CLINIC_NO: 'MZ20260108' },
      { COUNTDOWN_FLAG: '1', COUNT_DOWN },
    ),
    notice(`${userVsId}-2`, '1', '您预约了明天上午心内科的门诊，请提前 30 分钟到院取号。', {
      ...hospital,
      REG_ID: '880001',
    }),
    notice(`${userVsId}-3`, '4', '您的血常规检验报告已出具，点击查看。', hospital, {
      URL: 'VUMH.view.report.LabInfo',
    }),
  ].filter(({ MESSAGE_ID }) => !deleted.value.has(MESSAGE_ID))
}

export const deleteNotice = (id: string) => void deleted.value.add(id)
