/*
 * Drives the login, registration and phone-change screens through a test app with simulated time
 * and server faults. A test opens a screen with `app.go`, fills its fields, calls the handler a
 * button would call and lets time pass before it reads router, toast, memory or storage. Much of
 * it concerns answers that come late, get lost or are refused: what stays locked, which step
 * remains and whether somebody who has left is pulled back. Faults must be set before the request
 * they are meant for leaves.
 */
import { setFault } from '@demo/core/operations'
import { afterEach, describe, expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import { aesEncrypt } from '@/vumo_framework/cipher'
import type { AccountAuthenticationController } from './AccountAuthenticationController'
import type { ChangePhoneController } from './ChangePhoneController'
import type { LoginController } from './LoginController'
import type { RegistController } from './RegistController'

const phone = '13800138000'
// The first test puts a reader on the global object; left there, it would also serve the tests
// that follow.
afterEach(() => void Reflect.deleteProperty(globalThis, 'smsReader'))

async function start(options?: Parameters<typeof startTestApp>[0]) {
  const app = startTestApp(options)
  // Long enough for the start to settle, including the 2000 ms after which the tab bar tries a
  // silent login. Tests that need a fault during the start call `startTestApp` themselves.
  await app.pass(3000)
  const memory = app.get('CacheServiceBus').getMemoryCache()
  // A function, because the toast changes during a test and has to be read at the moment of the
  // check.
  return { ...app, memory, toast: () => app.get('Overlays').toast?.content }
}

const ID_NO = '110101199003078937'
/**
 * Fills in and submits the registration but does not wait for its answer, so a test can still
 * leave the screen or set the pace itself.
 */
async function register(app: Awaited<ReturnType<typeof start>>) {
  const screen = await app.go<RegistController>('regist_user')
  Object.assign(screen.userInfo, { phoneNum: '13900000002', loginNum: '123456', password: 'secret1' })
  screen.registAndLogin()
  return screen
}

it('logs in with the code that the phone reads, unless the user has left meanwhile', async () => {
  // Collects the callbacks instead of answering, so the test decides when a message is read:
  // `readers[0]` belongs to the first request, `readers[1]` to the second.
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

  // Leaves for the registration while the code is still awaited. The code delivered afterwards
  // must not log in.
  screen.doRegist()
  readers[0]('123456')
  await app.pass(2000)
  expect(isLoggedIn()).toBeFalsy()

  await app.go('login')
  screen.quick_login()
  screen.user.phone = phone
  screen.getValiteCode()
  // The counterpart: the same steps without leaving end in a login, so the check above does not
  // pass merely because the code is ignored.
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
  // Accepts 200 to 299 seconds, because part of the lock has already run off when the text is
  // read.
  const text = expect.stringMatching(/^请 2\d\d秒后再登录$/)
  expect(screen.login.loginButton).toMatchObject({ isLocked: true, text })
  screen.quick_login()
  // The lock belongs to the login by password; after the switch to the login by code the button is
  // free at once.
  expect(screen.login.loginButton.isLocked).toBe(false)
})

it('leads an unknown phone to the registration, but nobody who has left', async () => {
  const app = await start()
  const screen = await app.go<LoginController>('login')
  // The round that leaves has to come first: it ends on the login screen, where the second can go
  // on, while the second ends at the registration.
  for (const leaves of [true, false]) {
    screen.quick_login()
    screen.user.phone = '13900000000'
    screen.getValiteCode()
    await app.pass(500)
    expect(app.toast()).toBe('该手机号未注册，请先注册！')
    // The switch falls between the notice and the change of screen, the gap in which a pending
    // move has to be dropped.
    if (leaves) screen.loginByPwd()
    await app.pass(1000)
    expect(app.router.name).toBe(leaves ? 'login' : 'regist_user')
  }
})

it('still knows what the login was for after a new password and on the way through a registration', async () => {
  const app = await start()
  // Stands for what the user came for; it is compared after each detour to see that neither loses
  // it.
  const purpose = { insuranceUrl: 'https://insurance.demo.invalid/' }
  const screen = await app.go<LoginController>('login', purpose)
  screen.userInfo.user = phone
  screen.findPassword()
  await app.pass()
  // The number typed at the login travels along, so it need not be entered again.
  expect(app.router.opened('find_password').phone).toBe(phone)
  app.router.back()
  await app.pass()
  expect(app.get('LoginService').purpose).toMatchObject(purpose)
  screen.doRegist()
  await app.pass()
  expect(app.get('LoginService').purpose).toMatchObject(purpose)
})

it('can ask for a code again after the network failed', async () => {
  const app = await start()
  const { regist } = await app.go<RegistController>('regist_user')
  setFault('sendRegCheckCodeActionC', 'fail')
  regist.getMsgData('13900000001')
  // Locked at once, before the server has answered; the failure has to release it, or the user
  // would wait out a countdown for a message that was not sent.
  expect(regist.countdown.isLocked).toBe(true)
  await app.pass(1000)
  expect(regist.countdown.isLocked).toBe(false)
  setFault('sendRegCheckCodeActionC', null)
  regist.getMsgData('13900000001')
  await app.pass(1000)
  // A running countdown, not just a lock: about one second after the request it is still above
  // 100.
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
  // Closed without a value, so neither of the two answers was given. No lock on the countdown
  // shows that no code was requested.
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
  // Read right after the call with no time passed, since a second tap could follow just as fast.
  expect(screen.login.loginButton.isLocked).toBe(true)
  await app.pass(1000)
  expect(screen.login.loginButton.isLocked).toBe(false)

  screen.quick_login()
  screen.user.phone = phone
  screen.getValiteCode()
  // The request for a code locks in the same way, through the countdown instead of the button.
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
  // Gives access to the scope of the screen that is already showing, in order to read its fields.
  const page = await app.go<AccountAuthenticationController>('account_authentication')
  expect(page.isShow).toBe(true)
  // Going back must not lead to the registration again, which is finished; the home tab takes its
  // place.
  expect(app.router.behind).toBe('home->MAIN_TAB')
})

describe('what a newcomer came for', () => {
  async function come() {
    // The stored hospital is part of the case: the user wants to pay at a clinic and is stopped
    // because nobody is logged in.
    const app = await start({ stored: { hospitalInfo: { id: '2101' } } })
    await app.go('clinicPayment')
    expect(app.router.name).toBe('login')
    await register(app)
    await app.pass(3000)
    expect(app.router.name).toBe('account_authentication')
    return { ...app, page: app.router.shown!.scope as AccountAuthenticationController }
  }

  it('opens once they have given their name', async () => {
    const { page, router, pass } = await come()
    Object.assign(page.user, { name: '林小满', idNo: ID_NO })
    page.goAuthUser()
    await pass(3000)
    // The payment opens with the home tab behind it, so going back passes neither the name form
    // nor the registration.
    expect([router.name, router.behind]).toEqual(['clinicPayment', 'home->MAIN_TAB'])
  })

  it('is forgotten by who skips that', async () => {
    const { page, router, pass } = await come()
    page.afterInput()
    await pass(1000)
    // Skipping the name drops the purpose, and the home tab opens instead of the payment.
    expect(router.name).toBe('home->MAIN_TAB')
  })
})

describe('an attempt to log in or to register that the user has left', () => {
  it('logs nobody in', async () => {
    const app = await start()
    const screen = await app.go<LoginController>('login')
    screen.userInfo = { user: phone, pwd: 'demo123' }
    screen.doLogin('0')
    // Called in the same breath as the login, so the request is under way when the user leaves.
    screen.backToHome()
    await app.pass(3000)
    // The login flag is the one value here that can be true; the screen is listed so that a
    // failure shows where the app was.
    expect([app.memory.get('isLogin'), app.router.name]).not.toContain(true)
  })

  it('pulls nobody out of another screen', async () => {
    const app = await start()
    await register(app)
    // Changes the screen before the registration is answered; the success that arrives later must
    // not lead on to the name form.
    await app.go('find_password')
    await app.pass(3000)
    expect(app.router.name).toBe('find_password')
  })
})

it('tells who registered and was not logged in that there is an account', async () => {
  const app = await start()
  // Fails the login behind the registration, not the registration itself, so the account exists
  // although the screen has not changed.
  setFault('login', 'fail')
  const screen = await register(app)
  await app.pass(2000)
  expect(app.router.name).toBe('regist_user')
  // The same data once more: instead of a complaint about a taken number, the user is sent to the
  // login and told that the account is there.
  screen.registAndLogin()
  await app.pass(2000)
  expect([app.router.name, app.toast()]).toEqual(['login', '账号已注册成功，请直接登录'])
})

it('waits visibly until the list of hospitals has come', async () => {
  // Does without `start`, whose waiting time would let the list of hospitals arrive before the
  // fault is set.
  const app = startTestApp()
  setFault('queryHospitalName', 'hang')
  const screen = await app.go<LoginController>('login')
  screen.userInfo = { user: phone, pwd: 'demo123' }
  screen.doLogin('0')
  await app.pass(5000)
  // After 5 seconds the list is still missing: the screen stays, shows that it is entering and
  // keeps its button locked.
  expect([app.router.name, screen.login.isEntering, screen.login.loginButton.isLocked]).toEqual([
    'login',
    true,
    true,
  ])
  await app.pass(30_000)
  // After 35 seconds in all the app has stopped waiting and lets the user in without the list.
  expect([app.router.name, screen.login.isEntering]).toEqual(['home->MAIN_TAB', false])
})

it('goes on without a patient when the patients cannot be read', async () => {
  const app = await start()
  // Refuses the query for the patient while the login itself succeeds; the one must not undo the
  // other.
  setFault('selectedCustomPatient', 'refuse')
  const screen = await app.go<LoginController>('login')
  screen.userInfo = { user: phone, pwd: 'demo123' }
  screen.doLogin('0')
  await app.pass(3000)
  expect([app.memory.get('isLogin'), app.router.name]).toEqual([true, 'home->MAIN_TAB'])
})

it('remembers nothing of a WeChat account that is not bound yet', async () => {
  const app = await start({ stored: { _app1: aesEncrypt(phone), _app2: aesEncrypt('demo123') } })
  const screen = await app.go<LoginController>('login')
  // Taken before the WeChat steps, so that the comparison at the end covers user and password
  // alike.
  const known = app.get('LoginService').getLocalUserInfo()
  screen.isQuickLogin = '2'
  Object.assign(screen.user, { thirdPhone: '13800138003', thirdCheckCode: '123456' })
  screen.getAPPuserOrRegister()
  await app.pass(1000)
  // Step "2" asks for phone and code, step "3" follows once the account is found; the binding has
  // not been sent yet.
  expect(screen.isQuickLogin).toBe('3')
  screen.backToHome()
  // From step "3" the way back leads one step back, with the typed phone kept, and not out of the
  // login.
  expect([screen.isQuickLogin, screen.user.thirdPhone]).toEqual(['2', '13800138003'])
  expect(app.get('LoginService').getLocalUserInfo()).toEqual(known)
})

// "lose" and "fail" differ in what the server did: with "lose" it has handled the request and just
// the answer is missing, with "fail" the request itself did not get through. The user cannot tell
// them apart, so one more tap has to do in either case.
it.each([
  ['the answer of its binding', 'bindThirdPartyUser', 'lose'],
  ['its binding', 'bindThirdPartyUser', 'fail'],
  ['the answer of the login behind it', 'login', 'lose'],
] as const)('a WeChat account gets in with the next tap when %s was lost', async (_, op, fault) => {
  const app = await start()
  const screen = await app.go<LoginController>('login')
  const account = { AUTHS_CODE: 'new', U_ID: 'new', THIRD_LOGIN_TYPE: '0', PHONE_NUMBER: phone }
  app.get('LoginService').thirdUserInfo = account
  screen.isQuickLogin = '2'
  Object.assign(screen.user, { thirdPhone: phone, thirdCheckCode: '123456' })
  screen.getAPPuserOrRegister()
  await app.pass(1000)
  // Set after the account was found, so that the fault hits the binding or the login and not the
  // step before.
  setFault(op, fault)
  screen.thirdPartyLogin()
  await app.pass(3000)
  setFault(op, null)
  // The step must survive the fault: a return to "2" would demand a new code for an account that
  // may already be bound.
  expect([screen.isQuickLogin, app.get('Current').isLoggedIn]).toEqual(['3', false])
  screen.thirdPartyLogin()
  await app.pass(3000)
  expect([app.router.name, app.get('Current').isLoggedIn]).toEqual(['home->MAIN_TAB', true])
})

// The two marks live in different services and have to end together, so they are read as a pair;
// one left at 1 would make a later login look like that of a report link.
describe('the mark of a report link', () => {
  const marks = (app: Awaited<ReturnType<typeof start>>) => [
    app.get('LoginService').isShortMesReqFlag,
    app.get('AccountAuthenticationService').smRegFlag,
  ]
  it.each([
    ['a log-off', (app) => app.get('LoginService').loginOff()],
    ['the way back from the login', (app) => app.get('LoginService').backToHome()],
    [
      'who leaves the registration',
      async (app) => {
        await app.go('regist_user')
        app.router.back()
      },
    ],
    [
      'who does not give a name',
      async (app) => (await app.go<AccountAuthenticationController>('account_authentication')).afterInput(),
    ],
  ] as [string, (app: Awaited<ReturnType<typeof start>>) => void][])('ends with %s', async (_, end) => {
    const app = await start()
    // Written by hand in place of a login, since the ways out are tested and not the way in.
    app.memory.set('isLogin', true)
    app.get('LoginService').isShortMesReqFlag = 1
    app.get('AccountAuthenticationService').smRegFlag = 1
    // Some of the rows return a promise and some do not; `await` takes both.
    await end(app)
    expect(marks(app)).toEqual([0, 0])
  })
})

// In both rows the silent login does not succeed. With "wrong99" the password itself is at fault
// and is dropped; with "demo123" the server refuses for the test's own reason, which says nothing
// against the password, so it stays.
it.each([
  ['is wrong', 'wrong99', null, ''],
  ['may be right', 'demo123', 'refuse', 'demo123'],
] as const)('a remembered password that %s is kept or forgotten', async (_, pwd, fault, kept) => {
  const flags = { userflag: true, pwdflag: true }
  // Starts the app directly, because the fault has to be in place before the silent login is
  // tried.
  const app = startTestApp({ stored: { _app1: aesEncrypt(phone), _app2: aesEncrypt(pwd), ...flags } })
  setFault('login', fault)
  await app.pass(3000)
  // The phone number remains in both cases, so the user has at most the password to type again.
  expect(app.get('LoginService').getLocalUserInfo()).toEqual({ user: phone, pwd: kept })
})

describe('a new phone number', () => {
  // Logs in first and then opens the form; `checkUser` distinguishes a user's own change, null,
  // from one made by an administrator, here "9".
  async function open(checkUser: string | null = null) {
    const app = await start()
    app.get('LoginService').doLogin({ user: phone, pwd: 'demo123' })
    await app.pass(3000)
    app.memory.set('checkUser', checkUser)
    // Visited first so that it lies behind the form: it is where the administrator's change is
    // expected to return to.
    await app.go('center->MAIN_TAB')
    const screen = await app.go<ChangePhoneController>('change_phone')
    screen.user = { phone: '13900000003', checkCode: '123456' }
    const submit = async () => {
      screen.submit()
      await app.pass(2000)
      // The triple tells where the app is, whether somebody is logged in and which number the
      // device remembers.
      return [app.router.name, app.memory.get('isLogin'), app.get('LoginService').getLocalUserInfo().user]
    }
    return { ...app, submit }
  }
  it.each(['change_phone', 'set_up'])('asks for a new login, also who is at %s by then', async (state) => {
    const { submit, router } = await open()
    // Deliberately not awaited: the request has been sent when the next line changes the screen,
    // and the answer finds the user there.
    const answer = submit()
    router.goTo(state)
    expect(await answer).toEqual(['login', false, '13900000003'])
  })
  it('that an administrator gives somebody leaves what the device remembers', async () => {
    const { submit } = await open('9')
    // The change concerns somebody else's account, so the administrator stays logged in and the
    // device keeps the old number.
    expect(await submit()).toEqual(['center->MAIN_TAB', true, phone])
  })
  it('whose answer is lost is said to be possible, also when the next try is refused', async () => {
    const { submit, toast } = await open()
    const hint = '手机号可能已经更换，请用新手机号登录确认'
    // The server has changed the number but its answer is lost, so the app can neither confirm nor
    // deny it and says that it is possible.
    setFault('updateUserAccountPhone', 'lose')
    expect([await submit(), toast()]).toEqual([['change_phone', true, phone], hint])
    setFault('updateUserAccountPhone', null)
    await submit()
    // The second try is refused because the first one already took the number. The refusal alone
    // would mislead, so the hint is appended on a new line.
    expect(toast()).toBe(`该手机号已被其他账号使用\n${hint}`)
  })
})
