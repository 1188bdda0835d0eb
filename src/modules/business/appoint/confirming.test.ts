import { setFault } from '@demo/core/operations'
import { bookings, stateOf } from '@demo/world/bookings'
import { describe, expect, it, vi } from 'vitest'
import '@/app/services/StatusBarPushService'
import { accounts } from '@demo/world/accounts'
import { cancelOrder, payOrder } from '@demo/world/orders'
import { patientRow } from '@demo/world/patients'
import { chooseDay, doctorAt, doctorOfCase, startAtHospital } from '../appointment/testing'
import type { AppointmentRegistDetilController } from '../appointment/AppointmentRegistDetilController'
import type { AppointmentCreateCardController } from '../appointment/AppointmentCreateCardController'
import type { PatientCardSelectController } from '../frequent_info/PatientCardSelectController'
import type { AppointConfirmService } from './AppointConfirmService'
import type { BookingConfirmation } from './BookingConfirmation'

type When = Parameters<typeof chooseDay>[2]

/** The page that confirms a number of the doctor who shows a case. */
async function confirm(words = '顺利', when: When = 'paidNow', patient = 0) {
  const app = await startAtHospital(undefined, patient)
  const before = bookings.value.length
  const booking = await chooseDay(app, await doctorOfCase(app, words), when)
  const state = when === 'today' ? 'regist_confirm' : 'appoint_confirm'
  const screen = await app.go<BookingConfirmation>(state, { ...booking })
  await app.pass()
  return {
    app,
    screen,
    booking,
    state,
    made: () => bookings.value.slice(before),
    popup: () => app.get('Overlays').popup!,
    toast: () => app.get('Overlays').toast?.content,
    /** A broken line is told a little later, and leads to further questions. */
    async submit() {
      void screen.submit()
      for (let step = 0; step < 3; step++) await app.pass(600)
    },
    async answer(value?: boolean) {
      app.get('Overlays').closePopup(value)
      await app.pass()
    },
    async become(index: number) {
      const { patients } = accounts.value[0]
      await app.go('custom_patient')
      app.get('CustomPatientService').makeCurrent(patientRow(patients[index], '2101'), 'chosen')
      app.router.returnTo(state)
      await app.pass()
    },
  }
}

describe('one intention makes one booking', () => {
  it.each(['paidNow', 'today'] as const)('after taps in a row, and after coming back: %s', async (when) => {
    const { app, screen, state, made } = await confirm('顺利', when)
    for (let tap = 0; tap < 3; tap++) void screen.submit()
    await app.pass()
    expect(app.router.name).toBe('payOrder')
    const [booking, ...more] = made()
    expect(more).toEqual([])
    const { payData } = app.router.opened('payOrder')
    expect(payData).toMatchObject({ TRADE_NO: booking.order!.TRADE_NO, AMOUNT: '15.00' })

    // Past the payment, as by the browser's own history.
    await app.go('set_up')
    app.router.returnTo(state as 'appoint_confirm')
    await app.pass()
    expect(app.router.name).toBe(state)
    expect(screen.state).toBe('done')
    void screen.submit()
    await app.pass()
    expect(made()).toHaveLength(1)
  })

  it('whose answer got lost is found in the records', async () => {
    const { app, made, submit } = await confirm()
    setFault('getAppointPayOrderNo', 'lose')
    await submit()
    const [{ REG_ID }] = made()
    expect(app.router.name).toBe('appointment_result')
    expect(app.router.opened('appointment_result').RECORD).toEqual({ HOSPITAL_ID: '2101', REG_ID })
  })

  it('whose answer names no booking is found in the records', async () => {
    const { app, made, submit } = await confirm()
    const http = app.get('HttpServiceBus')
    const connect = http.connect.bind(http)
    vi.spyOn(http, 'connect').mockImplementation((options) => {
      const isBooking = options.params?.op === 'getAppointPayOrderNo'
      const onSuccess = (reply: object) => options.onSuccess?.({ ...reply, data: {} } as never)
      return connect(isBooking ? { ...options, onSuccess } : options)
    })
    await submit()
    expect(app.router.opened('appointment_result').RECORD?.REG_ID).toBe(made()[0].REG_ID)
  })

  it('whose answer gave way to a notice is found in the records', async () => {
    const { app, made, submit } = await confirm()
    const send = globalThis.fetch
    globalThis.fetch = async (input, init) => {
      const reply = await send(input, init)
      const notice = { success: false, data: { type: 'RUSHSTATUS', rushData: { status: 5 } } }
      const isBooking = String(init?.body).includes('getAppointPayOrderNo')
      return isBooking ? new Response(JSON.stringify(notice)) : reply
    }
    await submit()
    expect(app.router.opened('appointment_result').RECORD?.REG_ID).toBe(made()[0].REG_ID)
  })

  it('that the server met with silence is looked up for the patient it was made for', async () => {
    const { app, made, submit } = await confirm()
    const [first, second] = accounts.value[0].patients
    const asked = vi.spyOn(app.get('HttpServiceBus'), 'connect')
    setFault('getAppointPayOrderNo', 'mute')
    // Somebody taps on while the hospital is at work.
    const { updateCardByUserVsId } = app.get('QueryHisCardService')
    vi.spyOn(app.get('QueryHisCardService'), 'updateCardByUserVsId').mockImplementation((...call) => {
      updateCardByUserVsId.apply(app.get('QueryHisCardService'), call)
      queueMicrotask(() => app.get('CustomPatientService').makeCurrent(patientRow(second, '2101'), 'chosen'))
    })
    await submit()
    expect(made()).toHaveLength(1)
    const look = asked.mock.calls.find(([{ params }]) => params?.op === 'getVisitTreeAppointMoreRecsActionC')
    expect(look?.[0].params).toMatchObject({ USER_VS_ID: first.USER_VS_ID })
    expect(app.router.opened('appointment_result').RECORD?.REG_ID).toBe(made()[0].REG_ID)
  })

  it('that never arrived may be sent again, but not before that is known', async () => {
    const { app, screen, made, submit } = await confirm('顺利', 'paidThere')
    setFault('sendAppointInfoActionC', 'fail')
    setFault('getVisitTreeAppointMoreRecsActionC', 'fail')
    await submit()
    expect(screen.state).toBe('unclear')
    setFault('sendAppointInfoActionC', null)
    await submit()
    expect(made()).toEqual([])

    setFault('getVisitTreeAppointMoreRecsActionC', null)
    void screen.lookUp()
    await app.pass(5000)
    expect(screen.state).toBe('ready')
    await submit()
    expect(made().map(stateOf)).toEqual(['booked'])
    expect(app.router.name).toBe('appointment_result')
  })

  it('whose answer and look-up got lost is looked for on whichever page the same day is chosen again', async () => {
    const { app, booking, made, submit } = await confirm()
    setFault('getAppointPayOrderNo', 'lose')
    setFault('getVisitTreeAppointMoreRecsActionC', 'fail')
    await submit()
    setFault('getAppointPayOrderNo', null)
    const choose = async () => {
      app.router.back()
      await app.pass()
      const screen = await app.go<BookingConfirmation>('appoint_confirm', { ...booking })
      await app.pass(600)
      return screen
    }
    const second = await choose()
    expect(second.state).toBe('unclear')
    void second.submit()
    await app.pass()
    expect(made()).toHaveLength(1)

    setFault('getVisitTreeAppointMoreRecsActionC', null)
    const third = await choose()
    expect(third.state).toBe('before')
    third.bookAnother()
    await app.pass()
    expect(third.state).toBe('ready')
    expect((await choose()).state).toBe('ready')
  })

  it('is not made again for the same day before the patient has seen what came of it', async () => {
    const { app, booking, made, submit } = await confirm()
    await submit()
    const [{ REG_ID, order }] = made()
    const choose = async () => {
      await app.go('set_up')
      const screen = await app.go<BookingConfirmation>('appoint_confirm', { ...booking })
      await app.pass()
      return screen
    }
    const again = await choose()
    expect(again.state).toBe('before')
    again.showEarlier()
    await app.pass()
    expect(app.router.opened('appointment_result').RECORD?.REG_ID).toBe(REG_ID)
    // It still waits for its payment.
    const unpaid = await choose()
    expect([unpaid.state, unpaid.unpaidEarlier?.REG_ID, unpaid.timeToPay.left > 0]).toEqual([
      'before',
      REG_ID,
      true,
    ])
    unpaid.deeds.pay(unpaid.unpaidEarlier!)
    await app.pass()
    expect(app.router.opened('payOrder').payData?.TRADE_NO).toBe(order!.TRADE_NO)
    // The way back leads here once more.
    app.router.back()
    await app.pass()
    expect([app.router.name, unpaid.state]).toEqual(['appoint_confirm', 'before'])
    payOrder(order!)
    await app.go('appointment_result', { RECORD: { HOSPITAL_ID: '2101', REG_ID } })
    await app.pass()
    expect((await choose()).state).toBe('ready')
  })

  it.each(['paidNow', 'today'] as const)(
    'that was given up keeps nobody from choosing again: %s',
    async (when) => {
      const { app, booking, state, made, submit } = await confirm('顺利', when)
      await submit()
      cancelOrder(made()[0].order!)
      await app.go('set_up')
      const screen = await app.go<BookingConfirmation>(state, { ...booking })
      await app.pass()
      expect(screen.state).toBe('ready')
    },
  )

  it('whose time to pay runs out in sight can be made anew', async () => {
    const { app, booking, made, submit } = await confirm()
    await submit()
    made()[0].order!.deadline = Date.now() + 1500
    await app.go('set_up')
    const screen = await app.go<BookingConfirmation>('appoint_confirm', { ...booking })
    await app.pass()
    expect(screen.state).toBe('before')
    await app.pass(3000)
    expect(screen.state).toBe('ready')
  })

  it('with nothing left to pay asks about its order again, never for a second one', async () => {
    const { app, made, submit, answer, popup } = await confirm('抵扣全部')
    await submit()
    expect(popup().spec.content).toBe(
      '挂号费：¥15.00<br>首次预约优惠：¥7.50<br>健康积分抵扣：¥7.50<br>实际支付：¥0.00',
    )
    await answer()
    await submit()
    await answer(true)
    expect(made()).toHaveLength(1)
    expect(app.router.name).toBe('appointment_result')
    expect(app.router.opened('appointment_result').RECORD).toMatchObject({ handleNoPayFlag: '1' })
  })

  it('with nothing left to pay can be given up when the hospital did not settle it', async () => {
    const { app, made, submit, answer, popup } = await confirm('抵扣全部')
    await submit()
    setFault('appointRegistResultActionC', 'fail')
    await answer(true)
    await app.pass(1000)
    const [{ REG_ID }] = made()
    const RECORD = { HOSPITAL_ID: '2101', REG_ID }
    const record = await app.go<AppointmentRegistDetilController>('appointment_regist_detil', { RECORD })
    record.goToPayNew()
    await app.pass()
    expect(popup().spec.buttons[0].text).toBe('取消订单')
    await answer(false)
    expect(stateOf(made()[0])).toBe('cancelled')
    setFault('appointRegistResultActionC', null)
  })

  it('with nothing left to pay keeps its order, which goes only when the patient agrees to that', async () => {
    const { app, screen, made, submit, answer, popup } = await confirm('抵扣全部')
    await app.go('set_up')
    app.router.back()
    await app.pass()
    await submit()
    expect(popup().spec.about).toContain('陈思远')
    await answer()
    screen.back()
    expect(popup().spec.content).toBe('支付订单已创建，是否取消本次交易？')
    await answer(false)
    expect([app.router.name, screen.isOrdered, stateOf(made()[0])]).toEqual([
      'appoint_confirm',
      true,
      'unpaid',
    ])
    screen.changepatient()
    await answer(true)
    expect([app.router.name, stateOf(made()[0])]).toEqual(['custom_patient', 'cancelled'])
  })

  it('with nothing left to pay whose order the hospital keeps is left at the second try', async () => {
    const { app, screen, submit, answer, popup, toast, become, made } = await confirm('抵扣全部')
    await submit()
    await answer()
    setFault('cancelPayOrder', 'refuse')
    await become(1)
    await submit()
    expect(made()).toHaveLength(1)
    // The hospital lets nobody have two orders that wait.
    made()[0].order!.deadline = Date.now()
    await submit()
    expect([made().length, toast()]).toEqual([2, '之前的订单没有取消，超过支付时效后会自动取消'])
    await answer()
    for (const button of ['是', '确认离开']) {
      screen.back()
      await app.pass()
      expect(popup().spec.buttons[1].text).toBe(button)
      await answer(true)
    }
    expect(app.router.name).not.toBe('appoint_confirm')
    setFault('cancelPayOrder', null)
  })

  it('with nothing left to pay leaves the next patient a choice of their own', async () => {
    const { screen, made, submit, answer, become } = await confirm('抵扣全部')
    await submit()
    await answer()
    expect(screen.isFixed).toBe(true)
    await become(1)
    expect([screen.state, screen.isFixed, screen.cards.number]).toEqual(['ready', false, '0010031905'])
    await submit()
    expect(made().map((one) => [one.PATIENT_NAME, stateOf(one)])).toEqual([
      ['陈思远', 'cancelled'],
      ['李桂兰', 'unpaid'],
    ])
  })
})

describe('while a booking is on its way', () => {
  it('nobody leaves, and no other patient or card is chosen', async () => {
    const { app, screen, submit, toast } = await confirm()
    setFault('getAppointPayOrderNo', 'hang')
    await submit()
    expect(screen.isLocked).toBe(true)
    for (const leave of ['back', 'changepatient', 'selectCard', 'toAddNewCard', 'toAddAddress'] as const) {
      app.get('Overlays').toast = null
      screen[leave]()
      await app.pass()
      expect([leave, app.router.name, toast()]).toEqual([leave, 'appoint_confirm', '正在提交，请稍候'])
    }
  })

  it('whoever is led away finds it booked when they come back, and books no second one', async () => {
    const { app, screen, made, state } = await confirm()
    const { service } = screen.options
    const book = vi.spyOn(service as AppointConfirmService, 'confirmAppointPay')
    let answer = () => {}
    book.mockImplementation((submission, on) => {
      book.mockRestore()
      answer = () => (service as AppointConfirmService).confirmAppointPay(submission, on)
    })
    void screen.submit()
    await app.pass()
    await app.go('set_up')
    answer()
    await app.pass()
    expect([app.router.name, made().length]).toEqual(['set_up', 1])
    app.router.returnTo(state as 'appoint_confirm')
    await app.pass()
    expect(screen.state).toBe('done')
  })
})

it('what is booked is not sent again by who is still on the page', async () => {
  const { app, screen, submit, made } = await confirm()
  // Something keeps the next screen from opening.
  const go = vi.spyOn(app.router, 'go').mockReturnValue(false)
  await submit()
  go.mockRestore()
  await submit()
  expect([made().length, screen.state]).toEqual([1, 'done'])
})

it('who leaves before the hospital has agreed to an order books nothing', async () => {
  const { app, screen, made } = await confirm()
  const service = screen.options.service as AppointConfirmService
  let agree = () => {}
  vi.spyOn(service, 'checkToBePaidOrder').mockImplementation((_, on) => {
    agree = () => on.onSuccess!({ success: true, data: null })
  })
  void screen.submit()
  await app.pass()
  await app.go('set_up')
  agree()
  await app.pass()
  expect(made()).toEqual([])
})

it('who may make no further order is led to those that wait', async () => {
  const { app, screen, submit, made } = await confirm()
  setFault('checkToBePaidOrder', 'refuse')
  await submit()
  expect([made(), screen.mayOwe]).toEqual([[], true])
  screen.showRecords()
  await app.pass()
  expect(app.router.name).toBe('appointment_regist_list')
  setFault('checkToBePaidOrder', null)
})

it('a browser says what helps where doctors see their patients by video', async () => {
  const { screen, submit, made, toast } = await confirm()
  screen.booking.SELECT_DEPTGROUPDATA.IS_ONLINE = '1'
  await submit()
  expect(made()).toEqual([])
  expect(toast()).toBe('网络科室暂不支持网页版！请在手机应用中预约，或选择其他科室')
})

it('an order without a number is paid from its record', async () => {
  const { app, screen, submit } = await confirm()
  const service = screen.options.service as AppointConfirmService
  vi.spyOn(service, 'confirmAppointPay').mockImplementation((_, on) =>
    on.onSuccess!({ success: true, data: { REG_ID: 'r1' } }),
  )
  await submit()
  expect([app.router.name, app.router.opened('appointment_result').RECORD]).toEqual([
    'appointment_result',
    { HOSPITAL_ID: '2101', REG_ID: 'r1' },
  ])
})

it('who has taken the place of a deleted patient is named, and not booked for unseen', async () => {
  const { app, screen, submit, toast, made } = await confirm()
  const { patients } = accounts.value[0]
  // Somebody deletes the patient on another phone.
  patients.splice(0, 1)
  patients[0].IS_SELECTED = 1
  app.get('CustomPatientService').renew()
  await app.pass()
  expect([screen.patient.OFTEN_NAME, toast()]).toEqual(['李桂兰', '就诊者已变为李桂兰，请核对后再提交'])
  await submit()
  expect(made().map(({ PATIENT_NAME }) => PATIENT_NAME)).toEqual(['李桂兰'])
})

it('what a notification is about opens in its own hospital, and the way back leads to that of the booking', async () => {
  const { app, screen } = await confirm()
  const hospital = () => app.get('Current').hospital.id
  const param = JSON.stringify({ HOSPITAL_ID: '2201', DEPT_CODE: '220101', DOCTOR_CODE: '2201011' })
  app.get('StatusBarPushService').clickStatusBarMessage({ router: 'appointment_doctor', param })
  await app.pass(600)
  expect([app.router.name, hospital()]).toEqual(['appointment_doctor', '2201'])
  app.router.returnTo('appoint_confirm')
  await app.pass()
  expect([screen.state, hospital()]).toEqual(['ready', '2101'])
})

it('cards that come late for one patient are not offered to the next', async () => {
  const { app, screen, become } = await confirm()
  const { service } = screen.options
  const { queryClientinfo } = service
  let arrive = () => {}
  const ask = vi.spyOn(service, 'queryClientinfo').mockImplementationOnce((query, onCards, onError) => {
    arrive = () => queryClientinfo.call(service, query, onCards, onError)
  })
  void screen.load()
  await become(1)
  const before = screen.cards.choices.map(({ CARD_NO }) => CARD_NO)
  arrive()
  await app.pass()
  expect(ask).toHaveBeenCalledTimes(2)
  expect(screen.cards.choices.map(({ CARD_NO }) => CARD_NO)).toEqual(before)
})

it.each(['paidNow', 'today'] as const)(
  'a price of the patient’s own holds with the card that was picked, also after coming back: %s',
  async (when) => {
    const { app, screen, state, submit, made } = await confirm('顺利', when)
    accounts.value[0].patients[0].DATE_OF_BIRTH = '1950-01-01'
    void screen.load()
    await app.pass()
    expect(screen.fees.total).toBe('7.50')
    screen.cards.pick(screen.cards.choices.find(({ CARD_TYPE }) => String(CARD_TYPE) === '0')!)
    expect(screen.fees.total).toBe('12.50')
    await app.go('set_up')
    app.router.returnTo(state as 'appoint_confirm')
    await app.pass()
    expect(screen.fees.total).toBe('12.50')
    await submit()
    expect(made()).toMatchObject([{ amount: 12.5 }])
  },
)

// The hospital halves the fee of ¥15 and takes ¥5 for an electronic card; today's price is asked for without a card.
it.each([
  ['paidNow', 10],
  ['today', 7.5],
] as const)(
  'a price of the patient’s own is that of the card the hospital chose, and another card has its own: %s',
  async (when, total) => {
    const { app, screen, submit, made } = await confirm('顺利', when)
    const [person] = accounts.value[0].patients
    person.DATE_OF_BIRTH = '1950-01-01'
    for (const card of person.cards) card.IS_DEFAULT = Number(card.CARD_TYPE === '0')
    const load = async () => {
      void screen.load()
      await app.pass()
    }
    await load()
    const [plain, electronic] = screen.cards.choices
    expect([screen.cards.number, Number(screen.fees.total)]).toEqual([electronic.CARD_SHOW, total])
    screen.cards.pick(plain)
    await load()
    expect(screen.fees.total).toBe('7.50')
    screen.cards.pick(electronic)
    expect(Number(screen.fees.total)).toBe(total)
    screen.cards.pick(plain)
    await submit()
    expect(made()).toMatchObject([{ amount: 7.5 }])
  },
)

it('nothing of one patient gets into the booking of another', async () => {
  const { app, screen, made, become, submit } = await confirm('顺利', 'paidThere')
  screen.cards.pick(screen.cards.choices[1])
  screen.birthCertificateNo = 'T1'
  await become(1)
  expect(screen.patient.OFTEN_NAME).toBe('李桂兰')
  expect([screen.cards.number, screen.birthCertificateNo]).toEqual(['0010031905', ''])
  await submit()
  expect(made()[0]).toMatchObject({ PATIENT_NAME: '李桂兰', CARD_NO: '0010031905', amount: 7.5 })
  expect(app.router.name).toBe('appointment_result')

  // Changed behind the page, which still names the other one.
  const other = await confirm('顺利', 'paidThere')
  const [, { USER_VS_ID }] = accounts.value[0].patients
  const patient = accounts.value[0].patients.find((one) => one.USER_VS_ID === USER_VS_ID)!
  other.app.get('CustomPatientService').makeCurrent(patientRow(patient, '2101'), 'chosen')
  await other.submit()
  expect(other.made()).toEqual([])
  expect(other.screen.patient.OFTEN_NAME).toBe('李桂兰')
})

it('the total follows the card, back and forth, and the case-book joins what is paid', async () => {
  const { screen, made, submit } = await confirm()
  const { cards, fees } = screen
  const [visit, electronic] = cards.choices
  const seen = [visit, electronic, electronic, visit, electronic].map((card) => {
    cards.pick(card)
    return [fees.total, fees.name, fees.lines.length]
  })
  const [plain, charged] = [
    ['15.00', '挂号费用：', 0],
    ['20.00', '支付费用：', 2],
  ]
  expect(seen).toEqual([plain, charged, charged, plain, charged])
  cards.number = '0010026718'
  expect(fees.total).toBe('15.00')
  expect(cards.chosen.PATIENT_ID).toBe(visit.PATIENT_ID)
  cards.pick(electronic)
  fees.hasCasebook = true
  expect([fees.total, fees.due]).toEqual(['20.00', '22.00'])
  await submit()
  expect(made()[0]).toMatchObject({ amount: 22, CARD_NO: electronic.CARD_NO })
})

it('nothing is sent before all is known that a booking depends on', async () => {
  const app = await startAtHospital()
  const booking = await chooseDay(app, await doctorOfCase(app, '顺利'))
  const before = bookings.value.length
  setFault('confirmAppointRegistPageActionC', 'fail')
  const screen = await app.go<BookingConfirmation>('appoint_confirm', { ...booking })
  await app.pass(600)
  expect(screen.state).toBe('failed')
  void screen.submit()
  await app.pass()
  expect(bookings.value).toHaveLength(before)
  setFault('confirmAppointRegistPageActionC', null)
  screen.load()
  await app.pass()
  expect(screen.state).toBe('ready')
})

describe('a refusal', () => {
  const toast = (content: string) => ({ content, state: 'appoint_confirm' })
  it.each<[words: string, when: When, expected: { content?: string; state?: string; title?: string }]>([
    ['号源已被他人约走', 'paidNow', toast('您选择的号源刚刚被约完，请选择其他时间')],
    [
      '12320账户未通过',
      'paidThere',
      { content: '未通过校验，请输入正确的12320账户信息', state: 'binding12320' },
    ],
    ['需要绑定12320', 'paidNow', { content: '请绑定12320账户', state: 'binding12320' }],
    ['需要修改', 'paidNow', { state: 'comm_patient_detail' }],
    ['挂号需完善就诊者', 'today', { content: '请先完善就诊者信息', state: 'comm_patient_detail' }],
    ['正在审核', 'today', { content: '您的实名认证正在审核中，请稍后再试', state: 'regist_confirm' }],
    ['没有反馈入口', 'paidNow', { title: '账号操作异常' }],
    ['预约须知', 'today', { title: '温馨提示' }],
    ['年龄不符', 'today', { title: '提示' }],
    ['年龄不符', 'paidNow', { title: '温馨提示' }],
  ])('%s (%s) is explained, and leads to where it can be mended', async (words, when, expected) => {
    const { app, made, submit, toast, popup } = await confirm(words, when)
    await submit()
    expect(made()).toEqual([])
    const shown = { content: toast(), state: app.router.name, title: popup()?.spec.title }
    expect(shown).toMatchObject(expected)
  })

  it('for incomplete data asks, where a payment would follow', async () => {
    const { app, screen, submit, answer, popup } = await confirm('完善资料')
    await submit()
    expect(screen.isLocked).toBe(false)
    expect(popup().spec.buttons.map(({ text }) => text)).toEqual(['以后再说', '立即前往'])
    await answer(false)
    expect(app.router.name).toBe('appoint_confirm')
    await submit()
    await answer(true)
    expect(app.router.name).toBe('comm_patient_detail')
  })
})

it('who has no card says what is needed for one, and the booking goes on by itself', async () => {
  const app = await startAtHospital('2201', 1)
  const before = bookings.value.length
  const booking = await chooseDay(app, await doctorAt(app, '220101', 1))
  const screen = await app.go<BookingConfirmation>('appoint_confirm', { ...booking })
  await app.pass()
  expect(screen.cards.choices.map(({ CARD_SHOW }) => CARD_SHOW)).toEqual(['申请新卡'])
  screen.cards.pick(screen.cards.choices[0])
  screen.askForNewCard()
  await app.pass()

  const form = app.router.shown!.scope as AppointmentCreateCardController
  const complaintAbout = (address: string, password: string) => {
    Object.assign(form, { address, password })
    form.submit()
    return app.get('Overlays').toast?.content
  }
  expect([
    complaintAbout('杭州云麓路1号', '123456'),
    complaintAbout('12345678', '123456'),
    complaintAbout('浙江省杭州市云麓路1号', '12345'),
    complaintAbout('浙江省杭州市云麓路1号', '12345a'),
  ]).toEqual(['输入的地址太短！', '地址不能全为数字！', '请输入6位数字！', '请输入正确的密码！'])
  Object.assign(form, { password: '123456' })
  form.submit()
  await app.pass()
  await app.pass()
  expect(bookings.value.slice(before)).toMatchObject([
    { PATIENT_NAME: '李桂兰', CARD_NO: expect.any(String) },
  ])
  expect(app.router.name).toBe('payOrder')
})

it('a card that is made with the booking is not to be proved: the number is paid as its schedule says', async () => {
  const { app, screen, made } = await confirm()
  vi.spyOn(app.get('HospitalService'), 'getParamValueByName').mockImplementation((_, __, onReply) =>
    onReply({ success: true, data: { isVerifyMedicalCard: '1', APPOINT_PAY_WAY: '1' } as never }),
  )
  vi.spyOn(screen.options.service, 'queryClientinfo').mockImplementation((_, onCards) =>
    onCards({ REMOTE_BUILD_CARD: 'true' }),
  )
  void screen.load()
  await app.pass()
  const service = screen.options.service as AppointConfirmService
  const [paid, unpaid] = [
    vi.spyOn(service, 'confirmAppointPay').mockImplementation(() => {}),
    vi.spyOn(service, 'confirmAppointNopay').mockImplementation(() => {}),
  ]
  screen.cards.pick(screen.cards.choices[0])
  expect(screen.actionText).toBe('确认预约 ¥20.00')
  void screen.submit()
  await app.pass()
  expect([paid.mock.calls.length, unpaid.mock.calls.length, made()]).toEqual([1, 0, []])
  expect(paid.mock.calls[0][0]).toMatchObject({ IS_CREATE_CARD: 1, postdata: { CARD_NO: '' } })
})

it('a card that the hospital has to check leads back to the booking', async () => {
  const { app, screen, state } = await confirm()
  for (const open of [
    () => screen.toAddNewCard(),
    // By way of the patient's cards.
    () => (screen.selectCard(), app.pass().then(() => shownAs<PatientCardSelectController>(app).addCard())),
  ]) {
    await open()
    await app.pass()
    expect(app.router.name).toBe('patient_card_add')
    app.router.opened('patient_card_add').onBackFromList!()
    await app.pass()
    expect(app.router.name).toBe(state)
  }
})
const shownAs = <S>(app: Awaited<ReturnType<typeof startAtHospital>>) => app.router.shown!.scope as S

describe('a department that registers only who is at the hospital', () => {
  // 2000 m to the north of it are 0.0179663 degrees.
  it.each<[string, number | null, string | undefined]>([
    ['just inside', 43.8012 + 0.017966, undefined],
    ['just outside', 43.8012 + 0.017967, '您不在医院附近，骨科当日号仅限到院患者挂号。'],
    [
      'somewhere unknown',
      null,
      '该科室挂号需要获取您的当前位置，请先在系统设置中打开当前应用获取定位的权限!',
    ],
  ])('%s', async (_, latitude, refusal) => {
    const app = await startAtHospital('2501')
    const sent = vi.spyOn(app.get('RegistConfirmService'), 'confirmRegist')
    vi.spyOn(app.get('AppointmentAutoSignService'), 'getlocation').mockImplementation((onPosition, onFail) =>
      latitude ? onPosition(87.6135, latitude) : onFail?.(),
    )
    const booking = await chooseDay(app, await doctorAt(app, '250108', 0), 'today')
    const screen = await app.go<BookingConfirmation>('regist_confirm', { ...booking })
    await app.pass()
    screen.cards.pick(screen.cards.choices[0])
    void screen.submit()
    await app.pass()
    expect(app.get('Overlays').popup?.spec.content).toBe(refusal)
    expect(sent).toHaveBeenCalledTimes(refusal ? 0 : 1)
  })
})

it.each([
  ['leaves', 43.8012],
  ['leaves', 44],
  ['becomes another patient', 43.8012],
])(
  'who %s before the position is known registers nothing, and hears nothing of it (%d)',
  async (what, latitude) => {
    const app = await startAtHospital('2501')
    const sent = vi.spyOn(app.get('RegistConfirmService'), 'confirmRegist')
    let locate = () => {}
    vi.spyOn(app.get('AppointmentAutoSignService'), 'getlocation').mockImplementation(
      (onPosition) => (locate = () => onPosition(87.6135, latitude)),
    )
    const booking = await chooseDay(app, await doctorAt(app, '250108', 0), 'today')
    const screen = await app.go<BookingConfirmation>('regist_confirm', { ...booking })
    await app.pass()
    screen.cards.pick(screen.cards.choices[0])
    void screen.submit()
    await app.pass()
    await app.go('custom_patient')
    if (what !== 'leaves') {
      app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2501'), 'chosen')
      app.router.returnTo('regist_confirm')
      await app.pass()
      screen.cards.pick(screen.cards.choices[0])
    }
    locate()
    await app.pass()
    expect(sent).not.toHaveBeenCalled()
    expect(app.get('Overlays').popup).toBeNull()
  },
)

it('a slot that was found for the patient is confirmed at its own hospital', async () => {
  const app = await startAtHospital()
  const { doctorInfo, selSchedule, CLINIC_DETAIL } = await chooseDay(app, await doctorOfCase(app, '顺利'))
  const [slot] = CLINIC_DETAIL.rows!
  const { DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME } = doctorInfo
  const { HIS_SCHEDULE_ID, CLINIC_DATE } = selSchedule
  const found = {
    ...{ DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME, HIS_SCHEDULE_ID, ...slot },
    ...{ REG_DATE: CLINIC_DATE, AMOUNT: '15', APPOINT_PAY_WAY: '1' },
  }
  const storage = app.get('CacheServiceBus').getStorageCache()
  storage.set('hospitalInfo', { ...app.get('Current').hospital, id: '2201' })
  const before = bookings.value.length
  const screen = await app.go<BookingConfirmation>('appoint_confirm', {
    found: { HOSPITAL_ID: '2101', BUSSINESS_TYPE: '0', RUSH_ID: 'r1', historyRoute: -1, POST_DATA: found },
  })
  for (let step = 0; step < 5; step++) await app.pass(600)
  expect(app.get('Current').hospital.id).toBe('2101')
  expect(screen.state).toBe('ready')
  void screen.submit()
  await app.pass()
  expect(bookings.value.slice(before)).toMatchObject([
    { HOSPITAL_ID: '2101', DOCTOR_CODE, date: CLINIC_DATE },
  ])
})

it('a guest whom the gate has let pass logs in first, and is asked only once', async () => {
  const app = await startAtHospital()
  const booking = await chooseDay(app, await doctorOfCase(app, '顺利'))
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set('noLoginAndPatient', '1')
  memory.set('isLogin', false)
  await app.go('appoint_confirm', { ...booking })
  await app.pass()
  expect(app.router.name).toBe('login')
  app.router.back()
  await app.pass()
  expect(app.router.name).toBe('appoint_confirm')
  expect((app.router.shown!.scope as BookingConfirmation).state).toBe('guest')
})

describe('a number that was found for the patient', () => {
  /** As the notice brings it: of another doctor than the one whose number is being booked. */
  async function find(app: Awaited<ReturnType<typeof startAtHospital>>) {
    const { doctorInfo, selSchedule, CLINIC_DETAIL } = await chooseDay(
      app,
      await doctorOfCase(app, '抵扣全部'),
    )
    const { DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME } = doctorInfo
    const POST_DATA = {
      ...{ DEPT_CODE, DEPT_NAME, DOCTOR_CODE, DOCTOR_NAME },
      ...CLINIC_DETAIL.rows![0],
      HIS_SCHEDULE_ID: selSchedule.HIS_SCHEDULE_ID,
      REG_DATE: selSchedule.CLINIC_DATE,
      AMOUNT: '15',
    }
    const detail = { HOSPITAL_ID: '2101', BUSSINESS_TYPE: '0', APPOINT_PAY_WAY: '1', POST_DATA }
    const follow = async () => {
      app.get('HttpServiceBusService').showRushStatus({ status: 1, detail })
      app.get('Overlays').closePopup(true)
      await app.pass()
      await app.pass()
    }
    return { POST_DATA, follow }
  }
  const shown = (app: Awaited<ReturnType<typeof startAtHospital>>) =>
    app.router.shown!.scope as BookingConfirmation

  it('takes nothing over from the booking before it', async () => {
    const { app, screen } = await confirm()
    screen.opened.RECORD = { HOSPITAL_ID: '2101', REG_ID: 'before' }
    screen.opened.CLINIC_SOURCE = { HID: 'before' }
    const { POST_DATA, follow } = await find(app)
    await follow()
    const { state, slot, dept, booking } = shown(app)
    expect([state, slot.HID, booking.doctorInfo.DOCTOR_NAME]).toEqual([
      'ready',
      POST_DATA.HID,
      POST_DATA.DOCTOR_NAME,
    ])
    expect(dept.DEPT_CODE).toBe(POST_DATA.DEPT_CODE)
  })

  it.each([true, false])('waits on the payment page until the patient wants to leave: %s', async (leaves) => {
    const { app, submit, answer } = await confirm()
    const { POST_DATA, follow } = await find(app)
    await submit()
    expect(app.router.name).toBe('payOrder')
    await follow()
    expect(app.router.name).toBe('payOrder')
    await answer(leaves)
    await app.pass()
    if (leaves) {
      expect(shown(app).booking.doctorInfo.DOCTOR_NAME).toBe(POST_DATA.DOCTOR_NAME)
      expect(app.router.entries.map(({ state }) => state.name)).not.toContain('payOrder')
    } else {
      expect(app.router.name).toBe('payOrder')
      // Leaving later is no wish for that number any more.
      app.router.back()
      await app.pass()
      await answer(true)
      await app.pass()
      expect(app.router.name).not.toBe('appoint_confirm')
    }
  })
})
