import { accounts } from '@demo/world/accounts'
import { patientRow } from '@demo/world/patients'
import { openOrder, payOrder } from '@demo/world/orders'
import { setFault } from '@demo/core/operations'
import { createApp } from 'vue'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import ScreenState from '@/common/ScreenState.vue'
import type { StateName } from '@/screen_framework/states'
import type { DepositList } from '../my_wallet/perpaid/DepositList'
import type { OrderKind } from './order_kinds'
import type { PayOrderController } from './PayOrderController'
import { convertPayType, forServer, payImage, type PayOrder } from './pay_order'

const NOBODYS = { patient: {}, hospitalID: '2101', about: '' }
let app: ReturnType<typeof startTestApp>
const toast = () => app.get('Overlays').toast?.content
const popup = () => app.get('Overlays').popup
const record = () => app.router.shown?.record

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[0].record })
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.IS_LOGIN, true)
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, {})
  app.get('CustomPatientService').renew()
  await app.pass()
  // The doctor and the form that lead to an order.
  await app.go('set_up')
  await app.go('clinicStopNotice')
})
afterEach(() => vi.unstubAllGlobals())

async function open(payData: Partial<PayOrder>, { amount = 50, hospital = '2101' } = {}) {
  const order = openOrder({
    HOSPITAL_ID: hospital,
    USER_ID: accounts.value[0].record.USER_ID,
    amount,
    title: '',
    detail: '',
  })
  const { TRADE_NO } = order
  const screen = await app.go<PayOrderController>('payOrder', {
    payData: {
      kind: 'bill',
      about: '',
      patient: app.get('Current').patient,
      hospitalID: hospital,
      TRADE_NO,
      AMOUNT: amount.toFixed(2),
      ...payData,
    },
  })
  await app.pass()
  return { order, screen }
}
const pay = async (screen: PayOrderController, code: string) => {
  screen.choose(code)
  screen.submit()
  await app.pass()
}

it.each([
  ['registration', { flag: 1 }],
  ['conversion', { flag: 2 }],
  ['standingRegistration', { flag: 4 }],
  ['surcharge', { flag: '3' }],
  ['grab', { flag: 3, PRE_PAY_MARK: '1' }],
  ['vip', { flag: 3, PRE_PAY_MARK: 9, IS_VIP_APPOINT: 1 }],
  ['healthCardTopUp', { flag: undefined, VUMO_HOSPITAL: 100000 }],
] as const)('servers know a %s by %j, and get their record back', (kind, marks) => {
  const flag = kind === 'surcharge' ? '3' : undefined
  const sent = forServer({ ...NOBODYS, kind, flag, record: { PAY_STATUS: '0', TYPE: null } })
  expect(sent).toEqual({ hospitalID: '2101', PAY_STATUS: '0', TYPE: null, ...marks })
})

describe('the pay types', () => {
  const codes = ({ offer }: PayOrderController) => offer.data?.payTypes.map(({ ITEM_VALUE }) => ITEM_VALUE)

  it.each<[string, Partial<PayOrder>, string, string[], string, number]>([
    ['the usual ones', {}, '2101', ['49', '27', '3', '21'], '49', 2],
    ['without the card that is topped up', { kind: 'cardTopUp' }, '2101', ['49', '27', '21'], '49', 2],
    ['only the benefit that pays', { isShow: '1' }, '2101', ['6'], '6', 1],
    [
      'none chosen beside enough small change',
      { kind: 'appointment' },
      '2201',
      ['49', '27', '3', '21'],
      '',
      2,
    ],
    ['all of few', {}, '2401', ['49'], '49', 1],
  ])('%s', async (_, order, hospital, expected, chosen, shown) => {
    const { screen } = await open(order, { hospital })
    expect(codes(screen)).toEqual(expected)
    expect(screen.code).toBe(chosen)
    expect(screen.payTypes).toHaveLength(shown)
  })

  it('that can’t be read are asked for once more', async () => {
    const http = app.get('HttpServiceBus')
    const { connect } = http
    vi.spyOn(http, 'connect').mockImplementation((options) => {
      if (options.params?.op !== 'getPaymentMethod') return connect.call(http, options)
      options.onSuccess?.({ success: true, data: { payStyle: '[{"ITEM_VALUE":' } })
    })
    const { screen } = await open({})
    expect(screen.offer.status).toMatchObject({ state: 'failed', retry: expect.any(Function) })
  })

  it('that the app does not know are left out, and top-ups name the platform of the card that pays', () => {
    const unknown = [9, 13, 14, 17, 18, 20, 23, 29, 37, 41, 42, 43, 44, 46, 47, 55]
    expect(unknown.map((code) => payImage(code))).toEqual(unknown.map(() => '0'))
    const types = [
      { ITEM_VALUE: '25', ITEM_NAME: '', HEALTH_CARD_PLATFORM_ID: '8', IMAGE: 'healthCard' },
    ] as const
    expect(convertPayType({ ...NOBODYS, kind: 'cardTopUp' }, [...types], '25')).toBe('25-8')
    expect(convertPayType({ ...NOBODYS, kind: 'appointment' }, [...types], '25')).toBe('25')
  })
})

describe('money from the patient’s card', () => {
  it('moves only with the code that the order’s hospital asks for', async () => {
    setFault('queryHospitalParam', 'fail')
    const { order, screen } = await open({ kind: 'appointment' }, { hospital: '2201' })
    const payFromCard = async () => {
      screen.choose('3')
      screen.submit()
      popup()?.close(true)
      await app.pass(1000)
    }
    await payFromCard()
    expect([order.status, screen.payment.wasBegun]).toEqual(['open', false])

    setFault('queryHospitalParam', null)
    await payFromCard()
    expect([order.status, toast(), screen.needsCode]).toEqual(['open', '验证码不能为空！', true])
    screen.msgCode.msgCode = '123456'
    await payFromCard()
    expect(order.status).toBe('paid')
  })

  it('does not move by itself where the first pay type starts at once', async () => {
    const { order, screen } = await open({ kind: 'appointment', isShow: '1' }, { hospital: '2203' })
    expect([order.status, screen.isSkipping]).toEqual(['open', false])
  })
})

describe('the time to pay', () => {
  const waiting = {
    kind: 'appointment' as const,
    APPOINT_SUCCESS_PAY: 1,
    REMAIN_SECONDS: 65,
    ROUTER: 'appointment_result',
  }

  it('goes on elsewhere, and its end cancels the order', async () => {
    const { order, screen } = await open(waiting)
    expect(screen.timeLeft.text).toBe('1:05')
    await app.go('changeLanguage')
    await app.pass(30_000)
    app.router.back()
    await app.pass(1000)
    expect(screen.timeLeft.left).toBeLessThan(36)
    await app.pass(40_000)
    expect([order.status, app.router.name]).toEqual(['cancelled', 'appointment_regist_detil'])
  })

  it('does not cancel what another phone has paid, nor what may be paid', async () => {
    const paid = await open(waiting)
    payOrder(paid.order)
    await app.pass(66_000)
    expect([paid.screen.payment.end, app.router.name]).toEqual(['paid', 'appointment_result'])
    setFault('payHandle', 'refuse')
    const { order } = await open(waiting)
    await app.pass(66_000)
    setFault('payHandle', null)
    expect([order.status, app.router.name]).toEqual(['open', 'appointment_regist_detil'])
  })

  it('does not cancel what is being paid meanwhile', async () => {
    vi.stubGlobal('device', { platform: 'Android' })
    vi.stubGlobal('vumoPay', { payForAndroid: () => {} })
    const { order, screen } = await open(waiting)
    void screen.payment.paySubmit(32)
    await app.pass(90_000)
    expect(order.status).toBe('open')
    payOrder(order)
    void screen.payment.check()
    await app.pass()
    expect([order.status, app.router.name]).toEqual(['paid', 'appointment_result'])
  })
})

describe('afterwards', () => {
  it.each<[Partial<PayOrder>, string, object]>([
    [
      { kind: 'appointment', REG_ID: 'R1', ROUTER: 'appoint_confirm' },
      'appointment_result',
      { ROUTE_STATE: 'payOrder' },
    ],
    [
      { C_REG_ID: 'R1', kind: 'onlineVisit', ROUTER: 'purchase_medince' },
      'purchase_medince',
      { REG_ID: 'R1' },
    ],
    [{ kind: 'grab', ROUTER: 'waiting_for_payment_detail' }, 'rush_clinic_detail', {}],
    [{ kind: 'vip', record: {} }, 'vip_appoint_detail', {}],
    [{ kind: 'bill' }, 'clinicPaid', {}],
    [{ kind: 'deposit' }, 'perpaid_record', { fromPayOrder: true }],
    [{ kind: 'healthCardTopUp' }, 'patient_card_records', { isHealthCard: 1 }],
  ])('who has paid %j is shown %s', async (order, state, expected) => {
    const { screen } = await open(order)
    await pay(screen, '3')
    expect(app.router.name).toBe(state)
    expect(record()).toMatchObject(expected)
  })

  it('a payment that comes while the patient is elsewhere leads nobody away', async () => {
    const { order, screen } = await open({ kind: 'standingRegistration', APPOINT_SUCCESS_PAY: 1 })
    vi.stubGlobal('device', { platform: 'Android' })
    vi.stubGlobal('vumoPay', { payForAndroid: () => {} })
    void screen.payment.paySubmit(32)
    await app.pass()
    await app.go('changeLanguage')
    payOrder(order)
    await screen.payment.check()
    await app.pass()
    expect([screen.payment.end, app.router.name]).toEqual(['paid', 'changeLanguage'])
  })

  it('nobody comes back to an order that is paid, nor to the form that made it', async () => {
    const { screen } = await open({ kind: 'appointment', ROUTER: 'appoint_confirm' })
    await pay(screen, '3')
    app.router.back()
    await app.pass()
    expect([app.router.name, screen.payment.end]).toEqual(['payOrder', 'paid'])
    void screen.back()
    await app.pass()
    expect(app.router.name).toBe('set_up')
  })

  it('an order that is over is not offered again where the history leads forward to it', async () => {
    const { order, screen } = await open({ kind: 'appointment' })
    await pay(screen, '3')
    const again = await app.go<PayOrderController>('payOrder', {
      payData: { ...NOBODYS, kind: 'appointment', TRADE_NO: order.TRADE_NO },
    })
    expect([again === screen, again.payment.end]).toEqual([false, 'paid'])
  })

  it('a deposit is made twice only on purpose while nobody knows what became of the first', async () => {
    const deposit = { kind: 'deposit' as const }
    const first = await open(deposit)
    app.get('PaymentLedger').begin(first.screen.order, { tradeNo: first.order.TRADE_NO, payType: 49 })
    setFault('payHandle', 'fail')
    await app.go('changeLanguage')
    const { order, screen } = await open(deposit)
    await pay(screen, '3')
    expect([popup()?.spec.content, order.status]).toEqual([
      '之前的一笔充值还在确认中，继续支付可能会重复充值。',
      'open',
    ])
    popup()?.close(true)
    setFault('payHandle', null)
    await app.pass()
    expect(order.status).toBe('paid')
  })

  it('who gives up is asked first, and the booking goes', async () => {
    const { order, screen } = await open({ kind: 'appointment', ROUTER: 'appoint_confirm' })
    void screen.back()
    await app.pass()
    expect([order.status, popup()?.spec.content]).toEqual(['open', '支付订单已创建，是否取消本次交易？'])
    popup()?.close(true)
    await app.pass()
    expect([order.status, app.router.name]).toEqual(['cancelled', 'set_up'])
  })

  it('an order that the server does not let go is left, and can be paid later', async () => {
    setFault('cleanOrderNo', 'refuse')
    const { order, screen } = await open({ kind: 'bill' })
    void screen.back()
    await app.pass()
    popup()?.close(true)
    await app.pass()
    expect(app.router.name).toBe('clinicStopNotice')
    const payData = { ...NOBODYS, kind: 'bill' as const, TRADE_NO: order.TRADE_NO, AMOUNT: '50' }
    const again = await app.go<PayOrderController>('payOrder', { payData })
    await app.pass()
    expect(again.payment.end).toBeNull()
    setFault('cleanOrderNo', null)
  })

  it('nobody is led forward to pay for a booking that was cancelled in its record', async () => {
    const booking = { kind: 'appointment' as const, REG_ID: 'R1', APPOINT_SUCCESS_PAY: 1 }
    const { screen } = await open(booking)
    await app.go('changeLanguage')
    app.get('PaymentLedger').end({ HOSPITAL_ID: '2101', REG_ID: 'R1' }, 'dropped')
    app.router.back()
    await app.pass()
    expect(screen.payment.end).toBe('dropped')
    // The server offers it still.
    expect((await open(booking)).screen.payment.end).toBeNull()
  })

  it('an order that was given up can be paid when the hospital hands out the same number again', async () => {
    const { order, screen } = await open({ kind: 'bill' })
    await screen.payment.drop()
    expect(screen.payment.end).toBe('dropped')
    order.status = 'open'
    await app.go('changeLanguage')
    const again = await open({ kind: 'bill', TRADE_NO: order.TRADE_NO })
    await pay(again.screen, '3')
    expect([order.status, again.screen.payment.end]).toEqual(['paid', 'paid'])
  })

  it('money that has come is told, also where its record cannot be shown, or elsewhere', async () => {
    setFault('getPreFeeDetail', 'fail')
    const { screen } = await open({ kind: 'deposit' })
    await pay(screen, '3')
    await app.pass(1000)
    expect([app.router.name, toast()]).toEqual(['perpaid_record', undefined])
    const page = document.createElement('div')
    createApp(ScreenState, { state: 'failed' }).mount(page)
    expect(page.textContent).toContain('支付成功，记录暂时无法显示')
    setFault('getPreFeeDetail', null)

    const left = await open({ kind: 'deposit', MARK_DESC: '住院预交充值', about: '李桂兰' })
    app.get('PaymentLedger').begin(left.screen.order, { tradeNo: left.order.TRADE_NO, payType: 49 })
    setFault('payHandle', 'fail')
    void left.screen.back()
    await app.pass(1000)
    popup()?.close(true)
    await app.pass()
    expect(left.screen.$destroyed).toBe(true)
    setFault('payHandle', null)
    payOrder(left.order)
    dispatchEvent(new Event('online'))
    await app.pass()
    expect(toast()).toBe('住院预交充值 · 李桂兰 支付成功')
  })

  it('who goes on elsewhere from the page that took the money hears that it came', async () => {
    const { order, screen } = await open({ kind: 'deposit', MARK_DESC: '住院预交充值', about: '李桂兰' })
    await pay(screen, '49')
    expect(app.router.name).toBe('webPay')
    payOrder(order)
    await app.go('changeLanguage')
    await app.pass()
    expect([app.router.name, toast()]).toEqual(['changeLanguage', '住院预交充值 · 李桂兰 支付成功'])
  })

  it('the browser leads nobody back to the form of a booking that is made', async () => {
    await app.go('appoint_confirm')
    const { order } = await open({ kind: 'appointment', ROUTER: 'appoint_confirm' })
    app.router.back()
    await app.pass()
    expect([app.router.name, popup()?.spec.content]).toEqual([
      'payOrder',
      '支付订单已创建，是否取消本次交易？',
    ])
    popup()?.close(true)
    await app.pass()
    expect([order.status, app.router.name]).toEqual(['cancelled', 'clinicStopNotice'])
  })

  it('who leaves a booking that stands keeps it', async () => {
    const { order, screen } = await open({
      kind: 'standingRegistration',
      APPOINT_SUCCESS_PAY: 1,
      REMAIN_SECONDS: 600,
    })
    void screen.back()
    await app.pass()
    expect([order.status, app.router.name]).toEqual(['open', 'clinicStopNotice'])
  })

  it.each(['否', '是', '是, and back once more'])(
    'who goes back while the till is still opening is asked at once: %s',
    async (word) => {
      const { order, screen } = await open({ kind: 'medicine' })
      const send = globalThis.fetch
      let answer = () => {}
      vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
        const reply = await send(...request)
        if (String(request[0]).includes('payHandle')) await new Promise<void>((resolve) => (answer = resolve))
        return reply
      })
      void screen.payment.paySubmit(49)
      await app.pass()
      void screen.back()
      await app.pass()
      expect(popup()?.spec.content).toBe('支付订单已创建，是否取消本次交易？')
      // No till opens under the question.
      if (word === '否') answer()
      await app.pass()
      expect(app.router.name).toBe('payOrder')
      popup()?.close(word !== '否')
      await app.pass()
      if (word.includes('back')) {
        void screen.back()
        await app.pass()
        expect([app.router.name, order.status]).toEqual(['clinicStopNotice', 'open'])
      }
      answer()
      await app.pass()
      expect([app.router.name, order.status]).toEqual(
        word === '否' ? ['webPay', 'open'] : ['clinicStopNotice', 'cancelled'],
      )
    },
  )

  it('who goes back after a payment from the card was sent hears first what came of it', async () => {
    const { order, screen } = await open({ kind: 'bill' })
    setFault('prePayFee', 'hang')
    void screen.payment.paySubmit(3)
    await app.pass()
    void screen.back()
    await app.pass()
    expect(popup()).toBeNull()
    void screen.back()
    await app.pass()
    expect([popup()?.spec.content, order.status]).toEqual([
      expect.stringContaining('支付结果正在确认中'),
      'open',
    ])
    setFault('prePayFee', null)
  })

  it('a server that will not let the order go keeps nobody on the screen', async () => {
    setFault('cancelPayOrder', 'refuse')
    const { screen } = await open({ kind: 'appointment' })
    for (const button of ['是', '确认离开']) {
      void screen.back()
      await app.pass()
      expect(popup()?.spec.buttons[1].text).toBe(button)
      popup()?.close(true)
      await app.pass()
    }
    expect(app.router.name).toBe('set_up')
  })
})

it.each<[Partial<PayOrder>, Partial<PayOrder>]>([
  [
    { kind: 'deposit', INPATIENT_NO: 'A1' },
    { kind: 'deposit', INPATIENT_NO: 'B2' },
  ],
  [
    { kind: 'cardTopUp', CARD_NO: 'A1' },
    { kind: 'cardTopUp', CARD_NO: 'B2' },
  ],
  [
    { kind: 'olderCardTopUp', rechargedCard: { CARD_NO: 'A1' } },
    { kind: 'olderCardTopUp', rechargedCard: { CARD_NO: 'B2' } },
  ],
  [
    { kind: 'healthCardTopUp', CARD_NO: 'A1' },
    { kind: 'healthCardTopUp', CARD_NO: 'B2' },
  ],
])(
  'while %j is unclear, it is paid in again only after a question, which nobody else is asked',
  async (order, other) => {
    const first = await open(order)
    app.get('PaymentLedger').begin(first.screen.order, { tradeNo: first.order.TRADE_NO, payType: 49 })
    await app.go('changeLanguage')
    const isAsked = async (next: Partial<PayOrder>) => (await open(next)).screen.payment.hasAlike
    expect([await isAsked(order), await isAsked(other)]).toEqual([true, false])
    expect(localStorage.getItem('paymentsBegun')).not.toContain('A1')
    const memory = app.get('CacheServiceBus').getMemoryCache()
    memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[1].record })
    expect(await isAsked(order)).toBe(false)
  },
)

it.each<[OrderKind, StateName]>([
  ['bill', 'clinicPaid'],
  ['deposit', 'perpaid_record'],
  ['cardTopUp', 'patient_card_records'],
  ['olderCardTopUp', 'recharge_records'],
])('after a %s of somebody else their list opens, until the patient changes', async (kind, state) => {
  const [, other] = accounts.value[0].patients
  const { screen } = await open({ kind, patient: other })
  const ask = vi.spyOn(app.get('HttpServiceBus'), 'connect')
  screen.showResult()
  await app.pass()
  // Long lists begin once they are in sight.
  const { deposits, records } = app.router.shown!.scope as {
    deposits?: DepositList
    records?: { load: () => void }
  }
  ;(deposits?.rows ?? records)?.load()
  await app.pass(1500)
  const asked = ask.mock.calls.map(([{ params }]) => params?.USER_VS_ID).filter(Boolean)
  expect([app.router.name, new Set(asked)]).toEqual([state, new Set([other.USER_VS_ID])])
  app.get('CustomPatientService').makeCurrent(patientRow(other, '2101'), 'chosen')
  expect(record()).not.toHaveProperty('patient')
})

it('a surcharge is left without giving it up', async () => {
  const { order, screen } = await open({ kind: 'surcharge' })
  void screen.back()
  await app.pass()
  expect([popup(), order.status]).toEqual([null, 'open'])
})

it('who has paid a surcharge reads it on the record, which does not show it', async () => {
  await app.go('appointment_regist_detil')
  const { screen } = await open({ kind: 'surcharge', MARK_DESC: '检查费', about: '李桂兰' })
  await pay(screen, '3')
  expect([app.router.name, toast()]).toEqual(['appointment_regist_detil', '检查费 · 李桂兰 支付成功'])
})

it('who has paid on the page that came by itself stays with what was paid', async () => {
  const { screen } = await open({ kind: 'deposit' }, { hospital: '2203' })
  expect(screen.openUrl).toBeTruthy()
  Object.assign(globalThis, { payOrderResult: 'paySuccess' })
  void screen.back()
  await app.pass(1000)
  expect(app.router.name).toBe('perpaid_record')
})

it.each<Partial<PayOrder>>([
  { kind: 'medicine', MASTER_ID: 'M1' },
  { kind: 'vip', record: { USER_VS_ID: '1', DOCTOR_CODE: 'D1', REG_DATE_START: '2026/12/25' } },
])('what %j stands for is not paid by another order while its payment is unclear', async (order) => {
  const first = await open(order)
  app.get('PaymentLedger').begin(first.screen.order, { tradeNo: first.order.TRADE_NO, payType: 49 })
  await app.go('changeLanguage')
  setFault('payHandle', 'refuse')
  const { screen } = await open(order)
  await screen.look()
  expect([screen.payment.wasBegun, toast()]).toEqual([true, '还没有支付结果，请稍后再查询'])
  setFault('payHandle', null)
  await screen.look()
  expect(toast()).toBe('订单尚未支付，您可以继续支付')
})
