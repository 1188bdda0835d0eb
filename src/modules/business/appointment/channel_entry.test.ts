/*
 * Starts the app from links of other channels and checks which patient and hospital it acts for,
 * at first and after a reload. A reload is a second `startTestApp` with the same path and
 * `isReload`, so whatever differs from the link must have been kept from the run before. The link
 * decides on the first entry; a later choice by the user outlasts it.
 */
import { accountByPhone } from '@demo/world/accounts'
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import { EXPERIENCE_HOSPITAL } from '@/common/records'
import '../hospital/HospitalSwitchService'

it('who comes back from an insurance page is the patient it was for, until somebody else is chosen', async () => {
  const { record, patients } = accountByPhone('13800138020')!
  const [daughter, father] = patients
  // The order that the insurance link expects: user, patient, telephone number. The father is the
  // second patient, so finding him shows that the link was followed and not merely the first
  // patient taken.
  const ids = `${record.USER_ID}/${father.USER_VS_ID}/${record.PHONE_NUMBER}`
  const enter = async (isReload: boolean) => {
    const app = startTestApp({ path: `?insuranceToAPP/appointment_result/2101/880001/${ids}/demo`, isReload })
    // The patient is known only some time after the start. The loop has no limit of its own, so a
    // link that yields no patient never gets past it.
    while (!app.get('Current').patient.USER_VS_ID) await app.pass(100)
    return { app, name: app.get('Current').patient.OFTEN_NAME }
  }
  expect((await enter(false)).name).toBe('林国栋')
  const { app, name } = await enter(true)
  expect(name).toBe('林国栋')
  const onChosen = vi.fn()
  app.get('CustomPatientService').choose(daughter, onChosen, vi.fn())
  // The reload below must wait until the choice is reported as done, or it could still find the
  // father.
  while (!onChosen.mock.calls.length) await app.pass()
  expect((await enter(true)).name).toBe('林晓枫')
})

it.each([
  ['a telephone link', 'telappoint/2101/{phone}/{user}/demo'],
  ['an insurance page', 'insuranceToAPP/appointment_result/2101/880001/{user}/{patient}/{phone}/demo'],
])(
  'who came from %s is still at the hospital of their choice when the page is loaded anew',
  async (_, link) => {
    const { record, patients } = accountByPhone('13800138000')!
    // A placeholder that a link does not have is simply not replaced, as with `{patient}` in the
    // telephone link.
    const path = `?${link}`
      .replace('{phone}', record.PHONE_NUMBER)
      .replace('{user}', record.USER_ID)
      .replace('{patient}', patients[0].USER_VS_ID)
    const app = startTestApp({ path })
    await app.pass(3000)
    app.get('HospitalSwitchService').openIn('2301', () => {})
    await app.pass(1000)
    expect(app.get('Current').hospital.id).toBe('2301')
    // The path still names 2101, so 2301 can come only from what the first run kept.
    const again = startTestApp({ path, isReload: true })
    await again.pass(3000)
    const { hospital, patient } = again.get('Current')
    expect([hospital.id, patient.USER_VS_ID]).toEqual(['2301', patients[0].USER_VS_ID])
  },
)

it('a page that is loaded anew at the experience hospital still acts for the same patient afterwards', async () => {
  const { record, patients } = accountByPhone('13800138020')!
  const [daughter, father] = patients
  const ids = `${record.USER_ID}/${father.USER_VS_ID}/${record.PHONE_NUMBER}`
  const path = `?insuranceToAPP/appointment_result/2101/880001/${ids}/demo`
  const app = startTestApp({ path })
  await app.pass(3000)
  // Opening a hospital may bring up a popup, which is confirmed here; the second wait gives the
  // switch time to finish. The check at the end keeps a test from going on at the wrong hospital.
  const visit = async (at: typeof app, hospital: string) => {
    at.get('HospitalSwitchService').openIn(hospital, () => {})
    await at.pass(1000)
    at.get('Overlays').popup?.close(true)
    await at.pass(2000)
    expect(at.get('Current').hospital.id).toBe(hospital)
  }
  await visit(app, '2301')
  app.get('CustomPatientService').choose(daughter, vi.fn(), vi.fn())
  await app.pass(1000)
  await visit(app, EXPERIENCE_HOSPITAL)
  const again = startTestApp({ path, isReload: true })
  await again.pass(3000)
  // The patient is compared only after leaving the experience hospital again, since the choice
  // made before it is what must survive.
  await visit(again, '2301')
  expect(again.get('Current').patient.OFTEN_NAME).toBe('林晓枫')
})
