import { accounts } from '@demo/world/accounts'
import { openOrder, payOrder } from '@demo/world/orders'
import { setFault } from '@demo/core/operations'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import '../appointment/AppointmentRegistDetilService'
import './BookingTurns'
import { PaymentLedger } from './PaymentLedger'

let app: ReturnType<typeof startTestApp>
const send = vi.fn()
const toast = () => app.get('Overlays').toast?.content
const turns = () => app.get('BookingTurns')
const ledger = () => app.get('PaymentLedger')
const order = () =>
  openOrder({
    HOSPITAL_ID: '2101',
    USER_ID: accounts.value[0].record.USER_ID,
    amount: 50,
    title: '',
    detail: '',
  })

beforeEach(async () => {
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' } } })
  await app.pass()
  const memory = app.get('CacheServiceBus').getMemoryCache()
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_USER_RECORD, { ...accounts.value[0].record })
  memory.set(CACHE_CONSTANTS.MEMORY_CACHE.IS_LOGIN, true)
  await app.go('set_up')
  send.mockReset()
})

it.each([
  [{ HOSPITAL_ID: 2101, REG_ID: 'R1', C_REG_ID: 'C1' }, false],
  [{ hospitalID: '2101', C_REG_ID: 'R1', TRADE_NO: 'T1' }, false],
  [{ hospitalID: '2201', REG_ID: 'R1' }, true],
  [{ hospitalID: '2101', TRADE_NO: 'R1' }, true],
  [{ hospitalID: '2101', C_REG_ID: 'R1', TRADE_NO: 'T1', kind: 'vip' as const }, true],
])('while a booking is being paid, something else may happen to %j: %s', async (other, may) => {
  let release = () => {}
  void turns().take(
    'pay',
    { HOSPITAL_ID: '2101', REG_ID: 'R1' },
    () => new Promise<void>((end) => (release = end)),
  )
  void turns().start('cancel', other, send)
  await app.pass()
  expect([send.mock.calls.length, toast()]).toEqual(may ? [1, undefined] : [0, '这个预约正在处理，请稍候'])
  release()
  await app.pass()
  await turns().start('cancel', other, send)
  expect(send).toHaveBeenCalledTimes(may ? 2 : 1)
})

it.each([
  ['pay', 0],
  ['cancel', 1],
] as const)(
  'who has left while something else was ended does not %s by surprise, nor is asked anything',
  async (deed, times) => {
    const booking = { HOSPITAL_ID: '2101', REG_ID: 'R1' }
    let release = () => {}
    const work = () => new Promise<void>((end) => (release = end))
    void turns().take('pay', booking, work, { comeBack: () => {} })
    send.mockImplementation(() => app.get('VumoMessageService').message({ content: '在线支付' }))
    void turns().start(deed, booking, send)
    await app.go('price')
    release()
    await app.pass()
    expect(send).toHaveBeenCalledTimes(times)
    expect(app.get('Overlays').popup).toBeNull()
  },
)

describe('a payment that was begun', () => {
  const booking = { HOSPITAL_ID: '2101', REG_ID: 'R1' }
  const begin = () => {
    const { TRADE_NO } = order()
    ledger().begin({ hospitalID: '2101', C_REG_ID: 'R1', TRADE_NO }, { tradeNo: TRADE_NO, payType: 32 })
    return TRADE_NO
  }

  it.each(['pay', 'cancel', 'convert'] as const)(
    'and is unclear lets nobody %s the booking',
    async (deed) => {
      begin()
      setFault('payHandle', 'fail')
      void turns().start(deed, booking, send)
      await app.pass(1000)
      expect([send.mock.calls.length, app.router.name]).toEqual([0, 'set_up'])
      expect(toast()).toContain('支付结果正在确认中')
      setFault('payHandle', null)
      void turns().start(deed, booking, send)
      await app.pass()
      expect(send).toHaveBeenCalledOnce()
    },
  )

  it('is asked about in the name of its patient, whoever is current', async () => {
    begin()
    const [current, { USER_VS_ID }] = accounts.value[0].patients
    const memory = app.get('CacheServiceBus').getMemoryCache()
    memory.set(CACHE_CONSTANTS.MEMORY_CACHE.CURRENT_CUSTOM_PATIENT, { ...current })
    const ask = vi.spyOn(app.get('HttpServiceBus'), 'connect')
    void turns().start('cancel', { ...booking, USER_VS_ID }, send)
    await app.pass()
    expect(ask.mock.calls.map(([{ params }]) => params)).toMatchObject([{ op: 'payHandle', USER_VS_ID }])
  })

  it('and has come leads to its result, whichever order it was', async () => {
    const first = order()
    ledger().begin({ ...booking, TRADE_NO: first.TRADE_NO }, { tradeNo: first.TRADE_NO, payType: 32 })
    begin()
    payOrder(first)
    void turns().start('cancel', booking, send)
    await app.pass()
    expect([send.mock.calls.length, app.router.name]).toEqual([0, 'appointment_result'])
    expect(ledger().endOf({ ...booking, TRADE_NO: first.TRADE_NO })).toBe('paid')
  })

  it('keeps nobody from giving up what the server shows as paid, nor says anything of its surcharge', async () => {
    begin()
    setFault('payHandle', 'fail')
    const surcharge = { ...booking, TRADE_NO: 'S1', kind: 'surcharge' as const }
    expect(ledger().begunFor(surcharge)).toEqual([])
    void turns().start('cancel', { ...booking, PAY_STATUS: '1' }, send)
    await app.pass()
    expect(send).toHaveBeenCalledOnce()
    ledger().end(booking, 'dropped')
    expect(ledger().endOf(surcharge)).toBe('dropped')
    ledger().reopen(booking)
    expect(ledger().endOf(surcharge)).toBeNull()
    setFault('payHandle', null)
  })

  it('for the registration that a paid appointment becomes still has to be paid', async () => {
    const conversion = { ...booking, kind: 'conversion' as const, patient: {}, about: '' }
    const { TRADE_NO } = order()
    ledger().begin({ ...conversion, TRADE_NO }, { tradeNo: TRADE_NO, payType: 49 })
    void turns().start('convert', { ...booking, PAY_STATUS: '1' }, send)
    await app.pass()
    expect(send).toHaveBeenCalledOnce()
    // The hospital gives the same order once more.
    ledger().reopen({ ...conversion, TRADE_NO })
    expect(ledger().endOf({ ...conversion, TRADE_NO })).toBeNull()
  })

  it('and waits for another app yields to what the patient does next', async () => {
    vi.stubGlobal('device', { platform: 'Android' })
    vi.stubGlobal('vumoPay', { payForAndroid: () => {} })
    const at = order()
    const payment = app.get('PaymentService').start(
      {
        ...{ kind: 'appointment', patient: {}, hospitalID: '2101' },
        ...{ about: '', TRADE_NO: at.TRADE_NO, AMOUNT: '50', C_REG_ID: 'R1' },
      },
      { screen: { $isShown: true }, onPaid: () => {} },
    )
    void payment.paySubmit(32)
    await app.pass()
    expect([payment.isOutside, turns().deedOn(booking)]).toEqual([true, 'pay'])
    void turns().start('cancel', booking, send)
    await app.pass()
    expect(send).toHaveBeenCalledOnce()
    vi.unstubAllGlobals()
  })
})

it('a cancellation that nobody has answered says nothing of what is still to be paid', async () => {
  const record = { HOSPITAL_ID: '2101', REG_ID: '880008' }
  const surcharge = { ...record, TRADE_NO: 'S1', kind: 'surcharge' as const }
  const cancel = async () => {
    app.get('AppointmentRegistDetilService').appointCancel(record, () => {})
    await app.pass(1000)
    return ledger().endOf(surcharge)
  }
  setFault('abandonAppointActionC', 'fail')
  expect(await cancel()).toBeNull()
  setFault('abandonAppointActionC', null)
  expect(await cancel()).toBe('dropped')
})

it('a payment that the server cannot explain blocks its bill for seven days, in all tabs', async () => {
  const bill = { kind: 'bill' as const, hospitalID: '2101', DETAILS: [{ REC_MASTER_ID: 'B1' }] }
  const [one, two] = [0, 1].map(
    () => new PaymentLedger(app.get('CacheServiceBus'), app.get('Current'), app.get('Md5UtilService')),
  )
  one.begin({ ...bill, TRADE_NO: 'T1' }, { tradeNo: 'T1', payType: 7 })
  two.begin({ ...bill, TRADE_NO: 'T2' }, { tradeNo: 'T2', payType: 7 })
  expect(one.begunFor(bill).map(({ tradeNo }) => tradeNo)).toEqual(['T1', 'T2'])
  await app.pass(6.9 * 24 * 3600_000)
  expect(two.begunFor(bill)).toHaveLength(2)
  await app.pass(0.2 * 24 * 3600_000)
  expect(two.begunFor(bill)).toEqual([])
})

it.each([
  { kind: 'bill' as const, hospitalID: '2101', DETAILS: [{ REC_MASTER_ID: 'B1' }] },
  { kind: 'appointment' as const, hospitalID: '2101', REG_ID: 'R1' },
])('%j that one tab has paid is not paid by the order that another one has open', (matter) => {
  const [one, two, later] = ['T1', 'T2', 'T3'].map((TRADE_NO) => ({ ...matter, TRADE_NO }))
  ledger().begin(one, { tradeNo: 'T1', payType: 3 })
  ledger().end(one, 'paid')
  expect(ledger().endOf(two)).toBe('paid')
  expect(ledger().endOf({ ...two, kind: 'surcharge' })).toBeNull()
  // What the server asks for afterwards is something else.
  ledger().reopen(later)
  expect([ledger().endOf(later), ledger().endOf(one)]).toEqual([null, 'paid'])
})

it('a payment that an earlier build began still has to be clear before there is another one', () => {
  const trade = { tradeNo: 'T1', payType: 7 }
  const booking = { hospitalID: '2101', C_REG_ID: 'R1', TRADE_NO: 'T1' }
  const paymentsBegun = { T1: { trades: [trade], time: Date.now() } }
  app = startTestApp({ stored: { hospitalInfo: { id: '2101' }, paymentsBegun } })
  expect(ledger().begunFor(booking)).toMatchObject([trade])
  ledger().end(booking, 'paid')
  expect([ledger().begunFor(booking), ledger().endOf(booking)]).toEqual([[], 'paid'])
  expect(ledger().begunFor({ hospitalID: '2101', REG_ID: 'R1' })).toEqual([])
})

describe('what another page may be paying', () => {
  const booking = { HOSPITAL_ID: '2101', REG_ID: 'R1' }
  /** Each time the app asks whether it is free, it hears the next of these answers. */
  const answer = (...answers: (boolean | Error)[]) => {
    const request = async (_name: string, _how: object, work: (lock: object | null) => unknown) => {
      const next = answers.shift()
      if (next instanceof Error) throw next
      return work(next ? {} : null)
    }
    Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true })
  }
  afterEach(() => Reflect.deleteProperty(navigator, 'locks'))

  it.each<[string, (boolean | Error)[], number]>([
    ['held by another page', [false, false], 0],
    ['let go a moment later', [false, true], 1],
    ['impossible to ask about', [new Error('insecure')], 1],
  ])('%s', async (_, answers, times) => {
    answer(...answers)
    void turns().payInOneTab(booking, send)
    await app.pass(1500)
    expect(send).toHaveBeenCalledTimes(times)
    expect(toast()?.includes('另一个页面正在支付') ?? false).toBe(!times)
  })

  it('is not paid again because its payment broke', async () => {
    answer(true, true)
    send.mockRejectedValue(new Error('broken'))
    await expect(turns().payInOneTab(booking, send)).rejects.toThrow('broken')
    expect(send).toHaveBeenCalledOnce()
  })
})
