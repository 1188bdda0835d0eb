/*
 * Checks a patient's visit history from the page down to the helpers that group and classify
 * records. Most tests open the history tab in a simulated app, switch patient, hospital or login,
 * and then compare the rows on show. Several switch while a request is unanswered or failing,
 * because old rows or old numbers could then end up under the wrong name. The last two call the
 * helpers directly, without an app.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { ChangeSettingController } from './ChangeSettingController'
import { groupLatest } from './MedicalGuideService'
import { kindOf, lookOf } from './visits'
import type { ZeredeController } from './ZeredeController'

const TAB = 'zerede->MAIN_TAB.medicalGuide'
const people = () => accounts.value[0].patients

async function open(hospital = '2101') {
  const app = await startAtHospital(hospital)
  const screen = await app.go<ZeredeController>(TAB)
  await app.pass()
  const rows = () => screen.timeline.data ?? []
  // Identifies a row by three fields. Missing ones become empty text, so a booking without a bill
  // reads like "0,880002,".
  const ids = () => rows().map(({ TYPE, REG_ID, UNION_ID }) => [TYPE, REG_ID, UNION_ID].join())
  const be = (at: number) =>
    app.get('CustomPatientService').makeCurrent(patientRow(people()[at], hospital), 'chosen')
  const answer = (isOk: boolean) => app.get('Overlays').closePopup(isOk)
  return { app, screen, rows, ids, be, answer }
}

it('tells one history over all hospitals, the latest first', async () => {
  const { rows } = await open()
  const days = rows().map(({ REG_DATE = '' }) => REG_DATE.slice(0, 10))
  // Dates in the form YYYY-MM-DD sort as text in order of time. Rows of the same day may stand in
  // either order.
  expect(days).toEqual([...days].sort().reverse())
  expect(new Set(rows().map(({ HOSPITAL_ID }) => HOSPITAL_ID)).size).toBeGreaterThan(2)
})

it('shows nothing of one patient under the name of another, not even from a late answer', async () => {
  const { app, screen, ids, be } = await open()
  const first = ids()
  // One source never answers and the other fails, so nothing new can cover up rows left from the
  // first patient.
  setFault('getVisitTreeFromCloud', 'hang')
  setFault('getVisitTreeActionC', 'fail')
  be(1)
  // Checked before any waiting: the old rows must go together with the patient.
  expect(screen.timeline.data).toBeNull()
  await app.pass()
  expect(ids()).toEqual([])
  expect(app.get('MedicalGuideService').resultData).toBeNull()
  setFault('getVisitTreeFromCloud', null)
  setFault('getVisitTreeActionC', null)
  // Asked for the second, answered when the third is there.
  be(0)
  be(1)
  await app.pass()
  // Without this, an empty list would pass the next check.
  expect(ids().length).toBeGreaterThan(0)
  expect(ids().filter((id) => first.includes(id))).toEqual([])
})

it('fetches a hospital’s own records by the number that was entered for this very patient', async () => {
  const { app, be } = await open('2201')
  const card = people()[0].cards.find(({ HOSPITAL_ID }) => HOSPITAL_ID === '2201')!.CARD_NO!
  const settings = await app.go<ChangeSettingController>('change_setting')
  expect(settings.wanted).toEqual([true, false, false])
  settings.inputBothCard.PATIENT_CARD_NO = card
  settings.submit()
  await app.pass()
  const tab = app.router.shown?.scope as ZeredeController
  expect(tab.timeline.data?.map(({ REG_ID }) => REG_ID)).toContain('local-1')
  expect(tab.isHaveData).toBe(1)

  // Spying starts only now, after the first patient's card has rightly been sent. The calls still
  // go through.
  const connect = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  be(1)
  await app.pass()
  tab.doRefresh()
  await app.pass()
  // Searching the whole text of the parameters finds the card in whichever field it might travel.
  expect(JSON.stringify(connect.mock.calls.map(([{ params }]) => params))).not.toContain(card)
})

it('records whose fetching was not answered are fetched by the next try', async () => {
  const { app } = await open('2201')
  const settings = await app.go<ChangeSettingController>('change_setting')
  settings.inputBothCard.PATIENT_CARD_NO = people()[0].cards.find(
    ({ HOSPITAL_ID }) => HOSPITAL_ID === '2201',
  )!.CARD_NO!
  // The fault stands before the numbers are submitted, so it hits the first attempt to fetch. The
  // retry that the failed status offers then has to do the fetching again.
  setFault('synchTerminalDataToCloud', 'fail')
  settings.submit()
  await app.pass()
  const tab = app.router.shown?.scope as ZeredeController
  const { state, retry } = tab.timeline.status
  expect(state).toBe('failed')
  setFault('synchTerminalDataToCloud', null)
  retry!()
  await app.pass()
  expect(tab.isHaveData).toBe(1)
})

it('a wrong number takes no history away: the hospital says why', async () => {
  const { app } = await open('2201')
  const settings = await app.go<ChangeSettingController>('change_setting')
  settings.inputBothCard.PATIENT_CARD_NO = '0000'
  const broadcast = vi.spyOn(app.get('VumoMessageService'), 'broadcast')
  settings.submit()
  await app.pass()
  const tab = app.router.shown?.scope as ZeredeController
  expect(broadcast).toHaveBeenCalledWith(
    expect.objectContaining({ content: '就诊卡号与就诊者不符，请核对后重试' }),
  )
  // The refused number leaves the flag empty, while the rows that were there before stay on show.
  expect([tab.isHaveData, !!tab.timeline.data?.length]).toEqual(['', true])
})

it('numbers are kept for whom they were entered, and a stay is shown to whose it is', async () => {
  const { app, be } = await open()
  const settings = await app.go<ChangeSettingController>('change_setting')
  settings.inputBothCard.HOSPITAL_CARD_NO = 'ZY1'
  // The first number is typed but not submitted. The switch must discard it, or the later submit
  // would store it for the second patient.
  be(1)
  settings.inputBothCard.HOSPITAL_CARD_NO = 'ZY2'
  settings.submit()
  await app.pass()
  const stored = JSON.stringify(app.get('CacheServiceBus').getStorageCache().get('inputCardNoInfo'))
  expect([stored.includes('ZY1'), stored.includes('ZY2')]).toEqual([false, true])
  const again = await app.go<ChangeSettingController>('change_setting')
  expect(again.inputBothCard.HOSPITAL_CARD_NO).toBe('ZY2')
  be(0)
  // The form that is already open follows the patient, without being opened again.
  expect(again.inputBothCard.HOSPITAL_CARD_NO).toBe('')
  be(1)

  const stay = app.get('inpatientBusinessService')
  stay.loadData(
    () => {},
    () => {},
  )
  await app.pass()
  expect(stay.inPaymentData?.PATIENT_NAME).toBe('李桂兰')
  be(0)
  // No wait and no new request: the service itself stops showing the stay of the other patient.
  expect(stay.inPaymentData).toBeNull()
})

it('what one hospital cannot give is not said of the next one', async () => {
  const { app, screen } = await open('2301')
  screen.doRefresh()
  expect(screen.isHaveData).toBe(4)
  setFault('getVisitTreeFromCloud', 'fail')
  // The first load at the new hospital fails, so no answer from there replaces the 4. It must be
  // gone by the refresh all the same.
  app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '2101', name: '' })
  await app.pass()
  setFault('getVisitTreeFromCloud', null)
  screen.doRefresh()
  await app.pass()
  expect([screen.isHaveData, screen.timeline.status.state]).toEqual([1, 'ready'])
})

it('deletes the very record, after a question, and nothing that is still ahead', async () => {
  const { app, screen, rows, ids, answer } = await open()
  const find = (id: string) => rows().find(({ REG_ID }) => REG_ID === id)!
  // This one is still ahead, so not even the question may appear.
  screen.deleteRecord(find('880001'))
  expect(app.get('Overlays').popup).toBeNull()
  const before = ids()
  setFault('deleteRecord', 'refuse')
  screen.deleteRecord(find('880002'))
  answer(true)
  await app.pass()
  expect(ids()).toEqual(before)
  setFault('deleteRecord', null)
  screen.deleteRecord(find('880002'))
  answer(true)
  await app.pass()
  // Exactly one of the earlier rows is missing: type 0, number 880002, no bill.
  expect(before.filter((id) => !ids().includes(id))).toEqual(['0,880002,'])
})

it('asks for nothing without a login', async () => {
  const { app, screen } = await open()
  const memory = app.get('CacheServiceBus').getMemoryCache()
  const connect = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  // The spy is already in place, so a request set off by the logout itself would be counted too.
  memory.remove('currentUserRecord')
  memory.remove('currentCustomPatient')
  await app.pass()
  expect([screen.timeline.data, connect.mock.calls.length]).toEqual([null, 0])
})

it('groups what is latest by hospital: three of a kind, bills by date, no hospital means this one', () => {
  // Only the first three bookings count: 1002, 1001 and 1002. The fourth, at 1003, falls away,
  // which leaves one for 1001 and two for 1002.
  const rows = [1002, 1001, 1002, 1003].map((id, at) => ({ HOSPITAL_ID: `${id}`, REG_ID: `${at}` }))
  // No bill names a hospital, so all go to 1001. Sorted with the latest first and cut to three,
  // they lose the one of 2026-01-01.
  const fees = ['2026-01-02', '2026-03-01', '2026-02-01', '2026-01-01'].map((VISIT_DATE) => ({ VISIT_DATE }))
  const groups = groupLatest(
    { appointNodeInfo: rows, treatmentCostsInfo: fees },
    { id: '1001', name: '本院' },
  )
  expect(groups.map(({ hospitalId, appointList }) => [hospitalId, appointList.length])).toEqual([
    ['1001', 1],
    ['1002', 2],
  ])
  expect(groups[0].feeList.map(({ VISIT_DATE }) => VISIT_DATE)).toEqual([
    '2026-03-01',
    '2026-02-01',
    '2026-01-02',
  ])
})

// The number 0 is falsy and the text "0" is not; both must count as given, so a plain truth test
// would not do.
it.each([0, '0'])('a booking that still waits and a visit by video have the code %j', (code) => {
  expect(kindOf({ TYPE: code, APPOINT_TYPE: code })).toBe('booking')
  // Type 1 has no kind of its own, so it is the registration code alone that makes this a booking.
  expect(kindOf({ TYPE: 1, REGIST_TYPE: code })).toBe('booking')
  expect(lookOf({ TYPE: code, ONLINE_BUSINESS_TYPE: code }).name).toBe('网络门诊')
  // Empty text and undefined do not count as codes, so the type decides: 3 is a bill.
  expect(kindOf({ TYPE: 3, APPOINT_TYPE: '', REGIST_TYPE: undefined })).toBe('bill')
})
