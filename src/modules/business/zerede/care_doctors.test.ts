/*
 * Drives the page of followed doctors through a simulated app and checks its list, its popups and
 * the screen it leads to. Each test opens the page anew at hospital 2101 and acts on the
 * controller, not on the markup. Answers come asynchronously, so most checks wait for
 * `app.pass()`; a check made without it demands an effect at once. Faults set on a server
 * operation are taken back by the test that set them.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { isFollowing } from '@demo/world/followed_doctors'
import { patientRow } from '@demo/world/patients'
import { expect, it } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { MyCareDoctorsController } from './MyCareDoctorsController'

async function open() {
  const app = await startAtHospital('2101')
  const screen = await app.go<MyCareDoctorsController>('careDoctors')
  await app.pass()
  // A function, so that each call reads the list as it is then. Missing data reads as an empty
  // list.
  const names = () => screen.careList.data?.map(({ HOSPITAL_ID }) => HOSPITAL_ID) ?? []
  const popup = () => app.get('Overlays').popup?.spec
  const answer = (isOk: boolean) => app.get('Overlays').closePopup(isOk)
  return { app, screen, names, popup, answer }
}

it('stops following a doctor of another hospital, and keeps whom the server keeps', async () => {
  const { app, screen, names, answer } = await open()
  const [{ USER_VS_ID }] = accounts.value[0].patients
  const elsewhere = screen.careList.data!.find(({ HOSPITAL_ID }) => HOSPITAL_ID === '2201')!
  // The user says yes both times. Only the server's refusal keeps the doctor in the first round.
  setFault('saveCareDoctor', 'refuse')
  screen.cancleCare(elsewhere)
  answer(true)
  await app.pass()
  expect(names()).toEqual(['2101', '2201'])
  setFault('saveCareDoctor', null)
  screen.cancleCare(elsewhere)
  answer(true)
  await app.pass()
  expect(names()).toEqual(['2101'])
  // Asks the demo world itself, since a row that had merely vanished from the screen would pass
  // the check above.
  expect(isFollowing(USER_VS_ID, '2201', elsewhere.DOCTOR_CODE)).toBe(false)
})

it('asks before it changes the hospital', async () => {
  const { app, screen, popup, answer } = await open()
  const elsewhere = screen.careList.data!.find(({ HOSPITAL_ID }) => HOSPITAL_ID === '2201')!
  screen.gotoAppoint(elsewhere)
  expect(popup()?.content).toContain('此操作会切换到杭州云麓医院')
  answer(false)
  // Time passes even after a no, so that a delayed change of page or hospital would show up here.
  await app.pass(1000)
  expect([app.router.name, app.get('Current').hospital.id]).toEqual(['careDoctors', '2101'])
  screen.gotoAppoint(elsewhere)
  answer(true)
  await app.pass(1000)
  expect([app.router.name, app.get('Current').hospital.id]).toEqual(['doctor_info', '2201'])
})

it('shows no doctors of the patient before, even when the next ones do not come', async () => {
  const { app, names } = await open()
  await app.go('price')
  // Set after the first list has come and before the patient changes: rows seen on return could
  // only be old ones.
  setFault('queryMyCareList', 'refuse')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  app.router.back()
  await app.pass()
  expect(names()).toEqual([])
  setFault('queryMyCareList', null)
})

it('the doctors leave with their patient, also while the page is on show', async () => {
  const { app, screen, names } = await open()
  screen.careList.load()
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  // No wait before this check: the rows must go in the same step as the patient, while a load is
  // still under way.
  expect(names()).toEqual([])
  await app.pass()
  expect(screen.careList.status.state).not.toBe('failed')
})

it('the doctors are there again after a change of hospital, also while the page is on show', async () => {
  const { app, names } = await open()
  // The hospital changes through its cache entry alone; the page gets no call of its own.
  app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '2201', name: '' })
  await app.pass()
  expect(names()).toEqual(['2101', '2201'])
})

it('tells of doctors who have taken a patient on since the last look, and only of these', async () => {
  const { app, screen, popup, answer } = await open()
  screen.selectClick(3)
  screen.queryInteractionInfo('chronic')
  await app.pass()
  expect(popup()?.content).toContain('已为您找到并绑定慢病医生')
  answer(true)
  screen.queryInteractionInfo('chronic')
  await app.pass()
  // The same question finds nobody new the second time. With no popup open, the optional chaining
  // makes this undefined, not null.
  expect(popup()).toBeUndefined()
})
