/*
 * Starts a whole app for each case and checks its start-up, its tabs, a gated screen and the
 * commands that come from outside. `startTestApp` gives the app, `get` its services by name, and
 * `pass` lets time go by so that pending work can finish. Results are read from the router, the
 * caches and the services rather than from markup.
 */
import { setFault } from '@demo/core/operations'
import { afterEach, describe, expect, it, vi } from 'vitest'
import type { TabsController } from '@/modules/business/login/TabsController'
import { CACHE_CONSTANTS } from './CACHE_CONSTANTS'
import { DeploymentConfig } from './DeploymentConfig'
import { jsInterface } from './jsInterface'
import { startTestApp } from './testing'

const { MEMORY_CACHE, STORAGE_CACHE } = CACHE_CONSTANTS
const hospitalInfo = { id: '2101' }

// Spies and stubbed globals would outlive their test: a later one would still find the Android
// `device`. Changes to `DeploymentConfig` are not undone here, so a test sets the fields it relies
// on.
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

describe('start-up', () => {
  // The last value is the expected flag: 1 when the hospital list led to the login, 2 when the tab
  // bar did because the list failed or hung.
  it.each([
    ['the hospital list', null, 1],
    ['the tab bar, when no list arrives', 'fail', 2],
    ['the tab bar, when the server hangs', 'hang', 2],
  ] as const)('logs in once, after %s', async (_, fault, flag) => {
    const app = startTestApp()
    setFault('queryHospitalName', fault)
    const login = app.get('LoginService')
    const autoLoad = vi.spyOn(login, 'autoLoad').mockImplementation(() => {})
    await app.pass(5000)
    await app.pass(5000)
    expect(login.autoLoginFlag).toBe(flag)
    expect(autoLoad).toHaveBeenCalledTimes(1)
  })

  // Takes two starts, as a single text could have the right form and still be fixed. The form is
  // 18 digits without a leading zero.
  it('signs its requests with a text that nobody can guess', () => {
    const texts = [1, 2].map(() =>
      startTestApp().get('CacheServiceBus').getMemoryCache().get('token4FullCheck'),
    )
    expect(texts).toEqual([expect.stringMatching(/^[1-9]\d{17}$/), expect.stringMatching(/^[1-9]\d{17}$/)])
    expect(texts[0]).not.toBe(texts[1])
  })

  it('loads regions and hospitals, again when the phone shell brings the app back', async () => {
    const app = startTestApp({ path: 'localhost:8080/var/index.html' })
    await app.pass()
    const memory = app.get('CacheServiceBus').getMemoryCache()
    const lists = [MEMORY_CACHE.PROVINCE_LIST, MEMORY_CACHE.CITY_LIST, MEMORY_CACHE.HOSPITAL_LIST]
    expect(lists.map((key) => !!memory.get(key))).toEqual([true, true, true])
    // The lists are there already after the first loading; only one that was removed can show that
    // a resume loads again.
    memory.remove(MEMORY_CACHE.CITY_LIST)
    document.dispatchEvent(new Event('shellresume'))
    await app.pass()
    expect(memory.get(MEMORY_CACHE.CITY_LIST)).toBeTruthy()
  })

  it.each([5, 'x', [], {}, null])(
    'shows the home tab when the device has kept %j for everything',
    async (rubbish) => {
      const complaint = vi.spyOn(console, 'error')
      // Puts the same wrong value under each storage key, so whatever start-up reads there has to
      // cope with a number, a text, an array, an empty object and null.
      const keys = Object.values(STORAGE_CACHE)
      const app = startTestApp({ stored: Object.fromEntries(keys.map((key) => [key, rubbish])) })
      await app.pass(5000)
      expect(app.router.name).toBe('home->MAIN_TAB')
      // The home tab alone would not be enough: an error that was caught and logged would go
      // unnoticed.
      expect(complaint).not.toHaveBeenCalled()
    },
  )

  it('keeps the id that the server gives an Android phone', async () => {
    // Plays the phone's files, contents by path. It lives outside `idOf`, so the second start
    // finds what the first one wrote.
    const files: Record<string, string> = {}
    vi.stubGlobal('device', { platform: 'Android', model: 'M', version: '9', uuid: 'u' })
    vi.stubGlobal('fileSystem', {
      // Answers later, as a device would, and gives an empty text for a file that does not exist.
      readAsText: (done: (event: object) => void, _: unknown, path: string) =>
        setTimeout(() => done({ target: { result: files[path] ?? '' } })),
      write: (done: () => void, _: unknown, file: { directory: string; name: string; data: string }) => {
        files[`${file.directory}/${file.name}`] = file.data
        done()
      },
    })
    const idOf = async () => {
      const app = startTestApp()
      await app.pass(10)
      return app.get('CacheServiceBus').getStorageCache().get(STORAGE_CACHE.APP_UUID)
    }
    const first = await idOf()
    expect(first).toBeTruthy()
    // Compares the whole object, so a second file or any other content beside the id would fail.
    expect(files).toEqual({ 'hvrec/stores.txt': first })
    // The app's own data is gone, the file is not.
    expect(await idOf()).toBe(first)
  })
})

describe('tabs', () => {
  const tabsOf = (app: ReturnType<typeof startTestApp>) => app.tabs as TabsController

  it('stay as they are when a change is stopped', async () => {
    const app = startTestApp()
    app.router.go('center->MAIN_TAB')
    const tabs = tabsOf(app)
    expect(tabs.selected).toBe(4)
    app.router.go('message->MAIN_TAB')
    expect(app.router.name).toBe('login')
    // Nobody is logged in, so the way to the messages ends at the login; the bar must still mark
    // the tab at 4, not the one that was refused.
    expect(tabs.selected).toBe(4)
  })

  it('follow the role', () => {
    const app = startTestApp({ path: '?wx_forward=home&hospitalID=2101#/' })
    const tabs = tabsOf(app)
    app.router.go('center->MAIN_TAB')
    // With a hospital in the address the bar has four tabs, so the same screen stands at 3 and not
    // at 4 as in the test before.
    expect([tabs.tabs.length, tabs.selected]).toEqual([4, 3])
    app.get('CacheServiceBus').getMemoryCache().set('currentUserRecord', { DOCTOR_CODE: 'HV01' })
    app.get('AppScope').ROLE_CODE = 3
    app.router.go('doctorHome->MAIN_TAB')
    tabs.tabs[1].open()
    // With a doctor's record and role 3 two tabs remain, and opening the one at 1 leads to the
    // doctor's own centre.
    expect([app.router.name, tabs.tabs.length, tabs.selected]).toEqual(['doctorCenter->MAIN_TAB', 2, 1])
  })

  it('count unread messages', () => {
    const app = startTestApp()
    app.get('VumoBroadcastService').doSend('unreadImMessage', 3)
    expect(tabsOf(app).tabs[2].count).toBe(3)
  })
})

// Login and patient are given first, so only the hospital is missing and the router stops at its
// selector. Once one is stored, `doFinashIfNeed` leads on to the screen first asked for, without a
// second `go`.
it('opens a gated screen once its filters pass, also those with an end of their own', async () => {
  const app = startTestApp()
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(MEMORY_CACHE.IS_LOGIN, true)
  memory.set(MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, { USER_VS_ID: '1' })
  app.router.go('my_qr_code')
  expect(app.router.name).toBe('hospital_selector')
  app.get('CacheServiceBus').getStorageCache().set(STORAGE_CACHE.HOSPITAL_INFO, hospitalInfo)
  app.get('HospitalFilterDef').doFinashIfNeed()
  expect(app.router.name).toBe('my_qr_code')
})

describe('commands', () => {
  // Dispatches the event by hand because its origin can then be chosen; `postMessage` would set
  // the page's own.
  const post = (data: unknown, origin: string) => dispatchEvent(new MessageEvent('message', { data, origin }))

  it('of embedding pages count from known origins only', () => {
    DeploymentConfig.EMBEDDING_ORIGINS = ['https://partner.test']
    DeploymentConfig.INSURANCE_HOSTS = ['insurance.test']
    const app = startTestApp()
    const insuranceUrl = () => app.router.opened('login').insuranceUrl
    // Neither a text from an unknown origin nor an object from a known one may move the router.
    post('hv_login_https://insurance.test/a', 'https://evil.test')
    post({ text: 'hv_login_' }, 'https://partner.test')
    expect(app.router.name).toBe('home->MAIN_TAB')
    // The sender and the address it names are checked apart: the login opens for the partner, but
    // the address of a host that is not listed is dropped.
    post('hv_login_https://evil.test/a', 'https://partner.test')
    expect([app.router.name, insuranceUrl()]).toEqual(['login', undefined])
    post('hv_close', 'https://partner.test')
    expect(app.router.name).toBe('home->MAIN_TAB')
    post('hv_login_https://insurance.test/a', 'https://partner.test')
    expect(insuranceUrl()).toBe('https://insurance.test/a')
    post('hv_healthInfo_detail_77', 'https://partner.test')
    expect(app.router.name).toBe('health_consultation_detail')
    expect(app.router.opened('health_consultation_detail').code).toBe('77')
  })

  it('of the health-information site open its articles and nothing else', () => {
    // Emptied so that only the origin of `HEALTH_URL` can be what lets the commands through.
    DeploymentConfig.EMBEDDING_ORIGINS = []
    const app = startTestApp()
    app.get('HomeService').HEALTH_URL = 'https://health.test/site/'
    post('hv_login_', 'https://health.test')
    // This origin is the known one less its last letter, which a comparison of beginnings could
    // let pass.
    post('hv_healthInfo_detail_77', 'https://health.tes')
    expect(app.router.name).toBe('home->MAIN_TAB')
    post('hv_healthInfo_detail_77', 'https://health.test')
    expect(app.router.name).toBe('health_consultation_detail')
    const { shown } = app.router
    post('hv_healthInfo_detail_78', 'https://health.test')
    // Both articles have the same route name, so only a new `shown` tells that the second one was
    // opened.
    expect(app.router.shown).not.toBe(shown)
  })

  it('of the phone shell mend the address of an insurance page', () => {
    DeploymentConfig.INSURANCE_HOSTS = ['insurance.test']
    const app = startTestApp()
    // The colon after "https" is missing on purpose; the command has to put it back before the
    // host can be checked.
    jsInterface.onCallFromBX('hv_login_https//insurance.test/a')
    expect(app.router.opened('login').insuranceUrl).toBe('https://insurance.test/a')
    jsInterface.onCallFromBX('hv_to_medicalGuide')
    expect(app.router.name).toBe('zerede->MAIN_TAB.medicalGuide')
    // The address that comes with an IPv6 network becomes the server's, with "APP/" added.
    jsInterface.currentNetworkType({ networkType: 'ipv6', ipv6Address: 'https://[2001:db8::1]/' })
    expect(DeploymentConfig.SERVER_URL_REGISTRY.default).toBe('https://[2001:db8::1]/APP/')
  })
  it('of an insurance page that closes builds the screen anew with what it was opened with', () => {
    const { router, get } = startTestApp()
    router.go('health_consultation_detail', { code: '77' })
    const { shown } = router
    // Notes the screen to come back to; `hv_close` then builds it anew, and the code "77" must
    // survive.
    get('CacheServiceBus').getMemoryCache().set('currentViewRouter', router.name)
    jsInterface.onCallFromBX('hv_close')
    expect(router.shown).not.toBe(shown)
    expect(router.opened('health_consultation_detail').code).toBe('77')
  })
})
