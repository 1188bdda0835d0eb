/*
 * Runs the filters in a test app, through gated screens and by direct calls, and checks which
 * screen is shown and whether a request's onFinash runs. The tests play the part of the screens:
 * they write the login, patient, card or hospital into the caches and then call doFinashIfNeed or
 * answer the question. The order counts, since a filter tests the caches at the moment it is
 * asked.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { AppConfig } from '../AppConfig'
import { CACHE_CONSTANTS } from '../CACHE_CONSTANTS'
import { startTestApp } from '../testing'

const { MEMORY_CACHE } = CACHE_CONSTANTS
const hospitalInfo = { id: '2101' }
const patient = { USER_VS_ID: '9' }

/**
 * The first argument fills the storage cache, the second the memory cache under the key names of
 * MEMORY_CACHE. Writing a record with know resumes no request by itself. Without a popup, answer
 * does nothing and question gives undefined.
 */
function start(stored = {}, known: Partial<Record<keyof typeof MEMORY_CACHE, unknown>> = {}) {
  const app = startTestApp({ stored })
  const memory = app.get('CacheServiceBus').getMemoryCache()
  const know = (records: typeof known) => {
    for (const [name, value] of Object.entries(records))
      memory.set(MEMORY_CACHE[name as keyof typeof MEMORY_CACHE], value)
  }
  know(known)
  const answer = (isOk?: boolean) => app.get('Overlays').popup?.close(isOk)
  return { ...app, know, answer, question: () => app.get('Overlays').popup?.spec.content }
}

afterEach(() => {
  vi.unstubAllGlobals()
  // AppConfig is shared by the tests, so the edition set to "03" further down would otherwise leak
  // into later ones.
  AppConfig.BRANCH_VERSION = '00'
})

describe('a gated screen', () => {
  it('opens after the login when the login has brought the patient along', () => {
    const app = start({ hospitalInfo })
    app.router.go('report_multiple')
    expect(app.router.name).toBe('login')
    app.know({ IS_LOGIN: true, CURRENT_CUSTOM_PATIENT: patient })
    // This is the same onBefore that goOn uses: the login drops out of the history, which leaves
    // the home tab behind the report.
    app.get('UserFilterDef').doFinashIfNeed({ onBefore: () => app.router.makeBehindCurrent() })
    expect(app.router.name).toBe('report_multiple')
    expect(app.question()).toBeUndefined()
    expect(app.router.behind).toBe('home->MAIN_TAB')
  })

  it('asks for one thing after the other', () => {
    const app = start()
    app.router.go('medicineOrder')
    expect(app.router.name).toBe('hospital_selector')
    app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', hospitalInfo)
    app.get('HospitalFilterDef').doFinashIfNeed()
    expect(app.router.name).toBe('login')
    // Leaving the login screen without a login lets nothing go on.
    app.get('UserFilterDef').doFinashIfNeed()
    expect(app.router.name).toBe('login')
    app.know({ IS_LOGIN: true })
    app.get('UserFilterDef').doFinashIfNeed()
    // The patient and card filters ask before they open a screen, so each needs a true answer
    // here; the hospital and login steps do not.
    app.answer(true)
    expect(app.router.name).toBe('custom_patient')
    app.know({ CURRENT_CUSTOM_PATIENT: patient })
    app.get('SelectCustomPatientDef').doFinashIfNeed()
    app.answer(true)
    expect(app.router.name).toBe('patient_card_select')
    // The patient record serves as a card because the card filter reads nothing but USER_VS_ID.
    app.know({ CURRENT_CARD_INFO: patient })
    app.get('SelectCardDef').doFinashIfNeed()
    expect(app.router.name).toBe('medicineOrder')
  })

  it('does not open for a stored hospital without an id', () => {
    const app = start({ hospitalInfo: [] })
    app.router.go('schedule')
    expect(app.router.name).toBe('hospital_selector')
  })
})

// The two requests wait in different filter objects, each with its own params and isUnFinash, so
// finishing the hospital request leaves the login request untouched.
it('lets each of two interrupted requests go on with what it was for', () => {
  const app = start()
  const [first, second, third] = [vi.fn(), vi.fn(), vi.fn()]
  const invoke = (id: string, onFinash: () => void) =>
    app.get('FilterChainInvoker').invokeChain({ id, token: id, onFinash })
  invoke('SELECT_HOSPITAL_FILTER', first)
  invoke('USER_LOGIN_FILTER', second)
  app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', hospitalInfo)
  app.get('HospitalFilterDef').doFinashIfNeed()
  expect([first, second].map((action) => action.mock.calls.length)).toEqual([1, 0])

  // The same filter keeps the later request only.
  invoke('USER_LOGIN_FILTER', third)
  app.know({ IS_LOGIN: true })
  app.get('UserFilterDef').doFinashIfNeed()
  // The first call has cleared isUnFinash, so this one returns early and the third action stays at
  // one call.
  app.get('UserFilterDef').doFinashIfNeed()
  expect([first, second, third].map((action) => action.mock.calls.length)).toEqual([1, 0, 1])
})

it('ends a request when the login screen takes over', () => {
  const app = start()
  const onFinash = vi.fn()
  const filter = app.get('UserFilterDef')
  filter.run({ token: 'queue', onFinash })
  app.know({ IS_LOGIN: true })
  // Calling stopAction sets isStopped to the filter's isStoppable, which is true for the login; a
  // filter that keeps the default false would run onFinash all the same.
  filter.doFinashIfNeed({ onBefore: ({ stopAction }) => stopAction() })
  filter.doFinashIfNeed()
  expect(onFinash).not.toHaveBeenCalled()
  // The token is copied before the stop is looked at, so it tells afterwards what the login was
  // for.
  expect(filter.token).toBe('queue')
})

it.each([
  ['back', (app: ReturnType<typeof start>) => app.router.back()],
  ['to a tab', (app: ReturnType<typeof start>) => app.router.go('center->MAIN_TAB')],
])('forgets a request when the user goes %s without a result', (_, leave) => {
  const app = start()
  const onFinash = vi.fn()
  app.router.go('login')
  app.get('HospitalFilterDef').run({ token: 'appointment', onFinash })
  app.router.go('hospital_detail')
  app.router.back()
  // If the selector sits at place 2, the detail screen is at 3 and going back gives 2, which is
  // not below 2, so the request is kept.
  expect(app.get('HospitalFilterDef').isUnFinash).toBe(true)
  leave(app)
  // The hospital is stored only after leaving: had it been there before, the test in dropIfLeft
  // would have succeeded and kept the request.
  app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', hospitalInfo)
  app.get('HospitalFilterDef').doFinashIfNeed()
  expect(onFinash).not.toHaveBeenCalled()
})

it('goes on with a request whose login leads over the home tab', () => {
  const app = start()
  const onFinash = vi.fn()
  app.router.go('center->MAIN_TAB')
  app.get('UserFilterDef').run({ token: 'my_qr_code', onFinash })
  // The login has to be known before the move to the home tab. That address counts as leaving, and
  // only the successful test keeps the request alive.
  app.know({ IS_LOGIN: true })
  app.router.go('home->MAIN_TAB')
  app.get('UserFilterDef').doFinashIfNeed()
  expect(onFinash).toHaveBeenCalledOnce()
})

// Each expected pair gives the login first, then the patient. The flags are compared as numbers,
// so true and "1" both count as 1.
it.each([
  ['nobody', {}, [false, false]],
  ['a user', { IS_LOGIN: true }, [true, false]],
  ['a patient without an id', { CURRENT_CUSTOM_PATIENT: { USER_VS_ID: '' } }, [false, false]],
  ['a launch that needs no login', { NO_LOGIN_AND_PATIENT: '1' }, [true, true]],
  ['a launch into the health archive', { URL_INFO_HOSPITAL: { state: 'my_health_archive' } }, [true, true]],
])('knows whether login and patient are there: %s', (_, known, expected) => {
  const app = start({}, known)
  expect([app.get('UserFilterDef').test(), app.get('SelectCustomPatientDef').test()]).toEqual(expected)
})

// A refusal moves the user on from login, from the selector, or after a launch with wx_forward;
// undefined leaves him on the screen he came from.
it.each([
  ['login', {}, false, 'home->MAIN_TAB'],
  ['hospital_selector', {}, false, 'center->MAIN_TAB'],
  ['hospital_selector', {}, undefined, 'hospital_selector'],
  ['health->MAIN_TAB', {}, false, 'health->MAIN_TAB'],
  ['health->MAIN_TAB', { wx_forward: 'queue' }, false, 'home->MAIN_TAB'],
  ['health->MAIN_TAB', { wx_forward: 'queue' }, undefined, 'health->MAIN_TAB'],
])('asks for a patient on %s (launched with %j); the answer %s leads to %s', (from, launch, isOk, to) => {
  const app = start()
  app.router.goTo(from)
  app.know({ IS_LOGIN: true, URL_INFO_HOSPITAL: launch })
  app.router.go('appointment_regist_list')
  expect(app.question()).toBe('该项业务需要您先添加就诊者信息')
  app.answer(isOk)
  expect(app.router.name).toBe(to)
})

describe('a launch from outside', () => {
  // These three values together allow a silent login by openid, without stored credentials.
  const launch = { wx_forward: 'queue', openid: 'o', isNeedAutoRegister: '1' }

  it('logs in without a screen, and shows the login screen once that has failed', () => {
    const app = start({}, { URL_INFO_HOSPITAL: launch })
    const login = app.get('LoginService')
    // The replacement starts no login and only marks one as running, which makes the second
    // request return before autoLoad.
    const autoLoad = vi.spyOn(login, 'autoLoad').mockImplementation(() => (login.silentLogin = 'running'))
    app.router.go('message->MAIN_TAB')
    app.router.go('message->MAIN_TAB')
    expect(autoLoad).toHaveBeenCalledTimes(1)
    expect(app.router.name).toBe('home->MAIN_TAB')
    // A failed silent login is not repeated: the next request opens the login screen.
    login.silentLogin = 'failed'
    app.router.go('message->MAIN_TAB')
    expect(app.router.name).toBe('login')
  })

  // The host is used only if myObject exists and the flag is not "1". Its login is then called and
  // no screen opens, so the home tab stays; in the other two cases the app's own login screen
  // appears.
  it.each([
    ['the partner app', true, '0', 'home->MAIN_TAB'],
    ['the partner app that wants the own login', true, '1', 'login'],
    ['a browser', false, '0', 'login'],
  ])('in edition 03 lets the host log in: %s', (_, hasHost, TOLK_WX_FLAG, state) => {
    AppConfig.BRANCH_VERSION = '03'
    const login = vi.fn()
    if (hasHost) vi.stubGlobal('myObject', { login })
    const app = start({}, { TOLK_WX_FLAG })
    app.router.go('queue')
    expect(app.router.name).toBe(state)
    expect(login.mock.calls.length > 0).toBe(state !== 'login')
  })
})
