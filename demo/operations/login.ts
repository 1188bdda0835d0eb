/*
 * Logs an account in by password, by a code sent to the phone or by an open id, as LOGIN_FLAG
 * says. Each way starts from the same decrypted text of a secret and a time, and ends in logIn.
 * Password logins pass the lock first and then the password check, which share the failure count
 * kept on the account.
 */
import { operation, Refusal } from '../core/operations'
import { accountByOpenId, accountByPhone, logIn, type Account } from '../world/accounts'
import { useCode } from '../world/messages'
import { decrypt } from '../world/secrets'
import { serverTime } from '../world/time'

const LOGIN = 'user/action/LoginAction.jspx'
const MAX_FAILS = 5
const LOCK_SECONDS = 300

/** Refuses with what the app needs to count the lock down. */
function refuse(account: Account, message: string): never {
  const now = Date.now()
  // The account that is shown locked had its last failure a moment ago, whenever one tries.
  const lastFail = account.fails === Infinity ? now - 20_000 : account.lastFail
  // The limit turns an endless count into 5 for the app.
  throw new Refusal(message, {
    limit_count: MAX_FAILS,
    login_fail_count: Math.min(account.fails, MAX_FAILS),
    limit_second: LOCK_SECONDS,
    last_fail_time: serverTime(lastFail),
    now_time: serverTime(now),
  })
}

function refuseLocked(account: Account) {
  if (account.fails < MAX_FAILS) return
  const isOver = Date.now() - account.lastFail > LOCK_SECONDS * 1000
  // Once 300 seconds have passed the count starts again at 0; an Infinity count never lifts.
  if (isOver && account.fails !== Infinity) account.fails = 0
  else refuse(account, '登录过于频繁，请稍后再试')
}

function checkPassword(account: Account, password: string) {
  if (password === account.password) return void (account.fails = 0)
  account.fails++
  account.lastFail = Date.now()
  // The count is already raised, so the third failure reports 5 - 3 = 2 tries left.
  refuse(account, `用户名或密码错误，还可以尝试${MAX_FAILS - account.fails}次`)
}

operation(LOGIN, 'login', ({ params }) => {
  const kind = params.LOGIN_FLAG ?? '0'
  // A missing field for kinds 1 and 2 falls back to PASSWORD.
  const salted = decrypt({ 1: params.SECURITY_CODE, 2: params.AUTHS_CODE }[kind] ?? params.PASSWORD)
  const [secret, time] = salted.split('$$@@')
  if (!secret || !Number(time)) throw new Refusal('登录信息无效，请重新登录')

  if (kind === '2') {
    const account = accountByOpenId(decrypt(params.U_ID) || secret)
    if (!account) throw new Refusal('该账号尚未绑定手机号', { resultCode: '0013501' })
    return logIn(account, params.TOKEN)
  }

  const account = accountByPhone(params.USER_CODE)
  if (!account) throw new Refusal('该手机号未注册，请先注册！')
  const isSilent = params.isAutoPwdLogin === 'true'
  const isKnown = account.logins.has(salted)
  if (kind === '1') {
    // Only a silent login whose text has succeeded before does without a fresh code.
    if (!isSilent || !isKnown) useCode(params.USER_CODE, secret)
  } else {
    refuseLocked(account)
    checkPassword(account, secret)
    // After its own restart the server knows no earlier login and has to take the password's word.
    if (isSilent && !isKnown && account.logins.size) throw new Refusal('登录已失效，请重新登录')
  }
  // Added only after the checks, so a known text means an earlier success.
  account.logins.add(salted)
  return logIn(account, params.TOKEN)
})
