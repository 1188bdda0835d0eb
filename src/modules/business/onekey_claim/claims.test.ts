/*
 * Runs the claim steps in the demo app and checks how their lists behave. One test walks from
 * medical_records to claim_complete, one covers paging and a refused load, and one changes the
 * patient while replies are pending. The helper list() fetches the shown step and lets its load
 * finish, so a test can tick rows right after it.
 */
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { ReportRecord } from '../report_multiple/reports'
import type { ClaimList } from './ClaimList'
import type { ClinicClaimController } from './ClinicClaimController'
import type { ClinicReceipt } from './ClinicClaimService'
import type { MedicalRecordsController } from './MedicalRecordsController'
import { namesIn } from './OneQuickClaimService'

type App = Awaited<ReturnType<typeof startAtHospital>>
/**
 * The type is only asserted, not checked: the caller must know which screen is open.
 */
const shown = <S>(app: App) => app.router.shown!.scope as S
async function list(app: App) {
  const screen = shown<ClaimList<object>>(app)
  // Loads only a list that has not been loaded yet.
  if (screen.items.isNew) screen.items.load()
  await app.pass()
  return screen
}

// The third case begins with a comma: its index is 0, not above 0, so the text is not split.
it.each([
  ['甲,乙,丙', ['甲', '乙', '丙']],
  ['甲', ['甲']],
  [',甲乙', [',甲乙']],
  [null, []],
])('the insurers in %j', (text, names) => expect(namesIn(text)).toEqual(names))

it('leads through all steps with what each has gathered, and sends nothing', async () => {
  const app = await startAtHospital('2101')
  await app.go('medical_records')
  const photos = shown<MedicalRecordsController>(app)
  // Without photos the step must refuse to go on.
  photos.next()
  await app.pass()
  expect(app.router.name).toBe('medical_records')
  // Put in directly, which spares the test the picture chooser.
  photos.photos = [{ address: '1', src: '1' }]
  photos.next()
  await app.pass()
  expect(app.router.shown!.record).toEqual({ pictureTotal: 1 })
  // By now accident_records is open; the type still fits because both screens have next().
  shown<MedicalRecordsController>(app).next()
  await app.pass()

  const receipts = await list(app)
  // Nothing is ticked and "none" is not set, so only the message appears.
  receipts.next()
  expect(app.router.name).toBe('clinic_claim')
  // Ticking a row afterwards has to take "none" back, as the two exclude each other.
  receipts.chooseNone()
  for (const row of receipts.items.rows.slice(0, 2)) receipts.choose(row)
  expect(receipts.isNone).toBe(false)
  receipts.next()
  await app.pass()
  expect(app.router.shown!.record).toEqual({ selectedTotal: 2 })
  for (const state of ['claim_inpatient_general', 'clinic_report', 'in_hospital_report']) {
    expect(app.router.name).toBe(state)
    const step = await list(app)
    expect(step.items.rows.length).toBeGreaterThan(0)
    step.chooseNone()
    step.next()
    // A double tap: on in_hospital_report the second call meets the hold and must not start
    // another timer.
    step.next()
    await app.pass()
  }
  // The last step waits 2000 ms before it moves on, so the limit has to lie well above that.
  await vi.waitFor(() => expect(app.router.name).toBe('claim_complete'), 4000)
})

it('shows long lists bit by bit; where there is nothing, that is the choice', async () => {
  const app = await startAtHospital('2101')
  const service = app.get('QuickReportService')
  // With 20 rows a page, 45 reports need three pages: 20, 40, then the remaining 5.
  const reports = Array.from({ length: 45 }, (_, EXAM_ID) => ({ EXAM_ID }))
  vi.spyOn(service, 'getReportData').mockImplementation((_, onReply) =>
    onReply({ success: true, data: reports }),
  )
  await app.go('clinic_report')
  const { items } = await list(app)
  const counts = [items.rows.length]
  while (!items.isFinished) {
    items.more()
    counts.push(items.rows.length)
  }
  expect(counts).toEqual([20, 40, 45])

  // A refused load leaves no rows, so "none" is preset, yet the problem stays visible.
  setFault('getHospitalFeePermission', 'refuse')
  await app.go('claim_inpatient_general')
  const stays = await list(app)
  expect([stays.isNone, stays.items.problem?.state]).toEqual([true, 'refused'])
})

it('the papers of a patient end with them, also those still on their way', async () => {
  const app = await startAtHospital('2101')
  await app.go('clinic_claim')
  const screen = (await list(app)) as ClinicClaimController
  screen.choose(screen.items.rows[0])
  // Not awaited: this reply is still on its way when the patient changes on the next line.
  screen.items.load()
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[2], '2101'), 'chosen')
  // Checked before any time passes, because rows and ticks have to go at once and not with the
  // next reply.
  expect([screen.items.rows, screen.chosen]).toEqual([[], []])
  await app.pass()
  const isOld = ({ REC_MASTER_ID }: ClinicReceipt) => !!REC_MASTER_ID
  expect(screen.items.rows.filter(isOld)).toEqual([])
  expect(screen.isNone).toBe(true)

  const answers: (() => void)[] = []
  vi.spyOn(app.get('QuickReportService'), 'getReportData').mockImplementation((_, onReply) => {
    // Names the request that a row came from, so that mixed pages can be recognised.
    const EXAM_CLASS = `of ${answers.length}`
    answers.push(() => onReply({ success: true, data: Array.from({ length: 30 }, () => ({ EXAM_CLASS })) }))
  })
  await app.go('clinic_report')
  const reports = shown<ClaimList<ReportRecord>>(app)
  reports.items.load()
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  await app.pass()
  // The latest request is answered first. An older reply coming after it must not replace the
  // list, or more() would take its second page from another patient's reports.
  answers.reverse().forEach((answer) => answer())
  reports.items.more()
  expect(new Set(reports.items.rows.map(({ EXAM_CLASS }) => EXAM_CLASS)).size).toBe(1)
  // 20 rows of the first page and 10 of the second.
  expect(reports.items.rows).toHaveLength(30)
})
