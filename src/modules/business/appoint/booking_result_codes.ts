import type { ServerResult } from '@/app/HttpServiceBusService'
import { isCode } from '@/common/flags'
import type { Code } from '@/common/records'
import { injector } from '@/screen_framework/injector'
import type { Scope } from '@/screen_framework/scope'
import '@/common/Current'
import '@/vumo_framework/VumoMessageService'
import '../center/AuthenticationService'
import '../center/CommPatientDetailService'
import { tellLocked } from '../regist/locked_account'

type Refusal = Pick<ServerResult, 'message' | 'resultCode'> & { data?: unknown }

/** Words of the 12320 platform, which come as the message, and what the user reads instead. */
const platform = {
  njFail: '未通过校验，请输入正确的12320账户信息',
  ckFail: '12320用户名或密码错误',
  bind: '请绑定12320账户',
  bindPhone: '请绑定手机号',
}
type Word = keyof typeof platform
const WORDS = Object.keys(platform) as Word[]
const isWord = (code: string): code is Word => code in platform

const [EDIT, UNPROVED, LOCKED, NOTICE, INCOMPLETE, AGE] = [
  '0020638',
  '0020526',
  '0020612',
  '0020533',
  '0020539',
  '0020620',
]
const COMMON = [UNPROVED, LOCKED, NOTICE, INCOMPLETE, AGE]

interface Way {
  /** What is looked for, in this order; any other refusal is a toast. */
  codes: string[]
  /** Whether to complete the patient's data is asked, not told. */
  asksToComplete?: boolean
}

/** What a refusal leads to, for each way to book. */
export const BOOKING_RESULT_CODES = {
  appoint: { codes: [...WORDS, EDIT, ...COMMON] },
  appointWithOrder: { codes: ['0020405', EDIT, ...WORDS, ...COMMON], asksToComplete: true },
  grab: { codes: [...WORDS, EDIT, ...COMMON] },
  regist: { codes: [EDIT, '0020608', '0020609', ...COMMON] },
} satisfies Record<string, Way>

/** Tells the user why a booking was refused, and leads to where that can be mended. */
export function explainRefusal(screen: Scope, way: keyof typeof BOOKING_RESULT_CODES, refusal: Refusal) {
  const messages = injector.get('VumoMessageService')
  const text = (key: string, chinese: string) => injector.get('VumoI18nService').get(key, chinese)
  const { codes, asksToComplete }: Way = BOOKING_RESULT_CODES[way]
  const content = refusal.message
  const code = codes.find((one) => one === (isWord(one) ? refusal.message : refusal.resultCode))

  const { patient } = injector.get('Current')
  const editPatient = () => injector.get('CommPatientDetailService').editPatient(patient)
  const notice = (title = text('appoint_confirm.messageTitle', '温馨提示')) =>
    messages.message({ title, content, okText: text('appoint_confirm.isOk', '确定') })

  if (code && isWord(code)) {
    injector.get('Router').go('binding12320')
    return messages.broadcast({ content: text(`appoint_confirm.${code}`, platform[code]) })
  }
  switch (code) {
    case EDIT:
    case '0020608':
    case '0020609':
      messages.refused(refusal)
      return editPatient()
    case UNPROVED: {
      const { flag } = (refusal.data ?? {}) as { flag?: Code }
      if (isCode(flag, 0)) return messages.refused(refusal)
      const prove = () => injector.get('AuthenticationService').openFor(screen, { ...patient, FLAG: flag })
      return messages.confirm({ content, onSelect: (isOk) => isOk && prove() })
    }
    case LOCKED:
      return tellLocked(screen, content, { texts: 'appoint_confirm', page: 'appointRegistResult' })
    case NOTICE:
      return void notice()
    case AGE:
      return void notice(way === 'regist' ? text('regist_confirm.prompt', '提示') : undefined)
    case INCOMPLETE: {
      const title = text('appoint_confirm.messageTitle', '温馨提示')
      if (asksToComplete)
        return messages.confirm({
          title,
          content,
          cancelText: text('appoint_confirm.cancelMsg', '以后再说'),
          okText: text('appoint_confirm.confrimlMsg', '立即前往'),
          onSelect: (isOk) => isOk && editPatient(),
        })
      return void messages.message({
        title,
        content,
        tapBgToClose: way !== 'regist',
        okText: text('appoint_confirm.confirmMsgPerfect', '前往完善'),
        onOk: (isTapped) => isTapped && editPatient(),
      })
    }
    default:
      return messages.refused(refusal)
  }
}
