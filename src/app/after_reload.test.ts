import { setFault } from '@demo/core/operations'
import { accountByPhone } from '@demo/world/accounts'
import { describe, expect, it } from 'vitest'
import type { Params } from '@/screen_framework/router'
import { aesEncrypt } from '@/vumo_framework/cipher'
import { screenAfterReload, takeNextScreen } from './after_reload'
import { startTestApp } from './testing'

const booking = { payData: { kind: 'appointment' } }
const bill = { payData: { kind: 'bill' } }

it.each<[string, [state: string, record?: Params][], expected: string]>([
  ['the screen itself', [['hospital_selector']], 'hospital_selector'],
  ['a way back is no record', [['set_up', { onBack: () => {} }]], 'set_up'],
  ['the list of what was opened', [['schedule'], ['schedule_bydoctor', { item: {} }]], 'schedule'],
  ['home, when all behind it had a record', [['schedule_bydoctor', { item: {} }]], 'home->MAIN_TAB'],
  ['the records of a booking', [['appointment_result', { RECORD: {} }]], 'appointment_regist_list'],
  ['the records of an unpaid one', [['schedule'], ['payOrder', booking]], 'appointment_regist_list'],
  ['where a bill was chosen', [['schedule'], ['payOrder', bill]], 'schedule'],
  ['nothing that pays or lets in', [['schedule'], ['payOrder'], ['message_skip_controller']], 'schedule'],
  ['the watches', [['payOrder', { payData: { kind: 'grab' } }]], 'rush_clinic_record_list_new'],
  ['the consultations', [['schedule'], ['consult_pay', { consultOrderID: 1 }]], 'consultation_order'],
  ['a page that finds its bills', [['clinic_payment_revise', { isFromCode: true }]], 'clinic_payment_revise'],
  [
    'bills that are paid',
    [
      ['payOrder', bill],
      ['clinicPaid', { hospitalId: '2101' }],
    ],
    'clinicPaid',
  ],
])('a page that is loaded anew goes on at %s', async (_, screens, expected) => {
  const app = startTestApp()
  const states = screens.map(([name, record = {}]) => ({ state: app.router.states.get(name)!, record }))
  const home = { state: app.router.states.get('home->MAIN_TAB')!, record: {} }
  const entries = [home, ...states].map((entry, at) => ({ ...entry, id: String(at), view: null }))
  expect(screenAfterReload({ entries, index: entries.length - 1 })).toBe(expected)
})

describe('a page that the phone loads anew by itself', () => {
  const hide = () => dispatchEvent(new Event('pagehide'))
  async function reload(path = '') {
    const app = startTestApp(path ? { path } : { isReload: true })
    await app.pass(1000)
    return app
  }

  it('goes on where the patient was, but leads home when that ends it again within seconds', async () => {
    const app = await reload('#/')
    await app.go('price')
    hide()
    const again = await reload()
    expect(again.router.name).toBe('price')
    hide()
    expect((await reload()).router.name).toBe('home->MAIN_TAB')
  })

  it('follows a link that is opened anew', async () => {
    await (await reload('#/')).go('price')
    hide()
    const note = { ...sessionStorage }
    const app = startTestApp({ path: '?wx_forward=set_up#/' })
    app.end()
    Object.assign(sessionStorage, note)
    history.replaceState(null, '')
    expect(takeNextScreen()).toBeNull()
  })

  it.each(['report_reminder', 'price'])('follows a message again only where it led: %s', async (state) => {
    const { record, patients } = accountByPhone('13800138000')!
    const ids = `userId=${record.USER_ID}&userVsId=${patients[0].USER_VS_ID}&openId=o&messagePkValue=1`
    const channel = 'patientType=1&userSource=0&PublicServiceType=020000&wxPublicService=1'
    const path = `?wx_forward=report_reminder&hospitalID=2101&${channel}&${ids}#/`
    const remembered = { _app1: aesEncrypt('13800138000'), _app2: aesEncrypt('demo123') }
    const stored = { ...remembered, userflag: true, pwdflag: true, userId: record.USER_ID }
    const app = startTestApp({ path, stored })
    await app.pass(3000)
    if (app.router.name !== state) await app.go(state)
    hide()
    expect((await reload()).router.name).toBe(state)
  })

  it('leads home, and follows no link, when another tab has logged its user off meanwhile', async () => {
    const { record } = accountByPhone('13800138000')!
    const path = `?telappoint/2101/13800138000/${record.USER_ID}/demo#/`
    const app = startTestApp({ path })
    await app.pass(3000)
    expect(app.router.name).toBe('appointment_regist_list')
    hide()
    localStorage.removeItem('userId')
    const again = await reload()
    await again.pass(3000)
    expect([again.router.name, again.get('Current').isLoggedIn]).toEqual(['home->MAIN_TAB', false])
  })

  it.each([
    ['the same patient', null, 0, 0],
    ['the same patient, though the server says nothing of it', 'fail', 0, 1],
    ['its own one where the server refuses', 'refuse', 1, 1],
  ] as const)('acts for %s, at the same hospital', async (_, fault, expected, selected) => {
    const { USER_ID: userId } = accountByPhone('13800138000')!.record
    const remembered = { _app1: aesEncrypt('13800138000'), _app2: aesEncrypt('demo123'), userId }
    const app = startTestApp({
      stored: { ...remembered, userflag: true, pwdflag: true, hospitalInfo: { id: '2101' } },
    })
    while (!app.get('Current').patient.USER_VS_ID) await app.pass(100)
    hide()
    // What is done in another tab.
    localStorage.setItem('hospitalInfo', JSON.stringify({ value: { id: '2201' } }))
    const again = startTestApp({ isReload: true })
    const { patients } = accountByPhone('13800138000')!
    patients.forEach((patient, at) => (patient.IS_SELECTED = at === 1 ? 1 : 0))
    setFault('updateSelectFlag', fault)
    while (!again.get('Current').patient.USER_VS_ID) await again.pass(100)
    const { hospital, patient } = again.get('Current')
    expect([patient.USER_VS_ID, hospital.id]).toEqual([patients[expected].USER_VS_ID, '2101'])
    expect(patients[selected].IS_SELECTED).toBe(1)
  })

  it('asks for the code of a message again', async () => {
    const { record, patients } = accountByPhone('13800138004')!
    const ids = `userId=${record.USER_ID}&userVsId=${patients[0].USER_VS_ID}`
    const path = `?wx_forward=message_skip_controller&hospitalId=2101&skipRoute=set_up&${ids}#/`
    for (const start of [path, '']) {
      const { pass, router } = await reload(start)
      while (router.name !== 'extract_code_info') await pass(100)
      hide()
    }
  })
})
