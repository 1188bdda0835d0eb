import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { type Booking, bookings, keepBooking, stateOf } from '@demo/world/bookings'
import { openOrder, payOrder } from '@demo/world/orders'
import { patientRow } from '@demo/world/patients'
import dayjs from 'dayjs'
import { expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import type { AppointmentRegistDetilController } from './AppointmentRegistDetilController'
import type { PayOrderController } from '../payment/PayOrderController'
import type { AppointmentRegistListController } from './AppointmentRegistListController'
import { CardChoice } from './CardChoice'
import { cancelKind, feesOfRecord, signRange } from './record_detail'
import { startAtHospital } from './testing'

type App = Awaited<ReturnType<typeof startAtHospital>>

function bookingWith(more: Partial<Booking> = {}) {
  return keepBooking({ ...bookings.value.find(({ REG_ID }) => REG_ID === '880001')!, ...more })
}
async function show(app: App, { HOSPITAL_ID, REG_ID }: Booking, ROUTE_STATE?: string) {
  const opened = { RECORD: { HOSPITAL_ID, REG_ID }, ROUTE_STATE }
  return app.go<AppointmentRegistDetilController>('appointment_regist_detil', opened)
}
const popup = (app: App) => app.get('Overlays').popup

it.each([
  [{ IS_SHOW_CANCEL: 1, CANCEL_ACTION: '2' }, 'converted'],
  [{ IS_SHOW_CANCEL: 1, CANCEL_ACTION: 21 }, 'offline'],
  [{ IS_SHOW_CANCEL: 0, CANCEL_ACTION: 0 }, null],
  [{ IS_SHOW_CANCEL: 1, CANCEL_ACTION: 0, AFTER_SIGN_CANCEL: 1, IS_SIGN: 1, SIGN_TYPE: '3' }, null],
])('%o is cancelled as %s', (record, kind) => expect(cancelKind(record)).toBe(kind))

it.each([
  [{ VISIT_STATUS: 1, IS_NEED_VISIT: 0 }, false],
  [{ VISIT_STATUS: 1, IS_NEED_VISIT: '' }, false],
  [{ VISIT_STATUS: 0, IS_NEED_VISIT: 0 }, false],
  [{ VISIT_STATUS: '0', IS_NEED_VISIT: '0' }, false],
  [{ VISIT_STATUS: '', IS_NEED_VISIT: 0 }, true],
  [{ VISIT_STATUS: 1 }, true],
  [{ VISIT_STATUS: 2, IS_NEED_VISIT: 0 }, true],
])('%o may be rated: %s', async (record, may) => {
  const app = await startAtHospital()
  const screen = await show(app, bookingWith())
  Object.assign(screen.shown.data!, record)
  screen.goToComment()
  await app.pass()
  expect(app.router.name === 'appointment_regist_detil').toBe(!may)
})

it('names a fee after what it is for', () => {
  const of = (EXPENSE_DETAIL: { feedesc: string; fee: number }[]) =>
    feesOfRecord({ AMOUNT: 5, EXTEND_FIELD: { EXPENSE_DETAIL } })
  expect(of([{ feedesc: '医事服务费', fee: 5 }])).toMatchObject({ name: '医事服务费', lines: [] })
  expect(of([{ feedesc: '建档费', fee: 5 }])).toMatchObject({ name: '挂号费用', lines: [{}] })
  expect(feesOfRecord({ AMOUNT: '0.00', IS_SHOW_FEE: '0' }).amount).toBe('')
  for (const SIGN_RANGE of ['116.4,39.9-', null]) expect(signRange({ CAN_SIGN: 1, SIGN_RANGE })).toBeNull()
})

it('cancels the booking that the question names, and nothing before the answer', async () => {
  const app = await startAtHospital()
  const order = openOrder({ HOSPITAL_ID: '2101', USER_ID: '', amount: 5, title: '', detail: '' })
  for (const [more, question] of [
    [{}, '是否取消该预约？'],
    [{ TYPE: '1' }, '是否取消该挂号？'],
    [{ order }, '是否取消该订单？'],
  ] as const) {
    const booking = bookingWith(more)
    const other = bookingWith()
    const screen = await show(app, booking)
    for (const answer of [false, true]) {
      screen.cancel()
      await app.pass()
      expect(popup(app)?.spec).toMatchObject({ content: question, about: expect.stringContaining('陈思远') })
      expect(stateOf(booking)).not.toBe('cancelled')
      popup(app)!.close(answer)
      await app.pass()
    }
    expect([stateOf(booking), stateOf(other)]).toEqual(['cancelled', 'booked'])
    expect(screen.shown.data?.STATUS_TYPE).toMatch(/已取消|已退号/)
  }
})

it('asks the hospital before the patient, where it wants that', async () => {
  const app = await startAtHospital()
  const screen = await show(app, bookingWith())
  Object.assign(screen.shown.data!, { IS_SHOW_RISK_MSG: 1, IS_CANCLE_APPOINT_DELAY: 1 })
  for (const step of ['regCancelVerifyActionC', 'abandonAppointDelayActionC']) {
    setFault(step, 'refuse')
    screen.cancel()
    await app.pass()
    expect(popup(app)).toBeNull()
    setFault(step, null)
  }
  const risk = vi.spyOn(app.get('AppointmentRegistDetilService'), 'riskAppointCancel')
  risk.mockImplementation((_, onOk) => onOk('本月已取消2次'))
  screen.cancel()
  await app.pass()
  expect(popup(app)?.spec.content).toBe('本月已取消2次<br>是否取消该预约？')
  popup(app)!.close(false)
  risk.mockImplementation(() => {})
  screen.cancel()
  await app.go('set_up')
  risk.mock.lastCall![1]('')
  await app.pass()
  expect(app.get('Overlays').isPopupShown).toBe(false)
})

it('asks for consent before a visit that doctors arranged is paid', async () => {
  const app = await startAtHospital()
  const screen = await show(
    app,
    bookings.value.find(({ REG_ID }) => REG_ID === '880007')!,
  )
  Object.assign(screen.shown.data!, { CONSULTATION_FLAG: 'MDT', CONSULTATION_FEE_TIPS: '会诊费不退' })
  for (const [answer, state] of [
    [false, 'appointment_regist_detil'],
    [true, 'payOrder'],
  ] as const) {
    screen.goToPayNew()
    await app.pass()
    expect(popup(app)?.spec).toMatchObject({ title: '知情同意书', content: '会诊费不退' })
    popup(app)!.close(answer)
    await app.pass()
    expect(app.router.name).toBe(state)
  }
})

it('offers a surcharge until it is paid', async () => {
  const app = await startAtHospital()
  const booking = bookings.value.find(({ surcharge }) => surcharge)!
  const screen = await show(app, booking)
  expect(screen.surcharge.shown).toMatchObject({ SURCHARGES_AMOUNT: '20.00' })
  payOrder(booking.surcharge!)
  screen.refreshView()
  await app.pass()
  expect(screen.surcharge.shown).toBeNull()
})

it('stands once in the history after its surcharge was paid', async () => {
  const app = await startAtHospital()
  const booking = bookings.value.find(({ surcharge }) => surcharge)!
  const screen = await show(app, booking)
  screen.surcharge.pay()
  await app.pass()
  payOrder(booking.surcharge!)
  await (app.router.shown!.scope as PayOrderController).payment.checkLast()
  await app.pass()
  expect(app.router.shown!.scope).toBe(screen)
  expect(screen.surcharge.shown).toBeNull()
})

it('leads to the visits when the current hospital has closed', async () => {
  const app = await startAtHospital()
  const details = app.get('AppointmentRegistDetilService')
  vi.spyOn(details, 'queryAppointRegistParaDetil').mockImplementation((_, __, onError) => {
    app.get('CacheServiceBus').getStorageCache().set('hospitalInfo', { id: '' })
    setTimeout(() => onError?.({ success: false, data: { type: 'CLOSEHOS' } } as never))
  })
  await show(app, bookingWith())
  expect(popup(app)?.spec.content).toBe('医院正在维护，请稍后重试！')
  popup(app)!.close(true)
  await app.pass()
  expect(app.router.name).toBe('zerede->MAIN_TAB.medicalGuide')
})

it('leads to the bills of its own hospital, and from there to the visits', async () => {
  const app = await startAtHospital()
  const screen = await show(
    app,
    bookings.value.find(({ REG_ID }) => REG_ID === '880005')!,
  )
  popup(app)?.close()
  Object.assign(screen.shown.data!, { IS_PARTICULAR_DEPT: 1, CLINIC_MESSAGE: '请先缴费' })
  vi.spyOn(app.get('AppointmentRegistDetilService'), 'queryAppointRegistParaDetil').mockImplementation(
    (_, onRecord) => onRecord(screen.shown.data as never),
  )
  screen.refreshView()
  popup(app)!.close(true)
  await app.pass()
  expect(app.router.opened('clinic_payment_revise').HOSPITALID_TREE).toBe('2201')
  app.router.wayBack!()
  await app.pass()
  expect(app.router.name).toBe('zerede->MAIN_TAB.medicalGuide')
})

it('loads the record again when nobody knows whether it was cancelled', async () => {
  const app = await startAtHospital()
  const booking = bookingWith()
  const screen = await show(app, booking)
  setFault('abandonAppointActionC', 'lose')
  screen.cancel()
  await app.pass()
  popup(app)!.close(true)
  await app.pass(1000)
  expect(screen.shown.data?.STATUS_TYPE).toBe('已取消')
  // An order that the history still leads to is over with it.
  const { HOSPITAL_ID, REG_ID } = booking
  expect(app.get('PaymentLedger').endOf({ HOSPITAL_ID, REG_ID, TRADE_NO: 'T1' })).toBe('dropped')
})

it('offers nothing of how a record stood before, while nobody can say how it stands', async () => {
  const app = await startAtHospital()
  const screen = await show(app, bookingWith())
  setFault('abandonAppointActionC', 'lose')
  screen.cancel()
  await app.pass()
  setFault('getAppointRegistDetailParaActionC', 'fail')
  popup(app)!.close(true)
  await app.pass(2000)
  expect([screen.shown.data, screen.shown.status.state]).toEqual([null, 'failed'])
  setFault('getAppointRegistDetailParaActionC', null)
  screen.shown.status.retry!()
  await app.pass()
  expect(screen.shown.data?.STATUS_TYPE).toBe('已取消')
})

it('leads to no payment of an order that has no number', async () => {
  const app = await startAtHospital()
  const screen = await show(
    app,
    bookings.value.find(({ REG_ID }) => REG_ID === '880007')!,
  )
  vi.spyOn(app.get('AppointmentRegistDetilService'), 'goToPay').mockImplementation((_, __, onOk) => onOk({}))
  screen.goToPayNew()
  await app.pass()
  expect(app.router.name).toBe('appointment_regist_detil')
  expect(app.get('Overlays').toast?.content).toBe('暂时无法办理，请稍后再试')
})

it('shows the result of an appointment that became a registration for nothing', async () => {
  const app = await startAtHospital()
  vi.setSystemTime(dayjs().hour(12).toDate())
  const booking = bookingWith({ date: dayjs().format('YYYY/MM/DD'), time: '23:00-23:59' })
  const screen = await show(app, booking)
  vi.spyOn(app.get('AppointmentRegistDetilService'), 'appointToregist').mockImplementation((_, __, onOk) =>
    onOk({ IS_PAY: '0' }),
  )
  screen.goToPayNew()
  await app.pass()
  expect(app.router.opened('appointment_result').RECORD?.REG_ID).toBe(booking.REG_ID)
})

it('of a link leaves the list as it is: with the bookings at every hospital', async () => {
  const app = await startAtHospital()
  const launch = { wx_forward: 'appointment_regist_detil', hospitalID: '2101', regId: '880001' }
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.URL_INFO_HOSPITAL, launch)
  const screen = await app.go<AppointmentRegistDetilController>('appointment_regist_detil')
  await app.pass()
  expect(screen.shown.data?.REG_ID).toBe('880001')
  const { bookings: list } = await app.go<AppointmentRegistListController>('appointment_regist_list')
  await app.pass()
  expect(list.records.rows.map(({ HOSPITAL_ID }) => HOSPITAL_ID)).toContain('2201')
})

it('deletes what is over for the patient whose record it is, at its hospital', async () => {
  const app = await startAtHospital('2201', 1)
  const screen = await show(app, bookingWith())
  screen.delete()
  expect(popup(app)).toBeNull()
  expect(app.get('Overlays').toast?.content).toContain('未过期的记录暂不支持删除')

  const over = bookings.value.find(({ REG_ID }) => REG_ID === '880003')!
  const deleteList = vi.spyOn(app.get('AppointmentRegistDetilService'), 'deleteList')
  const old = await show(app, over)
  old.delete()
  popup(app)!.close(true)
  await app.pass()
  expect(deleteList.mock.calls[0][0]).toMatchObject({ REG_ID: over.REG_ID, USER_VS_ID: over.USER_VS_ID })
  expect(over.isDeleted).toBe(true)
})

it('who deletes a booking that was just made gets to the others, and from there to the visits', async () => {
  const app = await startAtHospital()
  const over = bookings.value.find(({ REG_ID }) => REG_ID === '880003')!
  const RECORD = { HOSPITAL_ID: over.HOSPITAL_ID, REG_ID: over.REG_ID }
  await app.go('appointment_result', { RECORD })
  const record = { RECORD, ROUTE_STATE: 'appointment_result' }
  const screen = await app.go<AppointmentRegistDetilController>('appointment_regist_detil', record)
  await app.pass()
  screen.delete()
  popup(app)!.close(true)
  await app.pass()
  expect(app.router.name).toBe('appointment_regist_list')
  expect(app.router.behind).not.toBe('appointment_result')
  ;(app.router.shown!.scope as AppointmentRegistListController).back()
  await app.pass()
  expect(app.router.name).toBe('zerede->MAIN_TAB.medicalGuide')
})

it('who deletes a booking among the others does not get back to its result', async () => {
  const app = await startAtHospital()
  const { HOSPITAL_ID, REG_ID, USER_VS_ID } = bookings.value.find((one) => one.REG_ID === '880003')!
  const open = async (id: string) => {
    await app.go('appointment_result', { RECORD: { HOSPITAL_ID, REG_ID: id } })
    return app.go<AppointmentRegistListController>('appointment_regist_list')
  }
  const leave = async (list: AppointmentRegistListController) => {
    list.back()
    await app.pass()
    return app.router.name
  }
  const list = await open(REG_ID)
  list.bookings.deeds.deleteRecord({ HOSPITAL_ID, REG_ID, USER_VS_ID }, () => {})
  popup(app)!.close(true)
  await app.pass()
  expect(await leave(list)).toBe('zerede->MAIN_TAB.medicalGuide')
  expect(await leave(await open('880001'))).toBe('appointment_result')
})

it('has the message sent again, once', async () => {
  const app = await startAtHospital()
  const screen = await show(app, bookingWith())
  screen.shown.data!.MSG = '取号短信（重发短信）'
  const reSendMsg = vi.spyOn(app.get('AppointmentRegistDetilService'), 'reSendMsg')
  screen.getMessage()
  screen.getMessage()
  await app.pass()
  expect(reSendMsg).toHaveBeenCalledOnce()
  expect(screen.shown.data!.MSG).toBe('取号短信（短信已重发）')
})

it('never leads back to a payment or a form that is done', async () => {
  const app = await startAtHospital()
  const booking = bookingWith()
  for (const [from, to] of [
    ['payOrder', 'zerede->MAIN_TAB.medicalGuide'],
    ['appointment_result', 'set_up'],
    ['my_refund', 'set_up'],
  ]) {
    await app.go('set_up')
    await app.go('payOrder', { payData: { kind: 'appointment', patient: {}, hospitalID: '2101', AMOUNT: 1 } })
    const screen = await show(app, booking, from)
    screen.back()
    await app.pass()
    expect(app.router.name).toBe(to)
  }
})

it('says that a record is gone', async () => {
  const app = await startAtHospital()
  const screen = await show(app, { ...bookingWith(), REG_ID: 'none' })
  expect(screen.shown.status).toMatchObject({ state: 'empty', text: '该记录已不存在' })
  // An answer with nothing in it does not say so.
  setFault('getAppointRegistDetailParaActionC', 'mute')
  const mute = await show(app, bookingWith())
  expect(mute.shown.status).toMatchObject({ state: 'failed', retry: expect.any(Function) })
})

it('pays a booking by telephone only with a card, of the patient whose booking it is', async () => {
  const app = await startAtHospital()
  const booking = bookings.value.find(({ isByPhone }) => isByPhone)!
  const screen = await show(app, booking)
  const { patient } = app.get('Current')
  // Before the cards have come a tap asks for them.
  screen.cards = new CardChoice()
  screen.goToPayNew()
  expect(app.get('Overlays').toast?.content).toBeUndefined()
  await app.pass()
  app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
  screen.selectCard()
  await app.pass()
  expect(app.router.name).toBe('appointment_regist_detil')
  app.get('CustomPatientService').makeCurrent(patient, 'chosen')
  const setting = vi.spyOn(app.get('HospitalService'), 'getParamValueByName')
  for (const [virtualCardType, isFilteringVirtual] of [
    ['3,1', true],
    ['1,3', false],
  ]) {
    setting.mockImplementationOnce((_, name, onReply) =>
      onReply({ success: true, data: { [name]: virtualCardType } as never }),
    )
    screen.selectCard()
    await app.pass()
    expect(app.router.opened('patient_card_select').isFilteringVirtual).toBe(isFilteringVirtual)
    app.router.back()
    await app.pass()
  }
  const preselected = screen.cards.chosen
  expect(preselected.CARD_NO).toBe('0010026718')
  // A card that was chosen among all of the patient's stays, whichever the hospital would take.
  screen.selectCard()
  await app.pass()
  app.router.opened('patient_card_select').onChosen?.({ CARD_NO: 'Q210100431' })
  await app.pass()
  expect(screen.cards.chosen.CARD_NO).toBe('Q210100431')
  const { rows } = screen.cards.list
  screen.cards = new CardChoice()
  screen.cards.take({ rows, CARDNO_TO_APPOINT: 0 })
  const counted = vi.spyOn(app.get('AppointConfirmService'), 'recordObstacle')
  screen.goToPayNew()
  expect(app.get('Overlays').toast?.content).toBe('请选择就诊卡')
  expect(counted).toHaveBeenCalledWith('ChoosePatientIdCard')

  screen.cards.pick(preselected)
  screen.goToPayNew()
  await app.pass()
  expect(app.router.opened('payOrder').payData).toMatchObject({
    ...{
      kind: 'appointment',
      CARD_NO: '0010026718',
      C_REG_ID: booking.REG_ID,
      APPOINT_SUCCESS_PAY: undefined,
    },
  })
})

it('offers to check in who has arrived, once for each time the record is opened', async () => {
  const app = await startAtHospital('2201')
  vi.spyOn(app.get('AppointmentAutoSignService'), 'getlocation').mockImplementation((onPosition) =>
    onPosition(120.1623, 30.2509),
  )
  const booking = bookings.value.find(({ REG_ID }) => REG_ID === '880005')!
  const screen = await show(app, booking)
  expect(popup(app)?.spec.content).toBe('您已到达医院，是否现在签到？')
  popup(app)!.close()
  screen.refreshView()
  await app.pass()
  expect([app.get('Overlays').isPopupShown, booking.isSigned]).toEqual([false, undefined])
  await app.go('set_up')
  app.router.back()
  await app.pass()
  popup(app)!.close(true)
  await app.pass()
  expect(booking.isSigned).toBe(true)
  expect(screen.shown.data?.SIGN_TYPE).toBe('3')
})

it('writes to the doctor of a visit that is over, about the patient of that visit', async () => {
  const app = await startAtHospital()
  const { patients } = accounts.value[0]
  const past = dayjs().subtract(2, 'day').format('YYYY/MM/DD')
  const connect = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  const record = vi.spyOn(app.get('OperationMonitor'), 'record')
  const seen = ['countRecommendDetailVisit', 'recommend_regist_detil']
  const consult = async (more: Partial<Booking>) => {
    const screen = await show(app, bookingWith(more))
    await app.pass(500)
    screen.consult()
    await vi.waitFor(() => expect(app.router.name).not.toBe('appointment_regist_detil'))
  }
  await consult({})
  expect(app.router.name).toBe('doctor_info')
  expect(record).not.toHaveBeenCalledWith(...seen)

  const { USER_VS_ID, OFTEN_NAME } = patients[1]
  const ID_NO = '999101195603120028'
  await consult({ date: past, USER_VS_ID, PATIENT_NAME: OFTEN_NAME, ID_NO })
  expect(record).toHaveBeenCalledWith(...seen)
  const asked = connect.mock.calls.map(([{ params }]) => params).find((params) => params?.scDoctorId)
  expect(asked).toMatchObject({
    ...{ userVsId: USER_VS_ID, visitName: OFTEN_NAME },
    ...{ idNo: ID_NO, dateOfBirth: '1956-03-12', sex: 2 },
  })
  expect(app.router.name).toBe('personal_chat')
  expect(app.router.opened('personal_chat').receiverInfo).toMatchObject({
    ...{ userRole: 2, scUserVsId: USER_VS_ID, visitName: OFTEN_NAME },
  })
})
