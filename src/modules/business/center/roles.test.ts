/*
 * Tests switching between the patient and doctor roles, and an administrator's login as another
 * account. Each test starts a new app and logs in through the real login service, which fills the
 * memory cache with the user and the current patient. Role changes are read from that patient and
 * from AppScope, which must agree, and from the page the router ends on. The administrator is
 * remembered under checkUser next to the account acted for.
 */
import { setFault } from '@demo/core/operations'
import { beforeEach, describe, expect, it } from 'vitest'
import { startTestApp } from '@/app/testing'
import type { CustomPatient } from '@/common/records'
import type { AdministratorLogin } from './AdministratorLogin'
import type { RoleViewController } from './RoleViewController'

let app: ReturnType<typeof startTestApp>
const memory = () => app.get('CacheServiceBus').getMemoryCache()
const toast = () => app.get('Overlays').toast?.content
const popup = () => app.get('Overlays').popup
const role = () => memory().get<CustomPatient>('currentCustomPatient')?.ROLE_CODE

async function logIn(user: string) {
  app.get('LoginService').doLogin({ user, pwd: 'demo123' }, undefined)
  await app.pass(3000)
}

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
})

describe('the role page', () => {
  const openRoles = () => app.go<RoleViewController>('role_view')
  async function choose(screen: RoleViewController, code: string) {
    // messageClick expects a position in devList, so the code is translated first. The popup may
    // be absent, and then only the click counts.
    screen.messageClick(screen.devList.findIndex(({ ROLE_CODE }) => ROLE_CODE === code))
    popup()?.close(true)
    await app.pass()
  }

  it('makes a doctor and back, and leaves a fixed hospital fixed', async () => {
    await logIn('13800138001')
    const scope = app.get('AppScope')
    scope.isHospitalFixed = true
    const screen = await openRoles()
    expect(screen.devList.map(({ ROLE_CODE }) => ROLE_CODE)).toEqual(['3', '4'])
    expect(screen.changeStyle(1)).toBe(true)
    await choose(screen, '3')
    // The code is compared with its type: the doctor's role is kept as the number 3, the other one
    // as the text 4.
    expect([app.router.name, role(), scope.ROLE_CODE]).toEqual(['doctorHome->MAIN_TAB', 3, 3])

    await choose(await openRoles(), '4')
    expect([app.router.name, role(), scope.ROLE_CODE]).toEqual(['home->MAIN_TAB', '4', '4'])
    expect(scope.isHospitalFixed).toBe(true)
  })

  it.each([
    ['13800138000', '2101', 'doctor_login'],
    ['13800138001', '2301', 'role_view'],
  ])('sends %s in hospital %s to %s instead', async (user, id, state) => {
    await logIn(user)
    app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id })
    // The hospital is changed before the choice, since the outcome depends on both user and
    // hospital. Whatever page follows, the role must not have become 3.
    await choose(await openRoles(), '3')
    expect(app.router.name).toBe(state)
    expect(role()).not.toBe(3)
  })

  it('says why the server refuses and keeps the role', async () => {
    await logIn('13800138000')
    const scope = app.get('AppScope')
    scope.ROLE_CODE = 3
    const screen = await openRoles()
    setFault('updateUserView', 'refuse')
    await choose(screen, '4')
    // Position 0 of the list is role 3, so the marked entry still matches the role that was kept
    // after the refusal.
    expect([toast(), scope.ROLE_CODE, screen.changeStyle(0)]).toEqual(['服务器拒绝了请求', 3, true])
  })
})

describe('the login as another account', () => {
  const openLogin = () => app.go<AdministratorLogin>('administrator_login')

  it('is for administrators', async () => {
    await logIn('13800138000')
    expect(await openLogin()).toMatchObject({ isAdministrator: false, administrators: [] })
  })

  it('names the administrator from then on, until they log in themselves', async () => {
    await logIn('13800138009')
    // Read before the second login, which replaces the user record; afterwards the administrator's
    // own USER_ID could no longer be taken from there.
    const { USER_ID } = memory().get<{ USER_ID: string }>('currentUserRecord')!
    const screen = await openLogin()
    screen.directLogin()
    expect(toast()).toBe('手机号不能为空！')
    screen.currentAuthorizedAccount(screen.administrators[0])
    setFault('sendRegCheckCodeActionC', 'fail')
    screen.getValiteCode()
    await app.pass(1000)
    // A failed request for the code releases the button, so the administrator can ask again.
    expect(screen.countdown.isLocked).toBe(false)

    screen.info = { userAccount: '13800138000', identifyingCode: '123456' }
    screen.directLogin()
    // A second press while the login is under way must not disturb it or replace the remembered
    // administrator.
    screen.directLogin()
    await app.pass(3000)
    expect(memory().get('currentCustomPatient')).toMatchObject({ OFTEN_NAME: '陈思远' })
    expect([memory().get('checkUser'), app.router.name]).toEqual([USER_ID, 'home->MAIN_TAB'])

    // Who only looks at the login goes on acting for somebody.
    await app.go('login')
    // Opening the login page alone clears nothing. The mark goes only when the administrator logs
    // in as themselves.
    expect(memory().get('checkUser')).toBe(USER_ID)
    await logIn('13800138009')
    expect(memory().get('checkUser')).toBeFalsy()
  })
})
