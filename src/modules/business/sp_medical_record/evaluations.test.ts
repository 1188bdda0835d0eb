/*
 * Runs the rating screens in a test app whose server operations can be made to lose, fail or hang
 * by setFault. The tests move between screens as a patient would and read the controllers through
 * app.router.shown. Pending answers arrive while app.pass runs, so what stands before it happens
 * with a request still under way. They cover entry by text message, the sending of a rating, the
 * limits of the chosen days and the change of patient.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import { startAtHospital } from '../appointment/testing'
import type { ClinicHosRecordController } from './ClinicHosRecordController'
import type { EvaluateController } from './EvaluateController'
import type { MedicalRecordController } from './MedicalRecordController'
import type { SmsQuickEvaluateController } from './SmsQuickEvaluateController'

it('the code of a text message opens the visit that it speaks of, and nothing else', async () => {
  // A hospital is stored but nobody is logged in, which the login screen further down confirms.
  const app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
  const entry = await app.go<SmsQuickEvaluateController>('sms_quick_evaluate')
  Object.assign(entry, { phone: '13800138000', code: '000000' })
  entry.submit()
  await app.pass()
  expect([app.router.name, app.get('Overlays').toast?.content]).toEqual([
    'sms_quick_evaluate',
    '验证失败，请重新输入验证码！',
  ])
  entry.code = '602318'
  entry.submit()
  // Leaves before the answer is there: a late success must not pull somebody away from the screen
  // they went to.
  await app.go('price')
  await app.pass()
  expect(app.router.name).toBe('price')
  app.router.back()
  await app.pass()
  // The first success led nowhere, so the same code is sent again, this time with the screen in
  // front.
  entry.submit()
  await app.pass()
  const visits = app.router.shown!.scope as MedicalRecordController
  expect([app.router.name, visits.visits.data!.length]).toEqual(['sp_medical_record', 1])
  // The proof opens the visits alone; other screens of a patient still ask for a login.
  await app.go('my_refund')
  expect(app.router.name).toBe('login')
  app.router.back()
  await app.pass()
  await app.go('sms_quick_evaluate')
  await app.go('home->MAIN_TAB')
  // Opened afresh without a message id, even the visits ask for a login: the proof went with the
  // state of the earlier screen.
  await app.go('sp_medical_record')
  expect(app.router.name).toBe('login')
})

it('only reasons of the final score are sent', async () => {
  const app = await startAtHospital('2101')
  const list = await app.go<MedicalRecordController>('sp_medical_record')
  list.open(list.visits.data![0])
  await app.pass()
  const visit = app.router.shown!.scope as ClinicHosRecordController
  visit.open(visit.doctors!.data![0])
  await app.pass()
  const page = app.router.shown!.scope as EvaluateController
  const toast = () => app.get('Overlays').toast?.content
  const save = vi.spyOn(app.get('MedicalRecordService'), 'saveSuggestData')
  page.submit()
  expect(toast()).toBe('请先给出星值再提交！')
  // A reason is picked under one score and the score is then changed to 1. The earlier reason no
  // longer counts, so submit asks for one.
  page.rating.items[0].SCORE_VALUE = 0
  page.chosenReasons = [page.reasons[0]]
  page.rating.items[0].SCORE_VALUE = 1
  page.submit()
  expect(toast()).toBe('评分过低，请选择不满意原因后提交！')
  expect(save).not.toHaveBeenCalled()
  page.rating.items[0].SCORE_VALUE = 5
  // Submitted twice before any answer, yet saved once.
  page.submit()
  page.submit()
  await app.pass()
  expect(save).toHaveBeenCalledOnce()
  // The fourth argument is the submission; the reason picked earlier must not be in it.
  expect(save.mock.calls[0][3]).toEqual({ scoreValue: 5, dissatisfactionReasons: '', comment: '' })
  expect([page.isEvaluated, visit.doctors!.data![0].isEvaluated]).toEqual([true, 1])
})

it('a rating whose answer got lost is not sent once more', async () => {
  const app = await startAtHospital('2101')
  const list = await app.go<MedicalRecordController>('sp_medical_record')
  list.open(list.visits.data![0])
  await app.pass()
  const visit = app.router.shown!.scope as ClinicHosRecordController
  // Needs a doctor without a rating, since the test follows a first one.
  visit.open(visit.doctors!.data!.find(({ isEvaluated }) => !isEvaluated)!)
  await app.pass()
  const page = app.router.shown!.scope as EvaluateController
  const save = vi.spyOn(app.get('MedicalRecordService'), 'saveSuggestData')
  page.rating.items[0].SCORE_VALUE = 4
  // The server keeps the rating but its answer is lost, and the lookup fails too, so the page
  // cannot yet know that it was stored.
  setFault('quickSugSaveMedicalRecordSuggest', 'lose')
  setFault('quickSugGetMedicalRecordSuggest', 'fail')
  page.submit()
  await app.pass(10_000)
  expect(page.isEvaluated).toBe(false)
  setFault('quickSugSaveMedicalRecordSuggest', null)
  setFault('quickSugGetMedicalRecordSuggest', null)
  page.submit()
  await app.pass(10_000)
  // The second submit finds the stored rating and does not save again, hence one call in all. The
  // score comes back as text.
  expect([page.isEvaluated, page.own?.data?.scoreValue, save.mock.calls.length]).toEqual([true, '4', 1])
})

// Each row sits on one side of a limit: 366 days pass and 367 do not, the same day passes and a
// start one day after the end does not.
it.each([
  ['2025/12/19', undefined],
  ['2025/12/18', '查询间隔不能超过一年，请重新选择时间！'],
  ['2026/12/20', undefined],
  ['2026/12/21', '开始时间必须小于结束时间，请重新选择时间！'],
])('visits from %s until 20 December: %s', async (from, complaint) => {
  const app = await startAtHospital('2101')
  // Set before the list is opened, because the controller takes its two days from the clock when
  // it is built.
  vi.setSystemTime(new Date('2026-12-20T10:00:00'))
  const list = await app.go<MedicalRecordController>('sp_medical_record')
  expect([list.startTime, list.endTime]).toEqual(['2026-06-01', '2026-12-20'])
  // Spied on after the list has loaded once, so just the call made by chooseDay is counted.
  const load = vi.spyOn(app.get('MedicalRecordService'), 'loadData')
  list.chooseDay('startTime', from)
  expect([app.get('Overlays').toast?.content, load.mock.calls.length]).toEqual([complaint, complaint ? 0 : 1])
})

it('shows no visits of the patient before', async () => {
  const app = await startAtHospital('2101')
  const list = await app.go<MedicalRecordController>('sp_medical_record')
  expect(list.visits.data).not.toEqual([])
  await app.go('price')
  // The patient changes while another screen is in front; the list learns of it on the way back.
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  // With no answer coming, whatever the list shows must have been there before: null proves that
  // the old rows are gone.
  setFault('queryMedicalRecord', 'hang')
  app.router.back()
  await app.pass()
  expect([app.router.name, list.visits.data]).toEqual(['sp_medical_record', null])
})
