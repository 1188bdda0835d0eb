/*
 * Logs users in without their own password, on a signature, a partner's credentials or the key of
 * a link. Each operation tests its proof first, then finds the account and mostly ends in logIn
 * with the token that is to be used. Some also add or select a patient, so that the app starts
 * with a current one. A link with a wrong key is not an error here but leads to the login page.
 */
import { randomUUID } from 'node:crypto'
import { operation, Refusal } from '../core/operations'
import {
  accountByOpenId,
  accountByPhone,
  accountFor,
  accountOf,
  forgetTokens,
  logIn,
} from '../world/accounts'
import { EXTRACTION_CODE, LINK_KEY, partners } from '../world/entries'
import { useCode } from '../world/messages'
import { addPatient, patientOf, patientRow, selectedPatient, selectPatient } from '../world/patients'
import { checkSignature, decrypt } from '../world/secrets'

// Logins on the word of somebody else: a messaging app, a partner, a link that the platform sent itself.

const LOGIN = 'user/action/LoginAction.jspx'

operation('user/action/QRCodeBusinessActionC.jspx', 'checkUserExist', ({ params }) => {
  checkSignature('openId', params.openId, params.key)
  const account = accountByOpenId(params.openId)
  // An unknown openId is answered with an empty loginUser, whereas WXLogin refuses it.
  if (!account) return { loginUser: {}, customPatient: null }
  const loginUser = { ...logIn(account, params.token), PATIENT_COUNT: account.patients.length }
  return { loginUser, customPatient: selectedPatient(account, params.hospitalId) ?? null }
})

operation(LOGIN, 'registUserAndPatient', ({ params }) => {
  const { PHONE_NUMBER = '', OPEN_ID = '', NAME, ID_NO, IS_CHILD, SEX, DATE_OF_BIRTH } = params
  checkSignature('phoneNumber', PHONE_NUMBER, params.key)
  // Whether a code is needed is not for the app to say: only the account's own messaging account goes without.
  const known = accountByPhone(PHONE_NUMBER)
  // The code is skipped only if phone and openId lead to the same account. Without the test for a
  // missing account, two failed lookups could compare as equal and skip it as well.
  if (!known || known !== accountByOpenId(OPEN_ID)) useCode(PHONE_NUMBER, params.CHECK_CODE)
  const account = accountFor(PHONE_NUMBER)
  // The openId is attached only while no account has it, so it is not taken away from another one.
  if (OPEN_ID && !accountByOpenId(OPEN_ID)) account.openIds.push(OPEN_ID)
  // Sending the form twice must not add the person twice. Name and ID number both have to agree,
  // and a missing number equals an empty one.
  const same = account.patients.find(
    (person) => person.OFTEN_NAME === NAME && (person.ID_NO || '') === (ID_NO || ''),
  )
  const person = { OFTEN_NAME: NAME, ID_NO, IS_CHILD, SEX, DATE_OF_BIRTH, PHONE: PHONE_NUMBER }
  selectPatient(account, same ?? addPatient(account, person))
  return { USER_INFO: logIn(account, params.token) }
})

operation('apppay/action/PayActionC.jspx', 'queryWxOpenIdByCode', () => ({ openId: 'demo-open-id' }))
operation(LOGIN, 'WXLogin', ({ params }) => {
  const account = accountByOpenId(params.OPEN_ID)
  if (!account) throw new Refusal('该微信尚未绑定账号')
  return logIn(account, params.TOKEN)
})

/** The partner app's message travels as plain JSON here. */
operation('healthAR/action/HealthARAction.jspx', 'DesCryptActionC', ({ params }) => {
  try {
    // Parsing and writing again proves that the message is JSON and drops its spacing. A missing
    // message becomes an empty text, which fails to parse and ends in the refusal.
    return JSON.stringify(JSON.parse(params.DESC_RESULT ?? ''))
  } catch {
    throw new Refusal('解密失败!')
  }
})
for (const op of ['loginPersonalization', 'loginForQuillon'])
  operation(LOGIN, op, ({ params }) => {
    const { P_USER_CODE, P_PASSWORD, USER_CODE, NAME, ID_NO, TOKEN } = JSON.parse(params.postdata ?? '{}')
    // Only the part before the separator is the password; what follows it is ignored.
    const [password] = decrypt(P_PASSWORD).split('$$@@')
    if (!password || partners[P_USER_CODE] !== password) throw new Refusal('合作方账号或密码错误')
    const account = accountFor(USER_CODE)
    // Fills in name and ID number only where the record has none, so a partner cannot overwrite
    // them.
    account.record.NAME ||= NAME
    account.record.ID_NO ||= ID_NO
    return logIn(account, TOKEN)
  })

operation(LOGIN, 'telAppointLogin', ({ params }) => {
  const { HOSPITAL_ID, PHONE_NUMBER, KEY } = params
  const account = accountByPhone(PHONE_NUMBER)
  if (!account) throw new Refusal('没有找到该手机号的预约记录，请登录后查看')
  if (KEY !== LINK_KEY) return { ROUTE: 'login', HOSPITAL_ID }
  // The token is made here instead of being read from the request, so it has to go back to the app
  // inside CURRENT_USER.
  const TOKEN = randomUUID()
  const CURRENT_USER = { ...logIn(account, TOKEN), TOKEN }
  const patient = selectedPatient(account, HOSPITAL_ID)
  // Without a selected patient the app gets an empty object, not null.
  const CURRENT_PATIENT = patient ? patientRow(patient, HOSPITAL_ID) : {}
  return { ROUTE: 'appointment_regist_list', HOSPITAL_ID, CURRENT_USER, CURRENT_PATIENT }
})
operation(LOGIN, 'insuranceBackAppLogin', ({ params }) => {
  const { APP_ROUTER, HOSPITAL_ID, REG_ID, T_USER_ID, USERVS_ID, KEY } = params
  if (KEY !== LINK_KEY) return { ROUTE: 'login', HOSPITAL_ID }
  const account = accountOf(T_USER_ID)
  // This entry shows no token, so the account's check codes cannot be tested any more.
  forgetTokens(account)
  const CURRENT_PATIENT = patientRow(patientOf(account.patients, USERVS_ID), HOSPITAL_ID)
  return { ROUTE: APP_ROUTER, HOSPITAL_ID, REG_ID, CURRENT_USER: account.record, CURRENT_PATIENT }
})

const LINK = 'user/action/BusinessMessagePushActionC.jspx'

operation(LINK, 'queryUserInfoStatus', ({ params }) => {
  checkSignature('userId', params.userId, params.key)
  const account = accountOf(params.userId)
  const isOpen = !account.unconfirmed
  // 0 means that no patient was asked about, 1 that the account is still unconfirmed, 2 that it is
  // open. Only 2 logs the user in, so an open account without userVsId gets userIdStatus 2 but no
  // userData.
  const userVsIdStatus = params.userVsId ? (isOpen ? 2 : 1) : 0
  const userData = userVsIdStatus === 2 ? logIn(account, params.token) : null
  return { success: true, MDT_AND_RPP: 'NONE', userIdStatus: isOpen ? 2 : 1, userVsIdStatus, userData }
})
operation(LINK, 'checkActivationCodeAndActivate', ({ params }) => {
  checkSignature('userId', params.userId, params.key)
  // A wrong code is an ordinary answer with success false, and the account stays unconfirmed.
  if (params.activationCode !== EXTRACTION_CODE) return { success: false, message: '提取码错误，请重新输入' }
  const account = accountOf(params.userId)
  account.unconfirmed = false
  return { success: true, userData: logIn(account, params.token) }
})
operation(LINK, 'checkActivationCodeAndRegistPatient', ({ params }) => {
  checkSignature('userId', params.userId, params.key)
  if (params.activationCode !== EXTRACTION_CODE) return { success: false, message: '提取码错误，请重新输入' }
  const account = accountOf(params.userId)
  // The test for a number comes first because otherwise a request without one would match a
  // patient who has none either.
  const same = account.patients.find(({ ID_NO }) => ID_NO && ID_NO === params.idNum)
  const person = { OFTEN_NAME: params.userName, ID_NO: params.idNum, PHONE: account.record.PHONE_NUMBER }
  selectPatient(account, same ?? addPatient(account, person))
  // From here on queryUserInfoStatus reports the account as open.
  account.unconfirmed = false
  return { success: true, MDT_AND_RPP: 'NONE', userData: logIn(account, params.token) }
})
