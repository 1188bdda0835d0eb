import { operation, Refusal } from '../core/operations'
import { ownAccount, phoneOf } from '../world/accounts'
import { useCode } from '../world/messages'
import {
  addPatient,
  isKnownElsewhere,
  patientOf,
  patientRow,
  selectedPatient,
  selectPatient,
} from '../world/patients'

const PATIENT = 'center/action/CustomPatientAction.jspx'

operation(PATIENT, 'queryCustomPatient', (call) =>
  ownAccount(call, call.params.USER_ID).patients.map((person) => ({
    ...patientRow(person, call.params.hospitalID),
    IS_WHITE_USER: 0,
  })),
)

operation(PATIENT, 'selectedCustomPatient', (call) => {
  const { userId, hospitalId } = call.params
  const selected = selectedPatient(ownAccount(call, userId), hospitalId)
  return selected ? [patientRow(selected, hospitalId)] : []
})

operation(PATIENT, 'updateSelectFlag', (call) => {
  const account = ownAccount(call, call.params.userId)
  const chosen = patientOf(account.patients, call.params.userVsId)
  if (chosen.FLAG === 2)
    throw new Refusal('该就诊者实名认证未通过，请先完成实名认证', { resultCode: '0011401' })
  selectPatient(account, chosen)
})

operation(PATIENT, 'addCustomPatient', (call) => {
  const { SECURITY_CODE, ...person } = JSON.parse(call.params.postdata ?? '{}')
  const account = ownAccount(call, person.USER_ID)
  // The account's own phone is proved already.
  if (phoneOf(person.PHONE) !== account.record.PHONE_NUMBER) useCode(person.PHONE, SECURITY_CODE)
  const needAuth = isKnownElsewhere(account, person.ID_NO)
  const { USER_VS_ID, FLAG } = addPatient(account, { ...person, FLAG: needAuth ? 2 : 3 })
  const msg = needAuth ? '该身份证号已被其他账号添加，请先完成实名认证' : ''
  return { needAuth: String(needAuth), msg, FLAG, USER_VS_ID }
})

operation(PATIENT, 'deleteCustomPatient', (call) => {
  const { USER_ID, USER_VS_ID } = JSON.parse(call.params.postdata ?? '{}')
  const { patients } = ownAccount(call, USER_ID)
  patients.splice(patients.indexOf(patientOf(patients, USER_VS_ID)), 1)
})

operation(PATIENT, 'updateCardByUserVsId', (call) => {
  const { userVsId, cardNo, hospitalId } = call.params
  const { cards } = patientOf(ownAccount(call).patients, userVsId)
  const here = cards.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === hospitalId)
  if (!here.some(({ CARD_NO }) => CARD_NO === cardNo)) throw new Refusal('没有找到该就诊卡')
  for (const card of here) card.IS_DEFAULT = card.CARD_NO === cardNo ? 1 : 0
})
