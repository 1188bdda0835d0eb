/*
 * Opens the prescriptions screen at hospital 2101 and checks which requests it makes and what
 * remains when the patient changes. Spies on the service show that a request was not sent, and the
 * demo accounts supply the patients.
 */
import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../appointment/testing'
import type { MyPrescriptionController } from './MyPrescriptionController'

async function openPrescriptions(patient = 0) {
  const app = await startAtHospital('2101', patient)
  const screen = await app.go<MyPrescriptionController>('my_prescription')
  await app.pass()
  const names = () => screen.prescriptions.data?.map(({ PATIENT_NAME }) => PATIENT_NAME)
  return { app, screen, names }
}

it('a prescription that may not be read is not asked for', async () => {
  const { app, screen } = await openPrescriptions()
  const ask = vi.spyOn(app.get('MyPrescriptionsService'), 'getPresitionDetail')
  // The second row is skipped; the third is one that may not be read.
  const [first, , hidden] = screen.prescriptions.data!
  screen.open(hidden)
  expect([ask.mock.calls.length, app.get('Overlays').popup?.spec.content]).toEqual([
    0,
    '中草药处方请在医院药房查看。',
  ])
  app.get('Overlays').popup!.close(true)
  screen.open(first)
  await app.pass()
  expect(screen.sheet).toMatchObject({ PATIENT_NAME: '陈思远', DIAGNOSIS: '原发性高血压，高脂血症' })
})

it('list, sheet and late answers leave with their patient', async () => {
  const { app, screen, names } = await openPrescriptions()
  screen.open(screen.prescriptions.data![0])
  // Nothing is awaited between `open` and this switch, so the sheet's reply is still on its way
  // when the patient changes.
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  expect([screen.sheet, names()]).toEqual([null, undefined])
  await app.pass()
  // The new patient's list has arrived, while the sheet asked for under the former one was
  // discarded.
  expect([screen.sheet, new Set(names())]).toEqual([null, new Set(['李桂兰'])])
})

it('who has no patient is led to add one', async () => {
  const { app, screen } = await openPrescriptions()
  // Emptied after the screen has loaded once, so the refresh is what discovers that no patient is
  // left.
  accounts.value[0].patients = []
  const ask = vi.spyOn(app.get('MyPrescriptionsService'), 'getPrescriptionList')
  screen.doRefresh()
  await app.pass()
  expect(ask).not.toHaveBeenCalled()
  app.get('Overlays').popup!.close(true)
  await app.pass()
  expect(app.router.name).toBe('custom_patient')
})
