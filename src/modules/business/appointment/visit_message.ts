import { tappable } from '@/common/text'

/** What the server tells the patient about a visit. */
export interface VisitTexts {
  /** "%a%" to "%d%" stand for codes to show. */
  MSG?: string
  ATTENTION_MATTERS?: string
  /** Each "code|address of its picture|number below it". */
  BAR_CODE?: string
  QR_CODE?: string
  CLINIC_BAR_CODE?: string
  ID_NO_QR_CODE?: string
  /** Why there is no number, and what to do. */
  WARN_MSG?: string
  /** 1: something went wrong, and this says what to do. */
  IS_SHOW_HANDLE_MESSAGE?: string | number
  HANDLE_MESSAGE?: string
}

/** What the hospital's readers take. */
export interface VisitCode {
  mark: string
  name: string
  picture: string
  number: string
}

const codes = [
  { mark: '%a%', name: '条形码', field: 'BAR_CODE' },
  { mark: '%b%', name: '二维码', field: 'QR_CODE' },
  { mark: '%c%', name: '门诊编号', field: 'CLINIC_BAR_CODE' },
  { mark: '%d%', name: '身份证号', field: 'ID_NO_QR_CODE' },
] as const

/** The codes that there are, those that the message speaks of first. */
export function visitCodes(texts: VisitTexts): VisitCode[] {
  const isNamed = ({ mark }: VisitCode) => !!texts.MSG?.includes(mark)
  const all = codes.flatMap(({ mark, name, field }) => {
    const [, picture, number = ''] = texts[field]?.split('|') ?? []
    return picture ? [{ mark, name, picture, number }] : []
  })
  return [...all.filter(isNamed), ...all.filter((code) => !isNamed(code))]
}

const FAILED = '（获取失败）'
const RESEND = '（重发短信）'
const RESENT = '（短信已重发）'

/** The message with its codes to tap. `canResend`: so is what has it sent to the patient's phone again. */
export function visitMessage(texts: VisitTexts, canResend = false) {
  const shown = visitCodes(texts).map(({ mark }) => mark)
  const words: [string, string][] = [
    ...codes.map(({ mark, name }): [string, string] => [
      mark,
      shown.includes(mark) ? tappable(name, `showCode('${mark}')`) : name,
    ]),
    [FAILED, tappable(FAILED, 'showWarning()')],
    [RESEND, canResend ? tappable(RESEND, 'resend()') : ''],
    [RESENT, `<span style="color: #52616d">${RESENT}</span>`],
  ]
  const message = words.reduce((text, [mark, label]) => text.split(mark).join(label), texts.MSG ?? '')
  return message + (texts.ATTENTION_MATTERS ?? '')
}

/** What went wrong and what to do now, with the ways to get help to tap. */
export const failureMessage = (text?: string | null) =>
  (text ?? '')
    .replace('意见反馈', tappable('意见反馈', 'feedback()'))
    .replace('联系客服', tappable('联系客服', 'call()'))
