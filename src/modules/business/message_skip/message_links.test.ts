import { setFault } from '@demo/core/operations'
import { accountByPhone } from '@demo/world/accounts'
import { describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import { leaveScreen } from '@/common/navigation'
import { MAIN_VIEW } from '@/screen_framework/states'
import type { ExtractCodeInfoController } from './ExtractCodeInfoController'

/** Follows the link of a message for the account of a phone. */
async function follow(phone: string, more = '', { about = 0, isReload = false } = {}) {
  const { record, patients } = accountByPhone(phone)!
  const ids = `userId=${record.USER_ID}&userVsId=${patients[about]?.USER_VS_ID ?? ''}`
  const app = startTestApp({ path: `?wx_forward=message_skip_controller&${ids}${more}#/`, isReload })
  while (app.router.shown?.slots[MAIN_VIEW]?.status === 'loading')
    await new Promise((done) => setImmediate(done))
  await app.pass()
  return {
    ...app,
    /** Code that comes late takes as long as the machine needs. */
    async leadsTo(state: string) {
      const isLoggedIn = () => app.get('CacheServiceBus').getMemoryCache().get('isLogin')
      while (app.router.name !== state || !isLoggedIn()) await app.pass(100)
      await app.pass(1000)
      expect(app.router.name).toBe(state)
    },
    toast: () => app.get('Overlays').toast?.content,
  }
}

const confirmed = '13800138000'
const unconfirmed = '13800138004'

it.each([
  ['message@_@MAIN_TAB', 'message->MAIN_TAB'],
  ['%E0%A4%A', 'home->MAIN_TAB'],
  ['', 'home->MAIN_TAB'],
])('logs in and opens "%s"', async (route, target) => {
  const app = await follow(confirmed, `&hospitalId=2101&skipRoute=${route}`)
  await app.leadsTo(target)
  expect(app.get('LoginService').target).toBeUndefined()
})

describe('a message about another one of the family', () => {
  const route = '&hospitalId=2101&skipRoute=attending_doctor'
  const family = '13800138020'
  const [daughter] = accountByPhone(family)!.patients
  /** Here and on the server. */
  const namesOf = (app: ReturnType<typeof startTestApp>) => {
    const selected = accountByPhone(family)!.patients.find(({ IS_SELECTED }) => IS_SELECTED)
    return [app.get('Current').patient.OFTEN_NAME, selected?.OFTEN_NAME]
  }

  it('is shown for them, but no reload chooses them again once somebody else was chosen', async () => {
    const app = await follow(family, route, { about: 1 })
    await app.leadsTo('attending_doctor')
    expect(namesOf(app)).toEqual(['林国栋', '林国栋'])

    const onChosen = vi.fn()
    app.get('CustomPatientService').choose(daughter, onChosen, vi.fn())
    while (!onChosen.mock.calls.length) await app.pass()
    const next = await follow(family, '', { isReload: true })
    await next.leadsTo('home->MAIN_TAB')
    expect(namesOf(next)).toEqual(['林晓枫', '林晓枫'])
    // The link may come to its patient only after the page has found its own.
    const [, father] = accountByPhone(family)!.patients
    next.get('LoginService').target = { state: 'attending_doctor', userVsId: father.USER_VS_ID }
    next.get('LoginService').handleSelectPatient()
    for (let second = 0; second < 5; second++) await next.pass(1000)
    expect(namesOf(next)).toEqual(['林晓枫', '林晓枫'])

    const again = await follow(family, route, { about: 1 })
    await again.leadsTo('attending_doctor')
    expect(namesOf(again)).toEqual(['林国栋', '林国栋'])
  })

  it('leads home when the server does not select them', async () => {
    const unproved = accountByPhone(confirmed)!.patients.findIndex(({ FLAG }) => FLAG === 2)
    const app = await follow(confirmed, route, { about: unproved })
    await app.leadsTo('home->MAIN_TAB')
    expect(app.get('Current').patient.OFTEN_NAME).toBe('陈思远')
  })
})

it('leads back from topping up a card to the personal centre', async () => {
  const app = await follow(confirmed, '&hospitalId=2101&skipRoute=patient_card_recharge')
  await app.leadsTo('patient_card_recharge')
  leaveScreen()
  expect(app.router.name).toBe('center->MAIN_TAB')
})

it('opens its target at the current hospital when that of the message is unknown', async () => {
  const app = await follow(confirmed, '&hospitalId=9999&skipRoute=attending_doctor')
  await app.leadsTo('attending_doctor')
  expect(app.get('LoginService').target).toBeUndefined()
})

it('shows the message in its own hospital, also when that is current already', async () => {
  const app = await follow(confirmed, '&hospitalId=2201&skipRoute=home@_@MAIN_TAB')
  for (let visit = 1; visit <= 2; visit++) {
    await app.leadsTo('home->MAIN_TAB')
    expect(app.get('CacheServiceBus').getStorageCache().get('hospitalInfo')).toMatchObject({ id: '2201' })
    await app.go('message_skip_controller')
  }
})

it('logs in with the four digits of the message only, and keeps the form for another try', async () => {
  const app = await follow(unconfirmed, '&hospitalId=2101&skipRoute=home@_@MAIN_TAB')
  const form = await app.go<ExtractCodeInfoController>('extract_code_info')
  const send = vi.spyOn(globalThis, 'fetch')
  for (const code of ['123', '12345', '12a4', ' 1234']) {
    form.objParams.activationCode = code
    form.confirm()
  }
  expect(send).not.toHaveBeenCalled()
  expect(app.toast()).toBe('请输入4位数字格式的提取码')

  form.objParams.activationCode = '0000'
  form.confirm()
  while (form.sending.isBusy) await app.pass()
  expect(app.toast()).toBe('提取码错误，请重新输入')
  expect([form.sending.isBusy, form.objParams.activationCode]).toEqual([false, '0000'])

  form.objParams.activationCode = '1234'
  form.confirm()
  await app.leadsTo('home->MAIN_TAB')
})

it('asks for no code again when only the patients could not be read after it', async () => {
  const app = await follow(unconfirmed, '&hospitalId=2101&skipRoute=attending_doctor')
  const form = app.router.shown!.scope as ExtractCodeInfoController
  setFault('selectedCustomPatient', 'fail')
  form.objParams.activationCode = '1234'
  form.confirm()
  await app.pass(3000)
  expect([app.get('Current').isLoggedIn, app.router.name]).toEqual([true, 'extract_code_info'])

  setFault('selectedCustomPatient', null)
  setFault('checkActivationCodeAndActivate', 'refuse')
  form.confirm()
  await app.leadsTo('attending_doctor')
  expect(app.router.behind).toBe('home->MAIN_TAB')
})
