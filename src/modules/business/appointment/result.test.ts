import { setFault } from '@demo/core/operations'
import { type Booking, bookings, canConvert, keepBooking, stateOf } from '@demo/world/bookings'
import { onlineVisits } from '@demo/world/online_visits'
import { endOrders, openOrder, payOrder } from '@demo/world/orders'
import { describe, expect, it } from 'vitest'
import type { Payment } from '../payment/Payment'
import type { AppointmentResultController } from './AppointmentResultController'
import { outcomeOf } from './AppointmentResultService'
import type { CardCheck } from './LaterPayment'
import { startAtHospital } from './testing'
import { failureMessage, visitMessage } from './visit_message'

type App = Awaited<ReturnType<typeof startAtHospital>>

/** The record that the first account's owner has for tomorrow, with changes. */
function bookingWith(more: Partial<Booking> = {}) {
  return keepBooking({ ...bookings.value.find(({ REG_ID }) => REG_ID === '880001')!, ...more })
}
const orderFor = (amount: number, minutes = 15) =>
  openOrder({
    HOSPITAL_ID: '2101',
    USER_ID: bookings.value[0].USER_ID,
    amount,
    title: '挂号费',
    detail: '',
    deadline: Date.now() + minutes * 60_000,
  })

const show = (app: App, { HOSPITAL_ID, REG_ID }: Booking) =>
  app.go<AppointmentResultController>('appointment_result', { RECORD: { HOSPITAL_ID, REG_ID } })

it.each([
  [{ TYPE: '0', APPOINT_TYPE: '7' }, 'unpaid'],
  [{ TYPE: '1', REGIST_TYPE: '8', APPOINT_TYPE: '1' }, 'unpaid'],
  [{ TYPE: '2', APPOINT_TYPE: '5' }, 'booked'],
  [{ TYPE: 0, APPOINT_TYPE: 7 }, 'unpaid'],
  [{ TYPE: '0', APPOINT_TYPE: '6' }, null],
])('%o comes to %s', (codes, outcome) => expect(outcomeOf(codes)).toBe(outcome))

it('puts labels to tap in place of the marks, and leaves the rest of the text alone', () => {
  const texts = {
    MSG: '%a%或%a%，%b%（获取失败）（重发短信）',
    BAR_CODE: '1|a.png',
    ATTENTION_MATTERS: '带卡',
  }
  expect(visitMessage(texts)).toBe(
    `<a onclick="showCode('%a%')">条形码</a>或<a onclick="showCode('%a%')">条形码</a>，二维码<a onclick="showWarning()">（获取失败）</a>带卡`,
  )
  expect(visitMessage(texts, true)).toContain('<a onclick="resend()">（重发短信）</a>')
  expect(failureMessage('请联系客服')).toBe('请<a onclick="call()">联系客服</a>')
})

it('counts down while a booking waits for its payment, and shows what became of it', async () => {
  const app = await startAtHospital()
  const booking = bookingWith({ order: orderFor(50, 1) })
  const screen = await show(app, booking)
  expect(screen.timeToPay.text).toBe('1:00')
  await app.pass(61_000)
  expect([screen.timeToPay.left, outcomeOf(screen.shown.data!)]).toEqual([0, null])
  expect(screen.shown.data?.STATUS_TYPE).toBe('已取消')
})

it('pays for the very booking that it shows, and never calls it unpaid afterwards', async () => {
  const app = await startAtHospital()
  const booking = bookingWith({ order: orderFor(50) })
  const screen = await show(app, booking)
  screen.returnPay()
  screen.returnPay()
  await app.pass()
  expect(app.router.name).toBe('payOrder')
  expect(app.router.opened('payOrder').payData).toMatchObject({
    TRADE_NO: booking.order!.TRADE_NO,
    ...{ AMOUNT: '50.00', kind: 'appointment', APPOINT_SUCCESS_PAY: 1, ROUTER: 'appointment_result' },
    ...{ hospitalID: '2101', C_REG_ID: booking.REG_ID },
  })
  payOrder(booking.order!)
  setFault('appointRegistResultActionC', 'hang')
  app.router.back()
  await app.pass()
  expect(screen.shown.data).toBeNull()
  setFault('appointRegistResultActionC', null)
  screen.refreshView()
  await app.pass()
  expect(outcomeOf(screen.shown.data!)).toBe('booked')
})

it('settles a booking of which nothing is left to pay, in place', async () => {
  const app = await startAtHospital()
  const booking = bookingWith({ amount: 0, order: orderFor(0) })
  const screen = await show(app, booking)
  screen.returnPay()
  await app.pass()
  expect([app.router.name, stateOf(booking)]).toEqual(['appointment_result', 'booked'])
  expect(outcomeOf(screen.shown.data!)).toBe('booked')
})

describe('on the day of the visit', () => {
  const today = () => bookings.value.find(({ REG_ID }) => REG_ID === '880005')!
  /** Turns it into a registration, as far as the payment. */
  async function convert(app: App) {
    const screen = await show(app, today())
    const popup = () => app.get('Overlays').popup
    const press = (text: string) => popup()!.spec.buttons.find((button) => button.text === text)!.click!()
    screen.returnPay()
    await app.pass()
    const check = popup()!.spec.scope as CardCheck
    expect(check.IN_CARDNO).toBe(today().CARD_NO)
    press('确定')
    expect(app.get('Overlays').toast?.content).toBe('就诊卡号或密码不能为空')
    check.IN_CARDPWD = '123456'
    press('确定')
    await app.pass()
    const { payData } = app.router.opened('payOrder')
    return app.get('PaymentService').start(payData!, { screen: { $isShown: true }, onPaid: () => {} })
  }

  it('turns an appointment of another hospital into a registration by that hospital’s rules', async () => {
    const app = await startAtHospital()
    const { order } = await convert(app)
    expect(order).toMatchObject({ kind: 'conversion', hospitalID: '2201', AMOUNT: '50.00' })
  })

  it('loses no appointment whose registration is not paid, and no registration by a mistyped code', async () => {
    const app = await startAtHospital()
    const pay = async (payment: Payment, msgCode: string) => {
      void payment.paySubmit(3, { msgCode })
      await app.pass(1000)
      return payment.end
    }
    const stands = () => [today().TYPE, canConvert(today())]

    const givenUp = await convert(app)
    expect(await pay(givenUp, '000000')).toBeNull()
    void givenUp.drop()
    await app.pass(1000)
    expect([givenUp.end, ...stands()]).toEqual(['dropped', '0', true])

    setFault('prepaiedPayActionC', 'refuse')
    expect([await pay(await convert(app), '123456'), ...stands()]).toEqual(['dropped', '0', true])
    setFault('prepaiedPayActionC', null)

    const late = await convert(app)
    endOrders()
    expect([await pay(late, '123456'), ...stands()]).toEqual(['dropped', '0', true])

    const last = await convert(app)
    expect(await pay(last, '000000')).toBeNull()
    expect(await pay(last, '123456')).toBe('paid')
    expect([today().TYPE, stateOf(today())]).toEqual(['1', 'booked'])
  })
})

it.each([
  ['0', 'video_interrogation'],
  ['1', 'purchase_medince'],
] as const)('sends nobody to the hospital who has paid later for a visit online: %s', async (type, state) => {
  const app = await startAtHospital()
  const booking = bookingWith({ order: orderFor(0), amount: 0 })
  onlineVisits.value.push({ booking, type })
  const { HOSPITAL_ID, REG_ID } = booking
  app.router.go('appointment_result', { RECORD: { HOSPITAL_ID, REG_ID, handleNoPayFlag: '1' } })
  await app.pass()
  expect([app.router.name, stateOf(booking)]).toEqual([state, 'booked'])
  expect(app.router.opened(state)).toMatchObject({ HOSPITAL_ID, REG_ID })
})

it('shows what became of a payment though nobody can say whether the visit is online', async () => {
  const app = await startAtHospital()
  setFault('getOnlineRecordDetailActionC', 'hang')
  const screen = await show(app, bookingWith())
  await app.pass(5000)
  expect(outcomeOf(screen.shown.data!)).toBe('booked')
})

it('offers a surcharge while it can be paid, for the booking that it belongs to', async () => {
  const app = await startAtHospital()
  const booking = bookingWith({ surcharge: orderFor(20) })
  const screen = await show(app, booking)
  expect(screen.surcharge.shown).toMatchObject({ SURCHARGES_AMOUNT: '20.00' })
  screen.surcharge.pay()
  await app.pass()
  expect(app.router.opened('payOrder').payData).toMatchObject({
    ...{ TRADE_NO: booking.surcharge!.TRADE_NO, REG_ID: booking.REG_ID, hospitalID: '2101' },
    ...{ AMOUNT: '20.00', kind: 'surcharge' },
  })
})

it('books again in the department of the record, at its hospital', async () => {
  const app = await startAtHospital()
  const elsewhere = bookings.value.find(({ REG_ID }) => REG_ID === '880005')!
  elsewhere.isCancelled = true
  const screen = await show(app, elsewhere)
  screen.reappoint()
  await app.pass(1000)
  expect(app.get('Current').hospital.id).toBe('2201')
  expect(app.router.opened('appointment_doctor')).toMatchObject({
    SELECT_DEPTGROUPDATA: { DEPT_CODE: elsewhere.DEPT_CODE },
    isLast: true,
  })
})
