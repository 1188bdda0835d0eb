import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { type Booking, bookings, keepBooking, stateOf } from '@demo/world/bookings'
import { openOrder, payOrder } from '@demo/world/orders'
import { patientRow } from '@demo/world/patients'
import { expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { AppointmentRegistListController } from './AppointmentRegistListController'
import { startAtHospital } from './testing'

const known = (id: string) => bookings.value.find(({ REG_ID }) => REG_ID === id)!
const bookingWith = (more: Partial<Booking>) => keepBooking({ ...known('880001'), ...more })

const orderFor = (minutes: number, { HOSPITAL_ID, USER_ID } = known('880001')) => {
  const deadline = Date.now() + minutes * 60_000
  return openOrder({ HOSPITAL_ID, USER_ID, amount: 50, title: '挂号费', detail: '', deadline })
}

async function open(set?: (app: Awaited<ReturnType<typeof startAtHospital>>) => void) {
  const app = await startAtHospital('2101')
  set?.(app)
  const screen = await app.go<AppointmentRegistListController>('appointment_regist_list')
  await app.pass()
  const { bookings: list } = screen
  const { deeds } = list
  const rows = () => list.records.rows
  const row = (id: string) => rows().find(({ REG_ID }) => REG_ID === id)
  const answer = (isOk: boolean) => app.get('Overlays').closePopup(isOk)
  return { app, list, deeds, rows, row, answer }
}

it('brings page after page, also when the first ones have nothing for the launch’s hospital', async () => {
  const { app, rows, list } = await open((app) => {
    for (let count = 0; count < 25; count++) bookingWith({})
    const memory = app.get('CacheServiceBus').getMemoryCache()
    memory.set(CACHE_CONSTANTS.MEMORY_CACHE.URL_INFO_HOSPITAL, { hospitalID: '220' })
  })
  await vi.waitFor(() => expect(rows().map(({ REG_ID }) => REG_ID)).toEqual(['880005']))
  list.records.more()
  await app.pass()
  expect([rows().length, list.records.isFinished]).toEqual([1, true])
})

it('counts down by the clock and shows what became of an order that ran out', async () => {
  let booking!: Booking
  const { app, row, rows, list } = await open(() => (booking = bookingWith({ order: orderFor(2) })))
  const left = () => list.times.left(rows().indexOf(row(booking.REG_ID)!))
  expect(left()).toBe(120)
  // The phone sleeps.
  vi.setSystemTime(Date.now() + 60_000)
  await app.pass(1000)
  expect(left()).toBe(59)
  await app.pass(60_000)
  expect(row(booking.REG_ID)!.STATUS_DESC).toBe('已取消')
})

it('pays a booking of another hospital with the patient’s number there', async () => {
  const elsewhere = () => known('880005')
  const { app, deeds, row } = await open(() => (elsewhere().order = orderFor(15, elsewhere())))
  const connect = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  deeds.onGoToPay(row('880005')!)
  deeds.onGoToPay(row('880005')!)
  await app.pass()
  const orders = connect.mock.calls.filter(([{ params }]) => params?.op === 'afterAppoint2FeeActionC')
  expect(orders.map(([{ params }]) => params)).toMatchObject([
    { PATIENT_ID: elsewhere().PATIENT_ID, C_REG_ID: '880005' },
  ])
  expect(app.router.opened('payOrder').payData).toMatchObject({
    ...{
      kind: 'appointment',
      APPOINT_SUCCESS_PAY: 1,
      hospitalID: '2201',
      C_REG_ID: '880005',
      AMOUNT: '50.00',
    },
    TRADE_NO: elsewhere().order!.TRADE_NO,
  })
  // Its time runs out: the list is where the patient came from.
  await app.pass(16 * 60_000)
  expect(app.router.name).toBe('appointment_regist_list')
})

it('opens no payment for who has gone elsewhere, nor for another patient on their return', async () => {
  const { app, deeds, row } = await open()
  const pay = vi.spyOn(app.get('AppointmentRegistListService'), 'onGoToPay').mockImplementation(() => {})
  deeds.onGoToPay(row('880007')!)
  await app.pass()
  const answer = () => pay.mock.calls[0][1]({ OUT_TRADE_NO: 'T1', USER_PAY_AMOUNT: '50' })
  await app.go('price')
  answer()
  await app.pass()
  expect(app.router.name).toBe('price')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  app.router.back()
  await app.pass()
  answer()
  await app.pass()
  expect(app.router.name).toBe('appointment_regist_list')
})

it('gives an order up only when asked to, and says so only when it is done', async () => {
  const { app, deeds, row, answer } = await open()
  const booking = known('880007')
  deeds.onCancelPay(row('880007')!)
  answer(false)
  await app.pass()
  expect(stateOf(booking)).toBe('unpaid')
  setFault('cancelAfterAppointPayC', 'refuse')
  deeds.onCancelPay(row('880007')!)
  answer(true)
  await app.pass()
  expect(app.get('Overlays').popup).toBeNull()
  setFault('cancelAfterAppointPayC', null)
  deeds.onCancelPay(row('880007')!)
  answer(true)
  await app.pass()
  expect([stateOf(booking), row('880007')!.STATUS_DESC]).toEqual(['cancelled', '已取消'])
  expect(app.get('Overlays').popup?.spec.content).toBe('已取消')
})

it('cancels no order while its payment opens, nor one whose payment may still come', async () => {
  const { app, deeds, row, answer } = await open()
  const booking = known('880007')
  const cancel = async () => {
    deeds.onCancelPay(row('880007')!)
    answer(true)
    await app.pass(1000)
  }
  let arrive = () => {}
  const { fetch } = globalThis
  globalThis.fetch = async (input, init) => {
    const reply = await fetch(input, init)
    if (String(input).includes('afterAppoint2FeeActionC')) await new Promise<void>((end) => (arrive = end))
    return reply
  }
  deeds.onGoToPay(row('880007')!)
  await cancel()
  expect([stateOf(booking), app.get('Overlays').toast?.content]).toEqual([
    'unpaid',
    '这个预约正在处理，请稍候',
  ])
  arrive()
  await app.pass()
  const { TRADE_NO = '', ...payData } = app.router.opened('payOrder').payData!
  expect(payData.about).toContain(booking.PATIENT_NAME)

  // Another app has the patient, who ends up in the list again.
  app.get('PaymentLedger').begin({ ...payData, TRADE_NO }, { tradeNo: TRADE_NO, payType: 32 })
  app.router.back()
  await app.pass()
  setFault('payHandle', 'fail')
  await cancel()
  expect(stateOf(booking)).toBe('unpaid')
  setFault('payHandle', null)
  payOrder(booking.order!)
  await cancel()
  expect([stateOf(booking), app.router.name]).toEqual(['booked', 'appointment_result'])
})

it('deletes what is over, after a question, and keeps what the server keeps', async () => {
  const { app, deeds, row, answer } = await open()
  deeds.delete(row('880001')!)
  expect(app.get('Overlays').popup).toBeNull()
  setFault('deleteAppintRegistRecordActionC', 'refuse')
  deeds.delete(row('880002')!)
  answer(true)
  await app.pass()
  expect(row('880002')).toBeDefined()
  setFault('deleteAppintRegistRecordActionC', null)
  deeds.delete(row('880002')!)
  answer(true)
  await app.pass()
  expect([row('880002'), known('880002').isDeleted]).toEqual([undefined, true])
})

it('shows nothing of one patient while another’s bookings load', async () => {
  const { app, list, rows } = await open()
  setFault('getVisitTreeAppointMoreRecsActionC', 'hang')
  list.records.load()
  await app.go('price')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  app.router.back()
  await app.pass()
  expect(rows()).toEqual([])
  setFault('getVisitTreeAppointMoreRecsActionC', null)
})

it('books again with the same doctor at the hospital of the visit, unless the app was opened for another', async () => {
  const { app, deeds, row } = await open()
  app.get('AppScope').isHospitalFixed = true
  deeds.againAppoint(row('880005')!)
  await app.pass()
  expect(app.router.name).toBe('appointment_regist_list')
  expect(app.get('Overlays').toast?.content).toContain('本院')
  app.get('AppScope').isHospitalFixed = false
  deeds.againAppoint(row('880005')!)
  await app.pass(1000)
  expect(app.get('Current').hospital.id).toBe('2201')
  expect(app.router.opened('doctor_info').doctorInfo).toMatchObject({
    DOCTOR_CODE: known('880005').DOCTOR_CODE,
  })
})
