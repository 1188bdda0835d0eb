import { accounts } from '@demo/world/accounts'
import { openOrder, payOrder } from '@demo/world/orders'
import { setFault } from '@demo/core/operations'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { CACHE_CONSTANTS } from '@/app/CACHE_CONSTANTS'
import { startTestApp } from '@/app/testing'
import type { PayOrderController } from './PayOrderController'
import { convertPayType, payImage, type PayOrder } from './pay_order'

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
  app.get('CustomPatientService').reloadCurrent('2101', () => {})
  await app.pass()
  // The doctor and the form that lead to an order.
  await app.go('set_up')
  await app.go('clinicStopNotice')
})
afterEach(() => vi.unstubAllGlobals())

async function open(payData: PayOrder, { amount = 50, hospital = '2101' } = {}) {
  const order = openOrder({
    HOSPITAL_ID: hospital,
    USER_ID: accounts.value[0].record.USER_ID,
    amount,
    title: '',
    detail: '',
  })
  const { TRADE_NO } = order
  const screen = await app.go<PayOrderController>('payOrder', {
    payData: { TRADE_NO, AMOUNT: amount.toFixed(2), hospitalID: hospital, ...payData },
  })
  await app.pass()
  return { order, screen }
}
const pay = async (screen: PayOrderController, code: string) => {
  screen.choose(code)
  screen.submit()
  await app.pass()
}

describe('the pay types', () => {
  const codes = ({ offer }: PayOrderController) => offer.data?.payTypes.map(({ ITEM_VALUE }) => ITEM_VALUE)

  it.each([
    ['the usual ones', {}, '2101', ['49', '27', '3', '21'], '49', 2],
    ['without the card that is topped up', { PATIENT_RECHARGE: true }, '2101', ['49', '27', '21'], '49', 2],
    ['only the benefit that pays', { isShow: '1' }, '2101', ['6'], '6', 1],
    ['none chosen beside enough small change', { flag: 3 }, '2201', ['49', '27', '3', '21'], '', 2],
    ['all of few', {}, '2401', ['49'], '49', 1],
  ])('%s', async (_, order, hospital, expected, chosen, shown) => {
    const { screen } = await open(order, { hospital })
    expect(codes(screen)).toEqual(expected)
    expect(screen.code).toBe(chosen)
    expect(screen.payTypes).toHaveLength(shown)
  })

  it('that the app does not know are left out, and top-ups name the platform of the card that pays', () => {
    const unknown = [9, 13, 14, 17, 18, 20, 23, 29, 37, 41, 42, 43, 44, 46, 47, 55]
    expect(unknown.map((code) => payImage(code))).toEqual(unknown.map(() => '0'))
    const types = [
      { ITEM_VALUE: '25', ITEM_NAME: '', HEALTH_CARD_PLATFORM_ID: '8', IMAGE: 'healthCard' },
    ] as const
    expect(convertPayType({ ROUTER: 'patient_card_records' }, [...types], '25')).toBe('25-8')
    expect(convertPayType({ flag: 1 }, [...types], '25')).toBe('25')
  })
})

describe('money from the patient’s card', () => {
  it('moves only with the code that the order’s hospital asks for', async () => {
    setFault('queryHospitalParam', 'fail')
    const { order, screen } = await open({ flag: 3 }, { hospital: '2201' })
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
    const { order, screen } = await open({ flag: 3, isShow: '1' }, { hospital: '2203' })
    expect([order.status, screen.isSkipping]).toEqual(['open', false])
  })
})

describe('the time to pay', () => {
  const waiting = { flag: 3, APPOINT_SUCCESS_PAY: 1, REMAIN_SECONDS: 65, ROUTER: 'appointment_result' }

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
  it.each([
    [{ flag: 3, REG_ID: 'R1', ROUTER: 'appoint_confirm' }, 'appointment_result', { ROUTE_STATE: 'payOrder' }],
    [{ flag: 1, C_REG_ID: 'R1', ROUTER: 'purchase_medince' }, 'purchase_medince', { REG_ID: 'R1' }],
    [{ flag: 3, ROUTER: 'waiting_for_payment_detail' }, 'rush_clinic_detail', {}],
    [{ flag: 3, ROUTER: 'vip_confirm_appoint' }, 'vip_appoint_detail', {}],
    [{ ROUTER: 'clinicPaid' }, 'clinicPaid', {}],
    [{ ROUTER: 'perpaid_record' }, 'perpaid_record', { fromPayOrder: true }],
    [{ ROUTER: 'healthCardPay' }, 'patient_card_records', { isHealthCard: 1 }],
  ])('who has paid %j is shown %s', async (order, state, expected) => {
    const { screen } = await open(order)
    await pay(screen, '3')
    expect(app.router.name).toBe(state)
    expect(record()).toMatchObject(expected)
  })

  it('a payment that comes while the patient is elsewhere leads nobody away', async () => {
    const { order, screen } = await open({ flag: 4, APPOINT_SUCCESS_PAY: 1 })
    vi.stubGlobal('device', { platform: 'Android' })
    vi.stubGlobal('vumoPay', { payForAndroid: () => {} })
    void screen.payment.paySubmit(32)
    await app.go('changeLanguage')
    payOrder(order)
    await screen.payment.check()
    await app.pass()
    expect([screen.payment.end, app.router.name]).toEqual(['paid', 'changeLanguage'])
  })

  it('nobody comes back to an order that is paid, nor to the form that made it', async () => {
    const { screen } = await open({ flag: 3, ROUTER: 'appoint_confirm' })
    await pay(screen, '3')
    app.router.back()
    await app.pass()
    expect([app.router.name, screen.payment.end]).toEqual(['payOrder', 'paid'])
    void screen.back()
    await app.pass()
    expect(app.router.name).toBe('set_up')
  })

  it('an order that is over is not offered again where the history leads forward to it', async () => {
    const { order, screen } = await open({ flag: 3 })
    await pay(screen, '3')
    const again = await app.go<PayOrderController>('payOrder', {
      payData: { TRADE_NO: order.TRADE_NO, flag: 3 },
    })
    expect([again === screen, again.payment.end]).toEqual([false, 'paid'])
  })

  it('a deposit is made twice only on purpose while nobody knows what became of the first', async () => {
    const deposit = { ROUTER: 'perpaid_record', flag: undefined }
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
    const { order, screen } = await open({ flag: 3, ROUTER: 'appoint_confirm' })
    void screen.back()
    await app.pass()
    expect([order.status, popup()?.spec.content]).toEqual(['open', '支付订单已创建，是否取消本次交易？'])
    popup()?.close(true)
    await app.pass()
    expect([order.status, app.router.name]).toEqual(['cancelled', 'set_up'])
  })

  it('an order that the server does not let go is left, and can be paid later', async () => {
    setFault('cleanOrderNo', 'refuse')
    const { order, screen } = await open({ ROUTER: 'clinicPaid' })
    void screen.back()
    await app.pass()
    popup()?.close(true)
    await app.pass()
    expect(app.router.name).toBe('clinicStopNotice')
    const payData = { TRADE_NO: order.TRADE_NO, AMOUNT: '50', hospitalID: '2101' }
    const again = await app.go<PayOrderController>('payOrder', { payData })
    await app.pass()
    expect(again.payment.end).toBeNull()
    setFault('cleanOrderNo', null)
  })

  it('nobody is led forward to pay for a booking that was cancelled in its record', async () => {
    const booking = { flag: 3, REG_ID: 'R1', APPOINT_SUCCESS_PAY: 1 }
    const { screen } = await open(booking)
    await app.go('changeLanguage')
    app.get('PaymentLedger').cancel({ HOSPITAL_ID: '2101', REG_ID: 'R1' })
    app.router.back()
    await app.pass()
    expect(screen.payment.end).toBe('dropped')
    expect((await open({ ...booking, TRADE_NO: 'T2' })).screen.payment.end).toBe('dropped')
  })

  it('the browser leads nobody back to the form of a booking that is made', async () => {
    await app.go('appoint_confirm')
    const { order } = await open({ flag: 3, ROUTER: 'appoint_confirm' })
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
    const { order, screen } = await open({ flag: 4, APPOINT_SUCCESS_PAY: 1, REMAIN_SECONDS: 600 })
    void screen.back()
    await app.pass()
    expect([order.status, app.router.name]).toEqual(['open', 'clinicStopNotice'])
  })

  it('a server that will not let the order go keeps nobody on the screen', async () => {
    setFault('cancelPayOrder', 'refuse')
    const { screen } = await open({ flag: 3 })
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
