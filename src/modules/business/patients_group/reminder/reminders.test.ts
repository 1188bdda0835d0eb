/*
 * Runs the reminder screens in the whole app against the demo server, from opening by a push or by
 * the router to the page a tap leads to. Each test starts an app of its own, and `app.pass()` lets
 * pending work go on before the next check. Faults are set outside the app, so a test that sets
 * one has to clear it again.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { noticesSince } from '@demo/world/notice_centre'
import { expect, it } from 'vitest'
import { startAtHospital } from '../../appointment/testing'
import type { CustomPatientController } from '../../center/CustomPatientController'
import type { LabDetailMultipleController } from '../../report_multiple/LabDetailMultipleController'
import type { MedicalRecordReminderController } from './MedicalRecordReminderController'
import type { MedicationPushController } from './MedicationPushController'
import type { ReportReminderController } from './ReportReminderController'

const idOf = (title: string) => {
  const [account] = accounts.value
  const all = noticesSince(account, account.patients[0].USER_VS_ID)
  // The title has to be among the notices of the first account's first patient; otherwise reading
  // the id throws and the test fails here.
  return all.find(({ MESSAGE_TITLE }) => MESSAGE_TITLE === title)!.MESSAGE_ID
}

it('a push that knows only the id of its notice shows what it is about', async () => {
  const app = await startAtHospital('2101')
  const push = JSON.stringify({ messageId: idOf('用药提醒') })
  app.get('StatusBarPushService').clickStatusBarMessage({ router: 'medication_push', param: push })
  // Set before any time passes, so that loading the record meets the fault. The screen has to keep
  // a failed state from which `load()` can start again.
  setFault('loadMessageById', 'fail')
  await app.pass()
  await app.pass()
  const screen = app.router.shown!.scope as MedicationPushController
  expect(screen.record.status.state).toBe('failed')
  setFault('loadMessageById', null)
  screen.record.load()
  await app.pass()
  expect(screen.medicines).toHaveLength(2)
})

it('a report reminder opens its report, and one without a report nothing', async () => {
  const app = await startAtHospital('2101')
  // LAB_ID stands at the top level here, not inside one of the two report fields, so the screen
  // finds neither a lab report nor an exam and stays where it is.
  const empty = await app.go<ReportReminderController>('report_reminder', { reportData: { LAB_ID: '1' } })
  empty.clickItem()
  expect(app.router.name).toBe('report_reminder')
  const screen = await app.go<ReportReminderController>('report_reminder', { messageId: idOf('报告已出') })
  screen.clickItem()
  expect(app.router.name).toBe('lab_detail')
  await app.pass()
  await app.pass()
  const { report } = app.router.shown!.scope as LabDetailMultipleController
  expect(report.data?.lines.length).toBeGreaterThan(5)
})

// The number is the place in the account's list of patients; undefined stands for a notice without
// `userVsId`, where the name has to stay undefined and not become that of the current patient.
it.each([
  ['the current patient', 0, 'consult_doctor_list'],
  ['the mother', 1, 'custom_patient'],
  ['somebody who is not named', undefined, 'custom_patient'],
])('a report of %s has the right name, and a doctor is asked for the right person', async (_, at, next) => {
  const app = await startAtHospital('2101')
  const { patients } = accounts.value[0]
  const person = at === undefined ? undefined : patients[at]
  const reportData = { C_REPORT_LAB_TEST_MASTER_EXT: { LAB_ID: '1', ITEM_NAME: '血常规' } }
  const reminder = await app.go<ReportReminderController>('report_reminder', {
    reportData,
    userVsId: person?.USER_VS_ID,
  })
  reminder.clickItem()
  await app.pass()
  const screen = app.router.shown!.scope as LabDetailMultipleController
  expect([screen.isOwn, screen.patient.OFTEN_NAME]).toEqual([true, person?.OFTEN_NAME])
  screen.goToConsultNewDoctor()
  await app.pass()
  expect(app.router.name).toBe(next)
  // For the current patient the doctors show straight away. In the other two cases the user first
  // has to choose whom to ask for.
  if (next !== 'custom_patient') return
  const choice = app.router.shown!.scope as CustomPatientController
  choice.choosePatient(choice.allPatients.find(({ USER_VS_ID }) => USER_VS_ID === patients[1].USER_VS_ID)!)
  await app.pass()
  expect([app.router.name, app.get('Current').patient.OFTEN_NAME]).toEqual([
    'consult_doctor_list',
    patients[1].OFTEN_NAME,
  ])
  // Choosing the mother has changed the current patient. Back on the report, `isOwn` must still be
  // true, so it must not depend on which patient is current.
  app.router.back()
  await app.pass()
  expect([app.router.name, screen.isOwn]).toEqual(['lab_detail', true])
})

// The 70 characters are shared. With 40 and 40 the first text leaves 30 for the second. With 80
// and 10 the first is cut at 70 and nothing is left, so the second is empty without dots. With 0
// and 60 the total is below the limit and both show whole.
it.each([
  [40, 40, ['现'.repeat(40), '往'.repeat(30) + '...']],
  [80, 10, ['现'.repeat(70) + '...', '']],
  [0, 60, ['', '往'.repeat(60)]],
])('of histories with %i and %i characters the first 70 show', async (now, ago, shown) => {
  const app = await startAtHospital('2101')
  const medicalRecordData = {
    NOW_MEDICAL_HISTORY: '现'.repeat(now),
    AGO_MEDICAL_HISTORY: '往'.repeat(ago),
  }
  const screen = await app.go<MedicalRecordReminderController>('medical_record_reminder', {
    medicalRecordData,
  })
  expect(screen.shownTexts).toEqual(shown)
  // The third case has nothing to unfold and ends here.
  if (!screen.isFolded) return
  screen.showRecordDesc()
  expect(screen.shownTexts).toEqual(Object.values(medicalRecordData))
})

// One message has the present history as null, the other lacks it. Either way it has to show as an
// empty text in first place, so that the past history stays second.
it.each([
  ['an object', { URL: 'case', NOW_MEDICAL_HISTORY: null, AGO_MEDICAL_HISTORY: '青霉素过敏' }],
  ['texts alone', { URL: 'case', AGO_MEDICAL_HISTORY: '青霉素过敏', param: null }],
])('a push with empty fields shows the others: %s', async (_, message) => {
  const app = await startAtHospital('2101')
  app.get('StatusBarPushService').clickStatusBarMessage(message as never)
  await app.pass()
  const screen = app.router.shown!.scope as MedicalRecordReminderController
  expect(screen.shownTexts).toEqual(['', '青霉素过敏'])
})

it('a notice that names nobody to write to says so', async () => {
  const app = await startAtHospital('2101')
  // Both chat accounts are null, so there is nobody to open a chat with: a toast has to say so and
  // the screen must not change.
  const nobody = { userRole: 2, yxUser: null, rlUser: null }
  app.get('ChatLinkService').openChat(nobody as never)
  expect([app.get('Overlays').toast?.content, app.router.name]).toEqual([
    '暂时无法与对方聊天',
    'home->MAIN_TAB',
  ])
})

// Without a time the text has to be empty. The method hands dayjs null for that, which is invalid,
// whereas undefined would mean the present moment.
it.each([
  ['2025-12-23 12:30:00', '2025年12月23日 周二 上午'],
  ['2025-12-23 13:00:00', '2025年12月23日 周二 下午'],
  [undefined, ''],
])('writes the admission at %s as "%s"', async (time, text) => {
  const app = await startAtHospital('2101')
  // Opened without any data, since the method comes from the base class and uses only its
  // argument.
  const screen = await app.go<ReportReminderController>('report_reminder')
  expect(screen.formatAdmissionTime(time)).toBe(text)
})
