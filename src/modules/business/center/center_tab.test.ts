import { systemParams } from '@demo/operations/system'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { startTestApp } from '@/app/testing'
import { AppConfig } from '@/app/AppConfig'
import type { CenterController } from './CenterController'

const STATE = 'center->MAIN_TAB'
const hospitalInfo = { id: '2101' }
const WITHOUT_PATIENTS = '13800138001'

let app: ReturnType<typeof startTestApp>
beforeEach(() => {
  app = startTestApp({ stored: { hospitalInfo } })
})
afterEach(() => {
  AppConfig.BRANCH_VERSION = '00'
  vi.unstubAllGlobals()
})

const storage = () => app.get('CacheServiceBus').getStorageCache()
const logIn = (user = '13800138000') => app.get('LoginService').doLogin({ user, pwd: 'demo123' }, undefined)
const open = () => app.go<CenterController>(STATE)

describe('the head of the centre tab', () => {
  it('invites to log in until the login of the start has come, then shows its patient', async () => {
    const screen = await open()
    expect([screen.isTimeNotPatient, screen.havePeople]).toEqual([2, false])
    logIn()
    await app.pass(1000)
    await app.pass(1000)
    expect(screen.user?.NAME).toBe('陈思远')
    expect([screen.havePeople, screen.nameShow]).toEqual([true, '远'])
  })

  it('offers to add the first patient, whom it shows at once', async () => {
    logIn(WITHOUT_PATIENTS)
    await app.pass(1000)
    const screen = await open()
    expect([screen.isTimeNotPatient, screen.havePeople]).toEqual([true, false])
    screen.addPatient()
    await app.pass()
    const { patients, record } = accounts.value[1]
    patients.push({ ...accounts.value[0].patients[1], USER_ID: record.USER_ID, IS_SELECTED: 1 })
    app.get('AddCustomPatientService').onAdded?.()
    await app.pass()
    expect(screen.currentCustomPatient.OFTEN_NAME).toBe('李桂兰')
  })

  it('follows whatever the records say of the user and the patient', async () => {
    logIn()
    await app.pass(3000)
    const screen = await open()
    const shown = computed(() => [screen.user?.NAME, screen.currentCustomPatient.OFTEN_NAME])
    expect(shown.value).toEqual(['陈思远', '陈思远'])
    const { USER_VS_ID } = screen.currentCustomPatient
    app.get('CustomPatientService').updateCurrent(USER_VS_ID, { OFTEN_NAME: '陈远' })
    app.get('CacheServiceBus').getMemoryCache().apply('currentUserRecord', 'NAME', '陈远')
    await app.pass(1000)
    expect(shown.value).toEqual(['陈远', '陈远'])
    // The answer to a choice may come after the list was left.
    app.get('CustomPatientService').makeCurrent({ USER_VS_ID: '1', OFTEN_NAME: '李桂兰' }, 'chosen')
    await app.pass(1000)
    expect(shown.value).toEqual(['陈远', '李桂兰'])
  })

  it('shows nobody a moment longer than they are current', async () => {
    logIn()
    await app.pass(3000)
    const screen = await open()
    const [, mother] = accounts.value[0].patients
    app.get('CustomPatientService').makeCurrent(patientRow(mother, '2101'), 'chosen')
    expect(screen.currentCustomPatient).toEqual({})
    await app.pass()
    expect(screen.currentCustomPatient.OFTEN_NAME).toBe('李桂兰')
  })

  it('looks for nobody once it is left', async () => {
    const screen = await open()
    app.router.go('set_up')
    logIn()
    await app.pass(5000)
    expect(screen.user).toBeNull()
  })

  it('lets the partner app around it log its user in', async () => {
    const login = vi.fn()
    vi.stubGlobal('myObject', { login })
    const screen = await open()
    AppConfig.BRANCH_VERSION = '03'
    screen.toLogin()
    expect([login.mock.calls.length, app.router.name]).toEqual([1, STATE])
    app.get('CacheServiceBus').getMemoryCache().set('tolkWxFlag', '1')
    screen.toLogin()
    expect([login.mock.calls.length, app.router.name]).toEqual([1, 'login'])
  })
})

describe('the entries of the centre tab', () => {
  it('come and go with the switches of the platform', async () => {
    const screen = await open()
    const shown = () => [screen.withMyInsurance, screen.cashBackIsShow, screen.healthArchive]
    expect(shown()).toEqual([true, true, true])
    Object.assign(systemParams.value, {
      RISK_SWITCH: 'false',
      IS_HOSPITAL_CLINIC_REBATE: 'false',
      HEARTH_ARCHIVE_APP: '0',
    })
    await app.go('set_up')
    await open()
    expect(shown()).toEqual([false, false, false])
  })

  it('mark each promotion of the insurance until it was opened', async () => {
    logIn()
    await app.pass(1000)
    const screen = await open()
    const visit = async (start: string) => {
      systemParams.value.RISK_PROMOTION_START_TIME = start
      await app.go('set_up')
      await open()
      return screen.riskPromotionShow
    }
    expect(screen.riskPromotionShow).toBe(true)
    screen.myInsurance()
    await app.pass()
    expect(app.router.opened('homeWebNoTitle').openUrl).toMatch(/^http/)
    expect(await visit('2026-01-01 00: 00:00')).toBe(false)
    expect(await visit('2026-06-01 00:00:00')).toBe(true)
    expect(storage().get('riskPromotionStartTimeList')).toBe('2026-01-0100:00:00,2026-06-0100:00:00')
  })
})
