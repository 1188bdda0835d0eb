/*
 * Answers the app's requests about the patients kept under an account: listing, selecting, adding,
 * correcting and deleting them, and reading what a visit card shows. Handlers resolve the account
 * through ownAccount and, where one patient is meant, look them up in its patients by USER_VS_ID.
 * FLAG carries the state of the identity proof from one request to the next: adding and correcting
 * can set it to 2, and selecting refuses a patient who has 2.
 */
import { operation, Refusal, reply } from '../core/operations'
import { ownAccount, phoneOf } from '../world/accounts'
import { expandInfoOf, keepExpandInfo } from '../world/expand_info'
import { useCode } from '../world/messages'
import { partnerPage } from '../world/partner_page'
import {
  addPatient,
  correctPatient,
  isKnownElsewhere,
  patientOf,
  patientRow,
  selectedPatient,
  selectPatient,
} from '../world/patients'

const PATIENT = 'center/action/CustomPatientAction.jspx'

operation(PATIENT, 'queryCustomPatient', (call) => {
  const account = ownAccount(call, call.params.USER_ID)
  const selected = selectedPatient(account, call.params.hospitalID)
  // The mark is set by object identity, so selectedPatient has to return an element of
  // account.patients and not a copy. With nobody selected, the rows all get 0.
  return account.patients.map((person) => ({
    ...patientRow(person, call.params.hospitalID),
    IS_SELECTED: person === selected ? 1 : 0,
    IS_WHITE_USER: 0,
  }))
})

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
  // The code is split off here so that it does not end up in the stored patient.
  const { SECURITY_CODE, ...person } = JSON.parse(call.params.postdata ?? '{}')
  const account = ownAccount(call, person.USER_ID)
  // The account's own phone is proved already.
  if (phoneOf(person.PHONE) !== account.record.PHONE_NUMBER) useCode(person.PHONE, SECURITY_CODE)
  // A number known elsewhere does not stop the adding: the patient is stored with FLAG 2 instead
  // of 3, and needAuth goes out as the text 'true' or 'false'.
  const needAuth = isKnownElsewhere(account, person.ID_NO)
  const { USER_VS_ID, FLAG } = addPatient(account, { ...person, FLAG: needAuth ? 2 : 3 })
  const msg = needAuth ? '该身份证号已被其他账号添加，请先完成实名认证' : ''
  return { needAuth: String(needAuth), msg, FLAG, USER_VS_ID }
})

operation(PATIENT, 'queryBindCardNo', (call) => {
  const person = patientOf(ownAccount(call).patients, call.params.userVsId)
  const { CARD_NO, CARD_SHOW, OFTEN_NAME, ID_NO, PHONE, FLAG, DATE_OF_BIRTH, PATIENT_TYPE } = patientRow(
    person,
    call.params.hospitalID,
  )
  const PATIENT_INFO = { OFTEN_NAME, ID_NO, PHONE, FLAG, DATE_OF_BIRTH, PATIENT_TYPE }
  // The expand info is spread last, so it wins over a field of the same name.
  return { CARD_NO, CARD_SHOW, CHANGE_FLAG: 0, PATIENT_INFO, ...expandInfoOf(person, call.params.hospitalID) }
})

operation(PATIENT, 'updateCustomPatient', (call) => {
  const { SECURITY_CODE, ...changes } = JSON.parse(call.params.postdata ?? '{}')
  const account = ownAccount(call, changes.USER_ID)
  const person = patientOf(account.patients, changes.USER_VS_ID)
  if (phoneOf(changes.PHONE) !== phoneOf(person.PHONE)) useCode(changes.PHONE, SECURITY_CODE)
  // Must be worked out before correctPatient, which may overwrite the old ID_NO that the new one
  // is compared with.
  const needAuth = changes.ID_NO !== person.ID_NO && isKnownElsewhere(account, changes.ID_NO)
  correctPatient(person, changes)
  keepExpandInfo(person, call.params.expandInfo)
  // Set after the correction, so that nothing in changes can replace it.
  if (needAuth) person.FLAG = 2
  const msg = needAuth ? '该身份证号已被其他账号添加，请先完成实名认证' : ''
  return reply({ message: '修改成功', data: { needAuth: String(needAuth), flag: person.FLAG, msg } })
})

operation(PATIENT, 'deleteCustomPatient', (call) => {
  const { USER_ID, USER_VS_ID } = JSON.parse(call.params.postdata ?? '{}')
  const { patients } = ownAccount(call, USER_ID)
  // Removes in place: patients is the account's array, and a filtered copy would leave the account
  // as it was.
  patients.splice(patients.indexOf(patientOf(patients, USER_VS_ID)), 1)
})

operation(PATIENT, 'queryInsuranceParameters', (call) => ownAccount(call) && partnerPage('我的保险'), {
  isMixed: true,
})

/** Doctors know whoever has a card of their hospital. */
operation('third:pay_consult/queryIsSecondVisitInfo', '', (call) => {
  const { userVsId, hospitalId } = call.params
  const { cards } = patientOf(ownAccount(call).patients, userVsId)
  return { isSecondVisit: cards.some(({ HOSPITAL_ID }) => HOSPITAL_ID === hospitalId) }
})
