import { accounts } from '@demo/world/accounts'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { startTestApp } from '@/app/testing'
import './PaymentService'
import type { PayOrder } from './pay_order'

let app: ReturnType<typeof startTestApp>
const bill = { kind: 'bill' as const, hospitalID: '2401', DETAILS: [{ REC_MASTER_ID: 'B1' }] }
const CAME = '您之前的付款已到账，可在已缴费用中查看'
const toast = () => app.get('Overlays').toast?.content

/** What the server says of the share, and to the report that it is paid; nothing: no answer. */
let answers: { payHandle: object; ownPaySetStatusRequest?: object }
/** What was asked about payments since the app has started. */
let asked: URLSearchParams[]
const operations = () => asked.map((params) => params.get('op'))

async function startAgain(account = accounts.value[0]) {
  app = startTestApp({ isReload: true })
  const send = globalThis.fetch
  asked = []
  globalThis.fetch = async (input, init) => {
    const params = new URLSearchParams(String(input).split('?')[1])
    const op = params.get('op') as keyof typeof answers
    if (!(op in answers)) return send(input, init)
    asked.push(params)
    if (!answers[op]) throw new TypeError('lost')
    return new Response(JSON.stringify(answers[op]))
  }
  await app.pass()
  app.get('LoginService').takeOverLogin({ ...account.record }, () => {}, true)
  // The code comes, the tills have their moment, and what is asked one after the other is answered.
  for (const time of [0, 3000, 1000]) await app.pass(time)
}

beforeEach(async () => {
  answers = { payHandle: { success: true, data: { TRADE_STATUS: '1' } }, ownPaySetStatusRequest: undefined }
  app = startTestApp({ stored: { hospitalInfo: { id: '2401' } } })
  await app.pass()
  const [{ record, patients }] = accounts.value
  app.get('LoginService').takeOverLogin({ ...record }, () => {}, true)
  const order = { ...bill, patient: patients[0], SERIAL_NO: 'S1', TRADE_NO: 'whole' }
  app.get('PaymentLedger').begin(order, { tradeNo: 'share', payType: 22 })
})
afterEach(() => Reflect.deleteProperty(navigator, 'locks'))

it('a share that was paid while the app was away is told and reported at the next login, until that is answered', async () => {
  const [{ patients }] = accounts.value
  expect(localStorage.getItem('paymentsBegun')).not.toContain(patients[0].OFTEN_NAME)
  await startAgain()
  expect(operations()).toEqual(['payHandle', 'ownPaySetStatusRequest', 'ownPaySetStatusRequest'])
  expect(toast()).toBe(CAME)
  expect(app.get('PaymentLedger').endOf({ ...bill, TRADE_NO: 'another' })).toBe('paid')

  answers.ownPaySetStatusRequest = { success: false, message: '已结算' }
  await startAgain()
  expect([operations(), toast()]).toEqual([['ownPaySetStatusRequest'], undefined])
  expect(Object.fromEntries(asked[0])).toMatchObject({
    ...{ TRADE_NO: 'whole', SERIAL_NO: 'S1', TRADE_NO_SUB: 'share' },
    ...{ hospitalID: '2401', USER_VS_ID: patients[0].USER_VS_ID },
  })
  await startAgain()
  expect(asked).toEqual([])
})

it.each([{ success: true, data: { TRADE_STATUS: '0' } }, { success: false }])(
  'answered %j it is neither told nor reported, and is asked about again next time',
  async (reply) => {
    answers.payHandle = reply
    for (let times = 2; times--;) {
      await startAgain()
      expect([operations(), toast()]).toEqual([['payHandle'], undefined])
    }
  },
)

it('nobody else’s login asks about it, nor does one while another tab is at its till', async () => {
  await startAgain(accounts.value[1])
  expect([asked, toast()]).toEqual([[], undefined])
  const request = vi.fn(async (_name, _how, work) => work(null))
  Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true })
  await startAgain()
  expect([asked, request.mock.calls[0]?.[0]]).toEqual([[], 'pay/2401/bill/B1'])
})

describe('any other payment that came while the app was away', () => {
  /** Another order for the same, once the patient was told of the first. */
  async function orderAgain(what: Pick<PayOrder, 'kind'> & Partial<PayOrder>) {
    const [{ patients }] = accounts.value
    const order = { hospitalID: '2401', patient: patients[0], about: '', ...what }
    localStorage.removeItem('paymentsBegun')
    app.get('PaymentLedger').begin({ ...order, TRADE_NO: 'first' }, { tradeNo: 'first', payType: 22 })
    await startAgain()
    expect([operations(), toast()]).toEqual([['payHandle'], expect.stringContaining('您之前的付款已到账')])
    await startAgain()
    expect([asked, toast()]).toEqual([[], undefined])
    const ends = { screen: { $isShown: true }, onPaid: vi.fn() }
    return app.get('PaymentService').start({ ...order, TRADE_NO: 'second' }, ends)
  }

  it.each<Parameters<typeof orderAgain>[0]>([
    { kind: 'deposit', INPATIENT_NO: '330099' },
    { kind: 'cardTopUp', CARD_NO: 'A1' },
  ])('is told once, and asked about until %j is paid in again', async (what) => {
    const payment = await orderAgain(what)
    expect(payment.hasAlike).toBe(true)
    // Whoever leaves the question, or says no, has not agreed to a second one.
    for (let times = 2; times--;)
      expect([await payment.checkAlike(), payment.hasAlike, payment.end]).toEqual(['paid', true, null])
    app.get('PaymentLedger').begin(payment.order, { tradeNo: 'second', payType: 22 })
    expect(payment.hasAlike).toBe(false)
  })

  it.each<Parameters<typeof orderAgain>[0]>([
    { kind: 'vip', record: { USER_VS_ID: '1', DOCTOR_CODE: 'D1', REG_DATE_START: '2026/12/25' } },
    { kind: 'appointment', REG_ID: 'R1' },
    { kind: 'bill', DETAILS: [{ REC_MASTER_ID: 'B1' }] },
    { kind: 'medicine', MASTER_ID: 'M1' },
  ])('is told once, and pays for %j when that is ordered again', async (what) => {
    expect(await (await orderAgain(what)).check()).toBe('paid')
  })

  it('does not pay for what the hospital asks on top later', async () => {
    expect(await (await orderAgain({ kind: 'surcharge', REG_ID: 'R1' })).check()).toBe('unpaid')
  })

  it('is not told where another tab has told it meanwhile', async () => {
    const order = { kind: 'deposit' as const, hospitalID: '2401', TRADE_NO: 'first' }
    localStorage.removeItem('paymentsBegun')
    app.get('PaymentLedger').begin(order, { tradeNo: 'first', payType: 22 })
    const { payHandle } = answers
    answers = {
      get payHandle() {
        app.get('PaymentLedger').noteTold('first')
        return payHandle
      },
    }
    await startAgain()
    expect([operations(), toast()]).toEqual([['payHandle'], undefined])
  })
})
