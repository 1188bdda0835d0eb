import { afterEach, beforeEach, expect, it } from 'vitest'
import { rsaEncrypt } from '@/modules/business/login/rsa'
import { installDemo } from './core/in_process'

const key = { exponent: import.meta.env.HV_RSA_EXPONENT!, modulus: import.meta.env.HV_RSA_MODULUS! }
const hidden = (text: string) => rsaEncrypt(text, key)

let end = () => {}
beforeEach(() => void (end = installDemo()))
afterEach(() => end())

/** Asks an operation as the app does; the check code is tested only after a login that shows a token. */
async function ask(path: string, op: string, params: Record<string, string | number> = {}) {
  const query = new URLSearchParams({ op, ...params } as Record<string, string>)
  return (await fetch(`/APP/${path}?${query}`)).json()
}

const LOGIN = 'user/action/LoginAction.jspx'
const byPassword = (phone: string, salted: string, isAutoPwdLogin = false) =>
  ask(LOGIN, 'login', { USER_CODE: phone, PASSWORD: hidden(salted), isAutoPwdLogin: String(isAutoPwdLogin) })

it('logs in again silently only with the time of the last login by hand', async () => {
  expect((await byPassword('13800138000', 'demo123$$@@1700000000000')).data.NAME).toBe('陈思远')
  expect((await byPassword('13800138000', 'demo123$$@@1700000000000', true)).success).toBe(true)
  expect((await byPassword('13800138000', 'demo123$$@@1700000000001', true)).success).toBe(false)
})

it('locks an account after five wrong passwords', async () => {
  for (const left of [4, 3, 2, 1]) {
    const { message, limit_count, login_fail_count } = await byPassword('13800138000', 'wrong$$@@1')
    expect([message, limit_count - login_fail_count]).toEqual([`用户名或密码错误，还可以尝试${left}次`, left])
  }
  await byPassword('13800138000', 'wrong$$@@1')
  const { success, limit_count, login_fail_count } = await byPassword('13800138000', 'demo123$$@@1')
  expect([success, limit_count, login_fail_count]).toEqual([false, 5, 5])
})
