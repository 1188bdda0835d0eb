import { setFault } from '@demo/core/operations'
import { accountByPhone, accounts } from '@demo/world/accounts'
import { expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { AppointmentRegisterController } from './AppointmentRegisterController'
import type { AppointmentRegisterPasswordController } from './AppointmentRegisterPasswordController'
import { chooseDay, doctorOfCase } from './testing'

const PHONE = '13900000021'
const ID_NO = '110101199003078937'

/** A guest of the app has chosen a time. */
async function start(when: 'paidNow' | 'today' = 'paidNow') {
  const hospitalInfo = { id: '2101', name: '北京澄湖医院', is_home_appoint_enable: '1' }
  const app = startTestApp({ stored: { hospitalInfo } })
  await app.pass(3000)
  const booking = await chooseDay(app, await doctorOfCase(app, '顺利'), when)
  await app.go('doctor_info', { ...booking })
  const screen = await app.go<AppointmentRegisterController>('appointment_register', { ...booking })
  const toast = () => app.get('Overlays').toast?.content
  return { ...app, booking, screen, toast }
}
type App = Awaited<ReturnType<typeof start>>

async function fillIn({ screen, pass }: App, more: object = {}) {
  Object.assign(screen.person, { OFTEN_NAME: '赵一鸣', ID_NO, PHONE, ...more })
  screen.getValidateCode(false)
  await pass(1000)
  screen.person.loginNum = '123456'
}
async function register(app: App) {
  app.screen.goToInputPassword()
  await app.pass()
  const screen = app.router.shown!.scope as AppointmentRegisterPasswordController
  Object.assign(screen, { password: 'secret1', rePassword: 'secret1' })
  screen.register()
  await app.pass(3000)
  return screen
}

it.each(['paidNow', 'today'] as const)(
  'makes an account with its patient and goes on with the booking for it (%s)',
  async (when) => {
    const app = await start(when)
    await fillIn(app)
    expect(app.screen.person.countdown.left).toBeGreaterThan(100)
    await register(app)
    expect(app.router.name).toBe(when === 'today' ? 'regist_confirm' : 'appoint_confirm')
    expect(app.router.behind).toBe('doctor_info')
    expect(app.router.opened('appoint_confirm')).toMatchObject(when === 'today' ? {} : app.booking)
    const { isLoggedIn, patient } = app.get('Current')
    expect([isLoggedIn, patient.OFTEN_NAME]).toEqual([true, '赵一鸣'])
  },
)

it('says what is missing, and sends nothing', async () => {
  const app = await start()
  const { screen } = app
  const tries: [object, string][] = [
    [{}, '就诊人不能为空！'],
    [{ OFTEN_NAME: '赵一鸣' }, '联系电话不能为空！'],
    [{ PHONE: '1|900000021' }, '联系电话格式或长度错误！'],
    [{ PHONE: `+86${PHONE}` }, '身份证号不能为空！'],
    [{ ID_NO: '110101199003078938' }, '身份证号格式错误！'],
    [{ ID_NO }, '验证码不能为空！'],
    [{ ID_NO: '', IS_CHILD: true }, '请选择出生日期！'],
  ]
  for (const [typed, complaint] of tries) {
    Object.assign(screen.person, typed)
    screen.goToInputPassword()
    expect(app.toast()).toBe(complaint)
  }
  screen.isAgreed = false
  screen.goToInputPassword()
  expect([app.toast(), app.router.name]).toEqual(['您需要同意我们的协议！', 'appointment_register'])
})

it('registers nobody as a child by the number of an adult', async () => {
  const app = await start()
  await fillIn(app)
  app.screen.startAfresh()
  expect(app.screen.person).toMatchObject({ OFTEN_NAME: '', ID_NO: '', SEX: '', DATE_OF_BIRTH: '', PHONE })
})

it('leads the owner of an account to it, with the booking', async () => {
  const app = await start()
  await fillIn(app, { PHONE: '13800138000' })
  const popup = app.get('Overlays').popup!
  expect(popup.spec.content).toBe('您的账号已经注册过，是否去找回密码？')
  expect(app.screen.person.isPhoneLocked).toBe(false)
  popup.close(true)
  await app.pass()
  expect(app.router.name).toBe('find_password')
  app.router.opened('find_password').onChanged!()
  await app.pass()
  expect(app.get('LoginService').purpose.booking).toMatchObject(app.booking)
})

it('makes no second account when the answer got lost', async () => {
  const app = await start()
  await fillIn(app)
  setFault('quickRigsterForAppoint', 'lose')
  const screen = await register(app)
  expect([app.router.name, !!accountByPhone(PHONE)]).toEqual(['appointmentRegisterPassword', true])
  const { length } = accounts.value
  screen.register()
  await app.pass(1000)
  expect([app.router.name, accounts.value.length]).toEqual(['login', length])
  expect(app.get('LoginService').purpose.booking).toMatchObject(app.booking)
})

it.each([
  ['', '', '密码必须输入！'],
  ['12345', '12345', '密码必须大于5位，小于17位！'],
  ['secret-1', 'secret-1', '密码必须字母、数字或者特殊字符(!@#$*_ )！'],
  ['secret1', 'secret2', '两次输入密码不一致'],
])('refuses the password "%s" with "%s"', async (password, rePassword, complaint) => {
  const app = startTestApp()
  const screen = await app.go<AppointmentRegisterPasswordController>('appointmentRegisterPassword')
  Object.assign(screen, { password, rePassword })
  screen.register()
  expect(app.get('Overlays').toast?.content).toBe(complaint)
})
