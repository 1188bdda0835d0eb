/*
 * Runs the whole app against a demo server and checks what logins do: where they lead, how silent
 * ones end, what passes from one user to the next and what a logout leaves. Most tests start the
 * app, log in through LoginService, let time pass with app.pass and then look at the router, the
 * caches or the toast. Failures come from setFault, or from a replaced fetch where a reply needs a
 * special shape. Tests that have to act while the app is still starting call startTestApp
 * directly, because start() first lets three seconds go by.
 */
import { setFault } from '@demo/core/operations'
import { decrypt } from '@demo/world/secrets'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { CardInfo, CustomPatient } from '@/common/records'
import { memoryStore } from '@/vumo_framework/VumoCacheService'
import { aesEncrypt } from '@/vumo_framework/cipher'
import type { LoginCredentials, LoginKind } from './login_records'

const phone = '13800138000'
const pwd = 'demo123'
const code = '123456'
/**
 * Credentials and kind together, to be spread into logIn. Kind '0' is read from user and pwd, kind
 * '1' from phone and checkCode.
 */
const byPassword: [LoginCredentials, LoginKind] = [{ user: phone, pwd }, '0']
const byCode: [LoginCredentials, LoginKind] = [{ phone, checkCode: code }, '1']

async function start(options?: Parameters<typeof startTestApp>[0]) {
  const app = startTestApp(options)
  // Lets the requests of the start finish, so that they do not mix with those of the test.
  await app.pass(3000)
  const login = app.get('LoginService')
  const memory = app.get('CacheServiceBus').getMemoryCache()
  return {
    ...app,
    login,
    memory,
    // Gives back the spy that was passed as afterLogin, so a test can see whether the login called
    // it or led somewhere else.
    async logIn(credentials: LoginCredentials, kind: LoginKind = '0') {
      const done = vi.fn()
      login.doLogin(credentials, done, kind)
      await app.pass(3000)
      return done
    },
    /** What the reload of the page leaves: the device's own store. */
    restart() {
      // Everything else leaves the memory cache, while localStorage stays untouched, so remembered
      // credentials survive. Object.keys is a snapshot, which allows removing entries inside the
      // loop.
      const kept = ['token4FullCheck', 'currentUserSource', 'hospitalList']
      for (const key of Object.keys(memoryStore.entries)) if (!kept.includes(key)) memory.remove(key)
    },
    patient: () => memory.get<CustomPatient>('currentCustomPatient'),
    card: () => memory.get<CardInfo>('currentCardInfo'),
    toast: () => app.get('Overlays').toast?.content,
  }
}

/** The parameters of every login request that leaves the app. */
function watchLogins() {
  const sent: URLSearchParams[] = []
  // Taken before the spy is set; otherwise the replacement would call itself without end.
  const outside = globalThis.fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation((input, init) => {
    const { searchParams } = new URL(String(input))
    if (searchParams.get('op') === 'login') sent.push(searchParams)
    return outside(input, init)
  })
  // The array is handed out while still empty and fills as requests leave, so it has to be read
  // after the logins.
  return sent
}

// Undoes the spies on fetch and other methods. Globals set with vi.stubGlobal are not covered; the
// test that uses them removes them itself.
afterEach(() => void vi.restoreAllMocks())

// Each row holds a title, a function that reshapes the data of the patient reply, and the name
// expected in the end. The first turns the list into a string, the second into an empty object.
it.each<[string, (patients: unknown) => unknown, string | undefined]>([
  ['as their JSON text', JSON.stringify, '陈思远'],
  // They are asked for once more with the next screen.
  ['in a shape that nobody can read', () => ({}), '陈思远'],
])('a login ends also when the patients come %s', async (_, shape, name) => {
  const app = await start()
  const outside = globalThis.fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    const response = await outside(input, init)
    if (!String(input).includes('selectedCustomPatient')) return response
    const reply = await response.json()
    return Response.json({ ...reply, data: shape(reply.data) })
  })
  // Opened before the login, so that ending on this screen shows that the login ran through to its
  // last step.
  await app.go('messagecenter')
  await app.logIn(...byPassword)
  expect([app.router.name, app.patient()?.OFTEN_NAME]).toEqual(['messagecenter', name])
})

// Each row names the operation that goes wrong and how: with a refusal that carries a message, or
// with a fetch that rejects.
it.each([
  ['the list of hospitals', 'a notice', 'queryHospitalName'],
  ['the change of hospital', 'a notice', 'queryHosConfig'],
  ['the patient', 'a notice', 'selectedCustomPatient'],
  ["a link's patient", 'a notice', 'updateSelectFlag'],
  ["a link's patient", 'no answer', 'updateSelectFlag'],
])('a good login goes on when asking for %s brings %s', async (_, reply, op) => {
  // The stored hospital differs from the account's own, 2101, so that the login has a hospital to
  // change.
  const app = startTestApp({ stored: { hospitalInfo: { id: '2201' } } })
  const outside = globalThis.fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    if (!String(input).includes(`op=${op}`)) return outside(input, init)
    // A rejected TypeError is how fetch reports that the network failed.
    if (reply === 'no answer') throw new TypeError('Failed to fetch')
    return Response.json({ success: false, next: false, message: '系统维护中' })
  })
  await app.go('login')
  const login = app.get('LoginService')
  // The state that a message link leaves behind; these rows are about the request for the patient
  // of such a link.
  if (op === 'updateSelectFlag')
    Object.assign(login, { isWeiXinReqFlag: 1, wxParamObj: { wxForward: 'message_main' } })
  login.doLogin({ user: phone, pwd }, () => login.afterLogin())
  await app.pass(3000)
  // Besides the screen, the entering state must have ended, or the login button would stay
  // blocked.
  expect([app.router.name, login.isEntering]).toEqual(['home->MAIN_TAB', false])
  if (reply === 'a notice') expect(app.get('Overlays').toast?.content).toBe('系统维护中')
})

describe('a silent login', () => {
  it.each([
    [byPassword, 'PASSWORD'],
    [byCode, 'SECURITY_CODE'],
  ] as const)('sends the secret of the last login with the time of that login', async (way, name) => {
    const app = await start()
    // Set after the start, so that only the login by hand and the silent one are counted.
    const sent = watchLogins()
    await app.logIn(...way)
    app.restart()
    // A whole day passes, so a salt time made anew would differ clearly from the first one.
    await app.pass(86_400_000)
    app.login.autoLoad()
    await app.pass(3000)
    const secrets = sent.map((params) => decrypt(params.get(name)!))
    // The decrypted text is the secret, a separator and 13 digits of time, such as demo123$$@@ and
    // the digits. The second entry must equal the first, which proves that the old time was used
    // again; the length of the array proves that exactly two logins were sent.
    expect(secrets).toEqual([expect.stringMatching(/^(demo123|123456)\$\$@@\d{13}$/), secrets[0]])
    expect(app.memory.get('isLogin')).toBe(true)
  })

  it('by the address that opened the app happens no more once the user has logged out', async () => {
    const app = await start({ path: '?wx_forward=home&openid=demo-open-id&isNeedAutoRegister=1#/' })
    // The address alone has logged the user in during start(). Without this check, the final false
    // could also mean that no login ever happened.
    expect(app.memory.get('isLogin')).toBe(true)
    app.login.logoff()
    await app.go('messagecenter')
    await app.pass(3000)
    expect([app.router.name, app.memory.get('isLogin')]).toEqual(['login', false])
  })

  it('that ends while the user is on the login screen leads on from there', async () => {
    // The encrypted phone and password with both flags set are what lets the app log in by itself
    // at the start.
    const remembered = { _app1: aesEncrypt(phone), _app2: aesEncrypt(pwd), userflag: true, pwdflag: true }
    const app = startTestApp({ stored: remembered })
    await app.go('login')
    await app.pass(3000)
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  // The columns are the title, the screen opened meanwhile, the fault of the login, the screen
  // expected at the end and whether the user is then logged in.
  it.each<[string, string | null, 'refuse' | null, string, isIn: boolean]>([
    ['opens what waits for it', null, null, 'messagecenter', true],
    ['takes nobody away from what they have begun', 'schedule', null, 'schedule', true],
    ['nor does one that is refused', 'schedule', 'refuse', 'schedule', false],
  ])('%s', async (_, begun, fault, shown, isIn) => {
    const remembered = { _app1: aesEncrypt(phone), _app2: aesEncrypt(pwd), userflag: true, pwdflag: true }
    const stored = { ...remembered, hospitalInfo: { id: '2101' } }
    const app = startTestApp({ path: '?wx_forward=home#/', stored })
    // Set before any time passes, so the silent login of the start already meets the fault; null
    // means no fault.
    setFault('login', fault)
    app.router.go('messagecenter')
    const gate = app.get('UserFilterDef')
    // No time has passed since the start, so the login is still running: the gate holds
    // messagecenter back and the screen before it stays.
    expect([app.router.name, gate.isLoggingIn]).toEqual(['home->MAIN_TAB', true])
    if (begun) app.router.goTo(begun)
    // Opening another screen ends the waiting at once, not only when the login replies.
    expect(gate.isLoggingIn).toBe(!begun)
    await app.pass(5000)
    expect([app.router.name, app.get('Current').isLoggedIn]).toEqual([shown, isIn])
  })

  it('of a link for health cards leaves the hospital of what was begun meanwhile', async () => {
    const remembered = { _app1: aesEncrypt(phone), _app2: aesEncrypt(pwd), userflag: true, pwdflag: true }
    const stored = { ...remembered, hospitalInfo: { id: '2101' } }
    // Both courses run with the same stored data. Who opens schedule meanwhile keeps hospital
    // 2101; who just waits ends without one, which shows as an empty id. These are the two
    // branches for health cards in loggedIn.
    for (const begun of [true, false]) {
      const app = startTestApp({ path: '?wx_forward=home&isOnlyQueryHealthCardHos=1#/', stored })
      app.router.go('messagecenter')
      if (begun) app.router.go('schedule')
      await app.pass(5000)
      expect([app.get('Current').isLoggedIn, app.get('Current').hospital.id]).toEqual([
        true,
        begun ? '2101' : '',
      ])
    }
  })

  it('counts no more once the user has logged out', async () => {
    const app = await start()
    await app.logIn(...byPassword)
    app.restart()
    app.login.autoLoad()
    // Follows autoLoad without any time between, so the login is still on its way when the user
    // logs out. Its later reply must not set isLogin again.
    app.login.logoff()
    await app.pass(3000)
    expect(app.memory.get('isLogin')).toBe(false)
  })

  // One row gets a reply that says no, the other none at all. Both have to release the gate, or
  // the user would wait for ever.
  it.each([
    ['is refused', 'refuse'],
    ['gets no answer', 'fail'],
  ] as const)('that %s leads a waiting gate to the login screen', async (_, fault) => {
    const remembered = { _app1: aesEncrypt(phone), _app2: aesEncrypt(pwd), userflag: true, pwdflag: true }
    const app = startTestApp({ path: '?wx_forward=home#/', stored: remembered })
    setFault('login', fault)
    app.router.go('messagecenter')
    // Before the reply the gate still waits, so the login screen must not show yet.
    expect(app.router.name).not.toBe('login')
    await app.pass(3000)
    expect(app.router.name).toBe('login')
    // Neither does a later gate wait for it.
    app.router.go('home->MAIN_TAB')
    app.router.go('messagecenter')
    // Checked without letting time pass: with no silent login running, the gate goes to the login
    // screen immediately.
    expect(app.router.name).toBe('login')
  })
})

it('leaves nothing of a person after the logout', async () => {
  const app = await start()
  const storage = app.get('CacheServiceBus').getStorageCache()
  // Put in by hand, since none of the three logins below goes through the step that would store
  // it.
  storage.set('telUserInfo', { PHONE_NUMBER: phone, KEY: 'secret key' })
  // One login of each kind, so that whatever each of them stores is there when the user logs out.
  await app.logIn(...byCode)
  await app.logIn(...byPassword)
  app.login.thirdUserInfo = { AUTHS_CODE: 'demo-open-id', U_ID: 'demo-open-id', THIRD_LOGIN_TYPE: '0' }
  await app.logIn({}, '2')
  const secrets = [phone, pwd, code, 'demo-open-id', 'secret key', '陈思远']
  // Lists the secrets found in localStorage or the memory cache, as plain text or in AES form. The
  // filter keeps their order, so the result can be compared with the whole list.
  const known = () =>
    secrets.filter((secret) =>
      [secret, aesEncrypt(secret)].some((text) =>
        JSON.stringify([{ ...localStorage }, memoryStore.entries]).includes(text),
      ),
    )
  // All six must be found before the logout; otherwise the empty list after it would prove
  // nothing.
  expect(known()).toEqual(secrets)
  app.login.loginOff()
  expect(known()).toEqual([])

  const sent = watchLogins()
  // With each stored kind of login, autoLoad must find nothing left to log in with.
  for (const type of ['0', '1', '2']) {
    storage.set('type', type)
    app.login.autoLoad()
    await app.pass()
  }
  expect(sent).toEqual([])
})

describe('who logs in after somebody else', () => {
  it('never gets the card of the one before', async () => {
    const app = await start()
    await app.logIn(...byPassword)
    // Makes sure that a card of the first user is there, since only then can it be passed on by
    // mistake.
    expect(app.card()?.USER_VS_ID).toBe(app.patient()?.USER_VS_ID)
    // The second user logs in without a logout between, so nothing but the login itself can clear
    // the old card.
    await app.logIn({ user: '13800138003', pwd })
    expect(app.patient()?.OFTEN_NAME).toBe('孙晓棠')
    // An empty object means a patient without a card; null would mean no patient at all.
    expect(app.card()).toEqual({})
  })

  it('gets a card of the current hospital when their own cannot become current', async () => {
    const app = startTestApp({ stored: { hospitalInfo: { id: '2201' } } })
    // Without the list of hospitals the account's own hospital cannot be chosen, so 2201 stays
    // current and the card has to match it.
    setFault('queryHospitalName', 'fail')
    app.get('LoginService').doLogin({ user: phone, pwd })
    await app.pass(3000)
    expect(app.get('CacheServiceBus').getMemoryCache().get('currentCardInfo')).toMatchObject({
      HOSPITAL_ID: '2201',
    })
  })

  it('gets their own hospital even when the list of hospitals comes late', async () => {
    const app = startTestApp({ stored: { hospitalInfo: { id: '2201' } } })
    // The list asked for at the start never arrives in time. The fault is lifted before the login,
    // which must still reach hospital 2101 and not settle for the stored 2201.
    setFault('queryHospitalName', 'hang')
    await app.pass(3000)
    setFault('queryHospitalName', null)
    app.get('LoginService').doLogin({ user: phone, pwd })
    await app.pass(3000)
    const stored = app.get('CacheServiceBus').getStorageCache()
    expect(stored.get('hospitalInfo')).toMatchObject({ id: '2101' })
  })

  it('has no patient at all when theirs cannot be loaded', async () => {
    const app = await start()
    await app.logIn(...byPassword)
    // The next screen asks once more, in its own way.
    for (const op of ['selectedCustomPatient', 'queryCustomPatient']) setFault(op, 'fail')
    await app.logIn({ user: '13800138003', pwd })
    // Null for both shows that the first user's patient and card are gone, even though nothing
    // came to replace them.
    expect([app.patient(), app.card()]).toEqual([null, null])
  })

  it('keeps their own login time for the next start', async () => {
    const app = await start()
    await app.logIn(...byPassword)
    await app.logIn({ user: '13800138003', pwd })
    // These entries are named after the user, so the one of the first phone must be gone after the
    // second login.
    const keys = Object.keys(localStorage).filter((key) => key.endsWith('_KY'))
    expect(keys).toEqual(['13800138003_KY'])
  })
})

it('reads damaged card lists as no cards and one card of each number', async () => {
  const app = await start()
  await app.logIn(...byPassword)
  // Both entries have PATIENT_ID '1'. Card 'b' is expected to remain, which is the later one and
  // the one with an ID_NO.
  const cards = [
    { PATIENT_ID: '1', CARD_NO: 'a' },
    { PATIENT_ID: '1', CARD_NO: 'b', ID_NO: 'x' },
  ]
  // Answers just the next fetch, so getSelectCustomInfo has to follow at once. USER_VS_ID is taken
  // from the current patient so that the reply fits them.
  const reply = (DETIAL_LIST?: string) => {
    const { USER_VS_ID } = app.patient()!
    const body = { success: true, data: [{ USER_VS_ID, DETIAL_LIST }] }
    vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response(JSON.stringify(body)))
    app.login.getSelectCustomInfo()
    return app.pass()
  }
  await reply(JSON.stringify(cards))
  expect([app.card()?.CARD_NO, app.patient()?.CARD_NO]).toEqual(['b', 'b'])
  // In turn: valid JSON that is not a list, an empty text, broken JSON, and undefined, which
  // JSON.stringify leaves out of the reply altogether.
  for (const text of ['null', '', '[', undefined]) {
    // A foreign card is put in first. Finding an empty object afterwards shows that it was cleared
    // and not merely never set.
    app.memory.set('currentCardInfo', { CARD_NO: 'c', USER_VS_ID: '8' })
    await reply(text)
    expect([app.card(), app.patient()?.CARD_NO]).toEqual([{}, ''])
  }
})

describe('after a login the first of these decides where it leads', () => {
  // Shared with the first case, whose name and target are the doctor list.
  const consult = { wxForward: 'consult_doctor_list', wxPushType: '34', wxDeptCode: '17' }
  /** Each case still has what the later ones look at. */
  const cases = [
    ['a push of the doctor list', { isWeiXinReqFlag: 2, wxParamObj: consult }, 'consult_doctor_list'],
    [
      'a message link to an order, without a login screen',
      { isWeiXinReqFlag: 1, isAutoLogin: true, wxParamObj: { wxForward: 'wait_chatting' } },
      'wait_chatting',
    ],
    [
      'a message link',
      { isWeiXinReqFlag: 1, wxParamObj: { wxForward: 'message_main' } },
      'message->MAIN_TAB',
    ],
    ['a message link for somebody else', { isWeiXinReqFlag: 2 }, 'home->MAIN_TAB'],
    ['a report link', { isShortMesReqFlag: 1 }, 'index_hosp'],
    ['a report link that cannot be served', { isShortMesReqFlag: 3 }, 'home->MAIN_TAB'],
    ['a registration by a report link', { smRegFlag: 1 }, 'index_hosp'],
    ['an entry with a target', { target: { state: 'attending_doctor' } }, 'attending_doctor'],
    ['an entry with an unknown target', { target: { state: '%' } }, 'home->MAIN_TAB'],
    ['a plain login', {}, undefined],
  ] as const

  // The position is added to each row so that a case can merge its own state with that of all
  // later ones. Object.assign lets the last value win, hence the reversal: the case's own values
  // are applied last. For the link for somebody else, flag 2 is set while the report link, the
  // registration and the target are present too, and it must still lead home.
  it.each(cases.map((one, at) => [...one, at] as const))('%s', async (_, __, target, at) => {
    const app = await start()
    await app.logIn(...byPassword)
    // Taken out of the rest because it belongs to AccountAuthenticationService and not to
    // LoginService.
    const { smRegFlag, ...flags } = Object.assign(
      {},
      ...cases
        .slice(at)
        .map(([, set]) => set)
        .reverse(),
    )
    Object.assign(app.login, flags)
    if (smRegFlag) app.get('AccountAuthenticationService').smRegFlag = smRegFlag
    // Records the target without changing the screen, so that no opened screen adds requests or
    // further moves.
    const go = vi.spyOn(app.router, 'goTo').mockReturnValue(true)
    const plain = vi.fn()
    // Replaces the callback of the login above, which has already ended; getSelectCustomInfo then
    // runs the last part of a login again.
    app.login.toLoginAfter = plain
    app.login.getSelectCustomInfo()
    await app.pass()
    // Without any move there is no first call, which gives the undefined that the plain login
    // expects.
    expect(go.mock.calls[0]?.[0]).toBe(target)
    // The callback is the last resort: it runs only if none of the other cases has chosen a
    // screen.
    expect(plain).toHaveBeenCalledTimes(target ? 0 : 1)
  })
})

describe('something that waits for the login', () => {
  // A guest with a stored hospital opens a screen that needs a login, then logs in. The result is
  // the screen and the hospital they end up with. The given stored data is spread last, so a test
  // can replace the hospital.
  const wait = async (stored: object, leave = false) => {
    const app = await start({ stored: { hospitalInfo: { id: '2201' }, ...stored } })
    await app.go('messagecenter')
    // Going back gives up the waiting screen; the login opened afterwards is a new one that
    // nothing waits for.
    if (leave) {
      app.router.back()
      await app.go('login')
    }
    app.login.doLogin({ user: phone, pwd }, () => app.login.afterLogin())
    await app.pass(3000)
    return [app.router.name, app.get('Current').hospital.id]
  }

  it('goes on in the hospital that the guest had chosen', async () => {
    // The account's own hospital is 2101, so 2201 shows that the guest's choice won over it.
    expect(await wait({})).toEqual(['messagecenter', '2201'])
  })
  it("goes on in the account's own hospital when none was chosen", async () => {
    // An empty id counts as no choice, and the login may put the account's hospital in.
    expect(await wait({ hospitalInfo: { id: '' } })).toEqual(['messagecenter', '2101'])
  })
  it('is forgotten with its hospital by who goes back', async () => {
    // Both are forgotten together: the login leads home, and the hospital is the account's again.
    expect(await wait({}, true)).toEqual(['home->MAIN_TAB', '2101'])
  })
})

it('opens a screen behind the login, and back from there skips the login', async () => {
  const app = await start()
  await app.go('abouthelv_feedback')
  expect(app.router.name).toBe('login')
  const done = await app.logIn(...byPassword)
  expect(app.router.name).toBe('abouthelv_feedback')
  // The waiting screen takes precedence, so the callback given to doLogin is not needed.
  expect(done).not.toHaveBeenCalled()
  // The login screen must not stay in the history, or going back would show it to somebody already
  // logged in.
  expect(app.router.behind).toBe('home->MAIN_TAB')
})

it('leads on from the login screen once, after the patient is known', async () => {
  const app = await start({ path: '?wx_forward=home&hospitalID=2201&businessType=0#/' })
  await app.go('login')
  // Holds up only the request for the patient; the login itself is answered.
  setFault('selectedCustomPatient', 'hang')
  app.login.doLogin({ user: phone, pwd }, () => app.login.afterLogin())
  await app.pass(3000)
  setFault('selectedCustomPatient', null)
  // The login has succeeded, but the patient is not known yet, so the user must still be on the
  // login screen.
  expect(app.router.name).toBe('login')
  await app.pass(30_000)
  expect(app.router.name).toBe('home->MAIN_TAB')
})

it('shows why a login was refused when nothing says that it is locked', async () => {
  const app = await start()
  // This refusal is expected without lock fields: secondsLocked then gives 0 and no countdown
  // starts.
  setFault('login', 'refuse')
  const done = await app.logIn(...byPassword)
  expect(app.toast()).toBe('服务器拒绝了请求')
  // The button was locked while the request ran and has to be free again after an ordinary
  // refusal.
  expect(app.login.loginButton.isLocked).toBe(false)
  expect(done).not.toHaveBeenCalled()
})

it.each(['http://insurance.example/', 'https://insurance.example/', 'javascript:alert(1)'])(
  'never hands the user over to %s',
  async (address) => {
    const app = await start()
    await app.logIn(...byPassword)
    // Watches the request that would identify the user to the other side; for each of the three
    // addresses it must not even be made.
    const identify = vi.spyOn(app.get('HomeService'), 'getRiskUrl')
    app.router.go('login')
    app.login.goRiskWithUserInfo(address)
    expect(identify).not.toHaveBeenCalled()
    // The user is not left on the login screen but led home instead.
    expect(app.router.name).toBe('home->MAIN_TAB')
  },
)

it.each(['Android', 'iOS'])(
  'on %s the doctor of a video consultation can call who has logged in',
  async (platform) => {
    const TyRtc = { login: vi.fn(), logout: vi.fn(), video: vi.fn() }
    // Both globals have to exist before the app starts, so that it finds the platform and the call
    // plugin from the beginning.
    vi.stubGlobal('device', { platform })
    vi.stubGlobal('TyRtc', TyRtc)
    const app = await start()
    await app.logIn(...byPassword)
    // Only the third argument of each call is compared. The single row also shows that one login
    // signs in to the calls exactly once.
    expect(TyRtc.login.mock.calls.map(([, , account]) => account)).toEqual([
      [phone, '陈思远', expect.anything(), expect.stringMatching(/user_male\.png$/)],
    ])
    // Set by hand to put the user among those with a record of such consultations before the
    // logout.
    app.login.hasNetRecord = true
    app.login.logoff()
    // One call with an empty list, so the logout signs out of the calls once as well.
    expect(TyRtc.logout.mock.calls.map(([, , list]) => list)).toEqual([[]])
    vi.unstubAllGlobals()
  },
)
