import type { HospitalSelectorController } from '@/modules/business/hospital/HospitalSelectorController'
import { setFault } from '@demo/core/operations'
import { accountByPhone } from '@demo/world/accounts'
import { describe, expect, it, vi } from 'vitest'
import { AppConfig } from '@/app/AppConfig'
import { DeploymentConfig } from '@/app/DeploymentConfig'
import { startTestApp } from '@/app/testing'
import { MAIN_VIEW } from '@/screen_framework/states'
import { aesEncrypt } from '@/vumo_framework/cipher'

async function start(path = '') {
  const app = startTestApp({ path })
  while (app.router.shown?.slots[MAIN_VIEW]?.status === 'loading')
    await new Promise((done) => setImmediate(done))
  await app.pass(3000)
  const caches = app.get('CacheServiceBus')
  return { ...app, memory: caches.getMemoryCache(), storage: caches.getStorageCache() }
}

const phone = '13800138001'
const partnerLaunch = `client=demo&credentials=demo123&phoneNumber=${phone}`

describe('a partner client', () => {
  it('names the user, who is then logged in without a password on the device', async () => {
    const { get, memory } = await start(`?wx_forward=home&${partnerLaunch}#/`)
    expect(memory.get('currentUserRecord')).toMatchObject({ PHONE_NUMBER: phone })
    expect(get('LoginService').getLocalUserInfo()).toEqual({ user: phone, pwd: '' })
  })

  it('leaves only what its link says of the hospital after the log-off', async () => {
    const { get } = await start(`?wx_forward=home&hospitalID=2101&inpNo=260318&${partnerLaunch}#/`)
    const left = () => {
      const { client, phoneNumber } = get('UnionLoginService')
      return JSON.stringify([get('Current').launch, client, phoneNumber, location.href])
    }
    expect(left()).toContain(phone)
    get('LoginService').logoff()
    expect(left()).not.toMatch(`${phone}|260318`)
    expect(get('Current').launch).toMatchObject({ hospitalID: '2101' })
  })

  it('replaces nobody who has logged in before its answer came', async () => {
    const app = await start()
    const server = globalThis.fetch
    let answer = () => {}
    vi.spyOn(globalThis, 'fetch').mockImplementationOnce(async (...request) => {
      await new Promise<void>((done) => (answer = done))
      return server(...request)
    })
    app.get('UnionLoginService').unionLoginForClient('demo', 'demo123', phone)
    app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' })
    await app.pass(3000)
    answer()
    await app.pass(3000)
    vi.restoreAllMocks()
    expect(app.memory.get('currentUserRecord')).toMatchObject({ PHONE_NUMBER: '13800138000' })
  })

  it('is not heard in a build without its hospital', async () => {
    vi.spyOn(DeploymentConfig, 'UNION_LOGIN_HOSPITAL_ID', 'get').mockReturnValue('')
    const { memory } = await start(`?wx_forward=home&${partnerLaunch}#/`)
    vi.restoreAllMocks()
    expect(memory.get('isLogin')).toBeFalsy()
  })
})

it.each([
  [{ hospitalID: '2101', userSource: '1', quillonhome: 'demo', quillonhomepwd: 'demo123' }, 'hospital'],
  [{ userSource: '1', mobile: phone, quillonhome: 'demo', quillonhomepwd: 'demo123' }, 'directory'],
  [{ client: 'demobank', credentials: 'demobank', hospitalID: '', name: '周', phoneNumber: phone }, 'bank'],
  [{ client: 'demobank', credentials: 'demoban', name: '周', phoneNumber: phone }, null],
  [{}, null],
] as const)('a host page that gives %j reaches one channel', async (launch, channel) => {
  const app = await start()
  const calls = {
    hospital: vi.spyOn(app.get('WXByHalstedService'), 'getWXHospitalInfro').mockImplementation(() => {}),
    directory: vi.spyOn(app.get('HomeForQuillonService'), 'loginAutoForQuillon').mockImplementation(() => {}),
    bank: vi.spyOn(app.get('VarnelLoginService'), 'loginForVarnelWeb').mockImplementation(() => {}),
  }
  app.get('WebUrlParamsService').setCacheValue({ ...launch })
  const reached = Object.entries(calls).filter(([, call]) => call.mock.calls.length)
  expect(reached.map(([name]) => name)).toEqual(channel ? [channel] : [])
  DeploymentConfig.BRANCH_VER_CODE = AppConfig.BRANCH_VERSION
})

describe('a login from outside while somebody else is logged in', () => {
  const logIn = async () => {
    const app = await start()
    app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' })
    await app.pass(3000)
    return app
  }

  it('builds the screen on show anew', async () => {
    const app = await logIn()
    const screen = await app.go('set_up')
    app.get('UnionLoginService').unionLoginForClient('demo', 'demo123', phone)
    await app.pass(3000)
    expect(app.router.shown?.scope).toBe(screen)
    app.get('Overlays').closePopup(true)
    await app.pass(3000)
    expect(app.router.name).toBe('set_up')
    expect(app.router.shown?.scope).not.toBe(screen)
  })

  it('that says there is nobody any more leaves nothing of them', async () => {
    const app = await logIn()
    await app.go('set_up')
    app.get('VarnelLoginService').setUserData(JSON.stringify({ isLogin: false }))
    await app.pass(3000)
    expect(app.memory.get('currentUserRecord')).toBeNull()
    expect(app.router.name).toBe('home->MAIN_TAB')
  })

  it('logs them off, even when the partner app does not know the name of its user', async () => {
    const app = await logIn()
    const user = { isLogin: true, userName: '', iDCardNumber: '', phoneNumber: phone }
    app.get('VarnelLoginService').setUserData(JSON.stringify(user))
    await app.pass(3000)
    expect(app.memory.get('currentUserRecord')).toBeNull()
  })
})

describe('a link that names a hospital', () => {
  const link = (hospital: string) => `?wx_forward=clinicStopNotice&hospitalID=${hospital}#/`
  const known = { hospitalInfo: { id: '2101', name: '北京澄湖医院' } }

  it.each([
    ['opens there', known, '2201', null, '2201'],
    ['asks a first visitor for none', {}, '2201', null, '2201'],
    ['stays where the user was when its settings are refused', known, '2201', 'refuse', '2101'],
    ['stays there when no answer comes', known, '2201', 'hang', '2101'],
    ['stays there when nobody knows it', known, '9999', null, '2101'],
  ] as const)('%s, and nothing is shown before that is clear', async (_, stored, id, fault, expected) => {
    const app = startTestApp({ path: link(id), stored })
    setFault('queryHosConfig', fault)
    expect(app.router.name).toBe('')
    await app.pass(31_000)
    expect(app.router.name).toBe('clinicStopNotice')
    expect(app.get('Current').hospital.id).toBe(expected)
  })

  it('of the last visit is not waited for', async () => {
    const app = startTestApp({ path: link('2101'), stored: known })
    setFault('*', 'hang')
    await app.pass(1000)
    expect(app.router.name).toBe('clinicStopNotice')
  })

  it('that is closed lets a first visitor choose another one', async () => {
    const app = startTestApp({ path: link('2102') })
    await app.pass(3000)
    const screen = await app.go<HospitalSelectorController>('hospital_selector')
    expect(screen.canSelectCity).toBe(true)
  })

  it('that is closed is left alone from then on', async () => {
    const app = startTestApp({ path: `${link('2102').replace('#', '&businessType=0#')}`, stored: known })
    await app.pass(3000)
    expect([app.router.name, app.get('Current').hospital.id]).toEqual(['clinicStopNotice', '2101'])
    for (const state of ['home->MAIN_TAB', 'center->MAIN_TAB', 'home->MAIN_TAB']) {
      await app.go(state)
      await app.pass(3000)
      expect([app.router.name, app.get('Current').hospital.id]).toEqual([state, '2101'])
    }
  })
})

describe('the telephone channel', () => {
  const phone = '13800138003'
  const link = (key: string) => `?telappoint/2101/${phone}/1${key}#/`

  it('shows the records of its user, and nothing of the one before', async () => {
    const app = await start(link('/demo'))
    expect([app.router.name, app.router.behind]).toEqual(['appointment_regist_list', 'home->MAIN_TAB'])
    expect(app.memory.get('currentUserRecord')).toMatchObject({ PHONE_NUMBER: phone })

    const { record } = accountByPhone('13800138000')!
    app.get('LoginService').takeOverLogin(record, () => {}, true)
    app.memory.set('currentCardInfo', { USER_VS_ID: '1' })
    app.storage.set('yxLoginInfo', { yxUser: 'other' })
    app.storage.set('telUserInfo', {
      HOSPITAL_ID: '2101',
      PHONE_NUMBER: phone,
      TEL_USER_ID: '1',
      KEY: aesEncrypt('demo'),
    })
    await app.go('tel_appointment')
    await app.pass(3000)
    app.get('Overlays').closePopup(true)
    await app.pass(3000)
    expect(app.memory.get('currentUserRecord')).toMatchObject({ PHONE_NUMBER: phone })
    expect(app.memory.get('currentCardInfo')).not.toHaveProperty('USER_VS_ID')
    expect(app.storage.get('yxLoginInfo')).toBeNull()
  })

  it('asks for a login when its key is wrong, then shows the records', async () => {
    const app = await start(link(''))
    expect(app.router.name).toBe('login')
    app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined, '0')
    await app.pass(3000)
    expect(app.router.name).toBe('appointment_regist_list')
  })

  it('that refuses its user is left with one step back', async () => {
    const app = await start(`?telappoint/2101/13900000000/1/demo#/`)
    expect(app.router.name).toBe('login')
    app.router.back()
    await app.pass(3000)
    expect(app.router.name).toBe('home->MAIN_TAB')
  })
})
