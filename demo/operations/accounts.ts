/*
 * Registers the operations behind the account pages: registering, resetting and changing
 * passwords, editing personal data and linking a third-party login. Handlers find the account by
 * phone number, by id or from the call itself, then change the shared record in place or throw a
 * Refusal. Where the caller is not logged in, a code checked by useCode stands for ownership of
 * the number. New passwords pass through setPassword, which also wakes a dormant account.
 */
import { birthDateOf, isIdNo, sexOf } from '../../src/common/identity'
import { operation, Refusal, reply } from '../core/operations'
import {
  accountByPhone,
  accountFor,
  accountOf,
  accounts,
  ownAccount,
  phoneOf,
  type Account,
} from '../world/accounts'
import { commonParams, hospitalOf } from '../world/hospitals'
import { useCode } from '../world/messages'
import { addPatient, patientRow } from '../world/patients'
import { decrypt } from '../world/secrets'

const ACCOUNT = 'user/action/LoginAction.jspx'

/**
 * Takes 6 to 16 letters, digits, underscores or the signs !@#$*, so abc12 with its five characters
 * is refused before anything changes. Success also resets the failure count and empties the
 * account's logins, so none of them outlives the old password.
 */
function setPassword(account: Account, cipher?: string) {
  const password = decrypt(cipher)
  if (!/^[\w!@#$*]{6,16}$/.test(password)) throw new Refusal('请设置密码（6到16位数字或字母）')
  Object.assign(account, { password, fails: 0, dormant: false })
  account.logins.clear()
}

operation(ACCOUNT, 'phoneNumExistForLogin', ({ params }) => {
  // A dormant account still counts as registered; NEED_CHECK tells the page about the difference.
  const account = accountByPhone(params.PHONE_NUMBER)
  return { IS_PHONE_BIND: !!account, NEED_CHECK: !!account?.dormant }
})
operation(ACCOUNT, 'checkPhoneNumDiff', ({ params }) => {
  const account = accountByPhone(params.PHONE_NUMBER)
  return reply({ isRegist: account ? 1 : 0, isGreaterThanNinety: account?.dormant ? 1 : 0 })
})
// Here a registered number is the refusal and a free one the normal answer, the reverse of the two
// checks above.
operation(ACCOUNT, 'PhoneNumExist', ({ params }) => {
  if (accountByPhone(params.PHONE_NUMBER)) throw new Refusal('该手机号已注册', { data: 1 })
  return 0
})
// The hospital's own parameters are spread last and so override the common ones; an unknown
// hospital leaves the common value.
operation(ACCOUNT, 'ifShowGuid', ({ params }) =>
  reply({ IS_SHOW: String({ ...commonParams, ...hospitalOf(params.hospitalId)?.params }.SHOW_GUIDE) }),
)

operation(ACCOUNT, 'register', ({ params }) => {
  const { PHONE_NUMBER, PASSWORD, SECURITY_CODE } = JSON.parse(params.postdata ?? '{}')
  useCode(PHONE_NUMBER, SECURITY_CODE)
  const former = accountByPhone(PHONE_NUMBER)
  if (former && !former.dormant) throw new Refusal('该手机号已注册，请直接登录')
  // A number that changed hands: its former owner's account stays, without the number.
  if (former) former.record.PHONE_NUMBER = ''
  // By now a former owner's account has lost the number. Done earlier, this lookup could land on
  // that account and give it the new password.
  setPassword(accountFor(PHONE_NUMBER), PASSWORD)
})

operation(ACCOUNT, 'changepwdByphone', ({ params }) => {
  const account = accountByPhone(params.PHONE_NUMBER)
  if (!account) throw new Refusal('该手机号未注册，不能修改密码！')
  // The number of a dormant account may have a new owner, so the code alone is not enough: the
  // name of one of the account's patients is asked for as well.
  if (account.dormant && !account.patients.some(({ OFTEN_NAME }) => OFTEN_NAME === params.USER_NAME))
    throw new Refusal('就诊者姓名不正确，请重新输入')
  useCode(params.PHONE_NUMBER, params.SECURITY_CODE)
  setPassword(account, params.PASSWORD)
})
/**
 * account.password holds the decrypted text that setPassword stored, so the given cipher is
 * decrypted before the two are compared.
 */
function checkPassword(account: Account, cipher?: string) {
  if (decrypt(cipher) !== account.password) throw new Refusal('原密码不正确')
}
operation(ACCOUNT, 'checkOldPassword', (call) => {
  const { USER_CODE, OLD_PSWD } = call.params
  const account = ownAccount(call)
  // The typed number must lead to the caller's own account. Somebody else's number gets the same
  // answer as an unknown one.
  if (account !== accountByPhone(USER_CODE)) throw new Refusal('账号不存在')
  checkPassword(account, OLD_PSWD)
})
operation(ACCOUNT, 'changepwd', (call) => {
  const { USER_ID, PASSWORD, OLDPASSWORD } = JSON.parse(call.params.postdata ?? '{}')
  const account = ownAccount(call, USER_ID)
  checkPassword(account, OLDPASSWORD)
  setPassword(account, PASSWORD)
})
operation(ACCOUNT, 'checkNameAndScd', ({ params }) => {
  const account = accountByPhone(params.PHONE_NUMBER)
  const names = [account?.record.NAME, ...(account?.patients ?? []).map(({ OFTEN_NAME }) => OFTEN_NAME)]
  // Without the test for an empty NAME, a request that leaves it out would match an account whose
  // own name is undefined.
  if (!account || !params.NAME || !names.includes(params.NAME))
    throw new Refusal('姓名与账号信息不符，您可以重新注册', { data: 0 })
  useCode(params.PHONE_NUMBER, params.securityCode)
  setPassword(account, params.PASSWORD)
})

operation(ACCOUNT, 'queryUserInfo', (call) => ownAccount(call, call.params.userId).record)

operation(ACCOUNT, 'updateUserAccountInfo', (call) => {
  const { NAME = '', ID_NO = '', PHONE_NUMBER } = call.params
  const account = ownAccount(call)
  if (phoneOf(PHONE_NUMBER) !== account.record.PHONE_NUMBER) throw new Refusal('手机号与账号不符')
  if (!isIdNo(ID_NO)) throw new Refusal('请输入正确的身份证格式！')
  // The caller's own record is left out, so saving the same identity number again is no clash.
  if (accounts.value.some(({ record }) => record !== account.record && record.ID_NO === ID_NO))
    throw new Refusal('该身份证号已绑定其他账号')
  Object.assign(account.record, { NAME, ID_NO, SEX: sexOf(ID_NO), BIRTHDAY: birthDateOf(ID_NO) })
  // Saving twice adds no second patient, because people are recognised by ID_NO and not by name.
  if (!account.patients.some((person) => person.ID_NO === ID_NO))
    addPatient(account, { OFTEN_NAME: NAME, ID_NO, PHONE: account.record.PHONE_NUMBER, IS_DEFAULT: 1 })
  const data = account.patients.map((person) => patientRow(person, call.params.hospitalID))
  return reply({ message: '保存成功', data })
})

operation(ACCOUNT, 'updateUserAccountPhone', (call) => {
  const { PHONE_NUMBER, SECURITY_CODE, USER_ID } = call.params
  const { record } = ownAccount(call, USER_ID)
  // The lookup also finds the caller, so the number already in use by this account is refused too.
  if (accountByPhone(PHONE_NUMBER)) throw new Refusal('该手机号已被其他账号使用')
  useCode(PHONE_NUMBER, SECURITY_CODE)
  // Both fields change together; otherwise the account would carry two different numbers.
  record.PHONE_NUMBER = record.USER_CODE = phoneOf(PHONE_NUMBER)
  return reply({ message: '手机号修改成功，请重新登录' })
})

operation(ACCOUNT, 'updateUserHospital', (call) => {
  ownAccount(call, call.params.userId).record.HOSPITAL_ID = call.params.hospitalId
})

operation(ACCOUNT, 'registerThirdPartyUser', ({ params }) => {
  useCode(params.PHONE_NUMBER, params.SECURITY_CODE)
  // Has to be asked before accountFor, after which an account with this number exists in either
  // case.
  const isNew = !accountByPhone(params.PHONE_NUMBER)
  const account = accountFor(params.PHONE_NUMBER ?? '')
  // Permission for one binding, given only after the code was accepted. bindThirdPartyUser takes
  // it back, so another binding needs another code.
  account.mayBind = true
  const { USER_ID, PHONE_NUMBER } = account.record
  return { USER_ID, PHONE_NUMBER, IS_NEW_APP_USER: isNew ? '1' : '0' }
})
operation(ACCOUNT, 'bindThirdPartyUser', ({ params }) => {
  const account = accountOf(params.USERID)
  if (!account.mayBind) throw new Refusal('请先验证手机号')
  account.mayBind = false
  account.openIds.push(decrypt(params.U_ID) || decrypt(params.AUTHS_CODE).split('$$@@')[0])
  return '1'
})

/** An account with its first patient, for somebody who is about to book. */
operation(ACCOUNT, 'quickRigsterForAppoint', ({ params }) => {
  const post = JSON.parse(params.postdata ?? '{}')
  const isChild = post.isChildReg === '1'
  useCode(post.PHONE_NUMBER, post.SECURITY_CODE)
  if (accountByPhone(post.PHONE_NUMBER)) throw new Refusal('该手机号已注册，请直接登录')
  if (!post.NAME?.trim()) throw new Refusal('姓名不能为空！')
  // A child may be registered without an identity number; birth date and sex then come from the
  // form.
  if (!isChild && !isIdNo(post.ID_NO ?? '')) throw new Refusal('请输入正确的身份证格式！')
  const account = accountFor(post.PHONE_NUMBER)
  setPassword(account, post.PASSWORD)
  const person = addPatient(account, {
    OFTEN_NAME: post.NAME,
    ID_NO: post.ID_NO,
    PHONE: account.record.PHONE_NUMBER,
    IS_DEFAULT: 1,
    ...(isChild && { IS_CHILD: 1, DATE_OF_BIRTH: post.BIRTH_DATE, SEX: post.sex }),
  })
  // An adult is both holder and first patient, so the data go to the account too. A child's data
  // stay with the patient.
  if (!isChild) Object.assign(account.record, { NAME: post.NAME, ID_NO: post.ID_NO, SEX: person.SEX })
  return { PATIENT_MODEL: patientRow(person, params.HOSPITAL_ID), USER_MODEL: account.record }
})
