import { setFault } from '@demo/core/operations'
import { afterEach, expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { AccountAuthenticationController } from './AccountAuthenticationController'
import type { LoginController } from './LoginController'
import type { RegistController } from './RegistController'

const phone = '13800138000'
afterEach(() => void Reflect.deleteProperty(globalThis, 'smsReader'))

async function start() {
  const app = startTestApp()
  await app.pass(3000)
  return { ...app, toast: () => app.get('Overlays').toast?.content }
}

it('logs in with the code that the phone reads, unless the user has left meanwhile', async () => {
  const readers: ((code: string) => void)[] = []
  Object.assign(globalThis, {
    smsReader: { getMessage: (done: (code: string) => void) => readers.push(done) },
  })
  const app = await start()
  const isLoggedIn = () => app.get('CacheServiceBus').getMemoryCache().get('isLogin')
  const screen = await app.go<LoginController>('login')
  screen.quick_login()
  screen.user.phone = phone
  screen.getValiteCode()
  await app.pass()
  expect(screen.quick.countdown.left).toBe(120)

  screen.doRegist()
  readers[0]('123456')
  await app.pass(2000)
  expect(isLoggedIn()).toBeFalsy()

  await app.go('login')
  screen.quick_login()
  screen.user.phone = phone
  screen.getValiteCode()
  readers[1]('123456')
  await app.pass(2000)
  expect(isLoggedIn()).toBe(true)
})

it('shows how long an account is locked, and leaves the other way to log in open', async () => {
  const app = await start()
  const screen = await app.go<LoginController>('login')
  screen.userInfo = { user: '13800138002', pwd: 'demo123' }
  screen.doLogin('0')
  await app.pass(1000)
  const text = expect.stringMatching(/^请 2\d\d秒后再登录$/)
  expect(screen.login.loginButton).toMatchObject({ isLocked: true, text })
  screen.quick_login()
  expect(screen.login.loginButton.isLocked).toBe(false)
})

it('leads an unknown phone to the registration, but nobody who has left', async () => {
  const app = await start()
  const screen = await app.go<LoginController>('login')
  for (const leaves of [true, false]) {
    screen.quick_login()
    screen.user.phone = '13900000000'
    screen.getValiteCode()
    await app.pass(500)
    expect(app.toast()).toBe('该手机号未注册，请先注册！')
    if (leaves) screen.loginByPwd()
    await app.pass(1000)
    expect(app.router.name).toBe(leaves ? 'login' : 'regist_user')
  }
})

it('keeps a waiting insurance page for a recovered password only', async () => {
  const app = await start()
  const login = app.get('LoginService')
  const screen = await app.go<LoginController>('login')
  Object.assign(login, { frontPage: '5', insuranceUrl: 'https://insurance.demo.invalid/' })
  screen.findPassword()
  await app.pass()
  expect(login.frontPage).toBe('5')
  app.router.back()
  await app.pass()
  screen.backToHome()
  expect(login).toMatchObject({ frontPage: '', insuranceUrl: undefined })
})

it('can ask for a code again after the network failed', async () => {
  const app = await start()
  const { regist } = await app.go<RegistController>('regist_user')
  setFault('sendRegCheckCodeActionC', 'fail')
  regist.getMsgData('13900000001')
  expect(regist.countdown.isLocked).toBe(true)
  await app.pass(1000)
  expect(regist.countdown.isLocked).toBe(false)
  setFault('sendRegCheckCodeActionC', null)
  regist.getMsgData('13900000001')
  await app.pass(1000)
  expect(regist.countdown.left).toBeGreaterThan(100)
})

it('does nothing when the notice of a taken phone closes without an answer', async () => {
  const app = await start()
  const screen = await app.go<RegistController>('regist_user')
  screen.userInfo.phoneNum = '13800138003'
  screen.sendRegCheckCode()
  await app.pass()
  const overlays = app.get('Overlays')
  expect(overlays.popup?.spec.title).toBe('注册提醒')
  overlays.closePopup()
  await app.pass(1000)
  expect(screen.regist.countdown.isLocked).toBe(false)
  expect(app.router.name).toBe('regist_user')
})

it('keeps its buttons from a second tap until the server has answered', async () => {
  const app = await start()
  const screen = await app.go<LoginController>('login')
  screen.userInfo = { user: phone, pwd: 'wrong99' }
  screen.doLogin('0')
  expect(screen.login.loginButton.isLocked).toBe(true)
  await app.pass(1000)
  expect(screen.login.loginButton.isLocked).toBe(false)

  screen.quick_login()
  screen.user.phone = phone
  screen.getValiteCode()
  expect(screen.quick.countdown.isLocked).toBe(true)
})

it('leads a newcomer to the real name, and back from there past the registration', async () => {
  const app = await start()
  await app.go('login')
  const screen = await app.go<RegistController>('regist_user')
  Object.assign(screen.userInfo, { phoneNum: '13900000002', loginNum: '123456', password: 'secret1' })
  screen.registAndLogin()
  await app.pass(2000)
  expect(app.router.name).toBe('account_authentication')
  const page = await app.go<AccountAuthenticationController>('account_authentication')
  expect(page.isShow).toBe(true)
  expect(app.router.behind).toBe('home->MAIN_TAB')
})
