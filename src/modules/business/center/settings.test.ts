/*
 * Runs a demo app through its settings: logging off, the account shown, a new password and the
 * second language. A fresh app with a stored hospital is started and logged in before each test,
 * and the helpers work on whatever `app` holds at that moment. `app.go` gives the controller of
 * the page it opens, and `app.pass` lets pending work finish before the expectations read toasts,
 * memory and router. Faults and account data are set in the demo modules, outside the app.
 */
import { setFault } from '@demo/core/operations'
import { systemParams } from '@demo/operations/system'
import { accounts } from '@demo/world/accounts'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { CustomPatientController } from './CustomPatientController'
import type { ChangeLanguageController } from './ChangeLanguageController'
import type { ChangePwdController } from './ChangePwdController'
import type { SetUpController } from './SetUpController'

const phone = '13800138000'

let app: ReturnType<typeof startTestApp>
/**
 * A function and not a value, since `beforeEach` puts a new app into `app` for each test.
 */
const memory = () => app.get('CacheServiceBus').getMemoryCache()
const toast = () => app.get('Overlays').toast?.content

async function logIn(user = phone, pwd = 'demo123') {
  // Not awaited; the three seconds passed afterwards give the login time to end.
  app.get('LoginService').doLogin({ user, pwd }, undefined)
  await app.pass(3000)
}

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
  await logIn()
})

const openSettings = () => app.go<SetUpController>('set_up')
/**
 * `close(true)` is the yes to the question that `Cancellation` asks. A missing popup makes no
 * error here and shows up in the caller's expectations.
 */
async function logOff() {
  const screen = await openSettings()
  screen.Cancellation()
  app.get('Overlays').popup?.close(true)
  await app.pass()
}

describe('who logs off', () => {
  it('leaves nothing that the next one could see', async () => {
    await app.go('center->MAIN_TAB')
    const list = await app.go<CustomPatientController>('custom_patient')
    const [, mother] = list.allPatients
    list.editPatient(mother)
    await app.go('comm_patient_detail')
    await app.go('patient_card_select', { patient: mother })
    await app.go('insuranceWeb', { url: `https://insurer.test/?loginName=${mother.OFTEN_NAME}` })
    // Collected before the log-off, which replaces these views; afterwards each of these scopes
    // has to be destroyed.
    const left = app.router.views.map((view) => view.scope)
    await logOff()
    expect([app.router.name, app.router.behind]).toEqual(['login', 'home->MAIN_TAB'])

    // Another account, so that whatever was left of the first would be foreign to it.
    await logIn('13800138001')
    expect(left.filter((scope) => !scope!.$destroyed)).toEqual([])
    // One entry is left and its record is empty, so neither the patient nor the insurer's address,
    // both handed to `go`, has stayed in the history.
    expect(app.router.entries.map(({ record }) => record)).toEqual([{}])
    expect((await app.go<CustomPatientController>('custom_patient')).allPatients).toEqual([])
  })

  it('stays logged in without a yes', async () => {
    const screen = await openSettings()
    screen.Cancellation()
    app.get('Overlays').popup?.close(false)
    expect([memory().get('isLogin'), app.router.name]).toEqual([true, 'set_up'])
  })

  it('is no doctor any more', async () => {
    // Set directly on the app-wide scope, so that the null after the log-off cannot be there from
    // the start.
    app.get('AppScope').ROLE_CODE = 3
    await logOff()
    expect(app.get('AppScope').ROLE_CODE).toBeNull()
  })
})

describe('the settings', () => {
  // `USER_TYPE` comes as a number or as text. 0 and '0' show the phone number, or the code where
  // that is empty; '1' shows the code although there is a number; 2 shows the name used for the
  // login and not the '1' of the record.
  it.each([
    ['ordinary account', { USER_TYPE: 0, PHONE_NUMBER: '1', USER_CODE: 'code' }, '1', ''],
    ['ordinary account without phone', { USER_TYPE: '0', PHONE_NUMBER: '', USER_CODE: 'code' }, 'code', ''],
    ['super user', { USER_TYPE: '1', PHONE_NUMBER: '1', USER_CODE: 'code' }, 'code', ''],
    ['administrator', { USER_TYPE: 2, PHONE_NUMBER: '1' }, phone, 'administrator_login'],
  ])('name the account of: %s', async (_, record, user, administrator) => {
    memory().set('currentUserRecord', record)
    const screen = await openSettings()
    expect([screen.user, screen.displayAdministratorScope]).toEqual([user, administrator])
  })

  it('tell on the way back that the account is complete now', async () => {
    memory().set('currentUserRecord', { NAME: '陈思远' })
    const screen = await openSettings()
    expect(screen.authStatus).toBe('未完善')
    // The settings stay behind this page, so `back` returns to the same `screen`, and the last
    // expectation reads that old object.
    await app.go('change_pwd')
    // The added `ID_NO` is what turns the status to complete.
    memory().set('currentUserRecord', { NAME: '陈思远', ID_NO: '1' })
    app.router.back()
    await app.pass()
    expect(screen.authStatus).toBe('已完善')
  })
})

describe('a new password', () => {
  // Fills in the form and submits it. Half a second later the answer is in and the toast can still
  // be read.
  const open = (old_pwd: string, new_pwd: string) =>
    app.go<ChangePwdController>('change_pwd').then((screen) => {
      screen.pwdInfo = { old_pwd, new_pwd }
      screen.submentClick()
      return app.pass(500)
    })

  // Each row breaks one rule: 17 characters are one too many, 5 are one too few, and `wrong99` is
  // well-formed but not the old password.
  it.each([
    ['', 'secret1', '旧密码不能为空！'],
    ['demo123', '', '新密码不能为空！'],
    ['demo123', 'sec ret', '密码必须字母、数字或者特殊字符(!@#$*_ )！'],
    ['demo123', '密码密码密码', '密码必须字母、数字或者特殊字符(!@#$*_ )！'],
    ['demo123', '12345678901234567', '新密码必须小于17位！'],
    ['demo123', '12345', '新密码必须大于5位！'],
    ['wrong99', 'secret1', '旧密码验证失败！'],
  ])('for "%s" is refused as "%s": %s', async (old, wanted, text) => {
    await open(old, wanted)
    // The text alone would not show whether the password was changed all the same.
    expect([toast(), accounts.value[0].password]).toEqual([text, 'demo123'])
  })

  // The shortest and the longest that are accepted, 6 and 16 characters; the longer one also has
  // the special characters.
  it.each(['123456', 'aZ09!@#$*_123456'])('like %s logs the account off; its name stays', async (wanted) => {
    await open('demo123', wanted)
    expect(app.router.name).toBe('login')
    expect([memory().get('isLogin'), memory().get('currentCustomPatient')]).toEqual([false, null])
    expect(app.get('LoginService').getLocalUserInfo()).toEqual({ user: phone, pwd: '' })
    await logIn(phone, wanted)
    expect(memory().get('isLogin')).toBe(true)
  })

  it('whose answer is lost is said to be possible, also when the old one is refused then', async () => {
    // The answer is dropped but not the request, so the app cannot know whether the password was
    // changed.
    setFault('changepwd', 'lose')
    await open('demo123', 'secret1')
    expect(toast()).toContain('请退出后用新密码登录确认')
    // `demo123` is refused now because the first request did change it; the toast has to keep the
    // hint that this may be so.
    await open('demo123', 'secret1')
    expect(toast()).toMatch(/^旧密码验证失败！\s密码可能已经修改/)
  })

  it('that the server refuses, or that an administrator wants for somebody else, leaves the login', async () => {
    setFault('changepwd', 'refuse')
    await open('demo123', 'secret1')
    expect([toast(), memory().get('isLogin')]).toEqual(['服务器拒绝了请求', true])
    // Lifted, so that the second attempt is stopped by `checkUser` and not by the server.
    setFault('changepwd', null)
    memory().set('checkUser', 'the administrator')
    await open('demo123', 'secret1')
    expect([toast(), accounts.value[0].password]).toEqual(['您正在代其他账号操作，不能修改密码！', 'demo123'])
  })
})

describe('the second language', () => {
  const i18n = () => app.get('VumoI18nService')
  // Read from the storage itself, to see what outlasts the app apart from what is in use.
  const stored = () => localStorage.getItem('VUMO_LATEST_LANG_VALUE')

  it('is in use once it was confirmed, also on the tab bar', async () => {
    await openSettings()
    const screen = await app.go<ChangeLanguageController>('changeLanguage')
    screen.changeLang(screen.langData[1])
    // Choosing switches nothing yet; that waits for `submit`.
    expect(i18n().getCurrLangName()).toBe('zh_CN')
    await screen.submit()
    expect([stored(), app.router.name]).toEqual(['uyg', 'set_up'])
    expect(app.get('AppScope').lang.serviceText).toBe('مۇلازىمەت')
  })

  // 0 and an empty text take the second language away, while 1 and a missing parameter leave it in
  // use.
  it.each([
    [0, 'zh_CN'],
    ['', 'zh_CN'],
    [1, 'uyg'],
    [undefined, 'uyg'],
  ])('with the switch at %s is %s after a start', async (value, language) => {
    // An empty text says something else here than null.
    vi.stubEnv('DEMO_SHAPE', '')
    // Begins in `uyg`, or the rows that expect `zh_CN` could pass without the check doing
    // anything.
    await i18n().use('uyg', app.get('AppScope'))
    if (value === undefined) delete systemParams.value.I18N_SWITCH_F
    else systemParams.value.I18N_SWITCH_F = value
    memory().set('currentUserRecord', {})
    app.get('ChangeLanguageService').checkLanguageSwitch()
    await app.pass(1000)
    // Undone before the expectation, so that a failure does not leave the stub to later tests.
    vi.unstubAllEnvs()
    expect([stored(), i18n().getCurrLangName()]).toEqual([language, language])
  })
})

// The form opens in place of `update_user` and not on top of it: `set_up` is still directly
// behind.
it('leads whose data is incomplete to the form, and from there back to where they were', async () => {
  await openSettings()
  await app.go('update_user')
  expect([app.router.name, app.router.behind]).toEqual(['account_authentication', 'set_up'])
})
