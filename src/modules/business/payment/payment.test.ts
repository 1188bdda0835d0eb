import { accounts } from '@demo/world/accounts'
import { bookings } from '@demo/world/bookings'
import { openOrder, orderOf, payOrder, type Order } from '@demo/world/orders'
import { setFault } from '@demo/core/operations'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { AppConfig } from '@/app/AppConfig'
import { startTestApp } from '@/app/testing'
import type { Code } from '@/common/records'
import type { OnDone, OnFail } from '@/screen_framework/plugins'
import type { PayConfirmController } from './PayConfirmController'
import type { PayOrder } from './pay_order'

let app: ReturnType<typeof startTestApp>
/** The operations that were asked for, each with its parameters. */
let asked: [op: string, params: URLSearchParams][]
const count = (op: string) => asked.filter(([name]) => name === op).length
const toast = () => app.get('Overlays').toast?.content

/** Operations whose replies get lost: the server has done what they ask for. */
const lost = new Set<string>()

async function start() {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  const send = globalThis.fetch
  asked = []
  globalThis.fetch = async (input, init) => {
    const params = new URLSearchParams(String(init?.body ?? '') || String(input).split('?')[1])
    const op = (params.get('op') ?? '') + (params.get('TRANS_CODE') ?? '')
    asked.push([op, params])
    const reply = await send(input, init)
    if (lost.has(op)) throw new TypeError('lost')
    return reply
  }
  await app.pass()
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[0].record })
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.IS_LOGIN, true)
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, { ...accounts.value[0].patients[0] })
}

const ended = { paid: vi.fn(), dropped: vi.fn() }

/** An order at the hospital and its payment in the app. */
function open(order: Partial<PayOrder> = {}, existing?: Order) {
  const at =
    existing ??
    openOrder({
      HOSPITAL_ID: String(order.hospitalID ?? '2101'),
      USER_ID: accounts.value[0].record.USER_ID,
      amount: 50,
      title: '挂号费',
      detail: '',
    })
  const payment = app.get('PaymentService').start(
    {
      kind: 'appointment',
      about: '',
      patient: app.get('Current').patient,
      hospitalID: '2101',
      ...{ TRADE_NO: at.TRADE_NO, AMOUNT: '50.00' },
      ...order,
    },
    { screen: { $isShown: true }, onPaid: ended.paid, onDropped: ended.dropped },
  )
  return { at, payment, pay: (code: Code) => payment.paySubmit(code) }
}

/** The phone's own payment app: it gets the money and reports when told to. */
function phoneApp(platform = 'Android') {
  const calls: { order: unknown[]; onDone: OnDone; onFail: OnFail }[] = []
  vi.stubGlobal('device', { platform })
  vi.stubGlobal('vumoPay', {
    payForAndroid: (_: string, onDone: OnDone, onFail: OnFail, order: unknown[]) =>
      calls.push({ order, onDone, onFail }),
  })
  return calls
}

beforeEach(start)
afterEach(() => {
  lost.clear()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  vi.clearAllMocks()
})

describe('one intention is one payment', () => {
  it('however often it is tapped', async () => {
    const { pay, payment } = open()
    void pay(3)
    void pay(3)
    void payment.drop()
    await app.pass()
    void pay(3)
    await app.pass()
    expect([count('AppointPrepaiedPayActionC'), count('cancelPayOrder')]).toEqual([1, 0])
    expect(ended.paid).toHaveBeenCalledOnce()
  })

  it('also when the answer to it gets lost', async () => {
    lost.add('AppointPrepaiedPayActionC').add('payHandle05')
    const { pay, payment } = open()
    void pay(3)
    await app.pass(1000)
    expect(payment).toMatchObject({ isUnclear: true, isBusy: false, end: null })
    // Neither another try nor giving up before the server says what became of the first one.
    void pay(49)
    await app.pass(1000)
    void payment.drop()
    await app.pass(1000)
    expect([count('AppointPrepaiedPayActionC'), count('payHandle01'), count('cancelPayOrder')]).toEqual([
      1, 0, 0,
    ])
    expect(ended.paid).not.toHaveBeenCalled()

    lost.clear()
    void payment.drop()
    await app.pass()
    expect(ended.paid).toHaveBeenCalledOnce()
    expect([count('cancelPayOrder'), payment.end]).toEqual([0, 'paid'])
  })

  it('also when the phone ended the app meanwhile', async () => {
    phoneApp()
    const first = open()
    void first.pay(32)
    await app.pass()
    payOrder(first.at)
    const again = open({}, first.at)
    await again.payment.check()
    expect(again.payment.end).toBe('paid')

    // The device remembers it, not the app.
    const second = open()
    void second.pay(32)
    await app.pass()
    const { PAYMENTS_BEGUN } = CACHE_CONSTANTS.STORAGE_CACHE
    const stored = app.get('CacheServiceBus').getStorageCache().get<object>(PAYMENTS_BEGUN)
    expect(stored).toMatchObject({ [second.at.TRADE_NO]: { payType: 32 } })
  })

  it('when another app takes the money and says nothing', async () => {
    const calls = phoneApp()
    const { at, pay, payment } = open()
    void pay(32)
    const stop = payment.follow()
    await app.pass(60_000)
    expect(payment).toMatchObject({ isOutside: true, isBusy: true })
    payOrder(at)
    document.dispatchEvent(new Event('visibilitychange'))
    await app.pass(3000)
    stop()
    // At last it does.
    calls[0].onDone('0')
    await app.pass()
    expect(ended.paid).toHaveBeenCalledOnce()
  })

  it('when another app says late that it has the money', async () => {
    const calls = phoneApp()
    const { pay, payment } = open()
    void pay(32)
    await app.pass()
    await payment.check()
    expect(payment).toMatchObject({ end: null, isBusy: false })
    calls[0].onDone('0')
    await app.pass()
    expect(ended.paid).toHaveBeenCalledOnce()
  })
})

it('money that comes after the order was given up is not met with silence', async () => {
  const calls = phoneApp()
  const { at, pay, payment } = open()
  void pay(32)
  await app.pass()
  await payment.check()
  await payment.drop()
  expect([at.status, payment.end]).toEqual(['cancelled', 'dropped'])
  calls[0].onDone('0')
  await app.pass()
  // The app was wrong.
  expect(app.get('Overlays').popup).toBeNull()

  const late = open()
  void late.pay(32)
  await app.pass()
  await late.payment.check()
  await late.payment.drop()
  late.at.status = 'paid'
  calls[1].onDone('0')
  await app.pass()
  expect(app.get('Overlays').popup?.spec.content).toContain('请联系医院或客服')
  expect(ended.paid).not.toHaveBeenCalled()
})

it.each<[string, first: Partial<PayOrder>, Code[], lost: string, said: string]>([
  ['by another way', {}, [32, 3], '', '又收到一笔付款'],
  ['by another order of the booking', { REG_ID: 'R1' }, [32], '', '又收到一笔付款'],
  ['or given up, and nobody can say more', {}, [32], 'payHandle05', '如已扣款'],
])('money that comes for what was paid %s is told', async (_, order, ways, unanswered, said) => {
  const calls = phoneApp()
  const { at, pay, payment } = open(order)
  for (const way of ways) {
    void pay(way)
    await app.pass()
    await payment.check()
  }
  if (order.REG_ID) void open(order).pay(3)
  else if (unanswered) await payment.drop()
  await app.pass()
  const times = ended.paid.mock.calls.length
  at.status = 'paid'
  lost.add(unanswered)
  calls[0].onDone('0')
  await app.pass(1000)
  expect(app.get('Overlays').popup?.spec.content).toContain(said)
  expect(ended.paid).toHaveBeenCalledTimes(times)
})

it('money that the server has shown as paid meanwhile has not come twice', async () => {
  const calls = phoneApp()
  const { at, pay, payment } = open({ REG_ID: 'R1' })
  void pay(32)
  await app.pass()
  await payment.check()
  at.status = 'paid'
  const record = { HOSPITAL_ID: '2101', REG_ID: 'R1', PAY_STATUS: '1' }
  void app.get('BookingTurns').start('convert', record, () => {})
  await app.pass()
  calls[0].onDone('0')
  await app.pass()
  expect(app.get('Overlays').popup).toBeNull()
})

it('an order without a number is not paid, as nobody could find out what became of it', async () => {
  const { pay } = open({ TRADE_NO: undefined })
  for (const code of [3, 21]) await pay(code)
  expect(asked.some(([op]) => /pay|Pay/.test(op))).toBe(false)
  expect(toast()).toBe('暂时无法办理，请稍后再试')
})

it('the server is asked again as soon as the line is back', async () => {
  lost.add('AppointPrepaiedPayActionC').add('payHandle05')
  const { pay, payment } = open()
  const stop = payment.follow()
  void pay(3)
  await app.pass(1000)
  expect(payment.isUnclear).toBe(true)
  lost.clear()
  dispatchEvent(new Event('online'))
  await app.pass()
  stop()
  expect(payment.end).toBe('paid')
})

describe('a refusal', () => {
  it('by the prepaid card ends the booking, but for want of money', async () => {
    setFault('AppointPrepaiedPayActionC', 'refuse')
    const refused = open()
    void refused.pay(3)
    await app.pass()
    expect([refused.at.status, refused.payment.end]).toEqual(['cancelled', 'dropped'])
    expect(ended.dropped).toHaveBeenCalledOnce()
    const { spec } = app.get('Overlays').popup!
    expect(spec.content).toBe('支付未成功，预约已取消，请重新预约<br>原因：服务器拒绝了请求')

    // The app can make no other order for a surcharge.
    const surcharge = open({ kind: 'surcharge', flag: '3' })
    void surcharge.pay(3)
    await app.pass()
    expect([surcharge.at.status, surcharge.payment.end]).toEqual(['open', null])

    setFault('AppointPrepaiedPayActionC', null)
    const dear = open()
    dear.at.amount = 5000
    void dear.pay(3)
    await app.pass()
    expect([dear.at.status, dear.payment.end]).toEqual(['open', null])
    expect(toast()).toContain('余额不足')
  })

  it('does not end what was paid by another way', async () => {
    phoneApp()
    const { at, pay, payment } = open()
    void pay(32)
    await app.pass()
    await payment.check()
    // The money comes between the question and the next try, which the hospital refuses for that reason.
    setFault('AppointPrepaiedPayActionC', 'refuse')
    const send = globalThis.fetch
    globalThis.fetch = (input, init) => {
      if (String(init?.body).includes('AppointPrepaiedPayActionC')) payOrder(at)
      return send(input, init)
    }
    void pay(3)
    await app.pass()
    expect([at.status, count('cancelPayOrder'), payment.end]).toEqual(['paid', 0, 'paid'])
    expect(ended.paid).toHaveBeenCalledOnce()
  })
})

describe('what counts as paid', () => {
  it.each([
    [21, { success: true, data: { TRADE_STATUS: '2' } }, 'paid'],
    [21, { success: true, data: { TRADE_STATUS: 0 } }, 'unpaid'],
    [21, { success: false, data: { TRADE_STATUS: '1' } }, 'open'],
    [21, { success: false, data: { TRADE_STATUS: '0' } }, 'open'],
    [21, { success: true, data: {} }, 'open'],
    [21, { success: true }, 'open'],
    [12, { success: true, data: { TRADE_STATUS: '2' } }, 'open'],
    [12, { success: true, data: { TRADE_STATUS: '3' } }, 'paid'],
  ])('by pay type %i, answered %j: %s', async (payType, reply, expected) => {
    globalThis.fetch = async () => new Response(JSON.stringify(reply))
    const order = { hospitalID: '2101', patient: {} }
    const status = app.get('PayOrderService').tradeStatus(order, { tradeNo: 'T1', payType })
    expect(await status).toBe(expected)
  })
})

it('bills are not paid once more by another order before it is clear what became of the first', async () => {
  lost.add('prePayFee').add('payHandle05')
  const bills = (...ids: string[]) => ({
    kind: 'bill' as const,
    DETAILS: ids.map((REC_MASTER_ID) => ({ REC_MASTER_ID })),
  })
  void open(bills('F1', 'F2')).pay(3)
  await app.pass(1000)
  const [second, other] = [open(bills('F2')), open(bills('F3'))]
  void second.pay(3)
  await app.pass(1000)
  expect([count('prePayFee'), second.payment.isUnclear, other.payment.wasBegun]).toEqual([1, true, false])

  lost.clear()
  void second.pay(3)
  await app.pass()
  expect([count('prePayFee'), second.payment.end, second.at.status]).toEqual([1, 'paid', 'open'])
  expect(app.get('Overlays').toast?.content).toContain('之前的付款已经到账')
})

describe('the share that the insurance leaves', () => {
  const bill: Partial<PayOrder> = { kind: 'bill', PATIENT_PAY_AMOUNT: 12.5, SERIAL_NO: 'S1' }

  it('is an order of its own, and is reported only once it is paid', async () => {
    const calls = phoneApp()
    const { at, payment } = open(bill)
    void payment.payInsured(32, '123456', '888888')
    await app.pass()
    const [{ order, onFail, onDone }] = calls
    const [shareNo, , , amount] = order as string[]
    expect([shareNo === at.TRADE_NO, amount, order.length]).toEqual([false, '12.5', 7])
    onFail('cancelled')
    await app.pass()
    expect([count('ownPaySetStatusRequest'), at.status, payment.end]).toEqual([0, 'open', null])

    payOrder(orderOf(shareNo))
    onDone('0')
    await payment.check()
    await app.pass()
    expect([count('ownPaySetStatusRequest'), at.status]).toEqual([1, 'paid'])
    expect(ended.paid).toHaveBeenCalledOnce()
  })

  it('belongs to its own order, also where the bill has another one by now', async () => {
    const calls = phoneApp()
    const DETAILS = [{ REC_MASTER_ID: 'F1' }]
    const first = open({ ...bill, DETAILS })
    void first.payment.payInsured(32, '123456', '888888')
    await app.pass()
    payOrder(orderOf((calls[0].order as string[])[0]))
    const second = open({ ...bill, PATIENT_PAY_AMOUNT: '', DETAILS })
    void second.payment.check()
    await app.pass()
    await app.pass()
    const [, params] = asked.find(([op]) => op === 'ownPaySetStatusRequest')!
    expect(params.get('TRADE_NO')).toBe(first.at.TRADE_NO)
  })

  it('is none when the insurance pays all', async () => {
    const { at, payment } = open({ ...bill, PATIENT_PAY_AMOUNT: 0 })
    void payment.payInsured('', '123456', '888888')
    await app.pass()
    expect([at.status, payment.end, toast()]).toEqual([
      'paid',
      'paid',
      '您的医保结算请求已发送，请耐心等候！',
    ])
    expect([count('ownPayRequest'), count('ownPaySetStatusRequest')]).toEqual([0, 0])
  })

  it('is reported again when the first report got lost, and its password never leaves the device', async () => {
    const calls = phoneApp()
    lost.add('ownPaySetStatusRequest')
    const { payment } = open(bill)
    void payment.payInsured(32, '123456', '888888')
    await app.pass()
    expect(ended.paid).not.toHaveBeenCalled()
    calls[0].onDone('0')
    await app.pass(2000)
    expect([count('ownPaySetStatusRequest'), payment.end, toast()]).toEqual([2, 'paid', undefined])
    expect(ended.paid).toHaveBeenCalledOnce()
    const [, params] = asked.find(([op]) => op === 'ownPayRequest')!
    expect(params.get('MS_ONLINE_PASSWORD')).toMatch(/^[0-9a-f]{32}$/)
  })

  it.each(['the same number', 'another number'])(
    'is not paid twice where the insurance has not heard of it and the bill is offered by %s',
    async (number) => {
      const calls = phoneApp()
      lost.add('ownPaySetStatusRequest')
      const DETAILS = [{ REC_MASTER_ID: 'F1' }]
      const first = open({ ...bill, DETAILS })
      void first.payment.payInsured(32, '123456', '888888')
      await app.pass()
      payOrder(orderOf((calls[0].order as string[])[0]))
      calls[0].onDone('0')
      await app.pass(2000)
      expect(first.payment.end).toBe('paid')

      lost.clear()
      const second = open({ ...bill, DETAILS }, number === 'the same number' ? first.at : undefined)
      expect(second.payment.end).toBeNull()
      void second.payment.payInsured(32, '123456', '888888')
      await app.pass()
      await app.pass()
      expect([calls.length, count('ownPaySetStatusRequest'), second.payment.end]).toEqual([1, 3, 'paid'])
      expect(asked.at(-1)![1].get('TRADE_NO')).toBe(first.at.TRADE_NO)
      expect(ended.paid).toHaveBeenCalledTimes(2)
    },
  )
})

it.each([3, 20, 25, 49, 10, 16, 0, 2, 19, 'share'])(
  'whoever is current by then, it is paid by %s in the name of its patient and at its hospital',
  async (code) => {
    vi.stubGlobal('hostBridge', { callHandler: () => {} })
    vi.stubGlobal('messagingPage', { config: () => {}, ready: () => {} })
    app.get('CacheServiceBus').getMemoryCache().set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_SOURCE, '3')
    const { USER_VS_ID, OFTEN_NAME, ID_NO } = accounts.value[0].patients[1]
    const order = { patient: { USER_VS_ID, OFTEN_NAME, ID_NO }, hospitalID: '2201' }
    const { payment, pay } = open(
      code === 'share' ? { ...order, kind: 'bill', PATIENT_PAY_AMOUNT: 5 } : order,
    )
    asked = []
    void (code === 'share' ? payment.payInsured(3, '1', '1') : pay(code))
    await app.pass()
    void payment.drop()
    await app.pass()
    const names = asked.map(([, params]) => [params.get('USER_VS_ID'), params.get('hospitalID')].join('@'))
    expect(asked.length).toBeGreaterThan(0)
    expect(new Set(names)).toEqual(new Set([`${USER_VS_ID}@2201`]))
  },
)

it.each([false, true])(
  'a number that runs out is told as that, and not offered for payment: while the patient pays %s',
  async (isPaying) => {
    const booking = bookings.value.find(({ REG_ID }) => REG_ID === '880007')!
    await app.go('set_up')
    const { pay, payment } = open({ REG_ID: booking.REG_ID }, booking.order)
    const runOut = () => (booking.order!.deadline = Date.now())
    if (!isPaying) runOut()
    void pay(49)
    await app.pass()
    if (isPaying) {
      expect(app.router.name).toBe('webPay')
      runOut()
      app.router.back()
      await app.pass(1000)
    }
    expect([payment.end, payment.expired?.DOCTOR_CODE]).toEqual(['dropped', booking.DOCTOR_CODE])
    expect(toast() ?? '').not.toContain('继续支付')
  },
)

it('a booking that was paid on another phone is paid here, too', async () => {
  const booking = bookings.value.find(({ REG_ID }) => REG_ID === '880007')!
  const { pay, payment } = open({ REG_ID: booking.REG_ID }, booking.order)
  booking.order!.status = 'paid'
  void pay(49)
  await app.pass(1000)
  expect(payment.end).toBe('paid')
})

it('an appointment that was paid before does not pay for the registration that it becomes', async () => {
  const booking = bookings.value.find(({ REG_ID }) => REG_ID === '880007')!
  booking.order!.status = 'paid'
  await app.go('set_up')
  const record = { TYPE: '0', APPOINT_TYPE: '1', PAY_STATUS: '1' }
  const { pay, payment } = open({ kind: 'conversion', REG_ID: booking.REG_ID, record })
  void pay(49)
  await app.pass()
  app.router.back()
  await app.pass(1000)
  expect([payment.end, toast()]).toEqual([null, '订单尚未支付，您可以继续支付'])
})

describe('the partner bank', () => {
  async function openBank() {
    app.get('CacheServiceBus').getMemoryCache().set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_SOURCE, '3')
    Object.assign(app.get('VarnelLoginService'), { phoneNumber: '13800138001', objectid: 'O1' })
    await app.go('set_up')
    const { payment, pay } = open()
    void pay(16)
    await app.pass()
    // It is open already; its code may still be on the way.
    const screen = await app.go<PayConfirmController>('payConfirm')
    Object.assign(screen, { pswd: '123456', msgCode: '123456' })
    return { payment, screen }
  }
  const paidWith = () => asked.filter(([op]) => op === 'tppay').map(([, params]) => params.get('payType'))

  it('pays from a card or the wallet, once', async () => {
    const { payment, screen } = await openBank()
    expect(screen.pickerItems.map(({ text }) => text)).toEqual([
      '桐坪银行(尾号5678)',
      '桐坪银行(尾号1234)',
      '钱包余额(¥88.50)',
    ])
    screen.chosen = 2
    screen.submit()
    screen.submit()
    await app.pass()
    await app.go('payResult')
    expect([paidWith(), app.router.name, payment.end]).toEqual([['02'], 'payResult', null])
    app.router.back()
    await app.pass()
    expect([app.router.name, payment.end]).toEqual(['set_up', 'paid'])
  })

  it('is not asked for the money again when its answer got lost', async () => {
    lost.add('tppay')
    const { payment, screen } = await openBank()
    screen.submit()
    await app.pass(1000)
    expect([paidWith(), app.router.name, payment.end]).toEqual([['01'], 'set_up', 'paid'])
  })
})

it('the server’s pay pages are signed as its requests are, in the name of the order’s owner', () => {
  vi.spyOn(AppConfig.SERVICE_BUS.http, 'default_params', 'get').mockReturnValue({
    x: '1',
    y: () => '',
    z: 'a b',
    hospitalID: () => '2101',
  })
  const md5 = (text: string) => app.get('Md5UtilService').md5(text)
  const token = app
    .get('CacheServiceBus')
    .getMemoryCache()
    .get(CACHE_CONSTANTS.MEMORY_CACHE.TOKEN_4_FULL_CHECK)
  const signed = 'a=1&x=1&z=a%20b&hospitalID=2201'
  expect(app.get('WebPayService').setUrl('https://h/p?a=1', { hospitalID: '2201' })).toBe(
    `https://h/p?${signed}&HV_CHECK_SUFFIX=${md5(`${md5(signed)}@@${token}`)}`,
  )
})

describe('the way of a pay type', () => {
  it('that is not available here says so and sends nothing', async () => {
    const { pay, payment } = open()
    for (const [code, text] of [
      [1, '网页暂不支持此支付方式，请下载岚禾诊客户端！'],
      [14, '此支付方式目前仅支持安卓系统！'],
      [16, '错误的支付方式'],
      [33, '此支付方式仅支持在微信中使用'],
    ] as const) {
      await pay(code)
      expect(toast()).toBe(text)
    }
    expect(asked.some(([op]) => /pay|Pay/.test(op))).toBe(false)
    expect(payment.wasBegun).toBe(false)
  })

  it.each([
    ['Mozilla/5.0 (iPhone)', undefined, undefined],
    ['Mozilla/5.0 (iPhone)', 'iOS', '此支付方式仅支持在银行客户端内使用'],
    ['Mozilla/5.0 (iPhone) MicroMessenger/8', undefined, '此支付方式仅支持在银行客户端内使用'],
  ])('of the bank’s app in %s, shell %s: %s', (userAgent, platform, text) => {
    vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
    vi.stubGlobal('device', platform && { platform })
    expect(open().payment.whyNot(53)).toBe(text)
  })

  it('is none when nothing is to be paid', async () => {
    const { at, pay } = open({ IS_OPEN_BALANCE: 'success', USER_PAY_AMOUNT: '0.00' })
    at.amount = 0
    void pay(1)
    await app.pass()
    expect([count('registNoAmountPay'), at.status]).toEqual([1, 'paid'])
  })

  it.each([
    ['appointment', 49, 1],
    ['appointment', 3, 0],
    ['standingRegistration', 49, 0],
    ['grab', 49, 0],
    ['vip', 49, 0],
  ] as const)('of a %s by %i is announced %i times', async (kind, code, times) => {
    void open({ kind }).pay(code)
    await app.pass()
    expect(count('updatePayStatusByAppRegTypeActionC')).toBe(times)
  })

  it.each([
    ['registration', 3, 'prepaiedPayActionC', 'H1/08:30'],
    ['conversion', 3, 'prepaiedPayActionC', 'H1'],
    ['appointment', 3, 'AppointPrepaiedPayActionC', 'H1'],
    ['appointment', 6, 'appointForFreeActionC', '08:30'],
    ['registration', 6, 'registForFreeActionC', 'H1/08:30'],
  ] as const)('of a %s by %i is %s for the slot %s', async (kind, code, op, slot) => {
    void open({ kind, HID: 'H1', CLINIC_DURATION: '08:30', hospitalID: '2201' }).pay(code)
    await app.pass()
    const sent = asked.find(([name]) => name === op)?.[1]
    expect([sent?.get('HID'), sent?.get('hospitalID')]).toEqual([slot, '2201'])
  })
})
