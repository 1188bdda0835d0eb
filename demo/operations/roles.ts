/*
 * Sets the role of an account's patients and lets an administrator log in as another user. That
 * login passes its checks in order: the administrator, the approving manager's phone, the target
 * account and last the code for that phone. Only then are the account's tokens dropped and a new
 * login made.
 */
import { operation, Refusal } from '../core/operations'
import { accountByPhone, forgetTokens, logIn, ownAccount } from '../world/accounts'
import { useCode } from '../world/messages'

const LOGIN = 'user/action/LoginAction.jspx'

operation(
  'UserRoleManagementBackground/action/UserRoleManagementBackgroundActionC.jspx',
  'queryAll',
  (call) => ownAccount(call) && { rows: ['1', '2', '3', '4'].map((ROLE_CODE) => ({ ROLE_CODE })) },
)
operation(LOGIN, 'updateUserView', (call) => {
  // Without a USER_ID in postdata the caller's own is used; the role is then set on every patient
  // of the account.
  const { ROLE_CODE, USER_ID = call.userId } = JSON.parse(call.params.postdata ?? '{}')
  for (const person of ownAccount(call, USER_ID).patients) person.ROLE_CODE = ROLE_CODE
})

/** Who may allow an administrator to act as somebody else. */
const managers = [
  { PHONE_NUMBER: '13800138010', NAME: '方远山' },
  { PHONE_NUMBER: '13800138011', NAME: '罗静宜' },
]
function checkAdministrator(isAdministrator: boolean) {
  if (!isAdministrator) throw new Refusal('仅管理员账号可以使用此功能')
}

operation(LOGIN, 'queryManagerInfo', (call) => {
  checkAdministrator(String(ownAccount(call).record.USER_TYPE) === '2')
  return managers
})
operation(LOGIN, 'loginUserBySuper', (call) => {
  const { USER_ID, USER_CODE, PHONE_NUMBER, SECURITY_CODE } = call.params
  checkAdministrator(String(ownAccount(call, USER_ID).record.USER_TYPE) === '2')
  if (!managers.some((manager) => manager.PHONE_NUMBER === PHONE_NUMBER))
    throw new Refusal('该手机号未获授权')
  const account = accountByPhone(USER_CODE)
  if (!account) throw new Refusal('用户账号不存在')
  // Comes after the other checks, so an unknown account is refused before the code is touched.
  useCode(PHONE_NUMBER, SECURITY_CODE)
  // The request shows no token, so the account's check codes cannot be tested any more.
  forgetTokens(account)
  return logIn(account)
})
