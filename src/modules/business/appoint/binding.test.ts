import { accounts } from '@demo/world/accounts'
import { expect, it } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { Binding12320Controller } from './Binding12320Controller'

it('binds the account once everything is right, and goes on to the doctors', async () => {
  const app = await startAtHospital()
  const screen = await app.go<Binding12320Controller>('binding12320')
  const { popup, toast } = { popup: () => app.get('Overlays').popup, toast: () => app.get('Overlays').toast }
  const tries: [Partial<Binding12320Controller['USER']>, string][] = [
    [{ PHONE_NUMBER: ' ' }, '手机号不能为空'],
    [{ PHONE_NUMBER: '12800138000' }, '手机号格式错误'],
    [{ PHONE_NUMBER: ' +8613800138009 ' }, '用户名不能为空'],
    [{ USER_CODE: 'four' }, '用户名长度只能在5位和18位之间'],
    [{ USER_CODE: 'zhang-san' }, '用户名必须为字母数字或"@"、"."'],
    [{ USER_CODE: 'zhang_san' }, '密码不能为空！'],
    [{ USER_PWD: 'demo1' }, '密码至少为6位！'],
  ]
  for (const [typed, complaint] of tries) {
    Object.assign(screen.USER, typed)
    screen.bindingUser()
    expect(popup()?.spec.content).toBe(complaint)
    popup()!.close()
  }
  screen.USER.USER_PWD = 'wrong1'
  screen.bindingUser()
  await app.pass()
  expect([toast()?.content, app.router.name]).toEqual([
    '账号或密码不正确，请输入正确的账号密码！',
    'binding12320',
  ])
  screen.USER.USER_PWD = 'demo123'
  screen.bindingUser()
  await app.pass()
  expect([toast()?.content, app.router.name]).toEqual(['绑定成功！', 'appointment_doctor'])
  const binding = { CO_PHONE: '+8613800138009', CO_USERCODE: 'zhang_san' }
  expect(app.get('Current').user).toMatchObject(binding)
  expect(accounts.value[0].record).toMatchObject(binding)
})
