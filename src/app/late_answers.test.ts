import { setFault } from '@demo/core/operations'
import { accountByPhone } from '@demo/world/accounts'
import { afterEach, expect, it, vi } from 'vitest'
import { lateForUser } from '@/common/late'
import { openOutside } from '@/common/outside'
import type { ChangePwdController } from '@/modules/business/center/ChangePwdController'
import type { CurrentUserRecord } from '@/common/records'
import type { ConnectOptions } from './HttpServiceBus'
import { aesEncrypt } from '@/vumo_framework/cipher'
import { startTestApp } from './testing'

afterEach(() => vi.unstubAllGlobals())

const OP = 'queryStoppingNoticeActionC'
const LOCKED = { success: false, data: { type: 'LOCKEDUSER', message: '账号已锁定' } }
const CLOSED = { success: false, data: { type: 'CLOSEHOS', message: '医院已关闭' } }
const UPGRADED = { success: false, resultCode: '0000503', data: { type: 'SC_VERSIONUP' } }

/** A hospital that is not the current one. */
const LINK = '?wx_forward=home&hospitalID=2101&businessType=0#/'
const DOCTOR = JSON.stringify({ HOSPITAL_ID: '2101', DOCTOR_CODE: '1' })

type App = ReturnType<typeof startTestApp>
const openDoctor = (app: App) =>
  app.get('StatusBarPushService').clickStatusBarMessage({ router: 'doctor_info', param: DOCTOR })

/** Keeps the answers to `op` back until they are let go. */
function hold(op: string, reply?: object) {
  const send = globalThis.fetch
  let release = () => {}
  const gate = new Promise<void>((open) => (release = open))
  vi.stubGlobal('fetch', async (input: string, init?: RequestInit) => {
    if (!new RegExp(`[?&]op=${op}(&|$)`).test(`${input}&${String(init?.body ?? '')}`))
      return send(input, init)
    const answer = reply
      ? new Response(JSON.stringify(reply))
      : await send(input, { ...init, signal: undefined })
    await gate
    return answer
  })
  return release
}

async function start() {
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101', name: '北京澄湖医院' } } })
  await app.pass(3000)
  return app
}
async function logIn(app: App, user = '13800138000') {
  app.get('LoginService').doLogin({ user, pwd: 'demo123' }, undefined)
  await app.pass(3000)
}
const state = (app: App) => {
  const { user, patient, hospital } = app.get('Current')
  const { popup } = app.get('Overlays')
  return [app.router.name, user.PHONE_NUMBER, patient.OFTEN_NAME, hospital.id, popup?.spec.content]
}

/** Asks on one screen; the answer comes on another one. */
async function answerLate(
  app: App,
  options: Partial<ConnectOptions>,
  reply: object,
  meanwhile = async () => {},
) {
  await app.go('set_up')
  const release = hold(OP, reply)
  const onSettled = vi.fn()
  app
    .get('HttpServiceBus')
    .connect({ url: '/appoint/action/AppointActionC.jspx', params: { op: OP }, onSettled, ...options })
  await meanwhile()
  await app.go('price')
  const before = state(app)
  release()
  await app.pass(1000)
  expect(onSettled).toHaveBeenCalledOnce()
  return { before, after: state(app) }
}

it.each<[string, (app: App) => unknown]>([
  ['another screen', ({ router }) => router.go('clinicStopNotice')],
  ['the screen before', ({ router }) => router.back()],
  ['a question', (app) => app.get('VumoMessageService').confirm({ content: '继续？' })],
  [
    'another patient',
    (app) =>
      app.get('CustomPatientService').makeCurrent({ USER_VS_ID: '900002', OFTEN_NAME: '李桂兰' }, 'chosen'),
  ],
  [
    'what the next answer would open',
    (app) =>
      app.get('HttpServiceBus').connect({
        url: '/appoint/action/AppointActionC.jspx',
        params: { op: 'x' },
        onError: () => app.router.go('clinicStopNotice'),
        onSuccess: () => app.router.go('clinicStopNotice'),
      }),
  ],
])('an answer whose screen was left does not bring %s', async (_, act) => {
  const app = await start()
  await logIn(app)
  const { before, after } = await answerLate(app, { onSuccess: () => act(app) }, { success: true })
  expect(after).toEqual(before)
})

it('an answer whose screen was left puts no page of others in place of the app', async () => {
  const app = await start()
  const open = vi.fn()
  vi.stubGlobal('device', { platform: 'iOS' })
  vi.stubGlobal('inAppBrowser', { open })
  await answerLate(app, { onSuccess: () => void openOutside('https://insurer.test/') }, { success: true })
  expect(open).not.toHaveBeenCalled()
  openOutside('https://insurer.test/')
  expect(open).toHaveBeenCalledOnce()
})

it('what the app asks by itself leads nobody away from where they are', async () => {
  const app = await start()
  await app.go('price')
  const release = hold(OP, UPGRADED)
  const ask = () =>
    app.get('HttpServiceBus').connect({ url: '/appoint/action/AppointActionC.jspx', params: { op: OP } })
  app.get('HttpServiceBus').inBackground(ask)
  release()
  await app.pass()
  expect(app.router.name).toBe('price')
  ask()
  await app.pass()
  expect(app.router.name).toBe('patient_group_upgrade')
})

it('a closed hospital and a locked account concern the user on every screen', async () => {
  const app = await start()
  await logIn(app)
  // The choice of a hospital begins with its city.
  expect((await answerLate(app, {}, CLOSED)).after[0]).toBe('multiple_city_list')
  expect((await answerLate(app, {}, LOCKED)).after.slice(0, 2)).toEqual(['login', undefined])
})

it.each<[string, (app: App) => Promise<void>]>([
  [
    'has logged off',
    async (app) => {
      app.get('LoginService').changeUser()
      await app.pass()
      await logIn(app, '13800138040')
    },
  ],
  [
    'acts for somebody else by now',
    async (app) => {
      const other = { USER_ID: '1', PHONE_NUMBER: '1' } as CurrentUserRecord
      app.get('AdministratorLoginService').saveUserInfoToCacheHelvApp(other)
    },
  ],
])('an answer to who %s is dropped, whatever it says', async (_, change) => {
  const app = await start()
  await logIn(app)
  const onSuccess = vi.fn()
  for (const reply of [{ success: true }, LOCKED]) {
    const { before, after } = await answerLate(app, { onSuccess }, reply, () => change(app))
    expect(after).toEqual(before)
  }
  expect(onSuccess).not.toHaveBeenCalled()
})

it('a late answer logs nobody in over who has logged in meanwhile, nor off', async () => {
  const login = (app: App) => app.get('LoginService')
  for (const act of [
    (app: App) =>
      login(app).takeOverLogin({ USER_ID: '1', PHONE_NUMBER: '1' } as CurrentUserRecord, () => {}),
    (app: App) => login(app).logoff(),
  ]) {
    const app = await start()
    const { before, after } = await answerLate(app, { onSuccess: () => act(app) }, { success: true }, () =>
      logIn(app),
    )
    expect(before[1]).toBe('13800138000')
    expect(after).toEqual(before)
  }
})

it('who registers on the way to a booking does not take the place of who has logged in since', async () => {
  const app = await start()
  await app.go('price')
  const release = hold('quickRigsterForAppoint', {
    success: true,
    data: { PATIENT_MODEL: { OFTEN_NAME: '赵一鸣' } },
  })
  const lost = vi.fn()
  app.get('AppointmentRegisterPasswordService').register({} as never, 'secret1', () => {}, lost)
  await logIn(app)
  const before = state(app)
  release()
  await app.pass(3000)
  expect(state(app)).toEqual(before)
})

it('a changed password leads to the login from every screen', async () => {
  const app = await start()
  await logIn(app)
  const screen = await app.go<ChangePwdController>('change_pwd')
  screen.pwdInfo = { old_pwd: 'demo123', new_pwd: 'secret12' }
  const release = hold('changepwd')
  screen.submentClick()
  await app.go('price')
  release()
  await app.pass(1000)
  expect(state(app).slice(0, 2)).toEqual(['login', undefined])
})

it.each<[string, string, { path?: string; on?: string; act?: (app: App) => unknown }]>([
  ['a notification', 'queryHosConfig', { act: openDoctor }],
  ['a notification', 'queryHospitalName', { act: openDoctor }],
  ['a link', 'queryHosConfig', { path: LINK }],
  ['a link', 'queryHospitalName', { path: LINK }],
  ['a login', 'queryHosConfig', { on: 'login', act: (app) => logIn(app) }],
])('the hospital of %s is not that of what was begun meanwhile (%s)', async (_, op, how) => {
  const { path, on = 'home->MAIN_TAB', act } = how
  const app = startTestApp({ path, stored: { hospitalInfo: { id: '2201', name: '杭州云麓医院' } } })
  if (path) setFault('queryHosConfig', 'fail')
  await app.pass(3000)
  setFault('queryHosConfig', null)
  await app.go('set_up')
  const release = hold(op)
  if (op === 'queryHospitalName') app.get('CacheServiceBus').getMemoryCache().remove('hospitalList')
  await app.go(on)
  await act?.(app)
  await app.pass(300)
  await app.go('price')
  release()
  await app.pass(12_000)
  expect([app.router.name, app.get('Current').hospital.id]).toEqual(['price', '2201'])
  if (on === 'login') expect(app.get('Current').patient.OFTEN_NAME).toBe('陈思远')
})

it.each<[string, string, string, object | undefined, string]>([
  ['is about to log in by hand', '', 'home->MAIN_TAB', undefined, 'perpaid'],
  ['waits on another screen', '?wx_forward=home#/', 'price', undefined, 'perpaid'],
  ['waits on another screen in vain', '?wx_forward=home#/', 'price', { success: false }, 'login'],
])('a remembered login that comes late leads on who %s', async (_, path, from, reply, to) => {
  const [user, pwd] = ['13800138000', 'demo123'].map((text) => aesEncrypt(text))
  const remembered = { _app1: user, _app2: pwd, userflag: true, pwdflag: true, hospitalInfo: { id: '2101' } }
  const app = startTestApp({ path, stored: remembered })
  const release = hold('login', reply)
  await app.pass(1000)
  await app.go(from)
  await app.go('perpaid')
  release()
  await app.pass(3000)
  expect(app.router.name).toBe(to)
})

it.each([
  ['stays', 'price', 1],
  ['goes elsewhere', 'clinicStopNotice', 0],
])('who %s while the code of what was tapped is on its way', async (_, to, calls) => {
  const app = await start()
  await app.go('price')
  let arrive = () => {}
  const call = vi.fn()
  const code = lateForUser('NotThereYet' as 'Current', () => new Promise<void>((done) => (arrive = done)))
  code(call)
  await app.go(to)
  vi.spyOn(app.injector, 'get').mockReturnValue({} as never)
  arrive()
  await app.pass()
  vi.restoreAllMocks()
  expect(call).toHaveBeenCalledTimes(calls)
})

it('who leaves the login on a new phone while it ends has their hospital all the same', async () => {
  const app = startTestApp()
  await app.pass(3000)
  await app.go('login')
  const release = hold('queryHosConfig')
  app.get('LoginService').doLogin({ user: '13800138000', pwd: 'demo123' }, undefined)
  await app.pass(1000)
  await app.go('set_up')
  release()
  await app.pass(3000)
  const { patient, hospital } = app.get('Current')
  expect([app.router.name, patient.OFTEN_NAME, hospital.id]).toEqual(['set_up', '陈思远', '2101'])
})

it.each([
  ['the telephone', 'telappoint/2101/13800138000/900001/demo', 'telAppointLogin'],
  ['a code', 'wx_forward=qrcode_skip_controller&businessType=8&openId=demo-open-id', 'checkUserExist'],
  ['a text message', 'wx_forward=message_skip_controller&skipRoute=price', 'queryUserInfoStatus'],
])('a late login by %s opens what the patient has asked for meanwhile', async (_, link, op) => {
  const { record, patients } = accountByPhone('13800138000')!
  const ids = `&userId=${record.USER_ID}&userVsId=${patients[0].USER_VS_ID}&hospitalID=2101&hospitalId=2101#/`
  const app = startTestApp({ path: `?${link}${link.includes('=') ? ids : '#/'}` })
  const release = hold(op)
  await app.pass(1000)
  await app.go('home->MAIN_TAB')
  app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '2101' })
  await app.go('perpaid')
  expect(app.router.name).toBe('login')
  release()
  await app.pass(3000)
  expect(app.router.name).toBe('perpaid')
})
