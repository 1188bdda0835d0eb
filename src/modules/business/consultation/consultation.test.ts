import { setFault } from '@demo/core/operations'
import { accounts } from '@demo/world/accounts'
import { type Consultation, consultations } from '@demo/world/consultations'
import { payOrder } from '@demo/world/orders'
import { patientRow } from '@demo/world/patients'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { HttpServiceBus } from '@/app/HttpServiceBus'
import { arrowOf } from '@/common/navigation'
import type { Scope } from '@/screen_framework/scope'
import { startAtHospital } from '../appointment/testing'
import '../hospital/HospitalSwitchService'
import type { CustomPatientController } from '../center/CustomPatientController'
import type { AddInformationController } from './AddInformationController'
import type { ConsultationOrderController } from './ConsultationOrderController'
import type { ConsultationSatisfactionController } from './ConsultationSatisfactionController'
import type { ConsultOrderDetailController } from './ConsultOrderDetailController'
import type { ConsultPayController } from './ConsultPayController'
import { ORDER } from './order_states'
import type { WaitChattingController } from './WaitChattingController'

let app: Awaited<ReturnType<typeof startAtHospital>>
/** Paths of the consultation server, as they were asked for. */
let asked: string[]
const count = (path: string) => asked.filter((one) => one === path).length
const toast = () => app.get('Overlays').toast?.content
const popup = () => app.get('Overlays').popup
async function answer(isOk: boolean) {
  popup()!.close(isOk)
  await app.pass()
  await app.pass()
}

beforeEach(async () => {
  app = await startAtHospital('2101')
  asked = []
  const send = globalThis.fetch
  globalThis.fetch = (input, init) => {
    asked.push(/hv_sufferers_circle\/pay_consult\/([^?]*)/.exec(String(input))?.[1] ?? '')
    return send(input, init)
  }
})
afterEach(() => vi.restoreAllMocks())

const PICTURE = { address: 'data:image/jpeg;base64,/9j/', src: '' }
const ILLNESS = {
  name: '湿疹',
  description: '手臂起红疹三天，很痒，晚上更明显，没有发烧',
  history: '',
}
const consultParam = {
  hospitalId: '2101',
  deptCode: '210101',
  doctorCode: '2101011',
  consultType: 1 as const,
  isRegular: true,
  beforeConsultAmount: 30,
  afterConsultAmount: 20,
}
const openForm = (more = {}) =>
  app.go<AddInformationController>('add_information', {
    consultParam: { ...consultParam, ...more },
    patientId: '',
  })

describe('the form of an illness', () => {
  it.each([
    ['请填写疾病名称', { name: ' ' }, true],
    ['请填写病情描述（至少20个字）', { description: '头疼头疼头疼头疼头疼头疼头疼头疼头疼头' }, true],
    ['不能输入“↑”，请改用文字', { history: '血压↑' }, true],
    ['请选择同意在线咨询条款！', {}, false],
  ])('says "%s" and sends nothing', async (complaint, wrong, isAgree) => {
    const form = await openForm()
    Object.assign(form, { illness: { ...ILLNESS, ...wrong }, isAgree })
    await form.submit()
    expect([toast(), count('order/write')]).toEqual([complaint, 0])
  })

  it('keeps its words while another hospital is looked at, and loses them with their patient', async () => {
    const form = await openForm()
    form.illness = { ...ILLNESS }
    app.get('HospitalSwitchService').openIn('2201', () => {})
    await app.pass()
    await app.pass()
    expect([app.get('Current').hospital.id, form.illness]).toEqual(['2201', ILLNESS])
    app.get('CustomPatientService').makeCurrent(patientRow(accounts.value[0].patients[1], '2101'), 'chosen')
    expect(form.illness.name).toBe('')
    expect(app.get('Current').card.PATIENT_ID).toBeTruthy()
    form.switchPatient()
    await app.pass()
    const { onChosen } = app.router.shown!.record as { onChosen: () => void }
    onChosen()
    await app.pass()
    expect(form.opened.patientId).toBe('')
  })

  it('orders once however often it is tapped, after all its pictures, and is gone then', async () => {
    const form = await openForm()
    form.illness = { ...ILLNESS }
    form.pictures.pictures = [PICTURE, PICTURE, PICTURE]
    for (let tap = 0; tap < 3; tap++) void form.submit()
    await app.pass()
    await app.pass()
    const sent = asked.filter((path) => /upload|write/.test(path))
    expect(sent).toEqual([...Array<string>(3).fill('order/image/upload'), 'order/write'])
    expect(app.router.name).toBe('consult_pay')
    expect(app.router.entries.map(({ state }) => state.name)).not.toContain('add_information')
    expect(consultations.value[0]).toMatchObject({ name: '湿疹', amount: 20, state: ORDER.UNPAID })
    expect(consultations.value[0].pictures).toHaveLength(3)
  })

  it.each([
    ['a picture is refused', () => setFault('pay_consult/order/image/upload', 'refuse')],
    ['the patient leaves meanwhile', () => void app.router.back()],
  ])('orders nothing when %s', async (_, disturb) => {
    await app.go('price')
    const form = await openForm()
    form.illness = { ...ILLNESS }
    form.pictures.pictures = [PICTURE, PICTURE]
    void form.submit()
    disturb()
    await app.pass()
    await app.pass()
    expect([count('order/write'), form.sending.isBusy]).toEqual([0, false])
  })

  it('never orders at the price and under the number of another patient', async () => {
    const form = await openForm()
    const { USER_VS_ID } = app.get('Current').patient
    form.opened.USER_VS_ID = USER_VS_ID
    const [, mother] = accounts.value[0].patients
    app.get('CustomPatientService').makeCurrent(patientRow(mother, '2101'), 'chosen')
    form.illness = { ...ILLNESS }
    await form.submit()
    expect([form.isForAnother, count('order/write')]).toEqual([true, 0])
  })

  it.each([
    ['pays more', {}, '陈一诺 · 30.00元', 30],
    ['pays what was free', { afterConsultAmount: 0 }, '陈一诺 · 30.00元', 30],
    ['pays the same where known patients have no price', { afterConsultAmount: '' }, undefined, 30],
    ['is not taken', { isForKnown: true }, undefined, null],
  ])('a stranger who takes the place of a known patient %s', async (_, more, told, amount) => {
    const form = await openForm(more)
    form.illness = { ...ILLNESS }
    form.switchPatient()
    await answer(true)
    expect([app.router.name, form.illness]).toEqual(['add_information', ILLNESS])
    form.switchPatient()
    await answer(false)
    const list = app.router.shown!.scope as CustomPatientController
    list.choosePatient(list.allPatients.find(({ OFTEN_NAME }) => OFTEN_NAME === '陈一诺')!)
    await app.pass()
    expect(popup()?.spec.about).toBe(told)
    if (told) await answer(true)
    if (amount === null) expect(popup()?.spec.content).toBe('医生仅对复诊患者提供咨询服务。')
    else expect([form.isForAnother, form.illness.name, form.payAmount]).toEqual([false, '', amount])
    expect(app.router.name).toBe(amount === null ? 'custom_patient' : 'add_information')
  })

  it('asks nothing of a known patient whom the doctor sees for free', async () => {
    const offer = { doctorCode: '2101013', beforeConsultAmount: 40, afterConsultAmount: 0 }
    const form = await openForm(offer)
    form.illness = { ...ILLNESS }
    await form.submit()
    expect([app.router.name, consultations.value[0].amount]).toEqual(['wait_chatting', 0])
  })

  it('is not left while nobody knows whether there is an order', async () => {
    await app.go('price')
    const form = await openForm()
    form.illness = { ...ILLNESS }
    vi.spyOn(app.get('AddInformationService'), 'submit').mockReturnValue(new Promise(() => {}))
    void form.submit()
    await app.pass()
    app.router.back()
    await app.pass()
    expect(app.router.name).toBe('add_information')
  })

  it('leads to the orders when the answer is lost, and keeps the text for this patient alone', async () => {
    setFault('pay_consult/order/write', 'lose')
    const form = await openForm()
    form.illness = { ...ILLNESS }
    void form.submit()
    await app.pass()
    await app.pass(500)
    expect([app.router.name, count('order/write')]).toEqual(['consultation_order', 1])
    expect(consultations.value[0].name).toBe('湿疹')

    expect((await openForm()).illness).toEqual(ILLNESS)
    expect(JSON.stringify(localStorage)).not.toContain('湿疹')
  })

  it('keeps its words when a notification leads away, until the patient gives them up or has ordered', async () => {
    await app.go('price')
    const form = await openForm()
    form.illness = { ...ILLNESS }
    await app.go('messagecenter')
    const again = await openForm()
    expect(again.illness).toEqual(ILLNESS)
    arrowOf(app.router.shown)?.()
    await answer(false)
    expect((await openForm()).illness.name).toBe('')

    const last = await openForm()
    last.illness = { ...ILLNESS }
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
    document.dispatchEvent(new Event('visibilitychange'))
    expect(JSON.stringify(localStorage)).toContain('湿疹')
    await last.submit()
    await app.pass()
    expect([app.router.name, JSON.stringify(localStorage).includes('湿疹')]).toEqual(['consult_pay', false])
  })

  it('is begun anew for another doctor', async () => {
    const form = await openForm()
    form.illness = { ...ILLNESS }
    form.readContract()
    await app.pass()
    expect((await openForm({ doctorCode: '2101012' })).illness.name).toBe('')
  })

  it.each([
    [undefined, false],
    [1, true],
  ])('lets other doctors answer only where that was asked: %s', async (isOpenShare, isShared) => {
    const submit = vi.spyOn(app.get('AddInformationService'), 'submit')
    const form = await openForm({ isOpenShare })
    form.illness = { ...ILLNESS }
    await form.submit()
    expect(submit.mock.calls[0][0].isShared).toBe(isShared)
  })

  it('asks before the way back takes what was written', async () => {
    await app.go('price')
    await openForm()
    arrowOf(app.router.shown)?.()
    await app.pass()
    expect(app.router.name).toBe('price')

    const again = await openForm()
    again.illness = { ...ILLNESS }
    arrowOf(app.router.shown)?.()
    await answer(true)
    expect(app.router.name).toBe('add_information')
    arrowOf(app.router.shown)?.()
    await answer(false)
    expect(app.router.name).toBe('price')
  })

  it('does not ask whether to give up what is being ordered', async () => {
    const form = await openForm()
    form.illness = { ...ILLNESS }
    setFault('pay_consult/order/write', 'hang')
    void form.submit()
    await app.pass()
    arrowOf(app.router.shown)?.()
    expect([popup(), app.get('Overlays').toast?.content]).toEqual([null, '正在提交，请稍候'])
  })

  it('is restored after a look at the terms, and never for anybody else', async () => {
    const form = await openForm()
    form.illness = { ...ILLNESS }
    form.readContract()
    await app.pass()
    expect(JSON.stringify(localStorage)).toContain('湿疹')
    app.router.back()
    await app.pass()
    expect([form.illness, JSON.stringify(localStorage).includes('湿疹')]).toEqual([ILLNESS, false])

    form.readContract()
    await app.pass()
    const [, mother] = accounts.value[0].patients
    app.get('CustomPatientService').makeCurrent(patientRow(mother, '2101'), 'chosen')
    expect(form.illness.name).toBe('')
    expect((await openForm()).illness.name).toBe('')
    expect(JSON.stringify(localStorage)).not.toContain('湿疹')
  })

  it('leaves nothing on the device at log-off', async () => {
    const form = await openForm()
    form.illness = { ...ILLNESS }
    form.readContract()
    await app.pass()
    app.get('LoginService').logoff()
    await app.pass()
    expect(JSON.stringify(localStorage)).not.toContain('湿疹')
  })
})

const orderIn = (state: number, more: Partial<Consultation> = {}) => {
  const one = consultations.value.find((order) => order.state === state)!
  return Object.assign(one, more)
}
const open = <S extends Scope>(screen: string, { id }: Consultation) =>
  app.go<S>(screen, { consultOrderID: id })

describe('the payment', () => {
  it('leads on as soon as the order says that the money has come', async () => {
    const order = orderIn(ORDER.UNPAID)
    const screen = await open<ConsultPayController>('consult_pay', order)
    expect(screen.payTypes?.data?.[0].ITEM_VALUE).toBe(screen.payTypeValue)
    expect(screen.tip).toMatch(/^请您于.+前完成支付，超时订单自动关闭/)
    vi.spyOn(app.get('PaymentService').channels, 'paymentSubmit').mockImplementation(async () => {
      setTimeout(() => payOrder(order.order), 2500)
      return 'paid'
    })
    void screen.pay()
    void screen.pay()
    await app.pass()
    await app.pass(100)
    expect([screen.payIsHandlering, app.router.name]).toEqual([true, 'consult_pay'])
    await app.pass(4000)
    expect([app.router.name, app.get('PaymentService').channels.paymentSubmit]).toEqual([
      'wait_chatting',
      expect.toSatisfy((submit) => vi.mocked(submit).mock.calls.length === 1),
    ])
  })

  it('gives up after 30 looks, and offers no second payment when the order is opened again', async () => {
    const order = orderIn(ORDER.UNPAID)
    const screen = await open<ConsultPayController>('consult_pay', order)
    vi.spyOn(app.get('PaymentService').channels, 'paymentSubmit').mockResolvedValue('paid')
    void screen.pay()
    await app.pass()
    const before = count('order/view')
    await app.pass(32_000)
    expect(app.router.name).toBe('consultation_order')
    expect(count('order/view') - before).toBeLessThanOrEqual(30)
    const again = await open<ConsultPayController>('consult_pay', order)
    expect(again.payIsHandlering).toBe(true)
  })

  it.each([
    ['the server', (order: Consultation) => void (order.payingSince = Date.now())],
    ['the device', ({ order }: Consultation) => app.get('PaymentLedger').end(order, 'paid')],
  ])('offers no payment of what is being paid, though only %s knows', async (_, pay) => {
    const order = orderIn(ORDER.UNPAID)
    pay(order)
    const screen = await open<ConsultPayController>('consult_pay', order)
    expect(screen.payIsHandlering).toBe(true)
  })

  it('waits for money of which nobody can say whether it has come', async () => {
    const screen = await open<ConsultPayController>('consult_pay', orderIn(ORDER.UNPAID))
    vi.spyOn(app.get('PaymentService').channels, 'paymentSubmit').mockImplementation(async ({ begin }) => {
      begin()
      setFault('payHandle', 'refuse')
      return 'asked'
    })
    void screen.pay()
    await app.pass()
    await app.pass()
    expect([screen.payIsHandlering, count('pay/state/revert')]).toEqual([true, 1])
  })

  it.each([
    ['who taps once more', (screen: ConsultPayController) => void screen.pay()],
    ['who leaves', () => arrowOf(app.router.shown)?.()],
  ])('leads on to the paid order, and says nothing else to %s, where the money came late', async (_, act) => {
    const order = orderIn(ORDER.UNPAID)
    const screen = await open<ConsultPayController>('consult_pay', order)
    vi.spyOn(app.get('PaymentService').channels, 'paymentSubmit').mockImplementation(async ({ begin }) => {
      begin()
      return 'asked'
    })
    void screen.pay()
    await app.pass(1000)
    expect([toast(), screen.payIsHandlering]).toEqual(['订单尚未支付，您可以继续支付', false])
    payOrder(order.order)
    act(screen)
    await app.pass()
    await app.pass(2000)
    expect([popup(), app.router.name]).toEqual([null, 'wait_chatting'])
  })

  it('keeps nobody who taps back again while the server does not say whether the money has come', async () => {
    const screen = await open<ConsultPayController>('consult_pay', orderIn(ORDER.UNPAID))
    app.get('PaymentLedger').begin(screen.payment!.order, {
      tradeNo: screen.payment!.order.TRADE_NO!,
      payType: 22,
    })
    vi.spyOn(app.get('PayOrderService'), 'tradeStatus').mockReturnValue(new Promise(() => {}))
    for (const shown of ['consult_pay', 'consultation_order']) {
      arrowOf(app.router.shown)?.()
      await app.pass()
      expect([popup(), app.router.name]).toEqual([null, shown])
    }
    expect(count('pay/state/revert')).toBe(0)
  })

  it('says that the time is over and shows what became of the order', async () => {
    const order = orderIn(ORDER.UNPAID)
    const screen = await open<ConsultPayController>('consult_pay', order)
    order.order.deadline = Date.now()
    void screen.pay()
    await app.pass()
    expect(popup()?.spec.content).toBe('支付已逾期，您的订单失效，请重新发起咨询。')
    await answer(true)
    expect(app.router.name).toBe('wait_chatting')
    expect((app.router.shown!.scope as WaitChattingController).status?.title).toBe('取消成功')
  })

  it.each([
    ['open', 0, 'consult_pay'],
    ['unpaid', 1, 'wait_chatting'],
  ] as const)('gives an order up only when no money is on its way: %s', async (status, sent, shown) => {
    const screen = await open<ConsultPayController>('consult_pay', orderIn(ORDER.UNPAID))
    vi.spyOn(screen.payment!, 'check').mockResolvedValue(status)
    screen.cancel()
    await answer(true)
    await app.pass()
    expect([count('order/cancel'), app.router.name]).toEqual([sent, shown])
  })

  it('takes no answer without an order for one that can be paid', async () => {
    const { http } = app.get('ConsultOrderDetailService') as unknown as { http: HttpServiceBus }
    vi.spyOn(http, 'connect').mockImplementation(({ onSuccess }) =>
      onSuccess?.({ success: true, data: {} } as never),
    )
    const screen = await open<ConsultPayController>('consult_pay', orderIn(ORDER.UNPAID))
    expect([screen.order, screen.payment, screen.record.status.state]).toEqual([null, null, 'failed'])
  })

  it("asks before it is left, and the phone's key may say yes", async () => {
    await open('consult_pay', orderIn(ORDER.UNPAID))
    arrowOf(app.router.shown)?.()
    await answer(true)
    expect(app.router.name).toBe('consult_pay')
    arrowOf(app.router.shown)?.()
    popup()!.close(undefined)
    await app.pass()
    expect(app.router.name).toBe('consultation_order')
  })
})

describe('the waiting page', () => {
  const expired = 'order/overtime/doctor/update'

  it("counts the doctor's time down, reports its end once for its own order and shows the next state", async () => {
    const order = orderIn(ORDER.WAITING, { since: Date.now() + 5000 })
    const screen = await open<WaitChattingController>('wait_chatting', order)
    expect(screen.remainTime).toBe('医生将于0时0分5秒内接诊，超时订单将自动关闭')
    await app.pass(6000)
    expect([count(expired), order.state, screen.status?.title]).toEqual([1, ORDER.EXPIRED, '超时未接诊'])
  })

  it('learns of the yes of the doctor by itself, and says nothing while the server can’t be reached', async () => {
    const order = orderIn(ORDER.WAITING, { since: Date.now() + 3600_000 })
    const screen = await open<WaitChattingController>('wait_chatting', order)
    setFault('pay_consult/order/view', 'fail')
    await app.pass(31_000)
    expect([screen.status?.title, screen.record.status.state, app.get('Overlays').toast]).toEqual([
      '等待接诊',
      'ready',
      null,
    ])
    setFault('pay_consult/order/view', null)
    order.state = ORDER.TAKEN
    await app.pass(31_000)
    expect(screen.status?.title).toBe('医生已接诊')
    const asked = count('order/view')
    await app.pass(60_000)
    expect(count('order/view')).toBe(asked)
  })

  it('starts no clock where the server names no time', async () => {
    // Then nobody knows what is left.
    const order = orderIn(ORDER.WAITING, { since: NaN })
    const screen = await open<WaitChattingController>('wait_chatting', order)
    await app.pass(3000)
    expect([screen.isWaiting, screen.dueTime, count(expired)]).toEqual([true, NaN, 0])
  })

  it('does not report an order again that comes back without time, nor one that was left', async () => {
    setFault(`pay_consult/${expired}`, 'refuse')
    const order = orderIn(ORDER.WAITING, { since: Date.now() + 3000 })
    const screen = await open<WaitChattingController>('wait_chatting', order)
    await app.pass(4000)
    screen.record.load()
    await app.pass(3000)
    expect(count(expired)).toBe(1)

    order.since = Date.now() + 3000
    await open('wait_chatting', order)
    screen.goToOrders()
    await app.pass(10_000)
    expect(count(expired)).toBe(1)
  })

  it.each([
    [ORDER.FINISHED, 'consult_order_detail'],
    [ORDER.UNPAID, 'consult_pay'],
  ])('leads an order in state %i to %s', async (state, screen) => {
    await open('wait_chatting', orderIn(state))
    await app.pass()
    expect(app.router.name).toBe(screen)
  })

  it('tells the monitoring of an unknown state without a word of the illness', async () => {
    const report = vi.spyOn(console, 'error').mockImplementation(() => {})
    await open('wait_chatting', orderIn(ORDER.TAKEN, { state: 77 }))
    const [error] = report.mock.calls[0]
    expect(String(error)).toContain('77')
    expect(String(error)).not.toMatch(/高血压|陈思远|138/)
  })

  it('leads from a call that is over to the evaluation', async () => {
    const order = orderIn(ORDER.TAKEN, { type: 2, remark: '今天 19:00-20:30' })
    const screen = await open<WaitChattingController>('wait_chatting', order)
    expect(screen.status?.notices).toEqual(['医生将于今天 19:00-20:30之间回拨您的电话(0571开头)，请注意接听'])
    screen.act()
    await answer(true)
    expect([app.router.name, order.state]).toEqual(['consult_satisfaction', ORDER.FINISHED])
  })
})

describe('the evaluation', () => {
  it('is of the doctor who served, whoever was chosen', () => {
    const order = {
      ...{ scConsultId: 1, doctorCode: '1', doctorName: '罗子衿' },
      ...{ isShare: 1, shareScDoctorId: 7, shareDoctorCode: '2', shareDoctorName: '程一舟' },
    }
    const evaluation = app.get('ConsultSatisfactionService').evaluationOf(order, [], '')
    expect(evaluation).toMatchObject({ DOCTOR_CODE: '2', DOCTOR_NAME: '程一舟' })
  })

  it('gives five stars to what was not touched, asks why after few stars, and is made once', async () => {
    const order = orderIn(ORDER.FINISHED)
    const screen = await open<ConsultationSatisfactionController>('consult_satisfaction', order)
    await app.pass()
    screen.rating.items[0].SCORE_VALUE = 1
    screen.rating.items[1].SCORE_VALUE = 2
    await screen.submit()
    await answer(true)
    expect([screen.rating.asked, order.evaluation]).toEqual([1, undefined])
    screen.rating.items[0].SCORE_VALUE = 5
    screen.rating.items[1].SCORE_VALUE = ''
    void screen.submit()
    void screen.submit()
    await app.pass()
    await app.pass()
    expect(count('doctor/satisfy/write')).toBe(1)
    expect(order.evaluation).toMatchObject({
      score: 5,
      ITEM_SCORES: [{ SCORE_VALUE: 5 }, { SCORE_VALUE: 5 }],
    })
    expect(app.router.name).toBe('consult_order_detail')

    await open('consult_satisfaction', order)
    await app.pass()
    expect([app.router.name, toast()]).toEqual(['consult_order_detail', '您已评价'])
  })

  it('is not asked for again when the answer to it is lost', async () => {
    const order = orderIn(ORDER.FINISHED)
    const screen = await open<ConsultationSatisfactionController>('consult_satisfaction', order)
    await app.pass()
    setFault('pay_consult/doctor/satisfy/write', 'lose')
    void screen.submit()
    await app.pass()
    await app.pass(500)
    expect([app.router.name, count('doctor/satisfy/write')]).toEqual(['consult_order_detail', 1])
  })

  it('is not sent again before the order could be asked what became of it', async () => {
    const order = orderIn(ORDER.FINISHED)
    const screen = await open<ConsultationSatisfactionController>('consult_satisfaction', order)
    await app.pass()
    setFault('pay_consult/doctor/satisfy/write', 'lose')
    setFault('pay_consult/order/view', 'fail')
    void screen.submit()
    await app.pass(10_000)
    expect(app.router.name).toBe('consult_satisfaction')
    setFault('pay_consult/order/view', null)
    void screen.submit()
    await app.pass(10_000)
    expect([app.router.name, count('doctor/satisfy/write')]).toEqual(['consult_order_detail', 1])
  })
})

it('an illness that comes after the log-off is shown to nobody', async () => {
  const ask = vi.spyOn(app.get('ConsultOrderDetailService'), 'getOrderDetail').mockImplementation(() => {})
  const screen = await open<ConsultOrderDetailController>('consult_order_detail', orderIn(ORDER.FINISHED))
  expect(screen.isOwn()).toBe(true)
  app.get('LoginService').logoff()
  const [[id, onReply]] = ask.mock.calls
  onReply({ success: true, data: { scConsultId: id!, diseaseName: '湿疹' } })
  expect([screen.isOwn(), screen.order]).toEqual([false, null])
})

it('an order without its number is left out', async () => {
  const list = await app.go<ConsultationOrderController>('consultation_order')
  const { http } = app.get('ConsultationOrderService') as unknown as { http: HttpServiceBus }
  vi.spyOn(http, 'connect').mockImplementation(({ onSuccess }) =>
    onSuccess?.({ success: true, data: { orderList: [{}, null, { scConsultId: 7 }] } } as never),
  )
  list.orders.load()
  expect(list.orders.rows).toEqual([{ scConsultId: 7 }])
})

it('the orders of the patient before are gone with the patient', async () => {
  const list = await app.go<ConsultationOrderController>('consultation_order')
  list.orders.load()
  await app.pass()
  expect(list.orders.rows.length).toBeGreaterThan(10)
  const [, mother] = accounts.value[0].patients
  app.get('CustomPatientService').makeCurrent(patientRow(mother, '2101'), 'chosen')
  expect(list.orders.rows).toEqual([])
  await app.pass()
  expect(list.orders.rows).toEqual([])
})
