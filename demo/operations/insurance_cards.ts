/*
 * Binds a patient to an insurance card in steps: a code goes to the patient's phone, then the
 * signing request checks card number, code and password. The outcome is not in its answer. It
 * lands in the shared bindings map after a delay, and the card query reads it from there, under a
 * key made of hospital and patient.
 */
import { createHash } from 'node:crypto'
import { operation, Refusal, store, type Call } from '../core/operations'
import { ownAccount } from '../world/accounts'
import { sendCode, useCode } from '../world/messages'
import { patientOf } from '../world/patients'

const INSURANCE = 'medicalSecurity/action/MedicalSecurityActionC.jspx'
const BINDING_TIME = 15_000
/** The online password of every card. */
const PASSWORD = '888888'

interface Binding {
  STATUS: '0000' | '0001' | '0002' | '0003'
  MEDICAL_SECURITY_CARD_NO?: string
  ERROR_MSG?: string
}
const bindings = store(() => new Map<string, Binding>())

const md5 = (text: string) => createHash('md5').update(text).digest('hex')
const patientIn = (call: Call) => patientOf(ownAccount(call).patients, call.params.USER_VS_ID)
const keyOf = ({ params }: Call) => `${params.HOSPITAL_ID} ${params.USER_VS_ID}`

function cardNumberIn({ params }: Call) {
  const number = params.MEDICAL_SECURITY_CARD_NO ?? ''
  if (!/^[A-Z\d]{8,18}$/i.test(number)) throw new Refusal('医保卡号不正确，请核对后重新输入')
  return number
}

/** What the insurance wants to know before anything happens: the code that it sent, then the card's password. */
export function isProved(call: Call) {
  const { MSG_CODE, MS_ONLINE_PASSWORD } = call.params
  useCode(patientIn(call).PHONE, MSG_CODE)
  // The digest covers the password's own digest, a bar and the code, so the same password gives
  // another value with each code.
  return MS_ONLINE_PASSWORD === md5(`${md5(PASSWORD)}|${MSG_CODE}`)
}

operation(INSURANCE, 'queryMedicalSecurityCardInfo', (call) => {
  patientIn(call)
  return bindings.value.get(keyOf(call)) ?? { STATUS: '0003' }
})

operation(INSURANCE, 'getMessageCodeRequest', (call) => {
  const { PHONE } = patientIn(call)
  const isForBill = call.params.BUSINESS_TYPE === '4003'
  // A bill request, type 4003, skips the card number check.
  if (!isForBill) cardNumberIn(call)
  if (sendCode(PHONE ?? '', isForBill ? '医保结算' : '医保卡绑定').SECURITY_CODE)
    throw new Refusal('验证码已发送，请稍后再试')
})

operation(INSURANCE, 'signMedicalSecurityCard', (call) => {
  const MEDICAL_SECURITY_CARD_NO = cardNumberIn(call)
  const isRight = isProved(call)
  const key = keyOf(call)
  // The status is 0002 until the timer runs after 15 seconds. A wrong password is not refused here
  // but turns up then as 0000.
  bindings.value.set(key, { STATUS: '0002' })
  setTimeout(
    () =>
      bindings.value.set(
        key,
        isRight
          ? { STATUS: '0001', MEDICAL_SECURITY_CARD_NO }
          : { STATUS: '0000', ERROR_MSG: '联网密码错误' },
      ),
    BINDING_TIME,
  )
})
