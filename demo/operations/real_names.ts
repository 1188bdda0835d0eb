/*
 * Handles the proof of identity for an account or one of its patients. saveRealName checks the
 * request and hands it to review, which decides after a delay and leaves the result in FLAG: 0
 * while under review, 1 for passed, 2 for failed. Reasons for failure are kept by ID number, where
 * queryErrorByIdNo finds them.
 */
import { isIdNo } from '../../src/common/identity'
import type { Code } from '../../src/common/records'
import { operation, Refusal, reply, store } from '../core/operations'
import { accountOf, accounts, idNumber, ownAccount } from '../world/accounts'
import { patientOf } from '../world/patients'
import { keepPhoto } from '../world/photos'

const REAL_NAME = 'realname/action/GetPictureActionC.jspx'
const REVIEW_TIME = 15_000
const WRONG_NAME = '姓名与身份证不一致'

/** Whose card reads otherwise than what was typed in the app: the name by the number. */
const namesOnCards: Record<string, string> = { [idNumber('1957-07-18', 53)]: '周建萍' }
/**
 * Filled from the start, so the reason can be asked for before any review has failed.
 */
const reasons = store(() => new Map(Object.keys(namesOnCards).map((idNo) => [idNo, WRONG_NAME])))

interface Named {
  FLAG?: Code
  ID_NO?: string
}

/** The photo is compared with the name by people, who need some time. */
function review(person: Named, name: string, idNo: string, onPassed: () => void) {
  // Set before the timer starts, since this 0 is what makes saveRealName refuse a second request
  // for the next 15 seconds.
  person.FLAG = 0
  setTimeout(() => {
    // A number that is not listed is compared with the typed name itself and so passes.
    const isRight = (namesOnCards[idNo] ?? name) === name
    person.FLAG = isRight ? 1 : 2
    if (isRight) onPassed()
    else reasons.value.set(person.ID_NO!, WRONG_NAME)
  }, REVIEW_TIME)
}

operation(REAL_NAME, 'saveRealName', async ({ params, file }) => {
  const { userId, userVsId, ID_NO, patientName = '', AUTH_TYPE, AUTH_SOURCE, serverId } = params
  const account = accountOf(userId)
  const isPatient = AUTH_SOURCE !== '1'
  const person = isPatient ? patientOf(account.patients, userVsId) : account.record
  if (person.ID_NO !== ID_NO) throw new Refusal('身份证号与登记信息不符')
  // A missing FLAG becomes NaN, not 0, so somebody who was never reviewed gets through.
  if (Number(person.FLAG) === 0) throw new Refusal('正在审核中，请勿重复提交')
  // Corrected values count only with AUTH_TYPE '1'; otherwise the empty object makes name and
  // number fall back to those sent as registered.
  const changes: typeof params = AUTH_TYPE === '1' ? params : {}
  const { APPLY_MODIFY_NAME: name = patientName, APPLY_MODIFY_IDNO: idNo = ID_NO! } = changes
  if (!isIdNo(idNo) && AUTH_TYPE === '1') throw new Refusal('请输入正确的身份证格式！')
  // What the messaging app has is fetched from there.
  if (!serverId) await keepPhoto(file, `${name} 的身份证`)
  // The callback runs only on success, so the record keeps its old name and number until then. A
  // patient's name is in OFTEN_NAME, an account's in NAME.
  review(person, name, idNo, () =>
    Object.assign(person, isPatient ? { OFTEN_NAME: name, ID_NO: idNo } : { NAME: name, ID_NO: idNo }),
  )
  return reply({ message: '提交成功，请等待审核' })
})

operation(REAL_NAME, 'queryErrorByIdNo', (call) => {
  ownAccount(call)
  // Without a known reason the answer is the word null as text, not an empty value.
  return reasons.value.get(call.params.idNo ?? '') ?? 'null'
})

operation('center/action/CustomPatientAction.jspx', 'uploadPatientImage', async ({ params, file }) => {
  const person = patientOf(
    accounts.value.flatMap(({ patients }) => patients),
    params.userVsId,
  )
  person.IMAGE_PATH = await keepPhoto(file, `${person.OFTEN_NAME} 的头像`)
})

operation('center/action/CustomPatientAction.jspx', 'uploadPatientImageFromWx', (call) => {
  patientOf(ownAccount(call).patients, call.params.userVsId)
})

/** Only the messaging app can tell a right signature from a wrong one. */
operation('realname/action/GetPictureActionC.jspx', 'getWXConfig', () => ({
  appId: 'demo',
  timeStamp: Math.floor(Date.now() / 1000),
  nonceStr: 'demo',
  signature: 'demo',
}))
