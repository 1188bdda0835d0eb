import { patientRow } from '@demo/world/patients'
import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { bills } from '@demo/world/bills'
import { bookings, stateOf } from '@demo/world/bookings'
import { openOrder, orderOf, payOrder } from '@demo/world/orders'
import type { CardInfo } from '@/common/records'
import { expect, it, vi } from 'vitest'
import { startAtHospital } from '../../appointment/testing'
import type { ClinicPaymentReviseHosController } from '../clinic_payment_hos/ClinicPaymentReviseHosController'
import type { ClinicPaymentController } from './ClinicPaymentController'
import type { ClinicPaymentReviseController } from './ClinicPaymentReviseController'
import type { BillQuery } from './ClinicPaymentReviseService'
import type { PayOrder } from '../../payment/pay_order'

async function open(record: BillQuery = {}, hospital = '2101') {
  const app = await startAtHospital(hospital)
  const screen = await app.go<ClinicPaymentReviseController>('clinic_payment_revise', { ...record })
  await app.pass()
  const toast = () => app.get('Overlays').toast?.content
  const ids = () => screen.toPay.data?.PAY[0]?.PAYMENT_INFO?.map((bill) => bill.REC_MASTER_ID) ?? []
  return { app, screen, toast, ids }
}

it('shows the bills of the hospital that was handed over, however often they are asked for', async () => {
  const { app, screen, ids } = await open({ HOSPITALID_TREE: '2201' })
  expect(screen.hospital.name).toContain('云麓')
  const first = ids()
  expect(first).toHaveLength(3)
  // Whole days are paid there: today's bills are chosen, whatever time they are of.
  expect(screen.choice.chosen).toHaveLength(2)
  screen.doRefresh()
  await app.pass()
  expect(ids()).toEqual(first)
})

it('after a change of patient nothing is left of the one before', async () => {
  const { app, screen, ids } = await open()
  screen.goToQueryView()
  await app.pass()
  app.router.returnTo('clinic_payment_revise', { queryObj: { patientId: 'P0010026718' } })
  await app.pass()
  screen.choose(screen.toPay.data!.PAY[0].PAYMENT_INFO![0], screen.toPay.data!.PAY[0])
  const before = ids()
  await app.go('price')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  app.router.back()
  await app.pass()
  expect(ids()).toHaveLength(1)
  expect(before).not.toContain(ids()[0])
  expect([screen.query.queryObj, screen.choice.chosen.length]).toEqual([undefined, 0])
})

it('bills of the hospital before are not there to be paid once another one is chosen', async () => {
  const { app, screen, ids } = await open({ HOSPITALID_TREE: '2201' })
  expect(ids()).toHaveLength(3)
  await app.go('price')
  vi.spyOn(app.get('ClinicPaymentReviseService'), 'loadData').mockImplementation((_, __, onError) =>
    onError(),
  )
  screen.query.HOSPITALID_TREE = '2101'
  app.router.back()
  await app.pass()
  expect([screen.toPay.data, screen.toPay.status.state]).toEqual([null, 'failed'])
})

it('bills of the patient before that come late are not there to be paid', async () => {
  const { app, screen, ids } = await open({ HOSPITALID_TREE: '2201' })
  const service = app.get('ClinicPaymentReviseService')
  const answers: (() => void)[] = []
  const load = service.loadData.bind(service)
  vi.spyOn(service, 'loadData').mockImplementation((query, onReply, onError) =>
    load(query, (...reply) => answers.push(() => onReply(...reply)), onError),
  )
  screen.doRefresh()
  await app.pass()
  await app.go('price')
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2201'), 'chosen')
  app.router.back()
  await app.pass()
  const [late, inTime] = answers
  inTime()
  late()
  expect([ids(), screen.choice.chosen, screen.group]).toEqual([[], [], null])
})

it('one tap too many makes no second order', async () => {
  const { app, screen, toast } = await open()
  screen.paySubmitBtn()
  expect(toast()).toBe('请选择支付项进行支付！')
  const [group] = screen.toPay.data!.PAY
  screen.choose(group.PAYMENT_INFO![0], group)
  const go = vi.spyOn(app.router, 'go')
  for (let tap = 0; tap < 3; tap++) screen.paySubmitBtn()
  await app.pass()
  expect(go.mock.calls).toHaveLength(1)
  expect(go.mock.calls[0]).toMatchObject(['payOrder', { payData: { AMOUNT: '76.62', hospitalID: '2101' } }])
})

it('what may be paid by now is not there to be paid again', async () => {
  const { app, screen, ids } = await open()
  const [group] = screen.toPay.data!.PAY
  screen.choose(group.PAYMENT_INFO![0], group)
  screen.paySubmitBtn()
  await app.pass()
  setFault('paymentBusiness', 'fail')
  app.router.back()
  await app.pass()
  expect([ids(), screen.toPay.status.state]).toEqual([[], 'failed'])
  setFault('paymentBusiness', null)
})

it('pays what the patient has said yes to, also when the list has changed meanwhile', async () => {
  const { app, screen } = await open({}, '2201')
  const ask = vi.spyOn(app.get('ClinicPaymentReviseService'), 'PaymentGetOrder')
  const chosen = [...screen.choice.chosen]
  screen.paySubmitBtn()
  await app.pass()
  screen.choose(chosen[0], screen.group!)
  app.get('Overlays').popup!.close(true)
  await app.pass()
  expect(ask.mock.calls[0][2]).toEqual(chosen)
})

it('bills of the card before are not shown when the next one is refused', async () => {
  const app = await startAtHospital()
  const screen = await app.go<ClinicPaymentReviseHosController>('clinic_payment_hos')
  await app.pass()
  expect(screen.toPay.data?.PAY).toHaveLength(1)
  setFault('paymentBusiness', 'refuse')
  screen.selectItem({ CARD_NO: '1', PATIENT_ID: 'P1' })
  await app.pass()
  expect([screen.toPay.data, screen.toPay.status.state]).toEqual([null, 'refused'])
  setFault('paymentBusiness', null)
})

it('says why a hospital takes no payment', async () => {
  const { screen, toast } = await open({}, '2601')
  const [group] = screen.toPay.data!.PAY
  screen.choose(group.PAYMENT_INFO![0], group)
  screen.paySubmitBtn()
  expect(toast()).toBe('试运行期间请到一楼收费窗口缴费')
})

it('a settlement under way is asked after, not paid again; one that failed can be paid anew', async () => {
  const app = await startAtHospital('2301')
  const screen = await app.go<ClinicPaymentController>('clinicPayment')
  await app.pass()
  const bills = () => screen.toPay.data!.PAY.find(({ HOSPITAL_ID }) => HOSPITAL_ID === '2301')!
  const failing = () => bills().PAYMENT_INFO![2]
  const pay = async () => {
    screen.choose(failing(), bills())
    screen.paySubmitBtn()
    await app.pass()
  }
  const go = vi.spyOn(app.router, 'go').mockReturnValue(true)
  await pay()
  app.get('Overlays').popup!.spec.buttons[0].click!()
  await app.pass()
  const { payData } = go.mock.calls[0][1] as { payData: PayOrder }
  payOrder(orderOf(payData.TRADE_NO))
  app.get('PaymentLedger').end(payData, 'paid')
  screen.doRefresh()
  await app.pass()
  expect(screen.insurance.buttonOf([failing()], '0').text).toBe('查询状态')
  await pay()
  expect([go.mock.calls.length, app.get('Overlays').toast?.content]).toEqual([
    1,
    '您的医保结算正在处理，请稍后查询！',
  ])

  await app.pass(30_000)
  await pay()
  expect(app.get('Overlays').toast?.content).toContain('结算失败')
  await app.pass()
  expect(failing().STATUS).toBe('1001')
  // Some hospitals give the same number again.
  const ends = { screen: { $isShown: true }, onPaid: vi.fn() }
  expect(app.get('PaymentService').start(payData, ends).end).toBeNull()
})

it('where whole days are paid, the chosen day says whether to ask, to pay and with the insurance', async () => {
  const { app, screen, toast } = await open({}, '2401')
  const bills = () => screen.toPay.data!.PAY[0].PAYMENT_INFO!
  const ask = vi.spyOn(app.get('ClinicPaymentReviseService'), 'PaymentGetOrder')
  for (const bill of screen.choice.chosen) bill.STATUS = '3002'
  expect(screen.buttonText).toBe('查询状态')
  screen.paySubmitBtn()
  await app.pass()
  expect([toast(), ask.mock.calls.length]).toEqual(['医保划价已完成，请您支付余款！', 0])

  // Of the day before the first bill is a plain one.
  for (const bill of bills().slice(0, 2)) bill.STATUS = '3002'
  screen.choice.chosen = []
  screen.choose(bills()[2], screen.group!)
  expect([screen.buttonText, screen.choice.chosen.length]).toEqual(['结 算', 2])
  screen.paySubmitBtn()
  const [byInsurance] = app.get('Overlays').popup!.spec.buttons
  expect([byInsurance.text, byInsurance.isMain]).toEqual(['医保支付', true])
  const send = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  byInsurance.click!()
  await app.pass()
  expect(send.mock.calls[0][0].params).toMatchObject({ MS_STATUS: '1', IS_MS_PAY: '1' })
})

it('bills of two hospitals stand and are paid under their own', async () => {
  const { app, screen } = await open({}, '2101')
  const [own] = screen.toPay.data!.PAY
  const { REC_MASTER_ID, SERIAL_NO, ...there } = bills.value.find(
    ({ HOSPITAL_ID }) => HOSPITAL_ID === '2202',
  )!
  const { CARD_NO, PATIENT_ID } = there
  const numbers = { REC_MASTER_ID, SERIAL_NO, CARD_NO, PATIENT_ID }
  const bill = { ...own.PAYMENT_INFO![0], ...numbers, VISIT_DATE: '2020/01/02' }
  screen.toPay.data!.PAY.push({ ...own, HOSPITAL_ID: '2202', CHOOSE_MODEL: '2', PAYMENT_INFO: [bill] })
  const other = screen.toPay.data!.PAY[1]
  screen.choose(own.PAYMENT_INFO![0], own)
  screen.choose(other.PAYMENT_INFO![0], other)
  expect(app.get('Overlays').popup).toBeFalsy()
  expect([screen.choice.chosen.length, screen.isReady]).toEqual([1, true])
  const go = vi.spyOn(app.router, 'go')
  screen.paySubmitBtn()
  await app.pass()
  expect(go.mock.calls[0]).toMatchObject(['payOrder', { payData: { hospitalID: '2202' } }])
})

it('the card by which bills were asked for is the one that is named', async () => {
  const app = await startAtHospital()
  const [, second] = accounts.value[0].patients[0].cards.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === '2101')
  app.get('ClinicPaymentReviseService').lastCard.keep('2101', {
    patientId: second.PATIENT_ID,
    cardNo: second.CARD_NO,
  })
  const screen = await app.go<ClinicPaymentReviseHosController>('clinic_payment_hos')
  await app.pass()
  expect(screen.numbers.card?.CARD_NO).toBe(second.CARD_NO)
})

it('a page that is built again for the next patient asks with nothing of the one before, for good', async () => {
  const queryObj = { patientId: 'P0010026718', cardNo: '0010026718' }
  const { app } = await open({ queryObj })
  const service = app.get('ClinicPaymentReviseService')
  expect(service.lastCard.at('2101')).toEqual(queryObj)
  await app.go('price')
  app.router.clearKept()
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  const ask = vi.spyOn(service, 'loadData')
  app.router.back()
  await app.pass()
  expect(ask.mock.calls.filter(([asked]) => asked.queryObj)).toEqual([])
  expect(ask).toHaveBeenCalled()
  expect(service.lastCard.at('2101')).toEqual({})
})

it('the fields for numbers change with the patient', async () => {
  const app = await startAtHospital('2201')
  const [me, mother] = accounts.value[0].patients.map((patient) => patientRow(patient, '2201'))
  const screen = await app.go<ClinicPaymentReviseHosController>('clinic_payment_hos')
  await app.pass()
  expect(screen.numbers.phone).toBe(me.PHONE)
  screen.numbers.phone = ' '
  screen.ask()
  expect([screen.numbers.phone, screen.query.PHONE_NUMBER]).toEqual([me.PHONE, me.PHONE])
  await app.pass()
  Object.assign(screen.numbers, { phone: '13900000000', clinicNo: 'M1' })
  screen.ask()
  await app.pass()
  const ask = vi.spyOn(app.get('ClinicPaymentReviseService'), 'loadData')
  app.get('CustomPatientService').makeCurrent(mother, 'chosen')
  await app.pass()
  expect([screen.numbers.phone, screen.numbers.clinicNo]).toEqual([mother.PHONE, ''])
  const [[asked]] = ask.mock.calls
  expect([asked.PHONE_NUMBER, asked.CLINIC_NO]).toEqual([mother.PHONE, undefined])
})

it.each<[hint: string, CardInfo[]]>([
  ['choose', [{ CARD_NO: '1' }]],
  // Who uses a virtual card has none that is billed.
  ['add', [{ CARD_NO: '1' }, { CARD_NO: 'Q1', CARD_TYPE: 0, IS_DEFAULT: 1 }]],
  ['add', []],
])('says to %s a card where there are %j', async (hint, cards) => {
  const app = await startAtHospital()
  const { numbers } = await app.go<ClinicPaymentReviseHosController>('clinic_payment_hos')
  numbers.show({ cards })
  expect([numbers.hint, numbers.card]).toEqual([hint, null])
})

/** A booking that waits for its payment, on the insurance page. */
async function openUnpaid() {
  const app = await startAtHospital('2301')
  const [booking] = bookings.value
  const { record, patients } = accounts.value[0]
  const order = openOrder({
    ...{ USER_ID: record.USER_ID, HOSPITAL_ID: '2301', amount: 50, title: '挂号费', detail: '' },
    onPaid: () => {},
  })
  const [{ CARD_NO, PATIENT_ID }] = patients[0].cards.filter(({ HOSPITAL_ID }) => HOSPITAL_ID === '2301')
  const card = { CARD_NO: CARD_NO!, PATIENT_ID: PATIENT_ID! }
  const unpaid = { ...booking, ...card, REG_ID: 'NEW', HOSPITAL_ID: '2301', order, createdAt: Date.now() }
  bookings.value.push({ ...unpaid, USER_ID: record.USER_ID, USER_VS_ID: patients[0].USER_VS_ID })
  return { app, open: () => app.go<ClinicPaymentController>('clinicPayment') }
}

it('an unpaid booking goes off the insurance page after a question, and stands', async () => {
  const { app, open } = await openUnpaid()
  const screen = await open()
  await app.pass()
  const ids = () => screen.toPay.data!.REG.map(({ REG_ID }) => REG_ID)
  expect(ids()).toEqual(['NEW'])
  screen.deleteBooking(screen.toPay.data!.REG[0])
  app.get('Overlays').popup!.close(true)
  await app.pass()
  await app.pass()
  expect([ids(), stateOf(bookings.value.at(-1)!)]).toEqual([[], 'unpaid'])
})

it.each([
  [null, true],
  ['fail', false],
] as const)(
  'a booking is paid with its day, or without one that cannot be found (%s)',
  async (fault, hasDay) => {
    const { app, open } = await openUnpaid()
    setFault('getAppointRegistDetailParaActionC', fault)
    const screen = await open()
    await app.pass()
    await app.pass()
    const toast = app.get('Overlays').toast
    setFault('getAppointRegistDetailParaActionC', null)
    screen.chooseRegister(screen.toPay.data!.REG[0])
    screen.paySubmitBtn()
    await app.pass()
    const { payData } = app.router.opened('payOrder')
    expect([/月\d+日/.test(payData!.about), toast]).toEqual([hasDay, null])
  },
)

it('a paid bill is asked for at its own hospital', async () => {
  const { app, screen } = await open({ HOSPITALID_TREE: '2501' })
  const [row] = screen.toPay.data!.PAID!
  screen.paidRecGoDetail({ ...row, HOSPITAL_ID: undefined })
  await app.pass()
  expect(app.router.opened('paid_record').params?.HOSPITAL_ID).toBe('2501')
})
