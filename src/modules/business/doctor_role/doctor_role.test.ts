/*
 * Runs the doctor's role end to end against the demo world: logging in, first password, password
 * change, menu and leaving. Each test gets a fresh app with hospital 2101 stored and a patient
 * account logged in, then acts through the controllers and looks at the router, the overlays and
 * the current user. Replies take time, so app.pass has to come between an action and what is
 * expected of it. Faults are set by operation name and taken back within the test.
 */
import { doctorAccounts } from '@demo/world/doctor_accounts'
import { setFault } from '@demo/core/operations'
import { beforeEach, describe, expect, it } from 'vitest'
import { DOCTOR_STATES } from '@/app/FilterConfig'
import { startTestApp } from '@/app/testing'
import type { DoctorCenterController } from './home/DoctorCenterController'
import type { DoctorChangePwdController } from './home/DoctorChangePwdController'
import type { DoctorHomeController } from './home/DoctorHomeController'
import type { DoctorLoginController } from './login/DoctorLoginController'
import type { DoctorPwdInitController } from './login/DoctorPwdInitController'

let app: ReturnType<typeof startTestApp>
const popup = () => app.get('Overlays').popup
const toast = () => app.get('Overlays').toast?.content
const current = () => app.get('Current')
/**
 * The type is the caller's word and is not checked; name the controller of the page that is really
 * shown.
 */
const shown = <S>() => app.router.shown?.scope as S

/**
 * Ends without looking at the outcome, so that tests can also use it for a wrong password or a
 * first one.
 */
async function logInAsDoctor(doctorCode: string, password: string) {
  const screen = await app.go<DoctorLoginController>('doctor_login')
  Object.assign(screen, { doctorCode, password })
  screen.login()
  await app.pass(500)
}

beforeEach(async () => {
  // The stored hospital matters: without one, doctor_login gives way to the choice of a city.
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
  // The doctor's role is added to a user's account, so an account has to be logged in first.
  app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined)
  await app.pass(3000)
})

it('opens no page of a doctor to anybody else', async () => {
  for (const state of DOCTOR_STATES) {
    await app.go(state)
    // The state stands beside the route name so that a failure in the loop tells which page it
    // was.
    expect([state, app.router.name]).toEqual([state, 'home->MAIN_TAB'])
  }
  await app.go('doctor_pwd_init')
  // The page for a first password leads to the doctor's login instead of home, and home stays
  // behind it.
  expect([app.router.name, app.router.behind]).toEqual(['doctor_login', 'home->MAIN_TAB'])
})

it('makes a doctor of an account and a patient again, with no way back into the role', async () => {
  await logInAsDoctor('2101011', 'wrong')
  expect(popup()?.spec.content).toBe('医生编码或密码错误')
  await logInAsDoctor('2101011', 'doctor123')
  expect(app.router.name).toBe('doctorHome->MAIN_TAB')
  expect(current().user).toMatchObject({ DOCTOR_CODE: '2101011', DOCTOR_HOSPITAL_ID: '2101', ROLE_CODE: 3 })
  // Nothing lies behind the doctor's home, so going back cannot return to the login page.
  expect(app.router.behind).toBe(null)

  const screen = await app.go<DoctorCenterController>('doctorCenter->MAIN_TAB')
  const leave = async () => {
    screen.logOut()
    // Closing with true stands for the confirming button; without it logOut sends nothing.
    popup()?.close(true)
    await app.pass(500)
  }
  // While the server refuses, page and role must both stay as they were.
  setFault('updateStatus', 'refuse')
  await leave()
  expect([app.router.name, screen.doctor.code]).toEqual(['doctorCenter->MAIN_TAB', '2101011'])
  setFault('updateStatus', null)
  await leave()
  // Once the role is gone, the binding check is expected to give 2.
  expect([app.router.name, app.get('DoctorLoginService').checkIsBindingDoctor()]).toEqual([
    'home->MAIN_TAB',
    2,
  ])
  // Going back from home must not lead into the doctor's pages again.
  app.router.back()
  await app.pass()
  expect(app.router.name).toBe('home->MAIN_TAB')
})

it('lets anybody look around as a doctor of nobody', async () => {
  const screen = await app.go<DoctorLoginController>('doctor_login')
  screen.experience()
  await app.pass()
  expect(current().user).toMatchObject({ DOCTOR_CODE: 'HV01', VIRTUAL_DOCTOR_FLAG: true })
  const center = await app.go<DoctorCenterController>('doctorCenter->MAIN_TAB')
  // The refusal comes as a popup before the password page is opened.
  center.changePwd()
  expect(popup()?.spec.content).toBe('体验模式下不能进行修改密码操作！')
})

it('asks for a hospital first, and enters the one that was logged in to', async () => {
  const store = app.get('CacheServiceBus').getStorageCache()
  store.set('hospitalInfo', { id: '' })
  await app.go('doctor_login')
  expect(app.router.name).toBe('multiple_city_list')

  store.set('hospitalInfo', { id: '2101' })
  const screen = await app.go<DoctorLoginController>('doctor_login')
  Object.assign(screen, { doctorCode: '2101011', password: 'doctor123' })
  screen.login()
  // The app's hospital changes while the login is under way. The doctor must still belong to 2101,
  // where the login was sent, and not to 2201.
  store.set('hospitalInfo', { id: '2201' })
  await app.pass(500)
  expect(app.get('DoctorLoginService').doctor).toMatchObject({ code: '2101011', hospitalId: '2101' })

  // Who is a doctor does not leave by looking around as another one.
  const again = await app.go<DoctorLoginController>('doctor_login')
  again.experience()
  await app.pass()
  // The popup explains the refusal, and the real doctor code is still in place instead of HV01.
  expect([popup()?.spec.content, current().user.DOCTOR_CODE]).toEqual([
    '您已登录医生账号，退出医生账号后才能使用体验模式。',
    '2101011',
  ])
})

it('has a first password replaced, and keeps neither', async () => {
  await logInAsDoctor('2101012', 'first123')
  const screen = shown<DoctorPwdInitController>()
  // The countdown is already locked when the page opens, before anything is submitted here.
  expect([app.router.name, screen.countdown.isLocked]).toEqual(['doctor_pwd_init', true])
  // Each row breaks one rule: no code, 5 characters, 17 characters, and last a wrong code with a
  // password of good length.
  const refusals = [
    ['', '1234567', '验证码不能为空！'],
    ['123456', '12345', '密码必须大于5位！'],
    ['123456', '12345678901234567', '密码必须小于17位！'],
    ['999999', '1234567', '验证码错误，请重新输入'],
  ]
  for (const [code, password, complaint] of refusals) {
    Object.assign(screen, { code, password })
    screen.submit()
    await app.pass(500)
    expect(toast()).toBe(complaint)
  }
  // Sixteen characters is the longest password that passes, one less than the row refused above.
  Object.assign(screen, { code: '123456', password: '1234567890123456' })
  screen.submit()
  await app.pass(500)
  expect(app.router.name).toBe('doctor_login')
  // The first password must not stay in the service after it has been replaced.
  expect(app.get('DoctorPwdInitService').first.doctorPwdOld).toBe('')
  await logInAsDoctor('2101012', '1234567890123456')
  expect(app.router.name).toBe('doctorHome->MAIN_TAB')
})

describe('a doctor', () => {
  // Runs after the outer beforeEach, so the account is logged in by then; the returned promise is
  // awaited.
  beforeEach(() => logInAsDoctor('2101011', 'doctor123'))

  it('changes the password at their own hospital, whichever the app shows', async () => {
    // The app now shows 2201 while the doctor belongs to 2101, and the change must still reach the
    // doctor's own account.
    app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '2201' })
    const screen = await app.go<DoctorChangePwdController>('change_doctor_pwd')
    screen.pwdInfo = { old_pwd: 'doctor123', new_pwd: 'better456' }
    screen.submit()
    await app.pass(500)
    expect([app.router.name, toast()]).toEqual(['doctorCenter->MAIN_TAB', '修改医生密码成功！'])
    expect(doctorAccounts.value[0].password).toBe('better456')
    // Both fields are empty after success because leaving the page clears them.
    expect(screen.pwdInfo).toEqual({ old_pwd: '', new_pwd: '' })
  })

  it('sees why a function is closed', async () => {
    const screen = await app.go<DoctorHomeController>('doctorHome->MAIN_TAB')
    expect(screen.menu.data?.map(({ href }) => href)).toEqual([
      'patientScreening',
      'care_me',
      'evaluation_record',
    ])
    // A copy of the first entry is closed, so the loaded menu itself stays as it was.
    screen.open({ ...screen.menu.data![0], enable: 0, disableInfo: '本院暂未开放' })
    expect([popup()?.spec.content, app.router.name]).toEqual(['本院暂未开放', 'doctorHome->MAIN_TAB'])
  })
})
