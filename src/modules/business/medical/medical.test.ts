/*
 * Runs the examination screens against the demo world: search and way back, the wanted record, a
 * change of patient, refusals, and departments elsewhere. Each test starts its own app through
 * openExams and lets pending work finish with app.pass before it looks.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { MedicalController } from './MedicalController'
import type { MedicalDetailController } from './MedicalDetailController'
import type { PhysicalExam } from './physical_exams'

/**
 * Opens the list in either state and loads it. numbers and goBack are functions, so they read the
 * rows and the back handler of the moment they are called.
 */
async function openExams(state = 'medical', record: object = {}) {
  const app = await startAtHospital()
  const screen = await app.go<MedicalController>(state, { ...record })
  screen.exams.load()
  await app.pass()
  const numbers = () => screen.exams.rows.map(({ EXAM_REPORT_ID }) => EXAM_REPORT_ID)
  const goBack = () => (app.router.shown!.handlers.get('back arrow') as () => void)()
  return { app, screen, numbers, goBack }
}
const mother = () => patientRow(accounts.value[0].patients[1], '2101')

it('the way back from a search leads to all reports first', async () => {
  const { app, screen, numbers, goBack } = await openExams()
  // Leaving for another screen and returning first shows that the back handler still works
  // afterwards.
  await app.go('price')
  app.router.back()
  await app.pass()
  const all = numbers()
  expect(all.length).toBeGreaterThan(2)
  // Padded to 51 characters, one over the limit, so the list must stay whole and a toast appear.
  screen.words = all[1]!.padEnd(51, '0')
  screen.search()
  await app.pass()
  expect([numbers(), app.get('Overlays').toast?.content]).toEqual([all, '体检单号不能超过50字'])
  // The blanks around the number must be trimmed, or nothing would match.
  screen.words = ` ${all[1]} `
  screen.search()
  await app.pass()
  expect(numbers()).toEqual([all[1]])
  // The first step back undoes the search, the second leaves the screen.
  goBack()
  await app.pass()
  expect([app.router.name, screen.words, numbers()]).toEqual(['medical', '', all])
  goBack()
  await app.pass()
  expect(app.router.name).not.toBe('medical')
})

it('opens on the record that was asked for, also when it comes with a later page', async () => {
  // This record is not among the first five, so row one is open until the second page brings the
  // total to seven.
  const { app, screen, numbers } = await openExams('my_medical', { recordId: 'T21016' })
  expect([numbers().length, screen.opened]).toEqual([5, screen.exams.rows[0]])
  screen.exams.more()
  await app.pass()
  expect([numbers().length, screen.opened?.C_ID, screen.exams.isFinished]).toEqual([7, 'T21016', true])
})

it('has no list without a record, nor anything of the patient before', async () => {
  const { numbers } = await openExams('my_medical')
  expect(numbers()).toEqual([])

  const { app, screen, numbers: shown } = await openExams()
  screen.openDetail(screen.exams.rows[0])
  await app.pass()
  const detail = app.router.shown!.scope as MedicalDetailController
  expect(detail.exam?.EXAM_REPORT_ID).toBe(shown()[0])
  // The request for the next patient never gets its reply, so what is cleared below is cleared by
  // the change itself.
  setFault('queryPhysicalExamInfo', 'hang')
  app.get('CustomPatientService').makeCurrent(mother(), 'chosen')
  expect([detail.exam, shown(), screen.opened]).toEqual([null, [], null])
})

// In turn: the text after "0|", a whole ALERT, and an internal message replaced by the general
// text.
it.each([
  ['0|请先到体检中心登记', undefined, '请先到体检中心登记'],
  ['体检系统维护中', 'ALERT', '体检系统维护中'],
  ['内部错误', undefined, '网络异常，请稍后重试！'],
])('says of a refusal "%s" (%s) what is meant for patients', async (message, alertType, text) => {
  const { app, screen } = await openExams()
  vi.spyOn(app.get('MedicalService'), 'loadData').mockImplementation((_, onReply) =>
    onReply({ success: false, message, alertType, data: null }),
  )
  screen.exams.load()
  expect(screen.exams.problem?.text).toBe(text)
})

it('a department of another hospital is opened there', async () => {
  const { app, screen } = await openExams()
  screen.openDetail(screen.exams.rows[0])
  await app.pass()
  const detail = app.router.shown!.scope as MedicalDetailController
  // The second department belongs to hospital 2201, so opening it must also change the current
  // hospital.
  const dept = (detail.exam as PhysicalExam).DEPTS![1]
  detail.openDept(dept)
  await app.pass(1000)
  expect([app.router.name, app.get('Current').hospital.id]).toEqual(['appointment_doctor', '2201'])
})
