import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { setFault } from '@demo/core/operations'
import type { HospitalRow } from '@/common/records'
import { startAtHospital } from '../../appointment/testing'
import { showPaid } from '../../payment/after_payment'
import type { MyClinicRefundApplyController } from '../my_refund/MyClinicRefundApplyController'
import type { PaidInfo } from './bills'
import type { ClinicPaidController } from './ClinicPaidController'
import type { ClinicPaidHosController } from '../clinic_payment_hos/ClinicPaidHosController'
import type { ClinicPaymentQueryController } from './ClinicPaymentQueryController'
import type { PaidRecordController } from './PaidRecordController'

async function openPaid(record: object = {}, hospital = '2101') {
  const app = await startAtHospital(hospital)
  const screen = await app.go<ClinicPaidController>('clinicPaid', { ...record })
  await app.pass()
  return { app, screen, rows: () => screen.paid.data?.rows ?? [] }
}

it('narrows the bills of all hospitals to the one that is picked', async () => {
  const { app, screen, rows } = await openPaid({ isAllHospital: true })
  const names = new Set(rows().map(({ HOSPITAL_NAME }) => HOSPITAL_NAME))
  expect([names.size, screen.hospital]).toEqual([4, null])
  screen.changeHospital()
  app.get('Overlays').sheet!.onClose(2)
  await app.pass()
  expect(new Set(rows().map(({ HOSPITAL_NAME }) => HOSPITAL_NAME))).toEqual(new Set([[...names][1]]))
})

it('what was paid at another hospital is found there', async () => {
  const app = await startAtHospital('2301')
  await app.go('price')
  showPaid({ kind: 'bill', patient: {}, hospitalID: '2101', about: '' })
  await app.pass()
  await app.pass(2000)
  const screen = app.router.shown!.scope as ClinicPaidController
  expect([app.router.name, screen.hospital?.name]).toEqual(['clinicPaid', '北京澄湖医院'])
  expect(screen.paid.data!.rows.length).toBeGreaterThan(0)
})

it('shows nothing of the patient before while the next one’s bills are on their way', async () => {
  const { app, screen, rows } = await openPaid()
  expect(rows().length).toBeGreaterThan(2)
  await app.go('price')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  setFault('getPayHis', 'hang')
  app.router.back()
  await app.pass()
  expect(screen.paid.data).toBeNull()
})

it('leaves the payment behind on the way back', async () => {
  const app = await startAtHospital()
  await app.go('price')
  await app.go('payOrder')
  await app.go('clinicPaid')
  await app.pass(1000)
  ;(app.router.shown!.handlers.get('back arrow') as () => void)()
  await app.pass()
  expect(app.router.name).toBe('price')
})

it('an item counts as received only once its hospital knows', async () => {
  const app = await startAtHospital('2101')
  const params = { PLACE: '0', REC_MASTER_ID: '2201F0022', HOSPITAL_ID: '2201' }
  const screen = await app.go<PaidRecordController>('paid_record', { params })
  await app.pass()
  expect(screen.groups.map(({ heading, rows }) => `${heading}${rows.length}`)).toEqual(['检验科2', '放射科1'])
  setFault('updatePaidRecordConfirm', 'fail')
  screen.toAllChoose()
  screen.confirm()
  await app.pass()
  expect([screen.canSelectAll, screen.allChoose]).toEqual([true, false])
  setFault('updatePaidRecordConfirm', null)
  screen.toAllChoose()
  screen.confirm()
  await app.pass()
  expect(screen.canSelectAll).toBe(false)
})

it('numbers typed on a page that was opened by its address find the bills', async () => {
  const app = await startAtHospital()
  const pages = { clinic_payment_query: 'clinic_payment_revise', clinic_paid_query: 'clinicPaid' } as const
  for (const [state, bills] of Object.entries(pages)) {
    const screen = await app.go<ClinicPaymentQueryController>(state as keyof typeof pages)
    screen.queryObj.patientId = ' P0010026718 '
    screen.submit()
    await app.pass(1000)
    const { name, shown } = app.router
    expect([name, shown!.record.queryObj]).toEqual([bills, { patientId: 'P0010026718', clinicNumber: '' }])
  }
})

it.each([
  ['2301', true],
  ['2101', false],
])('by its address the page for numbers of %s asks for the card alone: %s', async (id, isByCardOnly) => {
  const app = await startAtHospital(id)
  const screen = await app.go<ClinicPaymentQueryController>('clinic_payment_query')
  await app.pass()
  expect(screen.opened.isByCardOnly).toBe(isByCardOnly)
})

async function askForRefund() {
  const app = await startAtHospital()
  const params = { PLACE: '0', REC_MASTER_ID: '2101F0017' }
  const bill = await app.go<PaidRecordController>('paid_record', { params })
  await app.pass()
  bill.refundApply()
  await app.pass()
  const screen = app.router.shown!.scope as MyClinicRefundApplyController
  screen.isChecked(screen.rows[0])
  return { app, bill, screen }
}

it('a refund whose answer got lost shows on the bill', async () => {
  const { app, bill, screen } = await askForRefund()
  setFault('applyRefundRecsActionC', 'lose')
  screen.refundSubmitBtn()
  app.get('Overlays').popup!.close(true)
  await app.pass(1000)
  await app.pass()
  expect([app.router.name, bill.record.data?.ACCOUNT_FLAG]).toEqual(['paid_record', '4'])
})

it('a bill is refunded once, and back leads to it', async () => {
  const { app, screen } = await askForRefund()
  expect(screen.sum).toBe(37.2)
  const ask = vi.spyOn(app.get('MyRefundService'), 'confirmRefundApply')
  for (let tap = 0; tap < 2; tap++) {
    screen.refundSubmitBtn()
    app.get('Overlays').popup!.close(true)
  }
  await app.pass()
  expect([ask.mock.calls.length, app.router.name]).toEqual([1, 'refund_detail'])
  app.router.back()
  await app.pass()
  expect((app.router.shown!.scope as PaidRecordController).record.data).toMatchObject({
    ACCOUNT_FLAG: '4',
  } satisfies PaidInfo)
})

it('a card that is picked on the hospital’s own page counts there alone', async () => {
  const app = await startAtHospital()
  const screen = await app.go<ClinicPaidHosController>('clinicPaidHos', {
    paymentPayhisParms: { QUERY_PAY_TYPE: 1 },
  })
  await app.pass()
  screen.selectItem({ CARD_NO: '0010026718', PATIENT_ID: 'P0010026718' })
  await app.pass()
  expect([screen.paid.data?.rows.length, app.get('ClinicPaidService').lastCard.at('2101')]).toEqual([
    expect.any(Number),
    {},
  ])
})

it('bills of all hospitals are narrowed to any other one; the current hospital stays', async () => {
  const { app, screen, rows } = await openPaid({ isAllHospital: true })
  screen.changeHospital()
  const { sheet } = app.get('Overlays')
  sheet!.onClose(5)
  await app.pass()
  expect(app.router.name).toBe('patient_card_hospital')
  app.router.opened('patient_card_hospital').onChosen!({ HOSPITAL_ID: '2203' } as HospitalRow)
  await app.pass()
  expect([rows().map(({ HOSPITAL_ID }) => HOSPITAL_ID), app.get('Current').hospital.id]).toEqual([
    ['2203'],
    '2101',
  ])
})

it('a card that was asked by stays with its hospital', async () => {
  const app = await startAtHospital()
  await app.go('clinicPaid', { hospitalId: '2101', queryObj: { patientId: 'CARD-OF-2101' } })
  await app.pass()
  const send = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  ;(app.router.shown!.scope as ClinicPaidController).selectOtherHospital()
  await app.pass()
  const { onChosen } = app.router.shown!.record as { onChosen: (hospital: HospitalRow) => void }
  onChosen({ HOSPITAL_ID: '2201' } as HospitalRow)
  await app.pass()
  const asked = send.mock.calls.map(([{ params }]) => params).filter((params) => params?.op === 'getPayHis')
  expect(asked).toEqual([expect.objectContaining({ hospitalID: '2201', INPUT_PATIENT_ID: undefined })])
  expect(app.get('ClinicPaidService').lastCard.at('2201')).toEqual({})
})

it('asks another hospital than the current one by no card of the current one', async () => {
  const app = await startAtHospital()
  app.get('ClinicPaidService').lastCard.keep('2101', { patientId: 'P1', cardNo: '1' })
  const send = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  await app.go('clinicPaid', { isAllHospital: true, popupHospitalId: '2201' })
  await app.pass()
  await app.go('clinicPayment', { HOSPITALID_TREE: '2201' })
  await app.pass()
  const asked = send.mock.calls.map(([{ params }]) => params).filter((params) => params?.HOSPITALID_TREE)
  expect(asked.map((params) => params!.INPUT_PATIENT_ID)).toEqual([undefined, undefined])
})
